#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "host/services/IMiniGamesExtension.h"

void DummyMiniGamesExtension::startGame(const std::string& gameName) {
    MurroError::info("dummy mini games started: " + gameName);
}

void DummyMiniGamesExtension::configureGame(const std::string& gameName, int difficulty, int rows, int columns,
                                            int autoSolveTimer, const std::string& mobileAssetUrl) {
    MurroError::info("configuring mini game " +
                     join({gameName, formatNumber(difficulty), formatNumber(rows), formatNumber(columns),
                           formatNumber(autoSolveTimer), mobileAssetUrl},
                          " | "));
}

void DummyMiniGamesExtension::configureUI(const std::string& gameName, const std::string& solveButtonText,
                                          const std::string& topTitleText,
                                          const std::string& finishedPopupHeaderInfoText,
                                          const std::string& finishedPopupHeaderContinueText) {
    MurroError::info("configuring mini game UI " + join({gameName, solveButtonText, topTitleText,
                                                         finishedPopupHeaderInfoText, finishedPopupHeaderContinueText},
                                                        " | "));
}

void DummyMiniGamesExtension::configureSkipDialogTexts(const std::string&, const std::string& solveGameConfirmPopupText,
                                                       const std::string& solveGameConfirmPopupOkButtonText,
                                                       const std::string& solveGameConfirmPopupCancelButtonText) {
    MurroError::info(
        "configuring skip mini game dialog " +
        join({solveGameConfirmPopupText, solveGameConfirmPopupOkButtonText, solveGameConfirmPopupCancelButtonText},
             " | "));
}

void DummyMiniGamesExtension::gameCancelledCallback(const std::string&, const Callback<>&) {
    MurroError::info("dummy game cancelled callback ran");
}
void DummyMiniGamesExtension::gameFinishedCallback(const std::string&, const Callback<>&) {
    MurroError::info("dummy game finished callback ran");
}
void DummyMiniGamesExtension::gameAutoSolvedCallback(const std::string&, const Callback<>&) {
    MurroError::info("dummy game auto solved callback ran");
}
