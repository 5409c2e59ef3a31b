/*
 * Declares the test panel together with the switches that other code asks for through IDevConsole.
 * A switch is stored in _flags and read through isOn(), which also demands a tester. The panel
 * itself is a list of entries that lasts as long as the console, and a node that exists only while
 * the panel is open.
 */
#pragma once
#include "engine/node/GNode.h"
#include "host/services/IDevConsole.h"
#include <functional>
#include <vector>

class Core;
class GUIElement;
class MineScreen;

/// The testers' panel: the key "c" or three fingers open it. It lies above everything, and takes all input while it is open.
/// It has no effect for other players.
class DevConsole : public IDevConsole {
public:
    bool getTESTER_ghostwalk() const override { return isOn(GHOST_WALK); }
    bool getTESTER_loca_codes() const override { return isOn(LOCA_CODES); }
    bool getTESTER_speed() const override { return isOn(SPEED); }
    bool getTESTER_golem() const override { return isOn(GOLEM); }
    bool getTESTER_reveal_fog() const override { return isOn(REVEAL_FOG); }
    bool getTESTER_markBeacons() const override { return isOn(MARK_BEACONS); }
    // This setter and the one for the fog also pass the value on to the mine code; the others only
    // store it.
    void setTESTER_ghostwalk(bool value) override;
    void setTESTER_loca_codes(bool value) override { _flags[LOCA_CODES] = value; }
    void setTESTER_speed(bool value) override { _flags[SPEED] = value; }
    void setTESTER_golem(bool value) override { _flags[GOLEM] = value; }
    void setTESTER_reveal_fog(bool value) override;
    void setTESTER_markBeacons(bool value) override { _flags[MARK_BEACONS] = value; }

    void init(Object* session) override;
    void onLocaCodes() override;
    bool pauseSync() override;
    void findTile() override;
    void updateMineRenderer() override;
    bool isActive() const override { return _panel; }
    void switchActive() override;
    bool readInput() override;

private:
    // FLAGS gives the size of _flags, so new switches go before it.
    enum Flag { GHOST_WALK, LOCA_CODES, SPEED, GOLEM, REVEAL_FOG, MARK_BEACONS, FLAGS };
    // The functions that are set decide the kind: press alone makes a button, press with
    // isSelected a switch, enter alone a field.
    struct Entry {
        std::string text;
        std::function<void()> press;
        std::function<bool()> isSelected;                  // of a switch
        std::function<void(const std::string&)> enter;     // of a field
        // Empty while the panel is closed; build() fills them and the position together.
        WeakRef<GUIElement> element, label;
        double x = 0, y = 0;
    };
    static bool isTester();
    // A flag that is set still reads as false when the player is not a tester.
    bool isOn(Flag flag) const { return _flags[flag] && isTester(); }
    void createEntries();
    void build();
    void refresh();
    void click(double x, double y);
    MineScreen* mine() const;                              // null: he isn't in one
    void enterMine(int id);
    void resetLastMine();
    void jumpQuest();
    void changeRegion(int by);
    void login(const std::string& player);

    WeakRef<Core> _core;
    bool _flags[FLAGS] = {}, _syncPaused = false;
    std::vector<Entry> _entries;
    // Null means closed; isActive() goes by this alone.
    Ref<GNode> _panel;
    // _editing is the index of the field being typed into, or -1 for none.
    int _editing = -1, _notch = 0;
    std::string _typed;
};
