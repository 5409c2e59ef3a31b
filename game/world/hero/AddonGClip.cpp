#include "game/world/hero/AddonGClip.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/AddonsLoaderCSV.h"
#include "game/media/spines/ClipExtended.h"
#include "game/media/spines/SpineManager.h"
#include <stdexcept>

static const Register<AddonGClip, GComponent> registered("AddonGClip");

void AddonGClip::init() {
    _spine = make<ClipExtended>();
    _spine->init();
    getNode()->addChild(_spine->getNode());
}

void AddonGClip::setup(int id, Core* core, int, int, int, int, int) {
    _core = core;
    _asset = core->getLoadersManager()->getAddonsLoader()->getSpineAsset(id);
    _spine->setId(_asset);
}

void AddonGClip::load() {
    SpineManager& spines = *_core->getSpineManager();
    if (spines.isSpineLoaded(_asset)) return loadingEnded(spines.getSpineLoader(_asset));
    SPINELoader* loader = spines.batchAddSpine(_asset, "npc/" + _asset);
    loader->onEnded().add(bind(this, &AddonGClip::loadingEnded), true);
    spines.batchLoad();
}

void AddonGClip::loadingEnded(SPINELoader* loader) {
    if (loader && loader->isFailed()) loader->whenLoaded(bind(this, &AddonGClip::loadingEnded));
    try {
        if (!loader || !loader->isLoaded()) throw std::runtime_error("not loaded");
        GClip& clip = *_spine->getSpine();
        clip.setupLoaded(_asset, loader->getAtlasData(), loader->getTexture());
        clip.addStructureLoaded(_asset, loader->getJsonData());
        clip.setActiveStructure(_asset, _asset, clip.getAnimationType(_asset, _asset) == "loop");
        if (_isGrayscale) _spine->drawInGrey();
    } catch (const std::exception& error) { // the floor does without it
        MurroError::warning("AddonGClip", _asset + ": " + error.what(), false);
    }
}
