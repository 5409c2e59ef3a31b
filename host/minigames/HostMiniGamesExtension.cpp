#include "host/minigames/MiniGame.h"
#include "host/minigames/MiniGamesManager.h"

// A name without a game is reported where it is looked up, and nothing more happens.

static MiniGame* find(const std::string& gameName) {
    return MiniGamesManager::Instance() ? MiniGamesManager::Instance()->GetGameByName(gameName) : nullptr;
}

void HostMiniGamesExtension::startGame(const std::string& gameName) {
    if (find(gameName)) MiniGamesManager::Instance()->StartGame(gameName);
}

void HostMiniGamesExtension::configureGame(const std::string& gameName, int difficulty, int rows, int columns,
                                           int autoSolveTimer, const std::string& mobileAssetUrl) {
    if (MiniGame* game = find(gameName)) game->ConfigureGame(difficulty, rows, columns, autoSolveTimer, mobileAssetUrl);
}

void HostMiniGamesExtension::configureUI(const std::string& gameName, const std::string& solveButtonText,
                                         const std::string& topTitleText,
                                         const std::string& finishedPopupHeaderInfoText,
                                         const std::string& finishedPopupHeaderContinueText) {
    if (MiniGame* game = find(gameName))
        game->ConfigureUI(solveButtonText, topTitleText, finishedPopupHeaderInfoText, finishedPopupHeaderContinueText);
}

void HostMiniGamesExtension::configureSkipDialogTexts(const std::string& gameName,
                                                      const std::string& solveGameConfirmPopupText,
                                                      const std::string& solveGameConfirmPopupOkButtonText,
                                                      const std::string& solveGameConfirmPopupCancelButtonText) {
    if (MiniGame* game = find(gameName))
        game->ConfigureSkipDialogTexts(solveGameConfirmPopupText, solveGameConfirmPopupOkButtonText,
                                       solveGameConfirmPopupCancelButtonText);
}

void HostMiniGamesExtension::gameCancelledCallback(const std::string& gameName, const Callback<>& cancelCallback) {
    if (MiniGame* game = find(gameName)) game->OnCancelledCallback.add(cancelCallback);
}

void HostMiniGamesExtension::gameFinishedCallback(const std::string& gameName, const Callback<>& finishCallback) {
    if (MiniGame* game = find(gameName)) game->OnFinishedCallback.add(finishCallback);
}

void HostMiniGamesExtension::gameAutoSolvedCallback(const std::string& gameName, const Callback<>& finishCallback) {
    if (MiniGame* game = find(gameName)) game->OnAutoSolvedCallback.add(finishCallback);
}
