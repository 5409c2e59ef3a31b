#include "desk/chat/TalkativeMembers.h"
#include "base/Text.h"
#include "desk/chat/ChatCloud.h"
#include "desk/server/TeamWorld.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/managers/GameManagers.h"
#include "game/people/teams/TeamsManager.h"
#include <cstdlib>
#include <cstring>
#include <iterator>

namespace {

constexpr int SPEAKERS = 6;                                // of a team
constexpr int ELSEWHERE = 12;                              // silences for each remark that he doesn't hear
constexpr int KEPT = 200;                                  // messages of a room
constexpr double BETWEEN_REMARKS = 50, THINKING = 3;       // seconds

constexpr const char* EARLIER[] = {
    "Good morning, diggers!",
    "Has anybody found the blue key in the pyramid yet?",
    "Left corner, behind the two statues. Bring a lot of energy.",
    "Found it, thank you!",
    "I could use some rope, if somebody has too much of it",
    "Sent you some",
    "Welcome to all who are here for the first time. Ask when you are stuck.",
};
constexpr const char* REMARKS[] = {
    "Just finished a whole island. My pickaxe is smoking!",
    "Who else keeps opening chests before reading what the people want?",
    "Tip: the oven works while you sleep, so fill it in the evening",
    "I need two more coins for my house. Two!",
    "Back to the mine. See you later",
    "Does anybody know what the old map in the camp is for?",
    "My cat has just walked over the screen and dug up a gem",
};
constexpr const char* GREETINGS[] = {"Hi! Good to see you", "Hello there!", "Hey, welcome back"};
constexpr const char* ANSWERS[] = {"I had the same question yesterday. Try the map, it shows where it is",
                                   "No idea, but I want to know it too", "Yes! Took me a while though"};
constexpr const char* REPLIES[] = {"Ha, same here", "Nice one!", "Well done", "Let's dig!"};

template<size_t N> const char* pick(const char* const (&texts)[N], int number) { return texts[size_t(number) % N]; }

/// The team of ".../rooms/team_101_general"; 0: another room.
int getTeam(const std::string& room) {
    size_t found = room.find("/rooms/team_");
    return found == std::string::npos ? 0 : std::atoi(room.c_str() + found + std::strlen("/rooms/team_"));
}

/// Of the player's own team, which he may have founded; when the game isn't there, of the world's.
Dynamic getMembers(int team) {
    GameManagers* managers = Core::instance ? Core::instance->getGameManagers() : nullptr;
    const TeamDef* own =
        managers && managers->getTeamsManager() ? managers->getTeamsManager()->getCurrentTeam() : nullptr;
    if (!own || own->teamId != team) return TeamWorld::team(team, true)["members"];
    Dynamic members = Dynamic::array();
    for (const Ref<TeamPlayerDef>& player : own->teamPlayers)
        if (std::to_string(player->playerId) != Session::getUid())
            members.push(Dynamic::object(
                {{"player_id", player->playerId}, {"name", player->playerName}, {"logo_id", player->playerPictureId}}));
    return members;
}

} // namespace

TalkativeMembers::TalkativeMembers(ChatCloud* cloud) : _cloud(cloud) {
    cloud->onListened.add(bind(this, &TalkativeMembers::listened));
    cloud->onStored.add(bind(this, &TalkativeMembers::stored));
}

void TalkativeMembers::listened(const std::string& collection) {
    _room = collection.substr(0, collection.rfind('/'));
    if (_cloud->get(chat::Query{.collection = collection, .orderBy = "t", .limit = 1}).empty()) remember();
    talkLater();
}

/// A team that the player has just founded has no past.
void TalkativeMembers::remember() {
    if (TeamWorld::team(getTeam(_room), false).isNull()) return;
    double ago = 30 * 3600;
    for (int i = 0; i < int(std::size(EARLIER)); ++i, ago *= 0.6) say(i, EARLIER[i], ago);
}

void TalkativeMembers::talkLater() {
    if (std::exchange(_isTalking, true)) return;
    GTween::delay(BETWEEN_REMARKS, bind(this, [this] {
                      _isTalking = false;
                      if (_cloud->isFollowed(_room + "/messages") || ++_silences % ELSEWHERE == 0)
                          say(_said * 5 + 1, pick(REMARKS, _said));
                      talkLater();
                  }));
}

/// Only the player's own words are answered.
void TalkativeMembers::stored(const std::string& document) {
    Dynamic message = _cloud->get(document).fields;
    if (!document.starts_with(_room + "/messages/") || message["m"].toText().empty() ||
        message["uid"].toText() != _cloud->getCurrentUser())
        return;
    GTween::delay(THINKING, bind(this, [this, text = message["m"].toText()] { answer(text); }));
}

void TalkativeMembers::answer(const std::string& text) {
    std::string first = split(toLowerCase(text), " ")[0];
    bool greets = first.starts_with("hi") || first.starts_with("hey") || first.starts_with("hello") || first == "good";
    say(_said, greets ? pick(GREETINGS, _said) : contains(text, "?") ? pick(ANSWERS, _said) : pick(REPLIES, _said));
    if (greets) say(_said, "How is the digging going?"); // two at once
}

void TalkativeMembers::say(int speaker, const std::string& text, double secondsAgo) {
    Dynamic members = getMembers(getTeam(_room));
    if (!members.size()) return;
    Dynamic member = members[speaker % std::min(SPEAKERS, members.size())];
    std::string world = _room.substr(0, _room.find('/')), uid = ChatCloud::getUserId(member["player_id"].toInt()),
                id = _cloud->makeId();
    chat::Timestamp time = _cloud->now();
    time.seconds -= int64_t(secondsAgo);
    _cloud->store(world + "/chat/users/" + uid, Dynamic::object({{"n", member["name"]}, {"a", member["logo_id"]}}));
    _cloud->store(_room + "/messages/" + id,
                  Dynamic::object({{"m", text}, {"uid", uid}, {"d", nullptr}, {"t", time.toField()}, {"k", id}}));
    _cloud->store(_room, Dynamic::object({{"last_message", id}, {"last_timestamp", time.toField()}}), true);
    _cloud->forgetOld(_room + "/messages", KEPT);
    ++_said;
}
