#pragma once
#include "base/Object.h"
#include "engine/components/clip/atlas/Atlas.h"
#include "engine/components/clip/attachment/RegionAttachment.h"
#include <string>

class AttachmentBase;

/// Finds the pictures that a clip document names: in its atlas, or without one among the preview textures.
class GAtlasAttachmentLoader : public Object {
public:
    explicit GAtlasAttachmentLoader(Atlas* atlas) : g2d_atlas(atlas) {}
    /// Null when neither the picture nor the placeholder exists.
    Ref<RegionAttachment> newRegionAttachment(AttachmentBase* skin, const std::string& name, const std::string& path);
    Atlas* getAtlas() const { return g2d_atlas.get(); }

protected:
    void onDispose() override;

private:
    Ref<Atlas> g2d_atlas;
};
