/*
 * Moves one track entry through time and tells listeners of its start, events, completion and end.
 * apply poses the structure at the entry's time and then keeps that time as lastTime; update moves
 * the time on but decides by lastTime, so an ending or a follow-up waits until its moment has been
 * posed. Listeners may replace the track in the middle of either call, so both work on their own
 * reference to the entry.
 */
#include "engine/components/clip/animation/AnimationState.h"
#include "engine/components/clip/ClipStructure.h"
#include "engine/components/clip/Exception.h"
#include <cmath>

AnimationState::AnimationState(AnimationStateData* data) : _data(data) {
    if (!data) throw Exception("data cannot be null.");
}

void AnimationState::update(double seconds) {
    Ref<TrackEntry> entry = _track;
    if (!entry) return;
    // Whole milliseconds, halves up
    entry->time = std::floor((entry->time + timeScale * seconds * entry->timeScale) * 1000 + 0.5) / 1000;
    if (Ref<TrackEntry> next = entry->next) {
        // The follow-up's time is negative while it waits. With a delay of 2, a lastTime of 1.5
        // gives -0.5 and it waits; 2.25 gives 0.25 and it starts a quarter of a second in.
        next->time = entry->lastTime - next->delay;
        if (next->time >= 0) setCurrent(next.get());
    } else if (!entry->loop && entry->lastTime >= entry->endTime) {
        entry->time = entry->endTime;
        clearTrack();
    }
}

void AnimationState::apply(ClipStructure& structure) {
    if (isDisposed() || !_track) return;
    Ref<TrackEntry> entry = _track;
    double time = entry->loop ? entry->time : std::min(entry->time, entry->endTime);
    double lastTime = entry->lastTime, endTime = entry->endTime;
    _events.clear();
    entry->animation->apply(&structure, lastTime, time, entry->loop, &_events, endTime);

    // The size is read anew each round because a listener may call clear, which empties this list.
    // The local reference keeps the event alive through both calls.
    for (size_t i = 0; i < _events.size(); ++i) {
        Ref<Event> event = _events[i];
        entry->onEvent.invoke(*entry, *event);
        onEvent.invoke(*entry, *event);
    }
    // A looping entry completes when its place within the length falls back: with a length of 1,
    // going from 0.98 to 1 takes the remainder from 0.98 to 0. A length of 0 gives no number to
    // compare, so such a loop never completes.
    bool completed =
        entry->loop ? std::fmod(lastTime, endTime) > std::fmod(time, endTime) : lastTime < endTime && endTime <= time;
    if (completed) {
        entry->onComplete.invoke(*entry);
        onComplete.invoke(*entry);
    }
    entry->lastTime = entry->time;
}

Animation* AnimationState::find(std::optional<std::string_view> name) const {
    if (!_data || !_data->getStructureData()) throw Exception("data cannot be null.");
    Animation* animation = _data->getStructureData()->getAnimation(name);
    if (!animation) throw Exception("Animation not found: " + std::string(*name));
    return animation;
}

TrackEntry* AnimationState::setAnimationByName(std::optional<std::string_view> name, bool loop) {
    return setAnimation(find(name), loop);
}

TrackEntry* AnimationState::setAnimation(Animation* animation, bool loop) {
    Ref<TrackEntry> entry = addAnimation(0, animation, loop, 0);
    setCurrent(entry.get());
    return entry.get();
}

Ref<TrackEntry> AnimationState::addAnimationByName(int trackIndex, std::optional<std::string_view> name, bool loop,
                                                   double delay) {
    return addAnimation(trackIndex, find(name), loop, delay);
}

// Nothing is linked here: the entry plays only once it is another entry's `next` or is given to
// setCurrent. The animation must not be null, since its duration is copied now.
Ref<TrackEntry> AnimationState::addAnimation(int, Animation* animation, bool loop, double delay) {
    Ref<TrackEntry> entry = make<TrackEntry>();
    entry->animation = animation;
    entry->loop = loop;
    entry->delay = delay;
    entry->endTime = animation->duration;
    return entry;
}

void AnimationState::endCurrent() {
    Ref<TrackEntry> entry = _track;
    if (!entry || entry->ending) return;
    // A listener that starts the next animation comes back here: the end is told once.
    entry->ending = true;
    entry->onEnd.invoke(*entry);
    onEnd.invoke(*entry);
}

void AnimationState::setCurrent(TrackEntry* value) {
    // Held before endCurrent, because listeners run there while `_track` does not own the new
    // entry yet.
    Ref<TrackEntry> entry(value);
    endCurrent();
    _track = entry;
    entry->onStart.invoke(*entry);
    onStart.invoke(*entry);
}

void AnimationState::clearTrack() {
    Ref<TrackEntry> ended = _track;
    endCurrent();
    // A listener may have started the next animation already: that one stays.
    if (_track == ended) _track = nullptr;
}

void AnimationState::clear() {
    for (auto& event : _events) event->dispose();
    _events.clear();
    _track = nullptr;
    onStart.dispose();
    onEnd.dispose();
    onComplete.dispose();
    onEvent.dispose();
}

void AnimationState::onDispose() {
    if (_data) _data->dispose();
    _data = nullptr;
    clear();
    Object::onDispose();
}
