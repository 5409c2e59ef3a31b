/*
 * Runs the exchange of goods in a team and the applications to it. A player's own requests are
 * stored and filled later: settle goes through them with giveTo, which works out from the clock
 * and from other players' team_given what has come in, and puts it into team_donations until
 * `take` fetches it. Requests of the simulated members aren't stored but worked out from the
 * clock. The chat call gathers all of this, and it settles only while the player keeps looking.
 */
#include "desk/server/features/TeamHelp.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "desk/server/TeamWorld.h"
#include <algorithm>

// How the members of the player's team help each other. They give him what he asked for while he looks at the chat, or
// while he is away; now and then one of them asks for something. Who really plays in it does so, too. Who leads a team gets
// applications.

namespace {

constexpr int GIFT_EVERY = 20, ASKS_EVERY = 7200, FIRST_APPLICATION = 20, NEXT_APPLICATION = 1800; // seconds
constexpr int LOOKING = 15; // he looks while the game asks that often
constexpr int ASKING = 3; // members, in each span of time
constexpr int POINTS = 5; // for a gift

Dynamic members(Player& player) { return player.part("team")["members"]; }
int teamOf(Player& player) { return player.part("team")["id"].toInt(); } // 0: none
// Regions count from 1, so a stored 0 becomes 1.
int regionOf(Player& player) { return std::max(1, player.profile["region"].toInt(1)); }

bool holds(const Dynamic& ids, int id) {
    for (const Dynamic& known : ids.items())
        if (known.toInt() == id) return true;
    return false;
}

/// What is asked for in a region, as a row of the table's amounts; 0: it isn't offered there.
int findItem(int definition, int region) {
    for (int item : Tables::getList("team_requests", definition, "items"))
        if (Tables::getInt("team_requests_items", item, "region_id") == region) return item;
    return 0;
}

// What the player has asked for

/// He may have gone to another team since.
bool isForTeam(const Dynamic& request, int team) { return request["team"].toInt(team) == team; }

// Stores the request with the team and region of this moment; giveTo goes by these even if he
// moves on.
void ask(Player& player, const ServerTask& task, Dynamic& result) {
    constexpr int PLAYERS = 1000000; // each counts his own
    Dynamic help = player.part("team_help"), cooldowns = player.part("team_request_cooldowns", true);
    // The third request of player 1234567 gets the id 3234567. The count is stored, so his ids go
    // on rising and don't come back.
    int count = help["requests"].toInt() + 1, id = count * PLAYERS + Dynamic(player.id).toInt() % PLAYERS;
    help.set("asked", ServerClock::now()).set("requests", count);
    // One cooldown for each kind of goods: the old one goes before the new one is added. Counting
    // down keeps the indexes that are still to come valid when an entry is removed.
    for (int i = cooldowns.size() - 1; i >= 0; --i)
        if (cooldowns[i]["defId"].toInt() == task.number("def_id")) cooldowns.removeAt(i);
    cooldowns.push(Dynamic::object(
        {{"defId", task.number("def_id")}, {"lastRequestAt", TeamWorld::dateText(ServerClock::now())}}));
    player.part("team_requests", true)
        .push(Dynamic::object({{"id", id},
                               {"team", teamOf(player)},
                               {"defId", task.number("def_id")},
                               {"regionId", regionOf(player)},
                               {"at", ServerClock::now()},
                               {"given", 0}}));
    result.set("request_id", id);
}

/// The gifts since then. They wait until he takes them, and the progress of his request tells them too. The others give as
/// long as he is in their team; what somebody who really plays has given counts whenever it comes.
void giveTo(Player& player, Dynamic request) {
    int definition = request["defId"].toInt(), item = findItem(definition, request["regionId"].toInt());
    // Goods that the region doesn't have bring nothing, and the request stays as it is.
    if (!item) return;
    // One simulated member gives every 20 seconds, each of them once: after 65 seconds that is 3,
    // but only 2 in a team with 2 others. The number is stored and never falls, so gifts stay when
    // members leave; once he is in another team it stands still.
    if (isForTeam(request, teamOf(player)))
        request.set("others", std::max(request["others"].toInt(),
                                       std::min((ServerClock::now() - request["at"].toInt()) / GIFT_EVERY,
                                                members(player).size())));
    // Real players are looked up among everybody, not only in the team, because their gifts count
    // even if one of them has left.
    auto donors = request["others"].toInt() + int(std::ranges::count_if(*player.everybody, [&](const auto& mate) {
                      return mate.first != player.id && holds(mate.second.state["team_given"], request["id"].toInt());
                  }));
    int before = request["given"].toInt();
    // With 5 for a gift, 12 asked for and 3 donors, 15 is cut to 12. The earlier amount is the
    // lower limit, so what was given is never taken back.
    int given = std::max(before, std::min(donors * Tables::getInt("team_requests_items", item, "donate"),
                                          Tables::getInt("team_requests_items", item, "amount")));
    request.set("given", given);
    // Only the difference is handed out: if 10 of the 12 had come before, 2 are added now. This is
    // why settling again does no harm.
    if (given > before)
        player.part("team_donations", true)
            .push(Dynamic::object({{"objectId", Tables::getInt("team_requests", definition, "object_id")},
                                   {"type", Tables::getText("team_requests", definition, "type")},
                                   {"amount", given - before}}));
}

// Takes from the waiting gifts in their order until the amount is reached. For 12 out of gifts of
// 10 and 5, the first is used up and 3 stay in the second; if less is waiting, he gets what there
// is.
void take(Player& player, const ServerTask& task, Dynamic&) {
    Dynamic waiting = player.part("team_donations", true);
    int amount = task.number("amount");
    for (int i = 0; i < waiting.size() && amount > 0; ++i) {
        if (waiting[i]["objectId"].toInt() != task.number("object_id") ||
            waiting[i]["type"].toText() != task.text("type"))
            continue;
        int taken = std::min(amount, waiting[i]["amount"].toInt());
        waiting[i].set("amount", waiting[i]["amount"].toInt() - taken);
        amount -= taken;
    }
    // Used-up gifts are removed in a pass of their own, from the end, so that no index shifts
    // under the loop.
    for (int i = waiting.size() - 1; i >= 0; --i)
        if (!waiting[i]["amount"].toInt()) waiting.removeAt(i);
}

// What the others ask for

/// Goods of an event only while it runs.
bool isOffered(int definition) {
    // Goods without an event are offered at all times.
    int event = Tables::getInt("team_requests", definition, "event_id");
    return !event || (Tables::getInt("events", event, "start") < ServerClock::now() &&
                      ServerClock::now() < Tables::getInt("events", event, "end"));
}

Dynamic requestsOfOthers(Player& player) {
    Dynamic list = Dynamic::array(), others = members(player), given = player.part("team_given", true);
    std::vector<int> definitions = Tables::getIds("team_requests");
    // Everything below follows from this number, so repeated calls within the same two hours show
    // the same requests.
    int span = ServerClock::now() / ASKS_EVERY;
    for (int i = 0; i < ASKING && i < others.size() && !definitions.empty(); ++i) {
        // At a clock of 1766000000 the span is 245277 and the ids are 735831 to 735833, below the
        // 1000000 at which the ids from `ask` begin. The times lie 0, 2400 and 4800 seconds before
        // the beginning of the span, so none is in the future.
        int id = span * ASKING + i, at = span * ASKS_EVERY - i * ASKS_EVERY / ASKING;
        int definition = definitions[size_t(id) % definitions.size()], item = findItem(definition, regionOf(player));
        if (!item || !isOffered(definition)) continue;
        // Later entries look further along, but there is room for one more gift: with 5 for a gift
        // and 20 asked for, the third shows 10 given, and never more than 15.
        int donate = Tables::getInt("team_requests_items", item, "donate"),
            amount = Tables::getInt("team_requests_items", item, "amount");
        list.push(Dynamic::object({{"id", id},
                                   {"defId", definition},
                                   {"regionId", regionOf(player)},
                                   {"playerId", others[(id * 5) % others.size()]["player_id"]},
                                   {"createdAt", TeamWorld::dateText(at)},
                                   {"donatedAmount", std::min(i * donate, amount - donate)},
                                   {"donorIds", holds(given, id) ? player.id : ""}}));
    }
    return list;
}

// Only the giver's side is written here. For a real player's request, giveTo finds the id in
// team_given when the one who asked is settled next.
void give(Player& player, const ServerTask& task, Dynamic&) {
    player.part("team_given", true).push(task.number("request_id"));
    player.part("team_help").set("points", player.part("team_help")["points"].toInt() + POINTS);
}

// Who wants to join

Dynamic applications(Player& player) {
    Dynamic list = Dynamic::array(), team = player.part("team"), answered = player.part("team_answered", true);
    // The list of members leaves out the player himself, hence the 1. A full team gets no
    // applications.
    if (!team["leads"].toBool() || members(player).size() + 1 >= TeamWorld::LIMIT) return list;
    // The time of the first look as a leader is kept, and applications are counted from it.
    if (!team.has("founded")) team.set("founded", ServerClock::now());
    // None in the first 20 seconds, then one, and one more for each 1800 seconds: the second comes
    // after 1820.
    int passed = ServerClock::now() - team["founded"].toInt() - FIRST_APPLICATION,
        count = passed < 0 ? 0 : 1 + passed / NEXT_APPLICATION;
    for (const Dynamic& loner : TeamWorld::loners().items()) {
        int id = loner["player_id"].toInt();
        // Counted before the next test, so that somebody who was answered or has a team still uses
        // up a place. An answer therefore doesn't bring the next applicant at once.
        if (count-- <= 0) break;
        if (TeamWorld::teamOfMember(player, id) || holds(answered, id)) continue;
        list.push(Dynamic::object({{"player_id", id},
                                   {"team_id", team["id"]},
                                   {"created_at", TeamWorld::dateText(ServerClock::now())},
                                   {"member", loner}}));
    }
    return list;
}

// Checks everything before it changes anything, so a refusal by TooLate leaves the lists as they
// were.
void accept(Player& player, const ServerTask& task, Dynamic&) {
    TeamWorld::requireLeader(player);
    const int id = task.number("member_id"), own = player.part("team")["id"].toInt(),
              team = TeamWorld::teamOfMember(player, id);
    // Somebody in another team is too late, and so is one without a team when this one is full. If
    // he is in this team already it isn't an error, and he isn't added again below.
    if (team ? team != own : members(player).size() + 1 >= TeamWorld::LIMIT) throw TooLate{};
    player.part("team_answered", true).push(id);
    Dynamic member = TeamWorld::member(id);
    if (!team && !member.isNull()) members(player).push(member.set("team_id", own));
}

// Being in team_answered is what keeps him out of `applications` from now on.
void refuse(Player& player, const ServerTask& task, Dynamic& result) {
    player.part("team_answered", true).push(task.number("member_id"));
    result.set("member_id", task.number("member_id"));
}

// The chat asks again and again while it is open

void tellChatInfo(Player& player, const ServerCall&, Dynamic& reply) {
    Dynamic requests = requestsOfOthers(player), help = player.part("team_help");
    // Compared before `looked` is written anew; the other way round the gap would always be 0. The
    // first call after a long pause doesn't settle, the next one within 15 seconds does.
    if (ServerClock::now() - help["looked"].toInt() <= LOOKING) TeamHelp::settle(player);
    help.set("looked", ServerClock::now());
    for (auto& [id, mate] : *player.everybody) {
        if (teamOf(mate) != teamOf(player)) continue;
        // Requests made for an earlier team stay with their owner but aren't shown here. The
        // amount given is as the owner's last settling left it.
        for (const Dynamic& request : mate.part("team_requests", true).items()) {
            if (!isForTeam(request, teamOf(player))) continue;
            requests.push(Dynamic::object(
                {{"id", request["id"]},
                 {"defId", request["defId"]},
                 {"regionId", request["regionId"]},
                 {"playerId", id},
                 {"createdAt", TeamWorld::dateText(request["at"].toInt())},
                 {"donatedAmount", request["given"]},
                 {"donorIds", holds(player.part("team_given", true), request["id"].toInt()) ? player.id : ""}}));
        }
    }
    reply.set("records", Dynamic::object({{"requests", requests},
                                          {"applications", applications(player)},
                                          {"donations", player.part("team_donations", true)}}));
}

// Settling with the profile brings in what was given while he was away, without the chat having to
// be open.
const ServerFeature teamHelp({
    .profile = [](Player& player, Dynamic&) { TeamHelp::settle(player); },
    .actions = {{"team_send_request", ask},
                {"team_claim_request_donation", take},
                {"team_donate_request", give},
                {"team_accept_application", accept},
                {"team_reject_application", refuse}},
    .calls = {{"teams/chat-info", tellChatInfo}},
});

} // namespace

// Can be called as often as wanted, since giveTo adds only what is new since the last time.
void TeamHelp::settle(Player& player) {
    for (const Dynamic& request : player.part("team_requests", true).items()) giveTo(player, request);
}
