#pragma once
#include "base/Object.h"
#include "engine/components/clip/SymbolData.h"
#include "engine/components/clip/animation/Animation.h"
#include "engine/components/clip/animation/EventData.h"
#include "engine/components/clip/attachment/AttachmentBase.h"
#include "engine/components/clip/attachment/GAtlasAttachmentLoader.h"
#include "engine/geom/GPoint.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// One clip document, read once: symbols, skins and animations. All clips of its id share it; the last one to let go
/// of it frees it, and with it the atlas that its pictures come from.
class ClipStructureData : public Object {
public:
    SymbolData* getSymbol(std::optional<std::string_view> symbolName) const; // null: none
    int getSymbolIndex(std::optional<std::string_view> symbolName) const; // -1: none
    Animation* getAnimation(std::optional<std::string_view> animationName) const; // null: none
    void setBounds(double x, double y, double width, double height);
    const std::string& toString() const { return name; }

    std::string name;
    std::vector<Ref<SymbolData>> symbols; // parents before children; the position is the symbol's index
    std::vector<Ref<AttachmentBase>> skins;
    Ref<AttachmentBase> defaultAttachmentBase;
    std::vector<Ref<EventData>> events;
    std::vector<Ref<Animation>> animations;
    double width = 0, height = 0;
    std::optional<std::string> version, hash;
    double boundsX = 0, boundsY = 0, boundsW = 0, boundsH = 0;
    std::vector<GPoint> pivots;
    Ref<GAtlasAttachmentLoader> attachmentLoader; // held so that the pictures outlive the clip that loaded them

protected:
    void onDispose() override;
};
