#pragma once
#include "engine/components/clip/animation/AnimationStateData.h"
#include "engine/components/clip/animation/Event.h"
#include "engine/components/clip/animation/TrackEntry.h"
#include <optional>
#include <string_view>

class ClipStructure;

/// Plays the animations of one clip, one at a time. Each frame its owner applies it to the structure, then updates it.
/// Listeners run inside these calls and may start other animations.
class AnimationState : public Object {
public:
    explicit AnimationState(AnimationStateData* data);
    void update(double seconds);
    void apply(ClipStructure& structure);

    TrackEntry* setAnimationByName(std::optional<std::string_view> name, bool loop); // throws when there is none
    TrackEntry* setAnimation(Animation* animation, bool loop);
    /// These two make an entry that waits for its user to place it after another one.
    Ref<TrackEntry> addAnimationByName(int trackIndex, std::optional<std::string_view> name, bool loop, double delay);
    Ref<TrackEntry> addAnimation(int trackIndex, Animation* animation, bool loop, double delay);
    void setCurrent(TrackEntry* entry);
    TrackEntry* getCurrent(int trackIndex = 0) const { return _track.get(); }
    void clearTrack();
    void clear(); // forgets what plays and who listens, without a call
    AnimationStateData* getData() const { return _data.get(); }
    std::string toString() const { return ""; }

    Listeners onStart, onEnd, onComplete; // called after the entry's own
    EventListeners onEvent;
    double timeScale = 1;

protected:
    void onDispose() override;

private:
    Animation* find(std::optional<std::string_view> name) const;
    void endCurrent();
    Ref<AnimationStateData> _data;
    std::vector<Ref<Event>> _events; // of the last pose
    Ref<TrackEntry> _track;
};
