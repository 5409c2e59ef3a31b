#include "desk/chat/TalkativeMembers.h"
#include "base/Text.h"
#include "desk/chat/ChatCloud.h"
#include "desk/chat/SmallTalk.h"
#include "desk/server/TeamWorld.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/people/teams/TeamsManager.h"
#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <utility>

namespace {

constexpr int SPEAKERS = 6; // of a team
constexpr int ELSEWHERE = 12; // silences for each remark that he doesn't hear
constexpr int KEPT = 200; // messages of a room
constexpr double BETWEEN_REMARKS = 50, THINKING = 3; // seconds

const SmallTalk& talk() { return SmallTalk::in(LocalizationManager::getLang()); }
const std::string& pick(const SmallTalk::Lines& lines, int number) { return lines[size_t(number) % lines.size()]; }

/// The team of ".../rooms/team_101_general"; 0: another room.
int getTeam(const std::string& room) {
    size_t found = room.find("/rooms/team_");
    return found == std::string::npos ? 0 : std::atoi(room.c_str() + found + std::strlen("/rooms/team_"));
}

/// Of the player's own team, which he may have founded; when the game isn't there, of the world's. Who really plays
/// speaks for himself.
Dynamic getMembers(int team) {
    GameManagers* managers = Core::instance ? Core::instance->getGameManagers() : nullptr;
    const TeamDef* own =
        managers && managers->getTeamsManager() ? managers->getTeamsManager()->getCurrentTeam() : nullptr;
    if (!own || own->teamId != team) return TeamWorld::team(team, true)["members"];
    Dynamic members = Dynamic::array();
    for (const Ref<TeamPlayerDef>& player : own->teamPlayers)
        if (!TeamWorld::member(player->playerId).isNull())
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
    int speaker = 0;
    for (const std::string& line : talk().earlier) {
        say(speaker++, line, ago);
        ago *= 0.6;
    }
}

void TalkativeMembers::talkLater() {
    if (std::exchange(_isTalking, true)) return;
    GTween::delay(BETWEEN_REMARKS, bind(this, [this] {
                      _isTalking = false;
                      if (_cloud->isFollowed(_room + "/messages") || ++_silences % ELSEWHERE == 0)
                          say(_said * 5 + 1, pick(talk().remarks, _said));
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
    const SmallTalk& lines = talk();
    bool greets = std::ranges::any_of(lines.hellos, [first = split(toLowerCase(text), " ")[0]](
                                                        const std::string& hello) { return first.starts_with(hello); });
    say(_said, pick(greets ? lines.greetings : contains(text, "?") ? lines.answers : lines.replies, _said));
    if (greets) say(_said, lines.question); // two at once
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
