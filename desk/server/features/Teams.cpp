#include "desk/server/ServerFeature.h"

/// A player without a team, alone in the world of teams. Whoever builds the team screens gives this world its people.
static const ServerFeature teams({
    .actions =
        {
            {"team_create_member",
             [](Player& player, const ServerTask& task, Dynamic& result) {
                 player.part("team_member").set("name", task.text("name")).set("logo_id", task.number("logo_id"));
                 result.set("firebase_token", "desk-" + player.id).set("country", "GB");
             }},
            {"team_create", [](Player& player, const ServerTask&, Dynamic& result) { result.set("team_id", 1000 + Dynamic(player.id).toInt() % 1000); }},
            {"team_send_request", [](Player& player, const ServerTask&, Dynamic& result) {
                 int next = player.state["team_requests"].toInt() + 1;
                 player.state.set("team_requests", next);
                 result.set("request_id", next);
             }},
            {"team_reject_application", [](Player&, const ServerTask& task, Dynamic& result) { result.set("member_id", task.number("member_id")); }},
        },
    .calls =
        {
            {"teams/my",
             [](Player& player, const ServerCall&, Dynamic& reply) {
                 Dynamic me = player.state["team_member"].copy();
                 if (me.isObject()) me.set("player_id", player.id);
                 reply.set("records", Dynamic::object({{"me", me}, {"team", nullptr}, {"donations", Dynamic::array()},
                                                       {"notifications", Dynamic::array()}, {"request", nullptr}, {"requestCooldowns", Dynamic::array()}}));
             }},
            {"teams/search", [](Player&, const ServerCall&, Dynamic&) {}},
            {"teams/recommended", [](Player&, const ServerCall&, Dynamic&) {}},
            {"teams/team-leaderboard", [](Player&, const ServerCall&, Dynamic& reply) { reply.set("records", Dynamic::object({{"leaderboard", Dynamic::array()}, {"my_rank", 0}})); }},
            {"teams/member-leaderboard", [](Player&, const ServerCall&, Dynamic& reply) { reply.set("records", Dynamic::object({{"leaderboard", Dynamic::array()}, {"my_rank", 0}})); }},
            {"teams/is-team-name-unique", [](Player&, const ServerCall&, Dynamic& reply) { reply["records"].push(Dynamic::object({{"is_unique", true}})); }},
            {"teams/is-member-name-unique", [](Player&, const ServerCall& call, Dynamic& reply) {
                 reply["records"].push(Dynamic::object({{"is_unique", true}, {"name", call.text("name")}}));
             }},
            {"teams/get-firebase-token", [](Player& player, const ServerCall&, Dynamic& reply) { reply.set("records", Dynamic::object({{"token", "desk-" + player.id}})); }},
            {"teams/chat-info", [](Player&, const ServerCall&, Dynamic& reply) {
                 reply.set("records", Dynamic::object({{"requests", Dynamic::array()}, {"applications", Dynamic::array()}, {"donations", Dynamic::array()}}));
             }},
            {"teams/my-applications", [](Player&, const ServerCall&, Dynamic&) {}},
            {"teams/my-invitations", [](Player&, const ServerCall&, Dynamic&) {}},
            {"teams/invitations", [](Player&, const ServerCall&, Dynamic&) {}},
        },
});
