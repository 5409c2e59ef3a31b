#pragma once
#include "engine/components/clip/attachment/Attachment.h"
#include "engine/textures/GTexture.h"
#include <string>

/// A picture on a symbol, with its place relative to it. The texture belongs to the atlas, which others may use too.
class RegionAttachment : public Attachment {
public:
    using Attachment::Attachment;

    /// Null when there is none. A texture made anew under the same id takes the place of a disposed one.
    GTexture* getTexture() const;
    void setTexture(GTexture* texture);

    double x = 0, y = 0; // relative to the symbol
    double scaleX = 1, scaleY = 1;
    double rotation = 0; // degrees
    double width = 0, height = 0;
    double r = 1, g = 1, b = 1, a = 1;
    std::string path; // the region's name in the atlas

protected:
    void onDispose() override;

private:
    mutable WeakRef<GTexture> rendererObject;
    std::string _textureId;
};
