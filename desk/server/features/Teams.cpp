#include "base/Text.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "desk/server/TeamWorld.h"
#include "desk/server/features/TeamHelp.h"
#include "gui/text/WrittenText.h"
#include <algorithm>

// The player among the teams of `TeamWorld`. His own team is kept with its members, so that he can change it. Those whom
// he invites think it over for a moment, and so do closed teams that he applies to.

namespace {

constexpr int THINKS = 30; // seconds
constexpr int INVITING_TEAMS[] = {106, 103};
constexpr int SHOWN = 10, BOARD = 50;

bool contains(const Dynamic& list, int id, const char* key = nullptr) {
    for (const Dynamic& item : list.items())
        if ((key ? item[key] : item).toInt() == id) return true;
    return false;
}

void removeFrom(const Dynamic& list, int id, const char* key = nullptr) {
    for (int i = list.size() - 1; i >= 0; --i)
        if ((key ? list[i][key] : list[i]).toInt() == id) list.removeAt(i);
}

/// Each member once.
void add(const Dynamic& members, const Dynamic& others) {
    for (const Dynamic& member : others.items())
        if (!contains(members, member["player_id"].toInt(), "player_id")) members.push(member);
}

// The player

bool hasTeam(Player& player) { return player.part("team").has("id"); }

int scoreOf(Player& player) {
    constexpr int HIGHEST = 1000; // whatever his program says of his level
    return std::min(player.profile["level"].toInt(1), HIGHEST) * 20 + player.part("quests_finished", true).size() * 10 +
           player.part("team_help")["points"].toInt();
}

/// Where the player lives, as far as his language tells.
const char* countryOf(const Player& player) {
    std::string lang = toLowerCase(player.profile["lang"].toText());
    return lang == "de" ? "DE" : lang == "cs" || lang == "cz" ? "CZ" : "GB";
}

Dynamic profileOf(Player& player) {
    Dynamic member = player.state["team_member"];
    if (!member.has("name")) return {};
    return Dynamic::object({{"player_id", Dynamic(player.id).toInt()},
                            {"logo_id", member["logo_id"].toInt()},
                            {"name", member["name"]},
                            {"level", player.profile["level"].toInt(1)},
                            {"score", scoreOf(player)},
                            {"country", countryOf(player)},
                            {"team_id", player.part("team")["id"].toInt()},
                            {"team_left_at", member["team_left_at"].toInt()},
                            {"badge", player.part("team")["leads"].toBool() ? "leader" : ""},
                            {"nameChanged", member["nameChanged"].toBool()}});
}

/// His own, or one that was there before him; null: there is none. Those who really play are in it as well.
Dynamic findTeam(Player& player, int id, bool withMembers = false) {
    bool isOwn = hasTeam(player) && player.part("team")["id"].toInt() == id;
    Dynamic team = isOwn ? player.part("team").copy() : TeamWorld::team(id, true);
    if (team.isNull()) return team;
    Dynamic members = team["members"].copy();
    for (auto& [number, other] : *player.everybody) {
        if (other.state["team"]["id"].toInt() != id) continue;
        add(members, other.state["team"]["members"]); // and whom they have invited
        if (Dynamic who = profileOf(other); !who.isNull()) members.push(who);
    }
    int score = 0;
    for (const Dynamic& member : members.items()) score += member["score"].toInt();
    team.set("members", members).set("member_count", members.size()).set("score", score);
    if (!withMembers) team.remove("members");
    return team;
}

void enter(Player& player, int id) {
    Dynamic team = TeamWorld::team(id, true);
    player.state.set("team", team.set("leads", false));
    player.state.remove("team_applications");
}

void leave(Player& player) {
    TeamHelp::settle(player);
    player.state.remove("team");
    player.state.remove("team_invited");
    player.part("team_member").set("team_left_at", ServerClock::now());
}

/// Open, with room, and no more than the player can do.
bool isOpenFor(Player& player, const Dynamic& team, bool isInvited) {
    return !team.isNull() && !hasTeam(player) && team["member_count"].toInt() < TeamWorld::LIMIT &&
           team["min_level"].toInt() <= player.profile["level"].toInt(1) && (isInvited || team["is_open"].toInt());
}

/// Answers of those who have thought it over. Nobody takes him in before his pause is over.
void letOthersAnswer(Player& player) {
    int pauseEnds =
        player.state["team_member"]["team_left_at"].toInt() + Tables::getInt("configs", 1, "teams_leave_interval");
    for (const Dynamic& application : player.part("team_applications", true).items())
        if (std::max(application["at"].toInt() + THINKS, pauseEnds) <= ServerClock::now() &&
            isOpenFor(player, findTeam(player, application["id"].toInt()), true))
            return enter(player, application["id"].toInt());
    if (!hasTeam(player)) return;
    for (const Dynamic& invitation : player.part("team_invited", true).items())
        if (int id = invitation["id"].toInt();
            invitation["at"].toInt() + THINKS <= ServerClock::now() &&
            findTeam(player, player.part("team")["id"].toInt())["member_count"].toInt() < TeamWorld::LIMIT) {
            removeFrom(player.part("team_invited", true), id, "id");
            if (TeamWorld::teamOfMember(player, id)) continue;
            player.part("team")["members"].push(TeamWorld::member(id).set("team_id", player.part("team")["id"]));
        }
}

Dynamic listTeams(Player& player, const std::string& country = "global") {
    Dynamic teams = Dynamic::array();
    for (int id = 101; id < 101 + TeamWorld::count(); ++id)
        if (Dynamic team = findTeam(player, id);
            player.part("team")["id"].toInt() != id && (country == "global" || team["country"].toText() == country))
            teams.push(team);
    if (hasTeam(player) && (country == "global" || player.part("team")["country"].toText() == country))
        teams.push(findTeam(player, player.part("team")["id"].toInt()));
    return teams;
}

/// The best, and the player's own place, which may lie behind them.
void tellBoard(Dynamic& reply, const Dynamic& entries, const char* key, int own) {
    std::vector<Dynamic> sorted = entries.items();
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const Dynamic& a, const Dynamic& b) { return a["score"].toInt() > b["score"].toInt(); });
    Dynamic record = Dynamic::object({{"leaderboard", Dynamic::array()}, {"my_rank", -1}});
    for (int i = 0; i < int(sorted.size()); ++i) {
        if (own && sorted[size_t(i)][key].toInt() == own) record.set("my_rank", i);
        if (i < BOARD) record["leaderboard"].push(sorted[size_t(i)]);
    }
    reply["records"].push(record);
}

