#include "desk/server/ChatLog.h"
#include "base/Pattern.h"
#include "base/Text.h"
#include "desk/server/ServerClock.h"
#include "host/chat/Timestamp.h"
#include <fstream>
#include <sstream>

ChatLog::ChatLog(const std::string& players) : _file(players.empty() ? "" : players + "/chat.json") {
    if (_file.empty()) return;
    std::stringstream text;
    text << std::ifstream(_file).rdbuf();
    std::string error;
    Dynamic kept = Dynamic::fromJson(text.str(), &error);
    for (const std::string& name : kept.keys()) _documents[name] = {++_latest, kept[name].toJson()};
}

static std::string getRoom(const Player& player) { return "team_" + player.state["team"]["id"].toText() + "_general"; }

/// Nobody speaks for another player, with another time, or in another team's room. Members whom nobody plays talk through
/// everybody's game.
bool ChatLog::isAllowed(const Player& writer, const std::string& document, const Dynamic& fields) const {
    constexpr int CLOCKS = 60; // seconds by which they differ
    std::vector<std::string> name = split(document, "/"); // "dev/chat/users/desk_7"
    auto isHis = [&](const std::string& user) {
        static const Pattern form("^desk_([1-9][0-9]*)$"); // readers find the player in whatever looks like it
        auto parts = form.find(user);
        return parts && ((*parts)[1] == writer.id || !writer.everybody->contains((*parts)[1]));
    };
    if (name.size() == 4 && name[2] == "users") return isHis(name[3]);
    bool isMessage = name.size() == 6 && name[4] == "messages";
    if ((name.size() != 4 && !isMessage) || name[2] != "rooms" || name[3] != getRoom(writer)) return false;
    Dynamic time = fields[isMessage ? "t" : "last_timestamp"];
    if (double(chat::Timestamp::of(time).seconds) > ServerClock::utcSeconds() + CLOCKS) return false;
    if (!isMessage) return true;
    auto known = _documents.find(document);
    std::string error, user = fields["uid"].toText();
    return isHis(user) && fields["k"].toText() == name[5] &&
           (known == _documents.end() || Dynamic::fromJson(known->second.fields, &error)["uid"].toText() == user);
}

/// Who comes from another room has heard nothing of this one.
std::string ChatLog::answer(const Player& writer, int heard, const std::string& room, const std::string& written) {
    std::string error;
    Dynamic changes = Dynamic::fromJson(written, &error), news = Dynamic::object();
    if (heard > _latest) heard = 0; // of a server before this one
    int before = _latest;
    for (const std::string& name : changes.keys())
        if (isAllowed(writer, name, changes[name])) _documents[name] = {++_latest, changes[name].toJson()};
    if (_latest != before) save();
    const std::string own = getRoom(writer);
    for (const auto& [name, entry] : _documents) {
        bool isSaid = contains(name, "/rooms/"), isHis = contains(name + "/", "/rooms/" + own + "/");
        if (isSaid && !isHis) continue;
        if (entry.number > (isSaid && room != own ? 0 : heard)) news.set(name, Dynamic::fromJson(entry.fields));
    }
    return Dynamic::object({{"heard", _latest}, {"room", own}, {"documents", news}}).toJson();
}

void ChatLog::save() const {
    if (_file.empty()) return;
    Dynamic documents = Dynamic::object();
    for (const auto& [name, entry] : _documents) documents.set(name, Dynamic::fromJson(entry.fields));
    std::ofstream(_file) << documents.toJson();
}
