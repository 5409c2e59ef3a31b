#pragma once
#include "base/Object.h"
#include <string>

class GTexture;

/// The testers' panel with its cheats. Every cheat reads false for anybody else.
class IDevConsole : public Object {
public:
    virtual bool getTESTER_ghostwalk() const = 0; // walks through rock
    virtual bool getTESTER_loca_codes() const = 0; // shows keys in place of texts
    virtual bool getTESTER_speed() const = 0; // a fast hero
    virtual bool getTESTER_golem() const = 0;
    virtual bool getTESTER_reveal_fog() const = 0;
    virtual bool getTESTER_markBeacons() const = 0;
    virtual void setTESTER_ghostwalk(bool value) = 0;
    virtual void setTESTER_loca_codes(bool value) = 0;
    virtual void setTESTER_speed(bool value) = 0;
    virtual void setTESTER_golem(bool value) = 0;
    virtual void setTESTER_reveal_fog(bool value) = 0;
    virtual void setTESTER_markBeacons(bool value) = 0;

    virtual void init(Object* core) {} // with each new core
    virtual void initLargeConsole(Object* core) { init(core); }
    virtual void onChange() {}
    virtual void onLocaCodes() {}
    virtual void onShowVideo() {}
    virtual void showConsole() {}
    virtual bool pauseSync() { return false; }
    virtual void nextZoomSize() {}
    virtual void findTile() {}
    virtual void updateMineRenderer() {}
    virtual GTexture* getBeaconMarker(Object* p_tile) { return nullptr; }
    virtual void showStats() {}
    virtual void hideStats() {}

    // The host
    virtual bool isActive() const { return false; } // open: taps are not the game's
    virtual void switchActive() {}
    virtual bool readInput() { return false; } // each frame while it is open; true: the keys were its own
    virtual void setButtonActive(bool value) {} // the small button that opens it
    virtual bool isOnButton(double x, double y) const { return false; } // pixels: a touch there is not the game's
    virtual void update(double seconds) {} // each frame
    int getTimeOffset() const { return timeOffset; } // hours that testers add to the server's clock

protected:
    int timeOffset = 0;
};

/// A console without effect. Its flags keep what they are given.
class DummyDevConsole : public IDevConsole {
public:
    bool getTESTER_ghostwalk() const override { return _flags[0]; }
    bool getTESTER_loca_codes() const override { return _flags[1]; }
    bool getTESTER_speed() const override { return _flags[2]; }
    bool getTESTER_golem() const override { return _flags[3]; }
    bool getTESTER_reveal_fog() const override { return _flags[4]; }
    bool getTESTER_markBeacons() const override { return _flags[5]; }
    void setTESTER_ghostwalk(bool value) override { _flags[0] = value; }
    void setTESTER_loca_codes(bool value) override { _flags[1] = value; }
    void setTESTER_speed(bool value) override { _flags[2] = value; }
    void setTESTER_golem(bool value) override { _flags[3] = value; }
    void setTESTER_reveal_fog(bool value) override { _flags[4] = value; }
    void setTESTER_markBeacons(bool value) override { _flags[5] = value; }

private:
    bool _flags[6] = {};
};

class DevConsoleFactory {
public:
    static IDevConsole* getDevConsole(); // one without effect when none was set
    static void setDevConsole(Ref<IDevConsole> console);
};
