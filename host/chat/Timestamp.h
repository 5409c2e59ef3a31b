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
        constexpr double LATEST = 253402300799; // the year 9999; whoever writes a message may write anything
        double seconds = field["seconds"].toDouble();
        return {seconds > 0 ? int64_t(seconds < LATEST ? seconds : LATEST) : 0, field["nanoseconds"].toInt()};
    }
};

} // namespace chat
