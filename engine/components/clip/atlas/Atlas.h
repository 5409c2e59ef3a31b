#pragma once
#include "base/Object.h"
#include "engine/components/clip/atlas/AtlasRegion.h"
#include "engine/components/clip/atlas/TextureLoader.h"
#include <string>
#include <string_view>
#include <vector>

class Reader;

/// A text atlas: which rectangles of an image are which pictures. The order of a block's lines gives their meaning,
/// not the words in front of the colons.
class Atlas : public Object {
public:
    Atlas(std::string_view text, TextureLoader* textureLoader);
    AtlasRegion* findRegion(std::string_view name) const; // null: none

    std::vector<Ref<AtlasPage>> pages;
    std::vector<Ref<AtlasRegion>> regions;
    Ref<TextureLoader> textureLoader;

protected:
    void onDispose() override;

private:
    void load(std::string_view text);
    void readPage(Reader& reader, const std::string& name);
    void readRegion(Reader& reader, const std::string& name);
};
