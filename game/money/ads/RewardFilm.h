#pragma once
#include "game/backend/IVideoRewardsManager.h"
#include <optional>
#include <string>

class Core;
class ShowVideoCommand;
class VideoRewardsManager;

/// A rewarded film at one place of the game.
struct Film {
    std::string placement; // one of VideoRewardsConstants
    Dynamic trackingData; // quest_id, location_id, achievement_id, daily_task_id or tower_id
    std::optional<VideoRewardGeneratedId> id; // that it redeems; none: `pay` makes it
    Callback<> pay; // bound to the core: credits the reward and tells the server
    Callback<bool> ended; // was it seen? Bound to whoever offered it, who may be gone
    bool canRepeat = true; // whoever offered it offers it again when none came
};

/// Shows a film and pays for it at its end. It holds itself while it runs: nothing that closes meanwhile ends it.
///
///     if (RewardFilm::canWatch(*_core, PLACEMENT)) RewardFilm::watch(*_core, {PLACEMENT, tracking, id, pay, ended});
class RewardFilm : public Object {
public:
    static bool canWatch(const Core& core, const std::string& placement);
    static bool isRunning(const std::string& placement);
    static void watch(Core& core, const Film& film);

    RewardFilm(Core& core, const Film& film) : _core(&core), _film(film) {}

private:
    void start();
    void listen();
    void stateChanged();
    void settle();
    static inline WeakRef<RewardFilm> _last; // only one is shown at a time
    WeakRef<Core> _core;
    Film _film;
    Ref<ShowVideoCommand> _command;
    bool _hasStarted = false, _hasEnded = false, _isPaid = false;
};
