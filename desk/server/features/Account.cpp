#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include <cmath>

// What a player is beyond any one feature: the language, the place, the looks, what was seen and rated.

namespace {

constexpr int DAYS_TO_RETURN = 14; // before a deleted account is gone
constexpr int RATED = 2; // from this on the game doesn't ask any more

void set(Player& player, const char* field, const Dynamic& value) { player.profile.set(field, value); }

/// A list that the profile holds as "3,7,12".
void addToList(Player& player, const char* field, int id) {
    std::string list = player.profile[field].toText(), text = std::to_string(id);
    if (("," + list + ",").find("," + text + ",") == std::string::npos)
        set(player, field, list.empty() ? text : list + "," + text);
}

} // namespace

static const ServerFeature account({
    .actions =
        {
            {"change_player_language",
             [](Player& player, const ServerTask& task, Dynamic& result) {
                 set(player, "lang", task.text("language"));
                 result.set("lang", task.text("language"));
             }},
            {"camp_switch",
             [](Player& player, const ServerTask&, Dynamic&) {
                 set(player, "camp_set", player.profile["camp_set"].toInt(1) == 1 ? 2 : 1);
             }},
            {"Deletion:RequestDeletion",
             [](Player& player, const ServerTask&, Dynamic&) {
                 set(player, "deletion",
                     Dynamic::object({{"delete_at", std::floor(ServerClock::utcSeconds()) + DAYS_TO_RETURN * 86400}}));
             }},
            {"Deletion:CancelDeletion",
             [](Player& player, const ServerTask&, Dynamic&) { player.profile.remove("deletion"); }},
            {"murro_skin_select_character",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 addToList(player, "murro_skins", task.number("skin_id"));
                 set(player, "murro_skins_active", task.number("skin_id"));
             }},
            {"change_murro_skin",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 addToList(player, "murro_skins", task.number("murro_skin_id"));
                 set(player, "murro_skins_active", task.number("murro_skin_id"));
             }},
            {"confirm_paired_account_bonus",
             [](Player& player, const ServerTask&, Dynamic&) { player.state.set("link_present", 0); }},
            {"save_rating", [](Player& player, const ServerTask&, Dynamic&) { set(player, "rated", RATED); }},
            {"save_rating_date",
             [](Player& player, const ServerTask& task, Dynamic&) { set(player, "rated_date", task.number("time")); }},
            {"view_tiered_offer", [](Player& player, const ServerTask& task,
                                     Dynamic&) { addToList(player, "viewed_tiers", task.number("tiered_offer_id")); }},
            {"buy_tiered_offer",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 addToList(player, "bought_tiers", task.number("tiered_offer_tier_id"));
             }},
            {"activate_tile_finder",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 std::string places = player.profile["tile_finder"]["locations"].toText();
                 set(player, "tile_finder",
                     Dynamic::object({{"last_use_date", task.number("time")},
                                      {"locations", places + (places.empty() ? "" : ",") + task.text("location_id")}}));
             }},
        },
    .calls =
        {
            {"gdpr/agree/*", [](Player& player, const ServerCall&, Dynamic&) { player.state.set("gdpr", "agreed"); }},
            {"gdpr/disagree/*", [](Player& player, const ServerCall&, Dynamic&) { player.state.set("gdpr", "later"); }},
            {"additional-download/accept/*",
             [](Player& player, const ServerCall&, Dynamic&) { player.state.set("download", "accepted"); }},
            {"dwh/resend-event/*", [](Player&, const ServerCall&, Dynamic&) {}},
            {"direct-messages/unread/*", [](Player&, const ServerCall&, Dynamic&) {}},
            {"valid-inquiry-question/*", [](Player&, const ServerCall&, Dynamic&) {}},
            {"cross-promo/*", [](Player&, const ServerCall&, Dynamic&) {}},
            {"global-contract-progress/*", [](Player&, const ServerCall&, Dynamic&) {}},
            {"global-contract/player-rank/*/*", [](Player&, const ServerCall&, Dynamic&) {}},
        },
});