// Calls

void tellMine(Player& player, const ServerCall&, Dynamic& reply) {
    letOthersAnswer(player);
    if (profileOf(player).isNull()) return reply.remove("records"), void(); // of him there is nothing to tell
    Dynamic record = Dynamic::object({{"donations", player.part("team_donations", true)},
                                      {"requestCooldowns", player.part("team_request_cooldowns", true)},
                                      {"notifications", player.part("team_notifications", true)}});
    record.set("me", profileOf(player));
    if (hasTeam(player)) record.set("team", findTeam(player, player.part("team")["id"].toInt(), true));
    if (int last = player.part("team_help")["asked"].toInt())
        record.set("request", Dynamic::object({{"lastRequestAt", TeamWorld::dateText(last)}}));
    reply["records"].push(record);
}

void tellDetail(Player& player, const ServerCall& call, Dynamic& reply) {
    Dynamic team = findTeam(player, Dynamic(call.text("team_id")).toInt(), true);
    if (!team.isNull()) reply["records"].push(team);
}

void search(Player& player, const ServerCall& call, Dynamic& reply) {
    std::string wanted = toLowerCase(call.text("search"));
    for (const Dynamic& team : listTeams(player).items())
        if (toLowerCase(team["name"].toText()).find(wanted) != std::string::npos) reply["records"].push(team);
}

void recommend(Player& player, const ServerCall&, Dynamic& reply) {
    for (const Dynamic& team : listTeams(player).items())
        if (reply["records"].size() < SHOWN &&
            std::find(std::begin(INVITING_TEAMS), std::end(INVITING_TEAMS), team["id"].toInt()) ==
                std::end(INVITING_TEAMS) &&
            team["min_level"].toInt() <= player.profile["level"].toInt(1) + 20)
            reply["records"].push(team);
}

void tellTeamBoard(Player& player, const ServerCall& call, Dynamic& reply) {
    tellBoard(reply, listTeams(player, call.text("country")), "id", player.part("team")["id"].toInt());
}

void tellMemberBoard(Player& player, const ServerCall& call, Dynamic& reply) {
    Dynamic members = Dynamic::array();
    for (int id = 101; id < 101 + TeamWorld::count(); ++id) add(members, findTeam(player, id, true)["members"]);
    if (hasTeam(player)) add(members, findTeam(player, player.part("team")["id"].toInt(), true)["members"]);
    else if (Dynamic me = profileOf(player); !me.isNull()) members.push(me);
    add(members, TeamWorld::loners()); // but those who have been invited
    Dynamic ours = Dynamic::array();
    for (const Dynamic& member : members.items())
        if (call.text("country") == "global" || member["country"].toText() == call.text("country")) ours.push(member);
    tellBoard(reply, ours, "player_id", Dynamic(player.id).toInt());
}

