#pragma once
#include "engine/GCallback.h"
#include "engine/geom/GPoint.h"
#include "game/screens/AbstractScreen.h"
#include <vector>

class Button;
class GUITileFinderButtonElement;
class MineLoader;
class MineRenderer;
class MineTile;
struct QuestChange;

/// The screen on which the player digs. It loads a floor, has it drawn, and leads to the next one or out of the mine.
/// Shown with the data "mineId".
class MineScreen : public AbstractScreen {
public:
    int getMineId() const; // the location's; -1: none yet
    MineLoader* getMineLoader() const { return _mineLoader; }
    MineRenderer* getMineRenderer() const { return _mineRenderer; }
    GCallback1<int> onMineEnter; // a floor of that location stands
    void exitMine(); // to where it belongs
    void reportHero(); // the server hears where he stands as he leaves
    void mineRefresh_handler(); // it was renewed: loads it again
    void clearDiggingQueue();
    std::string getTopTitle() const override;
    HintTarget getHintTarget(const TutorialAction& action) override;
    void _TESTER_digAllFullTiles();

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void initBeforeFirstShow_custom() override;
    void showStart() override;
    void showEnd() override;
    void fitScreen() override;
    void hideStart() override;
    void update_protected(double delta) override;
    bool handleSystemBackButton() override;
    void onDispose() override;

private:
    void load();
    void mineLoadedHandler();
    void floorDrawn();
    void uncoverHero();
    void exitMine_handler(int exitId, const std::string& direction);
    void rebuild(const Callback<>& build); // behind the curtain: another floor, or this one anew
    void mineFinished_handler();
    void questChanged(const QuestChange& change);
    void tellClosed();
    void refreshMurroSkin();
    void showTileCount();
    void invalidateStoryPassElement();
    void openStoryPass();
    void updateTilesToDig();
    void invalidateTileFinderElement();
    void finderTapped();

    // Testers' tools (MineScreenTester.cpp)
    void _TESTER_startMassDig();
    void _TESTER_onDelayedDigAll(double delay);
    MineTile* _TESTER_smartFindTile(); // one that the hero gets to
    void _TESTER_dismissMassDig();
    static bool _TESTER_isMassDigActive();
    static void _TESTER_setMassDigActive(bool value);
    std::vector<WeakRef<MineTile>> _TESTER_massDigVector;

    Ref<MineLoader> _mineLoader;
    WeakRef<MineRenderer> _mineRenderer;
    Ref<GUIElement> _tileCount;
    WeakRef<GUITileFinderButtonElement> _finder; // none: he doesn't own it, or it is of no use here
    Ref<Button> _finderButton;
    // since he came: the next ones may be announced by advertising
    bool _wasFloorShown = false, _wasToldClosed = false;
    GPoint _window; // that the hero was last seen in
    bool _loads = false; // it is being shown, and not sent away at once
};
