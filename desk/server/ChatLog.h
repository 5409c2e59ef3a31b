#pragma once
#include "desk/server/Player.h"
#include <map>
#include <string>

/// The documents of the chat, for all who play on this server. Who asks hands over what he wrote, and gets what is newer
/// than what he has heard: of his own team's room, and of who they are.
class ChatLog {
public:
    explicit ChatLog(const std::string& players); // the folder of their files; "": forgotten
    std::string answer(const Player& writer, int heard, const std::string& room, const std::string& written);

private:
    struct Entry {
        int number; // of the change
        std::string fields; // as JSON: no reference may be shared between threads
    };
    bool isAllowed(const Player& writer, const std::string& document, const Dynamic& fields) const;
    void save() const;

    std::string _file;
    std::map<std::string, Entry> _documents; // by their whole names
    int _latest = 0;
};
