/*
 * Gives a symbol the picture of the key in force. frames holds the key times and attachmentNames
 * the names at the same indexes, so the two must keep the same length. GAttachmentTimeline first
 * turns the track's time into its own, looping over the last key's time, and then uses the base
 * method.
 */
#include "engine/components/clip/animation/AttachmentTimeline.h"
#include "engine/components/clip/ClipStructure.h"
#include "engine/components/clip/animation/Animation.h"

AttachmentTimeline::AttachmentTimeline(int frameCount) : attachmentNames(size_t(frameCount)) {
    frames.resize(size_t(frameCount));
}

void AttachmentTimeline::setFrame(int frameIndex, double time, const std::optional<std::string>& attachmentName) {
    frames[size_t(frameIndex)] = time;
    attachmentNames[size_t(frameIndex)] = attachmentName;
}

void AttachmentTimeline::apply(ClipStructure& structure, double, double time, std::vector<Ref<Event>>*, double,
                               double) {
    Symbol* symbol = symbolOf(structure);
    if (!symbol || frames.empty()) return;
    // The search gives the key after the time, hence the minus one: keys at 0, 1 and 2 and a time
    // of 1.5 give 2 - 1 = 1. It never goes past the last key, so times from there on are handled
    // apart.
    int key = time >= frames.back() ? getFrameCount() - 1 : Animation::binarySearch1(frames, time) - 1;
    RegionAttachment* picture = nullptr;
    // A key without a name, or an attachment that is no RegionAttachment, leaves null here and so
    // takes the picture away.
    if (key >= 0 && attachmentNames[size_t(key)])
        picture = dynamic_cast<RegionAttachment*>(
            structure.getAttachmentForSymbolIndex(symbolIndex, *attachmentNames[size_t(key)]));
    symbol->attachment = picture;
}

void AttachmentTimeline::onDispose() {
    attachmentNames.clear();
    PausedTimeline::onDispose();
}

void GAttachmentTimeline::apply(ClipStructure& structure, double lastTime, double time,
                                std::vector<Ref<Event>>* firedEvents, double alpha, double endTime) {
    const Symbol* symbol = symbolOf(structure);
    if (!symbol || frames.empty()) return;
    double local = loop(hiddenCheck(*symbol, time), frames.back());
    AttachmentTimeline::apply(structure, lastTime, local, firedEvents, alpha, endTime);
}
