#include "desk/chat/ChatCloud.h"
#include "desk/driver/Driver.h"
#include "game/Core.h"
#include "game/managers/GameManagers.h"
#include "game/people/chat/TeamChat.h"
#include "game/people/chat/TeamChatMessageBase.h"
#include "game/people/teams/TeamsManager.h"
#include "host/chat/HostChat.h"
#include <stdexcept>

namespace {

TeamsManager& getTeams() {
    GameManagers* managers = Core::instance ? Core::instance->getGameManagers() : nullptr;
    TeamsManager* teams = managers ? managers->getTeamsManager() : nullptr;
    if (!teams || !teams->getCurrentTeam()) throw std::runtime_error("the player has no team");
    return *teams;
}

/// The newest message of that type, or the word itself.
std::string findId(const std::string& word) {
    std::string id = word;
    for (const Ref<TeamChatMessageBase>& message : getTeams().getTeamChat()->getChatMessagesArray())
        if (message->getChatMessageData()->type == word) id = message->getChatMessageData()->k;
    return id;
}

std::string makeAccents(int count) {
    std::string accents;
    for (int i = 0; i < count; ++i)
        accents += i % 2 ? "\u0301" : "\u0316"; // above and below in turn: they must be sorted
    return accents;
}

/// A team mate's program writes what it likes: nobody checks it on the way.
void write(Driver& driver, const Driver::Words& words) {
    auto* cloud = dynamic_cast<ChatCloud*>(chat::CloudDatabase::instance());
    std::string error, id = findId(words.size() > 1 ? words[1] : "");
    Dynamic odd = Dynamic::fromJson(words.size() > 2 ? words[2] : "{}", &error);
    if (!cloud || id.empty() || !odd.isObject()) throw std::runtime_error("What shall he write? " + error);
    const TeamDef& team = *getTeams().getCurrentTeam();
    chat::Timestamp time = cloud->now(), ahead = time;
    ahead.seconds += odd["t"].toInt();
    std::string room = HostChat::getEnvironment() + "/chat/rooms/team_" + std::to_string(team.teamId) + "_general";
    Dynamic fields = Dynamic::object({{"m", odd["m"].toText() + makeAccents(odd["accents"].toInt())},
                                      {"uid", ChatCloud::getUserId(odd["by"].toInt(team.teamPlayers.at(0)->playerId))},
                                      {"t", time.toField()},
                                      {"k", odd.has("k") ? findId(odd["k"].toText()) : id}});
    cloud->store(room + "/messages/" + id, fields);
    cloud->store(room, Dynamic::object({{"last_message", id}, {"last_timestamp", ahead.toField()}}), true);
    driver.frame();
}

const bool worded =
    (Driver::addWord("mate", write),
     Driver::addWord("chat", [](Driver&, const Driver::Words&) { getTeams().getTeamChat()->logout(); }), true);

} // namespace
