#pragma once
#include "base/Dynamic.h"
#include "client/signals/EventSignal.h"
#include "engine/geom/GPoint.h"
#include "engine/tween/RunningTween.h"
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

/// One step of a beacon's script.
struct BeaconActionInstance {
    std::string layer; // what it does
    std::vector<std::pair<int, int>> tiles; // row, column
    std::vector<std::string> values;
    bool is_last_focus = false; // the camera goes back after it
    bool isFocus() const { return layer == "focus" || layer == "force_focus" || layer == "instant_focus"; }
};

/// A script that runs: step after step, with waits between them. Changes of tiles are gathered until the next wait.
class BeaconActionsManager : public Object {
public:
    bool init(const Dynamic& actions); // true: it has a wait
    event::Signal2<BeaconActionsManager&, const BeaconActionInstance&> onActionExecute;
    event::Signal1<BeaconActionsManager&> onFlushChangingTiles, onActionsFinished;
    void start(bool ignoreDelay = false); // `ignoreDelay`: to its end, now
    bool hasFocusOrFoceFocus() const;

    struct Change {
        std::optional<int> id, subtype, status;
    };
    std::map<int, Change> changingTiles; // by the tile's index
    GPoint startPosition; // where the camera was, in tiles

protected:
    void onDispose() override;

private:
    void processAll();
    double getWait(const BeaconActionInstance& action) const;
    std::deque<BeaconActionInstance> _actions;
    RunningTween _timer;
    bool _ignoreDelay = false;
};
