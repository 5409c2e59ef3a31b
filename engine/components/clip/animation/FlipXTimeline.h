#pragma once
#include "engine/components/clip/animation/PausedTimeline.h"

class Symbol;

/// Mirrors a symbol. It follows the track's time as it comes, without a pause or a loop.
class FlipXTimeline : public PausedTimeline {
public:
    explicit FlipXTimeline(int frameCount) { frames.resize(size_t(frameCount) * 2); }
    int getFrameCount() const { return int(frames.size()) / 2; }
    void setFrame(int frameIndex, double time, bool flip);
    void apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>* firedEvents,
               double alpha, double endTime) override;
    virtual void setFlip(Symbol& symbol, bool flip);

private:
    void applyAt(ClipStructure& structure, double lastTime, double time, bool again);
};

/// The same upside down.
class FlipYTimeline : public FlipXTimeline {
public:
    using FlipXTimeline::FlipXTimeline;
    void setFlip(Symbol& symbol, bool flip) override;
};
