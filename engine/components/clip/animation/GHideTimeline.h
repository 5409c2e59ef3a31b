#pragma once
#include "engine/components/clip/animation/PausedTimeline.h"

class Symbol;

/// Hides and shows a symbol; one that shows again starts from its setup pose. It has its own loop but no pause.
class GHideTimeline : public PausedTimeline {
public:
    explicit GHideTimeline(int frameCount) { frames.resize(size_t(frameCount) * 2); }
    int getFrameCount() const { return int(frames.size()) / 2; }
    void setFrame(int frameIndex, double time, bool hidden);
    void apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>* firedEvents,
               double alpha, double endTime) override;
    void setHidden(Symbol& symbol, bool hidden);

private:
    void applyAt(ClipStructure& structure, double lastTime, double time, bool again);
};
