#pragma once
#include "base/Dynamic.h"
#include "engine/GCallback.h"
#include "engine/components/GComponent.h"
#include "game/backend/records/ScreenOptions.h"
#include <string>
#include <vector>

class AbstractScreen;
class Class;
class Core;
class GTweenStep;
class GUIElement;

/// Owns all screens and changes from one to the other: it locks the input, covers the change with a loading popup where
/// it takes time, hides the old screen and shows the new one once that is ready. It remembers the way back.
///
/// Some screens stand for a place (camp, mine, map ..). What opens over a place leaves it as it is, so that the way back
/// is immediate; a place that is asked for something else than it shows begins anew. Once the player is in another place,
/// nothing waits below any more. Features ask the core, which forwards to here.
class ScreenManager : public GComponent {
public:
    void setup(Core* core); // makes all screens
    AbstractScreen* getScreen(const std::string& id) const; // null: no such id

    /// Asked again during a change, the newest request replaces the screen that is coming.
    void showScreen(std::string screenId, const Dynamic& screenData, const ScreenOptions& options = {});
    /// Hides the active screen and shows it again with the same data.
    void resetActiveScreen();

    std::string getActiveScreen() const; // "" before the first
    std::string getShowingScreen() const; // the one that is coming, or came last
    const Dynamic& getShowingData() const { return _showingScreen.data; } // what it is told
    AbstractScreen* getActiveScreenComponent() const { return _activeScreen.screen; }
    AbstractScreen* getPreviousMainScreen() const { return _prevMainScreen; }

    // The way back
    bool back(bool loading = true); // false: there is none
    bool isBackPossible() const { return _screenStack.size() > 1; }
    std::string getPreviousScreenId() const;
    bool hasCampUpperInScreenStack() const;
    void removeFromScreenStack(const std::string& screenId);

    void update(double delta);
    bool onSystemBackButton();
    void onError();
    void hideAllTextInputs();
    void restoreTextInputs();
    void hideScreenDuringVideo(AbstractScreen* screen = nullptr); // the active one; it comes back when the film ends
    void showScreenAfterVideo();

    // For the menus and whoever follows the player's way
    GCallback1<const std::string&> onShowScreen; // a change begins
    GCallback1<AbstractScreen*> onScreenChanged; // it has ended

    // Where rewards fly to
    GUIElement* getDecalTargetElement(const std::string& type, int id, bool allowBottomMenuTargets = true) const;
    void onEndDecal(GUIElement* target);
    void setBottomMenu(GUIElement* bottomMenu);

protected:
    virtual const Class* findScreenClass(const std::string& name) const; // null: a notice stands in for it
    void onDispose() override;

private:
    struct ScreenData {
        WeakRef<AbstractScreen> screen;
        Dynamic data;
    };
    /// How far a change has come: the new screen waits until the way is free, or is being shown.
    enum class Phase { STILL, COMING, SHOWING };
    bool isSwitchWithoutAtlasLoading() const;
    bool beginsAnew() const;
    bool isLeftShown() const;
    bool isWanted(AbstractScreen* screen) const;
    void startSwitch();
    void loading_shown();
    void switchScreen();
    void endWaiting(const AbstractScreen* place);
    void showTarget();
    void switchScreenWithoutAtlasLoading();
    void switchedWithoutAtlasLoading(AbstractScreen* screen);
    void screenShow_handler(AbstractScreen* screen);
    void switchScreenEnd();
    void finish();
    void activateShowingScreen();
    void giveUp();
    static void moveToFront(AbstractScreen* screen);

    WeakRef<Core> _core;
    std::vector<WeakRef<AbstractScreen>> _screens;
    ScreenData _showingScreen, _activeScreen;
    std::vector<ScreenData> _screenStack; // the oldest first; its last is the active one
    WeakRef<AbstractScreen> _prevMainScreen, _currentMainScreen;
    Phase _phase = Phase::STILL;
    ScreenOptions _wanted; // by the newest request
    bool _isCovered = false, _hasGivenUp = false;
    WeakRef<GTweenStep> _watchdog;
    WeakRef<GUIElement> _bottomMenu;
};
