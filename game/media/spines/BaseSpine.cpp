/*
 * Joins a skeleton's clip to the loader that fetches its files and passes the loader's result on
 * to its own listeners. A clip comes about in makeClip, either at once from setupEmbedded or, in
 * the subclasses, at the first getClip after the loading. The playback methods go through the
 * virtual getClip, so one of them may be the call that makes the clip, and without a clip they do
 * nothing.
 */
#include "game/media/spines/BaseSpine.h"
#include "base/Register.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"

static const Register<BaseSpine> registered("BaseSpine", [](auto& c) { c.template constructor<SPINELoader*>(); });
static const Register<ButtonSpine, BaseSpine> registeredButton("ButtonSpine",
                                                               [](auto& c) { c.template constructor<SPINELoader*>(); });
static const Register<AutoCreationSpine, BaseSpine> registeredAuto("AutoCreationSpine", [](auto& c) {
    c.template constructor<SPINELoader*>();
    c.property("index", &AutoCreationSpine::index);
    c.property("id", &AutoCreationSpine::id);
});

BaseSpine::BaseSpine(SPINELoader* loader) : _loader(loader) {
    if (!loader) return;
    loader->onLoaded().add(bind(this, &BaseSpine::loaded));
    loader->onFailed().add(bind(this, &BaseSpine::failed));
}

void BaseSpine::loaded(SPINELoader*) { onLoaded.dispatch(this); }
void BaseSpine::failed(SPINELoader*) { onFailed.dispatch(this); }

GClip* BaseSpine::makeClip(const std::string& id, const std::string& atlas, GTexture* texture, const std::string& json,
                           bool loop) {
    _clip = GNode::createWithComponent<GClip>();
    _clipNode = _clip->getNode();
    _clip->setupLoaded(id, atlas, texture);
    _clip->addStructureLoaded(id, json);
    _clip->setActiveStructure(id, id, loop);
    return _clip;
}

void BaseSpine::setupEmbedded(const std::string& assetId, const std::string& atlas, const GBitmap& image,
                              const std::string& json) {
    _texture = GTextureShare(GTextureManager::createTexture(assetId, image));
    makeClip(assetId, atlas, _texture.get(), json, true);
}

void BaseSpine::setLoop(bool loop) {
    // A spine without a loader passes this check. The wish isn't stored, so a call before the
    // loading has ended leaves no trace.
    if (_loader && !_loader->isLoaded()) return;
    if (GClip* clip = getClip()) clip->resetAnimation(loop);
}

void BaseSpine::start() {
    if (GClip* clip = getClip()) clip->play();
}

void BaseSpine::stop() {
    if (GClip* clip = getClip()) clip->pause();
}

void BaseSpine::setCustomRescale(double value) {
    if (GClip* clip = getClip()) clip->setCustomRescale(value);
}

void BaseSpine::scale(double x, double y) {
    GClip* clip = getClip();
    if (clip && clip->getNode()) clip->getNode()->setScale(x, y);
}

void BaseSpine::dispose_protected() {
    // The clip ends while its texture is still held. The loader is only let go of, since other
    // spines may use it.
    if (_clip) _clip->dispose();
    _clip = nullptr;
    _clipNode = nullptr;
    _loader = nullptr;
    _texture = {};
    AbstractGameObject::dispose_protected();
}

GClip* ButtonSpine::getClip(bool loop) {
    // The loop flag counts only in the call that makes the clip: after getClip(), getClip(true)
    // returns the same clip unchanged.
    if (!_clip && isLoaded())
        makeClip(_loader->getId(), _loader->getAtlasData(), _loader->getTexture(), _loader->getJsonData(), loop);
    return _clip;
}

GClip* AutoCreationSpine::getClip(bool loop) {
    if (!_clip && isLoaded()) createClip(loop);
    return _clip;
}

// Subclasses can override this step to build their clip differently, and getClip still calls it
// only while there is none.
void AutoCreationSpine::createClip(bool loop) {
    makeClip(_loader->getId(), _loader->getAtlasData(), _loader->getTexture(), _loader->getJsonData(), loop);
}
