#pragma once
#include "base/Dynamic.h"
#include "engine/textures/GBitmap.h"
#include <string>

/// A loaded file as it travels through the game: its bytes, or the picture that they were decoded to.
struct Resource {
    std::string bytes;
    Ref<GBitmap> bitmap;

    bool isEmpty() const { return bytes.empty() && !bitmap; }
    const std::string& getAsString() const { return bytes; }
    const std::string& getAsBytes() const { return bytes; }
    Dynamic getAsObject() const { // of JSON; null when it is none
        std::string error;
        return Dynamic::fromJson(bytes, &error);
    }
};
