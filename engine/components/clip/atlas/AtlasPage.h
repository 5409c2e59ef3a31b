/*
 * Holds what an atlas says about one image; a texture loader adds the texture and may correct the
 * size.
 */
#pragma once
#include "base/Object.h"
#include "engine/textures/GTexture.h"
#include <string>

/// One image of a text atlas.
class AtlasPage : public Object {
public:
    std::string name, format, minFilter, magFilter;
    std::string uWrap = "clampToEdge", vWrap = "clampToEdge";
    WeakRef<GTexture> rendererObject;
    int width = 0, height = 0;
};
