#pragma once
#include "host/chat/Timestamp.h"
#include <optional>
#include <string>

namespace chat {

/// When a message was stored: its place among the others. 1970 means that there is none.
struct MessageKey {
    chat::Timestamp Timestamp;

    MessageKey() = default;
    explicit MessageKey(chat::Timestamp timestamp) : Timestamp(timestamp) {}
    MessageKey(int64_t seconds, int nanoseconds) { SetTimestampFromSeconds(seconds, nanoseconds); }
    void SetTimestampFromSeconds(int64_t seconds, int nanoseconds) { Timestamp = {seconds, nanoseconds / 100 * 100}; }
    bool IsEmpty() const { return Timestamp.isEpoch(); }
};

/// A message as the database keeps it. Deleted ones stay, without their text.
struct ChatMessageData {
    std::string m; // text
    std::optional<std::string> uid; // of the sender
    std::optional<std::string> d; // of whoever deleted it
    Dynamic t; // when the server stored it; nothing while it hasn't
    std::string k; // id of its document
    std::string RoomId;

    static ChatMessageData of(const Dynamic& fields);
    Dynamic toFields() const; // those that are stored
    Dynamic toSource() const; // what the game reads, its time in seconds

    static int CompareKeys(const MessageKey& key1, const MessageKey& key2);
    int CompareKey(const ChatMessageData& other) const; // 0 when the other one has no time
};

/// Somebody who chats.
struct ChatUserData {
    std::string n, id, name; // n is the one shown
    int a = 0; // avatar
    std::string uid;
};

/// Each chat manager makes a session; all that belongs to an earlier one then keeps still.
struct SessionCounter {
    static inline int ValidatorToken = 0;
    static inline double ServerTime = 0; // seconds; 0 until it is known
};

} // namespace chat