void tellApplications(Player& player, const ServerCall&, Dynamic& reply) {
    for (const Dynamic& application : player.part("team_applications", true).items())
        reply["records"].push(Dynamic::object({{"player_id", Dynamic(player.id).toInt()},
                                               {"created_at", TeamWorld::dateText(application["at"].toInt())},
                                               {"team_id", application["id"]},
                                               {"team", findTeam(player, application["id"].toInt())}}));
}

void tellInvitations(Player& player, const ServerCall&, Dynamic& reply) {
    if (hasTeam(player)) return;
    for (int id : INVITING_TEAMS)
        if (!contains(player.part("team_rejected", true), id))
            reply["records"].push(Dynamic::object({{"team", findTeam(player, id)}}));
}

void tellInvited(Player& player, const ServerCall&, Dynamic& reply) {
    for (const Dynamic& invitation : player.part("team_invited", true).items())
        reply["records"].push(Dynamic::object({{"player_id", invitation["id"]}}));
}

// Actions

void join(Player& player, const ServerTask& task, Dynamic&) {
    bool isInvited = task.action == "team_accept_invitation" &&
                     std::find(std::begin(INVITING_TEAMS), std::end(INVITING_TEAMS), task.number("team_id")) !=
                         std::end(INVITING_TEAMS);
    if (!isOpenFor(player, findTeam(player, task.number("team_id")), isInvited)) throw TooLate{};
    enter(player, task.number("team_id"));
}

/// Has somebody else who really plays that name in that part of his state?
bool hasAnother(const Player& player, const char* part, const std::string& name) {
    return std::ranges::any_of(*player.everybody, [&](const auto& entry) {
        return entry.first != player.id && TeamWorld::looksLike(entry.second.state[part]["name"].toText(), name);
    });
}

bool isTeamNameTaken(const Player& player, const std::string& name) {
    return TeamWorld::isNameTaken(name) || hasAnother(player, "team", name);
}

bool isMemberNameTaken(const Player& player, const std::string& name) {
    return TeamWorld::isMemberNameTaken(name) || hasAnother(player, "team_member", name);
}

/// The game asks before; other programs don't. Somebody else may have taken it since.
void requireName(const Dynamic& named, const std::string& name, bool isTaken) {
    constexpr int LONGEST = 20;
    if (cleanWritten(name).empty() || utf16Length(name) > LONGEST) throw Refusal{"Nobody can have this name", "TEAM3"};
    if (isTaken && named["name"].toText() != name) throw TooLate{};
}

void requireTeam(Player& player, const ServerTask& task) {
    constexpr int LONGEST = 250;
    if (utf16Length(task.text("description")) > LONGEST) throw Refusal{"Nobody reads so much", "TEAM3"};
    requireName(player.state["team"], task.text("name"), isTeamNameTaken(player, task.text("name")));
}

void writeTeam(Player& player, const ServerTask& task) {
    player.part("team")
        .set("name", task.text("name"))
        .set("description", task.text("description"))
        .set("is_open", task.number("is_open"))
        .set("min_level", task.number("min_level"))
        .set("logo_id", task.number("logo_id"));
}

/// His game takes the same when it hears of it. Should the answer get lost, it is paid all the same.
void pay(Player& player, const char* material, const char* price) {
    Dynamic owned = player.part("goods")["material"];
    if (owned.has(material))
        owned.set(material, std::max(0, owned[material].toInt() - Tables::getInt("configs", 1, price)));
}

void create(Player& player, const ServerTask& task, Dynamic& result) {
    if (hasTeam(player)) throw TooLate{};
    requireTeam(player, task);
    player.state.remove("team_applications");
    pay(player, "1", "teams_creation_price");
    int id = 1000 + Dynamic(player.id).toInt() % 100000;
    player.part("team")
        .set("id", id)
        .set("country", countryOf(player))
        .set("leads", true)
        .set("members", Dynamic::array());
    writeTeam(player, task);
    result.set("team_id", id);
}

void setMemberName(Player& player, const std::string& name) {
    requireName(player.state["team_member"], name, isMemberNameTaken(player, name));
    player.part("team_member").set("name", name);
}

void rename(Player& player, const ServerTask& task, Dynamic&) {
    setMemberName(player, task.text("name"));
    player.part("team_member").set("nameChanged", true);
}

