/*
 * Builds textures from shipped pictures and registers them by id with GTextureManager. Every
 * method that returns a texture first looks for one of that id, so a repeated call returns the
 * existing one and ignores the picture, XML and scale it was given. A picture that can't be had
 * gives null, and callers have to check for it.
 */
#include "game/media/assets/QVTextureHelper.h"
#include "client/log/MurroError.h"
#include "engine/gui/GPrototype.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/textures/GTextureManager.h"
#include "game/backend/storage/EmbeddedData.h"

GTexture* QVTextureHelper::getTexture(const std::string& resourceId) {
    if (GTexture* existing = GTextureManager::getTexture(resourceId)) return existing;
    Ref<GBitmap> bitmap = getPicture(resourceId);
    return bitmap ? GTextureManager::createTexture(resourceId, *bitmap) : nullptr;
}

Ref<GBitmap> QVTextureHelper::getPicture(const std::string& resourceId) {
    EmbeddedData* shipped = EmbeddedData::instance();
    Resource file = shipped->getResource(resourceId);
    // Without a decoded bitmap in the store, the file's bytes are decoded here for this caller.
    if (!file.bitmap) return GBitmap::decode(file.bytes);
    // The local file still holds a reference, so the picture outlives its removal from the store.
    shipped->forgetBitmap(resourceId); // it takes forty times the memory of its file
    return file.bitmap;
}

GTexture* QVTextureHelper::createAtlas(const std::string& textureId, const Ref<GBitmap>& bitmap, const std::string& xml,
                                       bool prefixParentId, double scaleFactor) {
    if (GTexture* existing = GTextureManager::getTexture(textureId)) return existing;
    GTexture* texture = bitmap ? GTextureManager::createTexture(textureId, *bitmap, scaleFactor) : nullptr;
    if (!texture) {
        MurroError::error("QVTextureHelper.createAtlas - subtexture failed", textureId + " error: no picture");
        return nullptr;
    }
    // An atlas without parts is reported but still returned, so the whole picture stays usable
    // under textureId.
    if (GTextureManager::createSubTextures(*texture, xml, prefixParentId).empty())
        MurroError::error("QVTextureHelper.createAtlas - textures failed", textureId + " error: no parts");
    return texture;
}

GTexture* QVTextureHelper::createTexture(const std::string& id, const Ref<GBitmap>& bitmap) {
    if (GTexture* existing = GTextureManager::getTexture(id)) return existing;
    return bitmap ? GTextureManager::createTexture(id, *bitmap) : nullptr;
}

void QVTextureHelper::createPrototypes(const std::string& xml, const std::string& file) {
    for (const Ref<GPrototype>& child : GXmlPrototypeParser::fromXml(xml, file)->children)
        GPrototypeFactory::createInstance(*child);
}
