#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include <cmath>

// Films that were watched for a reward. What each pays the game reports with his goods; here they are counted, for each
// place that offers them: today's, and those towards a chest.

namespace {

// films that fill the one of the lucky cards, as in the table
constexpr int CHEST = 5;

/// "123_lucky_cards_1700000000", "123_finish_quest_Q12_1700000000": the place is the part in small letters.
std::string findPlacement(const Player& player, const std::string& rewardId) {
    std::string rest = rewardId.starts_with(player.id + "_") ? rewardId.substr(player.id.size() + 1) : rewardId;
    size_t end = rest.find_first_not_of("abcdefghijklmnopqrstuvwxyz_");
    return rest.substr(0, end == std::string::npos || !end ? end : end - 1);
}

Dynamic count(Player& player, const std::string& placement) {
    Dynamic films = player.part("videos");
    if (!films.has(placement))
        films.set(placement,
                  Dynamic::object({{"type", placement}, {"counter", 0}, {"stack_counter", 0}, {"watched_at", 0}}));
    Dynamic film = films[placement];
    double now = std::floor(ServerClock::utcSeconds()), today = std::floor(now / 86400) * 86400;
    if (film["watched_at"].toDouble() < today) film.set("counter", 0).set("watched_at", now);
    return film;
}

void watched(Player& player, const std::string& placement, Dynamic& result) {
    Dynamic film = count(player, placement);
    film.set("counter", film["counter"].toInt() + 1).set("stack_counter", film["stack_counter"].toInt() + 1);
    for (const std::string& field : film.keys()) result.set(field, film[field]);
}

void chargeTileFinder(Player& player) {
    Dynamic finder = player.profile["tile_finder"];
    if (finder.isObject()) finder.set("last_use_date", 0);
}

} // namespace

static const ServerFeature videos({
    .profile =
        [](Player& player, Dynamic& profile) {
            Dynamic films = Dynamic::array();
            for (const std::string& placement : player.part("videos").keys())
                films.push(player.part("videos")[placement]);
            profile.set("video_ad", Dynamic::object({{"item", films}}));
        },
    .actions = {{"process_waiting_rewards",
                 [](Player& player, const ServerTask& task, Dynamic& result) {
                     std::string placement = findPlacement(player, task.text("video_ad_reward_id"));
                     watched(player, placement, result);
                     if (placement == "ltf_speedup") chargeTileFinder(player);
                 }},
                {"VideoAd:ProcessVideoAd",
                 [](Player& player, const ServerTask& task, Dynamic& result) {
                     watched(player, findPlacement(player, task.text("reference")), result);
                 }},
                // these pay for a film with the deed itself
                {"confirm_achievements",
                 [](Player& player, const ServerTask& task, Dynamic& result) {
                     if (task.number("video_ad_def_id") > 0) watched(player, "achievement", result);
                 }},
                {"cancel_team_chest_reward",
                 [](Player& player, const ServerTask& task, Dynamic& result) {
                     if (task.number("video_ad_def_id") > 0) watched(player, "team_chest_task_change", result);
                 }},
                {"speed_up_tile_finder", [](Player& player, const ServerTask&, Dynamic&) { chargeTileFinder(player); }},
                {"open_lucky_cards_chest",
                 [](Player& player, const ServerTask&, Dynamic&) {
                     Dynamic film = count(player, "lucky_cards");
                     if (film["stack_counter"].toInt() < CHEST) throw Refusal{"The chest isn't full yet", "DESK4"};
                     film.set("stack_counter", film["stack_counter"].toInt() - CHEST);
                 }}},
});
