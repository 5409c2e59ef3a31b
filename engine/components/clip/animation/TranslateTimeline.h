#pragma once
#include "engine/components/clip/animation/CurveTimeline.h"

/// Moves a symbol away from its setup place.
class TranslateTimeline : public CurveTimeline {
public:
    explicit TranslateTimeline(int frameCount) : CurveTimeline(frameCount, 3) {}
    void setFrame(int frameIndex, double time, double x, double y) { setFrameValues(frameIndex, {time, x, y}); }
    void apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>* firedEvents,
               double alpha, double endTime) override;
};

/// The same with its own pause and loop: what documents are read into.
class GTranslateTimeline : public TranslateTimeline {
public:
    using TranslateTimeline::TranslateTimeline;
    void apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>* firedEvents,
               double alpha, double endTime) override {
        TranslateTimeline::apply(structure, lastTime, localTime(structure, time), firedEvents, alpha, endTime);
    }
};
