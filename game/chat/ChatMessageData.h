#pragma once
#include "game/teams/TeamJoinRequestDef.h"
#include "game/teams/TeamRequestAmountItemDef.h"
#include <cstdint>

/// When the server got a message: what orders those of a room.
struct ChatMessageKey {
    int64_t seconds = 0;
    int nanoseconds = 0;
    auto operator<=>(const ChatMessageKey&) const = default;
};

/// One message: what somebody wrote, or a request that the game shows among the messages.
class ChatMessageData : public Object {
public:
    std::string text, uid, k, roomId, deletedBy;           // `uid` wrote it; `k` is its id, once in a room
    ChatMessageKey key;
    Ref<TeamRequestAmountItemDef> requestData;             // somebody asks for help
    Ref<TeamJoinRequestDef> joinRequestData;               // somebody wants to join
};

/// Somebody who writes.
class ChatUserInfo {
public:
    std::string uid, name;
    int avatarId = 0;
};
