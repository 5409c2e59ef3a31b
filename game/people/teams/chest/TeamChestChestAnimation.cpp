#include "game/people/teams/chest/TeamChestChestAnimation.h"
#include "engine/spine/GSpine.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamChestsLoaderCSV.h"

TeamChestChestAnimation::TeamChestChestAnimation(GUIElement* holder, Core* core)
    : _core(core), _picture(make<SpinePicture>(holder, core->getSpineManager(), SCALE)) {}

void TeamChestChestAnimation::displayChest(int chestId) {
    _currentChestId = chestId;
    showIdleAnimation();
}

void TeamChestChestAnimation::play(bool isOpening) {
    TeamChestChestsLoaderCSV& chests = _core->getLoadersManager()->getTeamChestsLoader()->chests();
    std::string asset = chests.getSpineAsset(_currentChestId), skin = chests.getSpineSkin(_currentChestId);
    _picture->show(asset, "gui/team_chest/" + asset, bind(this, [skin, isOpening](GSpine& chest) {
                       chest.setSkin(skin);
                       chest.setToSetupPose();
                       chest.setAnimation(0, isOpening ? "open" : "idle", !isOpening);
                       if (isOpening) chest.addAnimation(0, "open_idle", true);
                   }));
}

void TeamChestChestAnimation::dispose_protected() {
    _picture->dispose();
    AbstractGameObject::dispose_protected();
}
