#pragma once
#include "engine/components/clip/animation/PausedTimeline.h"
#include <optional>
#include <string>

/// Changes the picture that a symbol shows.
class AttachmentTimeline : public PausedTimeline {
public:
    explicit AttachmentTimeline(int frameCount);
    int getFrameCount() const { return int(frames.size()); }
    void setFrame(int frameIndex, double time, const std::optional<std::string>& attachmentName); // nothing: no picture
    void apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>* firedEvents,
               double alpha, double endTime) override;
    std::vector<std::optional<std::string>> attachmentNames;

protected:
    void onDispose() override;
};

/// The same with its own pause and loop: what documents are read into.
class GAttachmentTimeline : public AttachmentTimeline {
public:
    using AttachmentTimeline::AttachmentTimeline;
    void apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>* firedEvents,
               double alpha, double endTime) override;
};
