#pragma once
#include "base/Callback.h"
#include <string>

/// Puzzles that are played in a scene of their own.
class IMiniGamesExtension : public Object {
public:
    virtual void startGame(const std::string& gameName) = 0;
    // Four whole numbers stand side by side, so a swapped pair still compiles; keep to the order
    // difficulty, rows, columns, timer.
    virtual void configureGame(const std::string& gameName, int difficulty, int rows, int columns, int autoSolveTimer,
                               const std::string& mobileAssetUrl) = 0;
    // All arguments are texts of the same type, so only their order tells the button, the title
    // and the two popup texts apart.
    virtual void configureUI(const std::string& gameName, const std::string& solveButtonText,
                             const std::string& topTitleText, const std::string& finishedPopupHeaderInfoText,
                             const std::string& finishedPopupHeaderContinueText) = 0;
    virtual void configureSkipDialogTexts(const std::string& gameName, const std::string& solveGameConfirmPopupText,
                                          const std::string& solveGameConfirmPopupOkButtonText,
                                          const std::string& solveGameConfirmPopupCancelButtonText) = 0;
    // Despite their names, this method and the next two don't report an outcome: they take the
    // callback that belongs to it. Cancelling, finishing and automatic solving are registered
    // separately, so the game can treat them differently.
    virtual void gameCancelledCallback(const std::string& gameName, const Callback<>& cancelCallback) = 0;
    virtual void gameFinishedCallback(const std::string& gameName, const Callback<>& finishCallback) = 0;
    virtual void gameAutoSolvedCallback(const std::string& gameName, const Callback<>& finishCallback) = 0;
};

/// Writes down what it was asked; its callbacks never come.
class DummyMiniGamesExtension : public IMiniGamesExtension {
public:
    void startGame(const std::string& gameName) override;
    void configureGame(const std::string& gameName, int difficulty, int rows, int columns, int autoSolveTimer,
                       const std::string& mobileAssetUrl) override;
    void configureUI(const std::string& gameName, const std::string& solveButtonText, const std::string& topTitleText,
                     const std::string& finishedPopupHeaderInfoText,
                     const std::string& finishedPopupHeaderContinueText) override;
    void configureSkipDialogTexts(const std::string& gameName, const std::string& solveGameConfirmPopupText,
                                  const std::string& solveGameConfirmPopupOkButtonText,
                                  const std::string& solveGameConfirmPopupCancelButtonText) override;
    // A flow that continues only from one of these three callbacks stops at this class.
    void gameCancelledCallback(const std::string& gameName, const Callback<>& cancelCallback) override;
    void gameFinishedCallback(const std::string& gameName, const Callback<>& finishCallback) override;
    void gameAutoSolvedCallback(const std::string& gameName, const Callback<>& finishCallback) override;
};
