/*
 * Stores time and percent as a key of two entries and leaves easing, pause and loop to
 * CurveTimeline, so just the step that writes to the symbol is its own.
 */
#pragma once
#include "engine/components/clip/animation/CurveTimeline.h"

/// Fades a symbol. Its keys are in percent.
class GAlphaTimeline : public CurveTimeline {
public:
    explicit GAlphaTimeline(int frameCount) : CurveTimeline(frameCount, 2) {}
    void setFrame(int frameIndex, double time, double percent) { setFrameValues(frameIndex, {time, percent}); }
    void apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>* firedEvents,
               double alpha, double endTime) override;
};
