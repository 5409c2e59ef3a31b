/*
 * Treats an atlas, a document and a picture as one asset and builds clips from them. After load,
 * each part that finishes prompts a check whether all have, and the last one completes the asset.
 * Every clip handed out shares one texture and ends with the asset.
 */
#include "game/media/spines/SpineAsset.h"
#include "engine/components/clip/GClip.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"

bool SpineAsset::isLoaded() const {
    return spine_atlas && spine_json && spine_gfx && spine_atlas->isLoaded() && spine_json->isLoaded() &&
           spine_gfx->isLoaded();
}

bool SpineAsset::isLoading() const {
    return spine_atlas && spine_json && spine_gfx &&
           (spine_atlas->isLoading() || spine_json->isLoading() || spine_gfx->isLoading());
}

void SpineAsset::load() {
    // When all parts are there already, the end is reported at once instead of waiting for their
    // signals.
    if (isLoaded()) {
        loadingDone();
        return;
    }
    _loading = true;
    // The parts are only listened to here; nothing in this method starts them.
    for (GAsset* part : std::initializer_list<GAsset*>{spine_atlas, spine_json, spine_gfx}) {
        if (!part) continue;
        part->onLoaded.add(bind(this, &SpineAsset::spineFileLoaded));
        part->onFailed.add(bind(this, &SpineAsset::spineFileFailed));
    }
}

void SpineAsset::spineFileLoaded(GAsset*) {
    if (isLoaded()) loadingDone();
}

void SpineAsset::spineFileFailed(GAsset*) { onFailed.dispatch(this); }

GClip* SpineAsset::getComponent() {
    GClip* clip = GNode::createWithComponent<GClip>();
    // Holding the node keeps the clip alive. Each call adds another one, and they are let go only
    // at the disposal.
    _clip_instances.push_back(clip->getNode());
    const std::string& image = spine_gfx->getId();
    // The first call finds the picture's texture or makes it, and later calls reuse the share.
    if (!_texture) {
        GTexture* known = GTextureManager::getTexture(image);
        if (known) _texture = GTextureShare::found(known);
        else if (spine_gfx->getBitmap())
            _texture = GTextureShare(GTextureManager::createTexture(image, *spine_gfx->getBitmap()));
    }
    clip->setup(getId(), spine_atlas->getText(), _texture.get());
    clip->addStructureLoaded(getId(), spine_json->getText());
    clip->setActiveStructure(getId(), "idle");
    return clip;
}

void SpineAsset::onDispose() {
    for (Ref<GAsset> part : std::initializer_list<Ref<GAsset>>{spine_atlas, spine_json, spine_gfx})
        if (part) part->dispose();
    spine_atlas = spine_json = nullptr;
    spine_gfx = nullptr;
    for (Ref<GNode>& node : _clip_instances) {
        // The clips let go of their resources before the texture's share is dropped below.
        if (GClip* clip = node->getComponent<GClip>()) clip->disposeResources();
        node->dispose();
    }
    _clip_instances.clear();
    _texture = {};
    GAsset::onDispose();
}
