/*
 * Holds the testers' switches as flags and hands all that is drawn, tapped or typed to `_script`,
 * which also owns the overlay. Reading a switch goes through `isOn`, which asks `isTester` as
 * well, so a flag that is set still reads as off for other players. The session, the mine, the
 * atlas and the video are handled here rather than in the script.
 */
#pragma once
#include "game/console/HostDevConsoleScript.h"
#include "game/console/MineAtlasViewer.h"
#include "host/services/IDevConsole.h"
#include <vector>

class Core;
class MineScreen;
class MineTile;
class ShowVideoCommand;

/// The testers' console: what each of its buttons does. The key "c", three fingers or the small button open it. It has no
/// effect for other players. `HostDevConsoleScript` is what one sees of it.
///
/// A feature that testers shall reach adds a button in `initButtons`.
class HostDevConsole : public IDevConsole {
public:
    bool getTESTER_ghostwalk() const override { return isOn(GHOST_WALK); }
    bool getTESTER_loca_codes() const override { return isOn(LOCA_CODES); }
    bool getTESTER_speed() const override { return isOn(SPEED); }
    bool getTESTER_golem() const override { return isOn(GOLEM); }
    bool getTESTER_reveal_fog() const override { return isOn(REVEAL_FOG); }
    bool getTESTER_markBeacons() const override { return isOn(MARK_BEACONS); }
    // The argument is ignored: `flip` gets only the flag, so passing false is no request for off.
    // The setters of SPEED and GOLEM differ, they store the value they are given.
    void setTESTER_ghostwalk(bool) override { flip(GHOST_WALK); }
    void setTESTER_loca_codes(bool) override { flip(LOCA_CODES); }
    void setTESTER_speed(bool value) override { _flags[SPEED] = value; }
    void setTESTER_golem(bool value) override { _flags[GOLEM] = value; }
    void setTESTER_reveal_fog(bool) override { flip(REVEAL_FOG); }
    void setTESTER_markBeacons(bool) override { flip(MARK_BEACONS); }

    void init(Object* session) override;
    void onChange() override;
    void onLocaCodes() override;
    void onShowVideo() override;
    void showConsole() override;
    bool pauseSync() override;
    void nextZoomSize() override;
    void findTile() override;
    void updateMineRenderer() override;
    GTexture* getBeaconMarker(Object* p_tile) override;
    // The script shows the figures and also marks its "FPS" button as on, so call this rather than
    // the overlay alone.
    void showStats() override { _script->ShowStats(); }
    void hideStats() override { _script->HideStats(); }
    bool isActive() const override { return _script->isActive(); }
    void switchActive() override;
    bool readInput() override { return _script->readInput(); }
    void setButtonActive(bool value) override { _script->getOverlay().setButtonActive(value); }
    // The position is in pixels; the overlay converts it to its own units. For other players the
    // answer is false wherever they tap.
    bool isOnButton(double x, double y) const override { return isTester() && _script->getOverlay().isOnButton(x, y); }
    void update(double seconds) override;

protected:
    void onDispose() override;

private:
    // FLAGS stays last: its value, 6, is the length of `_flags`. A new switch goes before it.
    enum Flag { GHOST_WALK, LOCA_CODES, SPEED, GOLEM, REVEAL_FOG, MARK_BEACONS, FLAGS };
    static bool isTester();
    bool isPlaying() const; // the game has its first screen
    bool isOn(Flag flag) const { return _flags[flag] && isTester(); }
    void flip(Flag flag);
    std::vector<HostDevConsoleElement> initButtons();
    MineScreen* mine() const; // null: he isn't in one
    void digAll();
    void enterMine(int id);
    void testSpecificMine(int id);
    void showTestMines();
    void testMines(const std::string& id);
    void resetLastMine();
    void spamMemory();
    void jumpQuest();
    void changeRegion(int by);
    void changeTime(int hours);
    void showABTests();
    void dontInitOfferWall();
    void switchMineAtlas();
    void showPopupsAgain();
    void testNotch();
    void toggleMineTilePosition();
    void writeTilePosition(MineTile* tile);
    void doFakeLogin(const std::string& player);
    void doFakeLogout();

    Ref<HostDevConsoleScript> _script = make<HostDevConsoleScript>();
    WeakRef<Core> _core;
    Ref<MineAtlasViewer> _mineAtlasElement;
    Ref<ShowVideoCommand> _video; // until it has ended
    // The empty braces start each flag at false.
    bool _flags[FLAGS] = {}, _syncPaused = false, _isBuilt = false;
    int _testNotch = 0, _zoomIndex = 0;
};
