#pragma once
#include "base/Dynamic.h"
#include <compare>
#include <cstdint>

namespace chat {

/// A moment as the chat's database keeps it. In documents it is an object of its two fields.
struct Timestamp {
    int64_t seconds = 0; // since 1970
    int nanoseconds = 0;

    auto operator<=>(const Timestamp&) const = default;
    bool isEpoch() const { return seconds == 0 && nanoseconds == 0; }
    Dynamic toField() const { return Dynamic::object({{"seconds", double(seconds)}, {"nanoseconds", nanoseconds}}); }
    static bool isIn(const Dynamic& field) { return field.isObject() && field.has("seconds"); }
    static Timestamp of(const Dynamic& field) {
        return {int64_t(field["seconds"].toDouble()), field["nanoseconds"].toInt()};
    }
};

} // namespace chat
