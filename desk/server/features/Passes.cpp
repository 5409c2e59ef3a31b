/*
 * Turns what a player reached in a pass but didn't claim into leftovers once the pass is over.
 * There are two ways in: payWhatIsLeft, the feature's `ended` hook, goes by the clock, and
 * Passes::change compares a new report with the stored one, so it has to run while
 * player.part("events") still holds the old passes. Both pay through payEventPass and
 * payStoryPass, which set TELL in the player's state; the profile hook turns that flag into one
 * popup.
 */
#include "desk/server/features/Passes.h"
#include "desk/server/Cashier.h"
#include "desk/server/Leftovers.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include <algorithm>
#include <cmath>

namespace {

// In seconds. sale_end is counted in days, so it is multiplied by this before it is added to a
// time.
constexpr double DAY = 86400;
constexpr const char* TELL = "pass_leftovers"; // something of his passes has come by mail

/// Towers, and events that were bought, keep theirs while the shop is open.
Seasons::Span findPassEvent(Player& player, int pass) {
    Seasons::Span span = Seasons::findEvent("eventpass_id", pass);
    // From here on, premium events take their end from the player's own record, the others from
    // the season.
    bool isBought = Tables::getInt("events", span.id, "premium") > 0;
    if (!isBought)
        return Tables::getInt("events", span.id, "tower_id") ? Seasons::findEvent("eventpass_id", pass, true) : span;
    // The end moves to sale_end days after he finished the event: finished at 1766000000 with a
    // sale_end of 2 gives 1766172800. Without an entry of his the end from findEvent stays.
    for (const Dynamic& entry : player.part("events")["events"].items())
        if (const Dynamic event = entry["event"]; event["def_id"].toInt() == span.id)
            span.end = event["finished"].toDouble() + Tables::getInt("events", span.id, "sale_end") * DAY;
    // Worked out again because the end may just have moved; the value from findEvent belongs to
    // the old one.
    span.isRunning = ServerClock::utcSeconds() < span.end;
    return span;
}

void payEventPass(Player& player, Leftovers& left, const Dynamic& pass, int event) {
    Leftovers::Rewards& rewards = left.of(Leftovers::PASS, event);
    bool isBought = pass["eventpass_premium"].toInt() == 1;
    // This name goes only with the free rewards of a bought pass; premium rewards, and passes that
    // weren't bought, get nullptr.
    const char* film = !isBought ? nullptr : Tables::getInt("events", event, "tower_id") ? "tower_pass" : "event_pass";
    Leftovers::forReached(
        "eventpasss_levels", Tables::getList("eventpasss", pass["eventpass_id"].toInt(), "levels"), "xp_req",
        pass["eventpass_xp"].toInt(), [&](int level, int times) {
            // The lists of claimed rewards hold this number within the pass, not the id of the
            // table's row that forReached hands over.
            int number = Tables::getInt("eventpasss_levels", level, "level_id");
            for (int row : Tables::getList("eventpasss_levels", level, "rewards")) {
                bool isPremium = Tables::getInt("eventpasss_levels_rewards", row, "premium") == 1;
                // Free and premium claims are counted apart. A level reached 3 times and claimed
                // once in its track leaves 2 of each reward in that track.
                int taken =
                    Leftovers::count(pass[isPremium ? "eventpass_rewards_premium" : "eventpass_rewards"], number);
                if (isBought || !isPremium)
                    rewards.add("eventpasss_levels_rewards", row, times - taken, isPremium ? nullptr : film);
            }
        });
    // Set only when something is owed, so that no popup comes for a pass that was claimed in full.
    if (rewards.getList().size()) player.state.set(TELL, true);
}

void payStoryPass(Player& player, Leftovers& left, const Dynamic& pass) {
    const int region = pass["region_id"].toInt();
    Leftovers::Rewards& rewards = left.of(Leftovers::PASS, 0, region);
    std::vector<Dynamic> held = pass["rows"].items();
    // Gives a null Dynamic for a row that he doesn't hold; the test for a bought pass below relies
    // on that.
    auto find = [&](int row) {
        auto own =
            std::ranges::find_if(held, [row](const Dynamic& one) { return one["game_pass_row_id"].toInt() == row; });
        return own == held.end() ? Dynamic() : *own;
    };
    std::vector<int> rows = Tables::getList("game_passs", pass["id"].toInt(), "rows");
    // The story pass has no mark of its own for a purchase: it counts as bought when he holds at
    // least one of its premium rows.
    bool isBought = std::ranges::any_of(
        rows, [&](int row) { return Tables::getInt("game_passs_rows", row, "premium") == 1 && !find(row).isNull(); });
    for (int row : rows) {
        bool isPremium = Tables::getInt("game_passs_rows", row, "premium") == 1;
        if (isPremium && !isBought) continue;
        std::vector<int> levels = Tables::getList("game_passs_rows", row, "milestones");
        // Milestones with region 0 count everywhere, those of another region must not be paid. In
        // region 2, milestones of 0 and 2 stay and one of 3 goes.
        std::erase_if(levels, [&](int level) {
            int own = Tables::getInt("game_passs_rows_milestones", level, "region_id");
            return own && own != region;
        });
        Leftovers::forReached("game_passs_rows_milestones", levels, "progress_requirement", pass["progress"].toInt(),
                              [&](int level, int times) {
                                  // Claims are kept by the milestone's row id here, unlike in
                                  // event passes, which keep level numbers.
                                  int due = times - Leftovers::count(find(row)["claimed_rewards"], level);
                                  for (int reward : Tables::getList("game_passs_rows_milestones", level, "rewards"))
                                      rewards.add("game_passs_rows_milestones_rewards", reward, due,
                                                  isBought && !isPremium ? "game_pass" : nullptr);
                              });
    }
    if (rewards.getList().size()) player.state.set(TELL, true);
}

/// `isGone` says which of those that had been reported.
template<class IsGone> void payEventPasses(Player& player, Leftovers& left, const IsGone& isGone) {
    // Passes that are paid drop out of the stored list and the others are put back, so a second
    // run can't pay them again.
    Dynamic known = player.part("events"), kept = Dynamic::array();
    for (const Dynamic& pass : known["event_pass"].items()) {
        Seasons::Span span = findPassEvent(player, pass["eventpass_id"].toInt());
        if (isGone(pass, span)) payEventPass(player, left, pass, span.id);
        else kept.push(pass);
    }
    // A player who never had event passes doesn't get an empty list.
    if (known.has("event_pass")) known.set("event_pass", kept);
}

void payWhatIsLeft(Player& player, Leftovers& left) {
    // A bought event whose own time is still running is kept, even when the season says that it is
    // over.
    payEventPasses(player, left, [&player](const Dynamic&, const Seasons::Span& span) {
        return Seasons::isOver(player, span) && !(span.isRunning && Tables::getInt("events", span.id, "premium"));
    });
    Dynamic known = player.part("events"), story = known["game_pass"];
    if (!story.isObject() || !Seasons::isOver(player, Seasons::findStoryPass(story["id"].toInt()))) return;
    // An empty array fails the isObject test above, so the next run doesn't pay again. `story`
    // still holds the old pass for the payment that follows.
    known.set("game_pass", Dynamic::array());
    payStoryPass(player, left, story);
}

} // namespace

