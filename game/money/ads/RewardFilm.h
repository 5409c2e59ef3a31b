#pragma once
#include "game/backend/IVideoRewardsManager.h"
#include "game/backend/records/ItemDef.h"
#include <optional>
#include <string>
#include <vector>

class Core;
class Debt;
class ShowVideoCommand;

/// A rewarded film at one place of the game.
struct Film {
    std::string placement; // one of VideoRewardsConstants
    Dynamic trackingData; // quest_id, location_id, achievement_id, daily_task_id or tower_id
    std::optional<VideoRewardGeneratedId> id; // that it redeems; none: `pay` makes it
    /// Credits the reward and tells the server. It holds values only: the session may be another one by then.
    Callback<Core&> pay;
    Callback<> seen; // it has paid. Bound to whoever offered it, who shows that, if he is still there
    Callback<> ended; // it is over, and may yet pay
    bool canRepeat = true; // whoever offered it offers it again when none came
};

/// Shows a film, and pays for it when the network tells that it was seen: at its end, or long after that. Whoever offers one
/// says what it pays, and needs to know nothing of popups that close meanwhile, or of a session that ends:
///
///     if (RewardFilm::canWatch(*_core, PLACEMENT)) RewardFilm::watch(*_core, {PLACEMENT, tracking, id, pay, seen, ended});
class RewardFilm : public Object {
public:
    static bool canWatch(const Core& core, const std::string& placement);
    /// One is to come there, plays, or is closed and may pay at any moment.
    static bool isRunning(const std::string& placement);
    static bool isPlaying(const std::string& placement); // .. but isn't closed yet: later he need not wait for it
    static void watch(Core& core, const Film& film);
    /// The network tells of one that was shown at that place. False: it was an earlier one than the last.
    static bool wasSeen(Core& core, const std::string& placement);
    static void wasLeft(); // the last one, before its end
    static void countAsSeen(Core& core); // the last one, though no network tells so
    /// For `pay`: a popup owes more now. What it has paid before, or in another session, comes at once.
    static void raise(Core& core, Debt& debt, const std::vector<ItemDef>& rewards);

    RewardFilm(Core& core, const Film& film);

private:
    bool isOn() const { return _core && !_hasEnded; }
    void start();
    void end();
    static void pay(Core& core, const Ref<RewardFilm>& film);
    static inline WeakRef<RewardFilm> _last; // only one is shown at a time
    static inline std::vector<Ref<RewardFilm>> _unpaid; // whether they were seen isn't known, or not yet
    WeakRef<Core> _core;
    std::string _player;
    Film _film;
    Ref<ShowVideoCommand> _command;
    bool _hasEnded = false, _wasLeft = false;
};
