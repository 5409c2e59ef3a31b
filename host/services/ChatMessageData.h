#pragma once
#include "base/Dynamic.h"
#include <compare>
#include <cstdint>
#include <string>

class TeamJoinRequestDef;
class TeamRequestAmountItemDef;

/// A message's place in time: when the server stored it, since 1970.
struct ChatMessageKey {
    int64_t seconds = 0;
    int nanoseconds = 0;
    auto operator<=>(const ChatMessageKey&) const = default;
};

/// A message as the game shows it. Texts that are missing in its source read "null".
class ChatMessageData : public Object {
public:
    ChatMessageData() = default;
    explicit ChatMessageData(const Dynamic& source); // m, uid, k, d, RoomId, Seconds, Nanoseconds
    bool isDeleted() const { return !deletedBy.empty() && deletedBy != "null"; }

    std::string text, uid, k, roomId, deletedBy;
    ChatMessageKey key;
    // what it asks the team for, or who wants to join it: the game's own messages
    Ref<TeamRequestAmountItemDef> requestData;
    Ref<TeamJoinRequestDef> joinRequestData;
    std::string type;
};

/// Somebody who chats.
class ChatUserInfo {
public:
    std::string uid, name;
    int avatarId = 0;
};
