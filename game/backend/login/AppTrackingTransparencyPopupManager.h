#pragma once
#include "base/Dynamic.h"
#include "game/managers/GameManagerInstance.h"
#include <vector>

class IdfaPopupLoaderCSV;

/// What is remembered of the question whether the player may be tracked.
class AppTrackingTransparencyState {
public:
    static bool isAlreadyAuthorizatitonSuccess();
    static void setAuthorizatitonSuccess();
    static bool isAlreadyAuthorizatitonFailed();
    static void setAuthorizatitonFailed();
    static bool hasDelayPassed(int now, int delay);
    static void saveInGameDialogDisplayed(int now); // a question has been answered
};

/// Chooses when the system asks whether the game may track its player: around videos, for a share of the players, and
/// perhaps after a question of our own. Videos wait for the answer.
class AppTrackingTransparencyPopupManager : public GameManagerInstance {
public:
    /// Opens the game's own question; its data: "callbackConfirm", "callbackCancel". False: there is no popup manager.
    using Opener = bool (*)(const Dynamic& data, bool alwaysOnTop);
    void init(IdfaPopupLoaderCSV* loader, int (*getLevel)(), Opener openPopup);
    void displayPreVideo(const Callback<>& callback);
    void displayPostVideo();
    bool displayPreInterstitial(const Callback<>& callback); // whether it waits for an answer

    int getIdfaPopupDefId(); // the player's row; 0: never asked
    bool isFreeToDisplayByDefault();
    bool isFreeToDisplay(bool beforeVideo);

protected:
    void dispose_protected() override;

private:
    int getDelay();
    void displayPopup(bool alwaysOnTop, const Callback<>& callback);
    void addDisplayPopupCallback(const Callback<>& callback);
    void executeDisplayPopupCallbacks();
    void displayNativeDialog();
    void handleNativeDialogResult(bool success);
    void handlePopupCancel();

    WeakRef<IdfaPopupLoaderCSV> _loader;
    int (*_getLevel)() = nullptr;
    Opener _openPopup = nullptr;
    bool _enabled = false;
    int _idfaPopupDefId = -1; // not chosen yet
    std::vector<Callback<>> _displayPopupCallbacks;
};
