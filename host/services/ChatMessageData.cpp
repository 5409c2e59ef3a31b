#include "host/services/ChatMessageData.h"

static std::string toText(const Dynamic& value) { return value.isNull() ? "null" : value.toText(); }

ChatMessageData::ChatMessageData(const Dynamic& source)
    : text(toText(source["m"])), uid(toText(source["uid"])), k(toText(source["k"])), roomId(toText(source["RoomId"])),
      deletedBy(toText(source["d"])), key{int64_t(source["Seconds"].toDouble()), source["Nanoseconds"].toInt()},
      type("text") {}
