/*
 * Builds a figure from the atlas, texture and JSON of a loader and sets it as the skin of an
 * element. show() keeps the id and the callback, then either goes straight to loaded() or queues
 * the files and leaves loaded() to the loader. loaded() takes the id that is current by then, not
 * the one it was queued for.
 */
#include "game/media/spines/SpinePicture.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/spine/GUISpineSkinScalable.h"
#include "game/media/spines/SPINELoader.h"
#include "game/media/spines/SpineManager.h"
#include <stdexcept>

SpinePicture::SpinePicture(GUIElement* holder, SpineManager* spines, double scale)
    : _holder(holder), _spines(spines), _scale(scale) {}

void SpinePicture::show(const std::string& id, const std::string& mobileAsset, const Callback<GSpine&>& ready) {
    _ready = ready;
    // The new id is stored before the comparison. A repeat whose figure exists only runs the
    // callback on it again.
    if (std::exchange(_id, id) == id && _spine) return _ready(*_spine);
    _spine = nullptr;
    _holder->setVisible(false);
    if (_spines->isSpineLoaded(id)) return loaded();
    _spines->batchAddSpine(id, mobileAsset)->whenLoaded(bind(this, &SpinePicture::loaded));
    _spines->batchLoad();
}

/// Another one may be wanted by now.
void SpinePicture::loaded() {
    // The first call that finds the current id loaded builds the figure; later ones stop at
    // _spine.
    if (_spine || !_holder || !_spines || !_spines->isSpineLoaded(_id)) return;
    SPINELoader& files = *_spines->getSpineLoader(_id);
    try {
        Ref<GSpine> spine = make<GSpine>(files.getAtlasData(), files.getTexture(), "idle");
        spine->addSkeleton("default", files.getJsonData());
        spine->setActiveSkeleton("default");
        _spine = spine;
        _ready(*_spine);
    } catch (const std::runtime_error& error) {
        return MurroError::warning("SpinePicture.loaded", _id + ": " + error.what());
    }
    Ref<GUISpineSkinScalable> skin = make<GUISpineSkinScalable>("", _spine);
    skin->scaleX = skin->scaleY = _scale;
    _holder->setSkin(skin);
    _holder->setVisible(true);
}

void SpinePicture::dispose_protected() {
    if (_holder && _spine) _holder->setSkin(nullptr);
    _spine = nullptr;
    AbstractGameObject::dispose_protected();
}
