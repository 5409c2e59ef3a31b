/*
 * Translates a chat message between the fields the database stores, its struct and the form the
 * game reads, and orders messages by time. A missing text travels as null in both directions.
 * RoomId isn't among the stored fields: `of` leaves it empty, and ChatRoom fills it in after
 * reading.
 */
#include "host/chat/ChatDocuments.h"

namespace chat {

static std::optional<std::string> toOptional(const Dynamic& field) {
    if (field.isNull()) return {};
    return field.toText();
}
static Dynamic toField(const std::optional<std::string>& text) { return text ? Dynamic(*text) : Dynamic(); }

ChatMessageData ChatMessageData::of(const Dynamic& fields) {
    return {.m = fields["m"].toText(),
            .uid = toOptional(fields["uid"]),
            .d = toOptional(fields["d"]),
            .t = fields["t"],
            .k = fields["k"].toText(),
            .RoomId = {}};
}

Dynamic ChatMessageData::toFields() const {
    return Dynamic::object({{"m", m}, {"uid", toField(uid)}, {"d", toField(d)}, {"t", t}, {"k", k}});
}

Dynamic ChatMessageData::toSource() const {
    // This constructor cuts the nanoseconds down to whole hundreds, so 123456789 reaches the game
    // as 123456700.
    MessageKey key(Timestamp::of(t).seconds, Timestamp::of(t).nanoseconds);
    return Dynamic::object({{"m", m},
                            {"uid", toField(uid)},
                            {"d", toField(d)},
                            {"k", k},
                            {"RoomId", RoomId},
                            {"Seconds", double(key.Timestamp.seconds)},
                            {"Nanoseconds", key.Timestamp.nanoseconds}});
}

int ChatMessageData::CompareKeys(const MessageKey& key1, const MessageKey& key2) {
    return key1.Timestamp < key2.Timestamp ? -1 : key1.Timestamp > key2.Timestamp ? 1 : 0;
}

int ChatMessageData::CompareKey(const ChatMessageData& other) const {
    return Timestamp::isIn(other.t) ? CompareKeys(MessageKey(Timestamp::of(t)), MessageKey(Timestamp::of(other.t))) : 0;
}

} // namespace chat