void Passes::change(Player& player, const Dynamic& state) {
    Cashier::markPasses(player);
    Leftovers left(player);
    // Both must be true for a payment: the pass is missing from the report, and its time is up.
    // One that is missing while it still runs stays stored.
    payEventPasses(player, left, [&](const Dynamic& pass, const Seasons::Span& span) {
        for (const Dynamic& still : state["event_pass"].items())
            if (still["eventpass_id"].toInt() == pass["eventpass_id"].toInt()) return false;
        return !span.isRunning;
    });
    const Dynamic story = player.part("events")["game_pass"], next = state["game_pass"];
    bool isAnother = story.isObject() && story["id"].toInt() != next["id"].toInt();
    Seasons::Span span;
    if (isAnother) span = Seasons::findStoryPass(story["id"].toInt());
    constexpr double AHEAD = 2; // seconds: the game's clock may say so first
    // With an end of 1000 and a clock of 998.4, floor gives 998 and the difference 2, so it is
    // paid already; at 997.9 the difference is 3 and it waits.
    if (isAnother && (!span.isRunning || span.end - std::floor(ServerClock::utcSeconds()) <= AHEAD))
        payStoryPass(player, left, story);
    // Sent once, after both kinds of passes have added their rewards.
    left.send();
}

double Passes::getEnd(const std::string& reference) {
    // This has to come first: substr(1) throws on an empty string.
    if (reference.empty()) return 0;
    int id = Dynamic(reference.substr(1)).toInt();
    Seasons::Span span;
    if (reference[0] == 'E') span = Seasons::findEvent("eventpass_id", id);
    // A story pass is found through its rows: "H7" looks for the pass that lists row 7. For other
    // letters the list is empty and the loop does nothing.
    for (int pass : reference[0] == 'H' ? Tables::getIds("game_passs") : std::vector<int>())
        if (std::ranges::count(Tables::getList("game_passs", pass, "rows"), id)) span = Seasons::findStoryPass(pass);
    return span.isRunning ? span.end : 0;
}

/// The game says so, in one session.
static const ServerFeature passes({
    .profile =
        [](Player& player, Dynamic& profile) {
            // The flag goes as soon as it is read, so the next profile is without the popup.
            if (!player.state[TELL].toBool()) return;
            player.state.remove(TELL);
            profile.set("eventpass_unclaimed_popup", 1);
        },
    .ended = payWhatIsLeft,
});
