#pragma once
#include "engine/geom/GRectangle.h"
#include "host/services/IAudioDevice.h"
#include "host/services/IMiniGamesExtension.h"
#include <map>
#include <vector>

class GCameraController;
class GNode;
class MiniGame;

/// The place where puzzles are played. While one is, the game's cameras are off and its root component stands still, so
/// this has the screen, the pointer and the back key to itself.
class MiniGamesManager : public Object {
public:
    static MiniGamesManager* Instance(); // null before the host has made it
    MiniGamesManager();

    /// Null, and a warning, when there is no such game.
    MiniGame* GetGameByName(const std::string& gameName) const;
    void StartGame(const std::string& gameName);
    void SetMurroCameraEnabled(bool enabled);
    void finished(MiniGame& game); // the game is back on
    void update(double seconds);
    void playSound(const std::string& name); // of the shipped ones that it has loaded

protected:
    void onDispose() override;

private:
    void updateGame();
    void followWindow();
    void cameBack(bool isBack);
    void fit();

    std::vector<Ref<MiniGame>> miniGames;
    WeakRef<MiniGame> _playing;
    std::vector<WeakRef<GNode>> _gamesCameras; // that were on
    Ref<GNode> _table;
    WeakRef<GCameraController> _camera;
    GRectangle _seen, _fitted; // what the game was fitted to: the screen, and what no notch covers
    double _seconds = 0;
    std::map<std::string, Ref<IAudioClip>> _sounds;
    std::vector<Ref<IAudioSource>> _sources;
};

/// Hands the game's wishes to that place.
class HostMiniGamesExtension : public IMiniGamesExtension {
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
    void gameCancelledCallback(const std::string& gameName, const Callback<>& cancelCallback) override;
    void gameFinishedCallback(const std::string& gameName, const Callback<>& finishCallback) override;
    void gameAutoSolvedCallback(const std::string& gameName, const Callback<>& finishCallback) override;
};
