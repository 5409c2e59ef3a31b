#pragma once
#include "engine/components/clip/animation/TranslateTimeline.h"

/// Scales a symbol by factors of its setup scale.
class ScaleTimeline : public TranslateTimeline {
public:
    using TranslateTimeline::TranslateTimeline;
    void apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>* firedEvents,
               double alpha, double endTime) override;
};

/// The same with its own pause and loop: what documents are read into. At exactly the last key's time it is back at
/// the first, where the other kinds still show the last.
class GScaleTimeline : public ScaleTimeline {
public:
    using ScaleTimeline::ScaleTimeline;
    void apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>* firedEvents,
               double alpha, double endTime) override {
        ScaleTimeline::apply(structure, lastTime, localTime(structure, time, true), firedEvents, alpha, endTime);
    }
};
