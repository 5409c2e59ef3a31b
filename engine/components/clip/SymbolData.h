#pragma once
#include "base/Object.h"
#include "engine/components/clip/attachment/RegionAttachment.h"
#include <optional>
#include <string>

/// What a clip's document says of one symbol: its parent, its setup pose and its setup picture. Shared by all clips
/// made from that document, and never changed after reading.
class SymbolData : public Object {
public:
    SymbolData(const std::optional<std::string>& name, SymbolData* parent);
    const std::string& getName() const { return _name; }
    SymbolData* getParent() const { return _parent.get(); }
    const std::string& toString() const { return _name; }

    void setAttachment(RegionAttachment* attachment, const std::optional<std::string>& attachmentName, bool additive,
                       const std::optional<std::string>& color);
    RegionAttachment* getAttachment() const { return attachment.get(); }

    double length = 0;
    double x = 0, y = 0;
    double rotation = 0; // degrees
    double scaleX = 1, scaleY = 1;
    bool inheritScale = true, inheritRotation = true;
    bool flipX = false, flipY = false;
    bool hidden = false;
    double alpha = 1;
    Ref<RegionAttachment> attachment;
    bool attachment_add = false;
    double attachment_r = 0, attachment_g = 0, attachment_b = 0, attachment_a = 0;
    std::optional<std::string> attachment_name;
    int drawIndex = -1; // its slot's place in the document; -1: no slot draws it

protected:
    void onDispose() override;

private:
    std::string _name;
    Ref<SymbolData> _parent;
};