const ServerFeature teams({
    .actions =
        {
            {"team_create_member",
             [](Player& player, const ServerTask& task, Dynamic& result) {
                 setMemberName(player, task.text("name"));
                 player.part("team_member").set("logo_id", task.number("logo_id"));
                 result.set("firebase_token", "desk-" + player.id).set("country", countryOf(player));
             }},
            {"team_edit_member", [](Player& player, const ServerTask& task,
                                    Dynamic&) { player.part("team_member").set("logo_id", task.number("logo_id")); }},
            {"team_change_member_name",
             [](Player& player, const ServerTask& task, Dynamic& result) {
                 rename(player, task, result);
                 pay(player, "2", "teams_member_name_change_price");
             }},
            {"team_change_member_name_free", rename},
            {"team_create", create},
            {"team_edit",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 TeamWorld::requireLeader(player);
                 requireTeam(player, task);
                 writeTeam(player, task);
             }},
            {"team_join", join},
            {"team_accept_invitation", join},
            {"team_reject_invitation",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 player.part("team_rejected", true).push(task.number("team_id"));
             }},
            {"team_send_application",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 if (hasTeam(player)) throw TooLate{}; // another one has taken him in
                 Dynamic all = player.part("team_applications", true);
                 if (!contains(all, task.number("team_id"), "id"))
                     all.push(Dynamic::object({{"id", task.number("team_id")}, {"at", ServerClock::now()}}));
             }},
            {"team_cancel_application",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 removeFrom(player.part("team_applications", true), task.number("team_id"), "id");
             }},
            {"team_send_invitation",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 Dynamic member = TeamWorld::member(task.number("member_id")), all = player.part("team_invited", true);
                 if (hasTeam(player) && !member.isNull() && !member["team_id"].toInt() &&
                     !contains(all, task.number("member_id"), "id"))
                     all.push(Dynamic::object({{"id", task.number("member_id")}, {"at", ServerClock::now()}}));
             }},
            {"team_cancel_invitation",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 removeFrom(player.part("team_invited", true), task.number("member_id"), "id");
             }},
            {"team_kick",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 TeamWorld::requireLeader(player);
                 removeFrom(player.part("team")["members"], task.number("member_id"), "player_id");
             }},
            {"team_transfer_leadership",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 TeamWorld::requireLeader(player);
                 player.part("team").set("leads", false);
                 for (const Dynamic& member : player.part("team")["members"].items())
                     member.set("badge", member["player_id"].toInt() == task.number("member_id") ? "leader" : "");
             }},
            {"desk_kick", // his leader has had enough of him
             [](Player& player, const ServerTask&, Dynamic&) {
                 if (!hasTeam(player)) return;
                 leave(player);
                 player.part("team_notifications", true)
                     .push(Dynamic::object({{"type", "kicked"}, {"id", ServerClock::now()}}));
                 player.hasNewTeam = true;
             }},
            {"desk_leave", // who came last has had enough of the team
             [](Player& player, const ServerTask&, Dynamic&) {
                 if (Dynamic members = player.part("team")["members"]; members.size())
                     members.removeAt(members.size() - 1);
                 player.hasNewTeam = true;
             }},
            {"team_remove_notification",
             [](Player& player, const ServerTask& task, Dynamic&) {
                 removeFrom(player.part("team_notifications", true), task.number("id"), "id");
             }},
            {"team_leave",
             [](Player& player, const ServerTask&, Dynamic&) {
                 if (hasTeam(player)) leave(player); // else he was removed before: his pause has begun
             }},
            {"team_delete",
             [](Player& player, const ServerTask&, Dynamic&) {
                 TeamWorld::requireLeader(player);
                 leave(player);
             }},
        },
    .calls =
        {
            {"teams/my", tellMine},
            {"teams/detail", tellDetail},
            {"teams/search", search},
            {"teams/recommended", recommend},
            {"teams/team-leaderboard", tellTeamBoard},
            {"teams/member-leaderboard", tellMemberBoard},
            {"teams/is-team-name-unique",
             [](Player& player, const ServerCall& call, Dynamic& reply) {
                 reply["records"].push(Dynamic::object({{"is_unique", !isTeamNameTaken(player, call.text("name"))}}));
             }},
            {"teams/is-member-name-unique",
             [](Player& player, const ServerCall& call, Dynamic& reply) {
                 reply["records"].push(Dynamic::object(
                     {{"is_unique", !isMemberNameTaken(player, call.text("name"))}, {"name", call.text("name")}}));
             }},
            {"teams/get-firebase-token",
             [](Player& player, const ServerCall&, Dynamic& reply) {
                 reply.set("records", Dynamic::object({{"token", "desk-" + player.id}}));
             }},
            {"teams/my-applications", tellApplications},
            {"teams/my-invitations", tellInvitations},
            {"teams/invitations", tellInvited},
        },
});

} // namespace
