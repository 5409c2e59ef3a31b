#include "desk/server/ChatLog.h"
#include <filesystem>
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

std::string ChatLog::answer(int heard, const std::string& written) {
    std::string error;
    Dynamic changes = Dynamic::fromJson(written, &error), news = Dynamic::object();
    if (heard > _latest) heard = 0; // of a server before this one
    for (const std::string& name : changes.keys()) _documents[name] = {++_latest, changes[name].toJson()};
    if (!changes.keys().empty()) save();
    for (const auto& [name, entry] : _documents)
        if (entry.number > heard) news.set(name, Dynamic::fromJson(entry.fields));
    return Dynamic::object({{"heard", _latest}, {"documents", news}}).toJson();
}

void ChatLog::save() const {
    if (_file.empty()) return;
    Dynamic documents = Dynamic::object();
    for (const auto& [name, entry] : _documents) documents.set(name, Dynamic::fromJson(entry.fields));
    std::ofstream(_file) << documents.toJson();
}
