/*
 * Looks things up in a skeleton's data: items by name, and what an animation says at a given time.
 * Both kinds of key lists go through `keyAt`, which needs them ordered by time.
 */
#include "engine/spine/SpineData.h"
#include <algorithm>

// The first of several equal names wins.
template<class List> static int indexOf(const List& list, const std::string& name) {
    for (size_t i = 0; i < list.size(); ++i)
        if (list[i].name == name) return int(i);
    return -1;
}

int SpineData::findBone(const std::string& name) const { return indexOf(bones, name); }
int SpineData::findSlot(const std::string& name) const { return indexOf(slots, name); }

const SpineData::Skin* SpineData::findSkin(const std::string& name) const {
    int index = indexOf(skins, name);
    return index < 0 ? nullptr : &skins[size_t(index)];
}

const SpineData::Animation* SpineData::findAnimation(const std::string& name) const {
    int index = indexOf(animations, name);
    return index < 0 ? nullptr : &animations[size_t(index)];
}

bool SpineData::Animation::changes(int value) const {
    // A binary search, so `courses` has to stay ordered by value.
    return std::ranges::binary_search(courses, value, {}, &Course::value);
}

bool SpineData::Animation::changesAttachment(int slot) const {
    return std::ranges::any_of(attachments, [slot](auto& switches) { return switches.index == slot; });
}

/// The last key at or before `time`; keys.end() before the first.
template<class Keys> static auto keyAt(const Keys& keys, double time) {
    // With keys at 0 and 1, time 0.5 finds the one after it, at 1, and steps back to 0. Of several
    // keys at the same time the last one counts.
    auto after = std::ranges::upper_bound(keys, time, {}, [](auto& key) { return key.time; });
    return after == keys.begin() ? keys.end() : after - 1;
}

const SpineData::Switch* SpineData::Switches::at(double time) const {
    auto key = keyAt(keys, time);
    return key == keys.end() ? nullptr : &*key;
}

bool SpineData::Course::at(double time, double& result) const {
    auto key = keyAt(keys, time);
    // `result` stays as it was, so the caller must look at the return value.
    if (key == keys.end()) return false;
    auto next = key + 1;
    result = key->value;
    // After the last key its value holds on.
    if (next == keys.end() || key->curve == Key::stepped) return true;
    // Never divides by zero: `next` is later than `time`, and `key` is not.
    double part = (time - key->time) / (next->time - key->time);
    if (key->curve == Key::bezier) {
        // Where on the curve is this time? Halving finds it, whatever the control points are.
        auto on = [](double s, double a, double b, double c, double d) {
            double r = 1 - s;
            return r * r * r * a + 3 * r * r * s * b + 3 * r * s * s * c + s * s * s * d;
        };
        double low = 0, high = 1;
        // Sixteen halvings narrow the place on the curve to 1/65536. For times 0 to 1 with both
        // control times at 0.5, time 0.25 lies at about 0.202.
        for (int i = 0; i < 16; ++i) {
            double middle = (low + high) / 2;
            (on(middle, key->time, key->x1, key->x2, next->time) < time ? low : high) = middle;
        }
        result = on((low + high) / 2, key->value, key->y1, key->y2, next->value);
    } else {
        result += (next->value - key->value) * part;
    }
    return true;
}
