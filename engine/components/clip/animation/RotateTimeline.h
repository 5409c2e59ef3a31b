#pragma once
#include "engine/components/clip/animation/CurveTimeline.h"

/// Turns a symbol, always the short way round.
class RotateTimeline : public CurveTimeline {
public:
    explicit RotateTimeline(int frameCount) : CurveTimeline(frameCount, 2) {}
    void setFrame(int frameIndex, double time, double angle) { setFrameValues(frameIndex, {time, angle}); }
    void apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>* firedEvents,
               double alpha, double endTime) override;
};

/// The same with its own pause and loop: what documents are read into.
class GRotateTimeline : public RotateTimeline {
public:
    using RotateTimeline::RotateTimeline;
    void apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>* firedEvents,
               double alpha, double endTime) override {
        RotateTimeline::apply(structure, lastTime, localTime(structure, time), firedEvents, alpha, endTime);
    }
};
