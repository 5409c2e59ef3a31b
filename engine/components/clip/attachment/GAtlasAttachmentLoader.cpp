/*
 * Looks up a picture by its path and wraps the texture in an attachment that bears the name.
 */
#include "engine/components/clip/attachment/GAtlasAttachmentLoader.h"
#include "engine/textures/GTextureManager.h"

Ref<RegionAttachment> GAtlasAttachmentLoader::newRegionAttachment(AttachmentBase*, const std::string& name,
                                                                  const std::string& path) {
    GTexture* texture = nullptr;
    if (!g2d_atlas) {
        texture = GTextureManager::getTexture("npc_preview_" + path);
    } else {
        if (AtlasRegion* region = g2d_atlas->findRegion(path)) texture = region->rendererObject.get();
        // Only a clip with an atlas falls back to this placeholder; without one, a missing preview
        // gives no attachment.
        if (!texture) texture = GTextureManager::getTexture("dev");
    }
    if (!texture) return nullptr;
    Ref<RegionAttachment> attachment = make<RegionAttachment>(name);
    attachment->setTexture(texture);
    return attachment;
}

void GAtlasAttachmentLoader::onDispose() {
    // The atlas is disposed along with the loader, whoever else still refers to it.
    if (g2d_atlas) g2d_atlas->dispose();
    g2d_atlas = nullptr;
    Object::onDispose();
}
