#pragma once
#include <string>
#include <vector>

/// Numbers of what the game has to tell this player, until he has seen it: he may leave while its page waits behind
/// another one, and reads it the next time.
///
///     static const UnreadPages unread("unread_quests_");
class UnreadPages {
public:
    explicit UnreadPages(const char* kind) : _kind(kind) {}
    std::vector<int> get() const;
    void set(int id, bool isUnread) const;

private:
    std::string getKey() const;
    const char* _kind;
};
