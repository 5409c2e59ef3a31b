/*
 * Puts a clip into an element according to the state of the attached spine: its own once loaded,
 * otherwise one of the two shared clips. attachSpine() picks the first clip and listens for both
 * outcomes, so a spine that had failed still brings its own clip when it loads later.
 */
#include "game/media/spines/SpineSkin.h"
#include "base/Register.h"
#include "game/media/spines/SpineManager.h"

static const Register<SpineSkin, ClipAssetSkin> registered("SpineSkin");

static GClip* clipOf(BaseSpine* spine) { return spine ? spine->getClip() : nullptr; }

Ref<GUISkin> SpineSkin::clone() { return make<SpineSkin>(); }

void SpineSkin::attachSpine(BaseSpine* spine) {
    _spine = spine;
    if (!spine) return;
    if (spine->isLoaded()) return showOwnClip();
    setClip(clipOf(spine->isFailed() ? SpineManager::getUndefinedSpine() : SpineManager::getLoadingSpine()));
    spine->onLoaded.add(bind(this, &SpineSkin::spineLoaded_handler));
    spine->onFailed.add(bind(this, &SpineSkin::spineFailed_handler));
}

void SpineSkin::showOwnClip() {
    setClip(clipOf(_spine));
    _onSetClip.dispatch(this);
}

void SpineSkin::spineLoaded_handler(BaseSpine* spine) {
    // A spine attached earlier keeps its handlers, so its late signal must not replace the present
    // clip.
    if (spine == _spine) showOwnClip();
}

void SpineSkin::spineFailed_handler(BaseSpine* spine) {
    if (spine == _spine) setClip(clipOf(SpineManager::getUndefinedSpine()));
}

void SpineSkin::onDispose() {
    // The clip belongs to its spine, and two of them to everybody: it is only let go.
    setClip(nullptr);
    _spine = nullptr;
    ClipAssetSkin::onDispose();
}
