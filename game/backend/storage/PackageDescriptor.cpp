/*
 * Fills a new descriptor for one of its two uses; an empty `atlasId` marks a set. The caller has
 * to delete it.
 */
#include "game/backend/storage/PackageDescriptor.h"

PackageDescriptor* PackageDescriptor::createAtlas(const std::string& atlasId, const std::string& textureId) {
    auto* made = new PackageDescriptor;
    made->atlasId = atlasId;
    made->textureId = textureId;
    return made;
}

PackageDescriptor* PackageDescriptor::createTextures(std::vector<Texture> textures) {
    auto* made = new PackageDescriptor;
    made->textures = std::move(textures);
    return made;
}
