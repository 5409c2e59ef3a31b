#pragma once
#include "base/Object.h"
#include <string>

class AtlasPage;
class AtlasRegion;

/// Gives an atlas the textures of its pages and regions.
class TextureLoader : public Object {
public:
    virtual void loadPage(AtlasPage& page, const std::string& name) = 0;
    virtual void loadRegion(AtlasRegion& region) = 0;
    virtual void unloadPage(AtlasPage& page) = 0;
};
