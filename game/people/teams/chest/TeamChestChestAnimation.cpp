#include "game/people/teams/chest/TeamChestChestAnimation.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/spine/GUISpineSkinScalable.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamChestsLoaderCSV.h"
#include "game/media/spines/SPINELoader.h"
#include "game/media/spines/SpineManager.h"
#include <stdexcept>

TeamChestChestAnimation::TeamChestChestAnimation(GUIElement* holder, Core* core) : _holder(holder), _core(core) {}

void TeamChestChestAnimation::displayChest(int chestId) {
    _currentChestId = chestId;
    _isOpen = false;
    std::string asset = _core->getLoadersManager()->getTeamChestsLoader()->chests().getSpineAsset(chestId);
    if (std::exchange(_displayedChestAssetName, asset) != asset) createAndAddSpine();
    else refreshAnimation();
}

void TeamChestChestAnimation::createAndAddSpine() {
    SpineManager& spines = *_core->getSpineManager();
    _spine = nullptr;
    _holder->setVisible(false);
    if (spines.isSpineLoaded(_displayedChestAssetName)) return setupLoadedSpine();
    spines.onSpinesLoaded.add(bind(this, &TeamChestChestAnimation::setupLoadedSpine));
    spines.batchAddSpine(_displayedChestAssetName, "gui/team_chest/" + _displayedChestAssetName);
    spines.batchLoad();
}

/// The signal is everybody's: this one may still be on its way.
void TeamChestChestAnimation::setupLoadedSpine() {
    SpineManager& spines = *_core->getSpineManager();
    if (!_holder || !spines.isSpineLoaded(_displayedChestAssetName)) return;
    spines.onSpinesLoaded.remove(bind(this, &TeamChestChestAnimation::setupLoadedSpine));
    SPINELoader& files = *spines.getSpineLoader(_displayedChestAssetName);
    try {
        Ref<GSpine> spine = make<GSpine>(files.getAtlasData(), files.getTexture(), "idle");
        spine->addSkeleton("default", files.getJsonData());
        spine->setActiveSkeleton("default");
        _spine = spine;
    } catch (const std::runtime_error& error) {
        return MurroError::warning("TeamChestChestAnimation.setupLoadedSpine",
                                   "setupLoadedSpine. Texture: " + _displayedChestAssetName + " " + error.what());
    }
    Ref<GUISpineSkinScalable> skin = make<GUISpineSkinScalable>("", _spine);
    skin->scaleX = skin->scaleY = SCALE;
    _holder->setSkin(skin);
    _holder->setVisible(true);
    refreshAnimation();
}

void TeamChestChestAnimation::showIdleAnimation() {
    _isOpen = false;
    refreshAnimation();
}

void TeamChestChestAnimation::showOpenChestAnimation() {
    _isOpen = true;
    refreshAnimation();
}

void TeamChestChestAnimation::refreshAnimation() {
    if (!_spine) return;
    std::string skin = _core->getLoadersManager()->getTeamChestsLoader()->chests().getSpineSkin(_currentChestId);
    try {
        _spine->setSkin(skin);
        _spine->setToSetupPose();
        _spine->setAnimation(0, _isOpen ? "open" : "idle", !_isOpen);
        if (_isOpen) _spine->addAnimation(0, "open_idle", true);
    } catch (const std::runtime_error& error) {
        MurroError::warning("TeamChestChestAnimation.displayChest",
                            "spine setSkin failed. skin: " + skin + " error: " + error.what());
    }
}

void TeamChestChestAnimation::dispose_protected() {
    if (_holder) _holder->setSkin(nullptr);
    _spine = nullptr;
    AbstractGameObject::dispose_protected();
}
