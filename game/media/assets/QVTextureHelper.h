#pragma once
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTexture.h"
#include <string>

/// Turns shipped files into textures, atlases and skins.
class QVTextureHelper {
public:
    /// The registered texture of that id, else one made of the shipped file.
    static GTexture* getTexture(const std::string& resourceId);
    /// A shipped picture, decoded now if it is still packed. Null when there is none.
    static Ref<GBitmap> getPicture(const std::string& resourceId);
    /// A texture and its parts; one that exists already is used as it is. Null when the picture is broken.
    static GTexture* createAtlas(const std::string& textureId, const Ref<GBitmap>& bitmap, const std::string& xml,
                                 bool prefixParentId = false, double scaleFactor = 1);
    static GTexture* createTexture(const std::string& id, const Ref<GBitmap>& bitmap);
    /// Makes what an XML's root holds; skins register themselves. Throws when the text is broken.
    static void createPrototypes(const std::string& xml, const std::string& file);
};
