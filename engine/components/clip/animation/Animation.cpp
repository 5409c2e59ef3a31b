/*
 * Spreads one pose call over an animation's timelines and finds keys by time for them. apply hands
 * the structure, both times and the event list to each timeline in order. Removing a timeline puts
 * a null in its place, so every walk over the list has to test for it.
 */
#include "engine/components/clip/animation/Animation.h"
#include "engine/components/clip/Exception.h"

Animation::Animation(const std::optional<std::string>& name, std::vector<Ref<Timeline>> timelines, double duration,
                     const std::optional<std::string>& type)
    : duration(duration), _type(type.value_or("loop")), _timelines(std::move(timelines)) {
    if (!name) throw Exception("name cannot be null.");
    _name = *name;
}

void Animation::apply(ClipStructure* structure, double lastTime, double time, bool, std::vector<Ref<Event>>* events,
                      double endTime) {
    if (!structure) throw Exception("structure cannot be null.");
    for (auto& timeline : _timelines)
        if (timeline) timeline->apply(*structure, lastTime, time, events, 1, endTime);
}

void Animation::removeTimelinesBySymbolIndex(int symbolIndex) {
    for (auto& timeline : _timelines)
        if (timeline && timeline->getSymbolIndex() == symbolIndex) timeline = nullptr;
}

// `high` starts at the last row but one, so the result never goes past the last row. With times 0,
// 1, 2, 3, a step of 1 and a target of 1.5, `current` is 1, then 0; the bounds meet at 1 and the
// result is 2. With two rows or fewer the answer is `step`, whatever the target.
int Animation::binarySearch(const std::vector<double>& values, double target, int step) {
    int low = 0, high = int(values.size()) / step - 2;
    if (high <= 0) return step;
    for (int current = high / 2;; current = (low + high) / 2) {
        if (values[size_t(current + 1) * size_t(step)] <= target) low = current + 1;
        else high = current;
        if (low == high) return (low + 1) * step;
    }
}

int Animation::binarySearch1(const std::vector<double>& values, double target) {
    return values.size() < 2 ? 0 : binarySearch(values, target, 1);
}

void Animation::onDispose() {
    _name.clear();
    _type.clear();
    for (auto& timeline : _timelines)
        if (timeline) timeline->dispose();
    _timelines.clear();
    Object::onDispose();
}
