#pragma once
#include "base/Object.h"
#include "engine/components/clip/ClipStructureData.h"
#include "engine/components/clip/StructureSlotDrawIndex.h"
#include <map>
#include <optional>
#include <string>
#include <string_view>

class CurveTimeline;
class Dynamic;

/// Reads clip documents, each once per id; whoever asks for the id again shares the result.
class ClipStructureParser {
public:
    using SlotMap = std::map<std::string, StructureSlotDrawIndex>;
    using KnownStructures = std::map<std::string, Ref<ClipStructureData>, std::less<>>;

    explicit ClipStructureParser(GAtlasAttachmentLoader* attachmentLoader) : attachmentLoader(attachmentLoader) {}
    /// Throws an `Exception` that names what is wrong with the document; then nothing is remembered of it.
    Ref<ClipStructureData> readStructureData(const std::optional<std::string_view>& text, const std::string& name);
    static KnownStructures& getKnownStructures();

    static const StructureSlotDrawIndex* getObjectFromDictOfSlots(const std::string& boneName, const SlotMap& slots);
    Ref<RegionAttachment> readAttachment(AttachmentBase& skin, const std::string& key, const Dynamic& object);
    void readAnimation(const std::string& name, const Dynamic& object, ClipStructureData& data);
    static int setHiddenTimelinesAsFirst(const Timeline& a, const Timeline& b);
    static void readCurve(CurveTimeline& timeline, int frameIndex, const Dynamic& key);
    /// One channel, 0 to 1, of a colour written as eight hexadecimal digits: red, green, blue, alpha.
    static double toColor(const std::string& hex, int component);

    Ref<GAtlasAttachmentLoader> attachmentLoader;
    double scale = 1;

private:
    void readHead(const Dynamic& root, ClipStructureData& data);
    void readSymbols(const Dynamic& root, const SlotMap& slots, ClipStructureData& data);
    void readSkins(const Dynamic& root, const SlotMap& slots, ClipStructureData& data);
    void readSlotAttachments(const Dynamic& root, ClipStructureData& data);
    Ref<Timeline> readBoneTimeline(const std::string& kind, int symbolIndex, const Dynamic& keys, double& end);
};
