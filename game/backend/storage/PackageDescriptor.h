#pragma once
#include <string>
#include <vector>

/// Names the shipped files that are loaded together: an atlas with its description, or a set of single textures.
class PackageDescriptor {
public:
    struct Texture {
        std::string id, url;
    };
    static PackageDescriptor* createAtlas(const std::string& atlasId, const std::string& textureId);
    static PackageDescriptor* createTextures(std::vector<Texture> textures);

    bool isAtlas() const { return !atlasId.empty(); }
    std::string atlasId; // path of the atlas' XML
    std::string textureId; // path of its picture, and the id of the texture made of it
    std::vector<Texture> textures; // of a set: texture ids and paths
};
