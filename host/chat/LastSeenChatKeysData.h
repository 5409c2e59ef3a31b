#pragma once
#include "host/chat/ChatDocuments.h"
#include <string>
#include <vector>

namespace chat {

/// The last message that the player saw in each room. It stays on the device.
class LastSeenChatKeysData {
public:
    struct LastSeenChatKeysItem {
        std::string ChatId;
        Timestamp Key;
    };

    static LastSeenChatKeysData load(); // empty when there is no file, or a broken one
    void save() const;

    Timestamp GetLastSeenMessage(const std::string& chatId) const;
    void SetLastSeenMessage(const std::string& chatId, int64_t seconds, int nanoseconds);

private:
    std::vector<LastSeenChatKeysItem> Data;
};

} // namespace chat
