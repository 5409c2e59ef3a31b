#include "game/player/inventory/LevelupPopup.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LevelupsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/rewards/RewardStage.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<LevelupPopup, AbstractPopup> registered("LevelupPopup");

void LevelupPopup::listen(Core& core) {
    core.getInventoryManager()->onNewLevelFinish.add(bind(&core, [&core](const std::vector<int>& levels) {
        constexpr double A_LOOK = 1.5; // first at what he has just dug out
        Dynamic list = Dynamic::array();
        for (int level : levels) list.push(level);
        core.getPopupManager()->showDialog<LevelupPopup>(Dynamic::object({{"levels", list}}));
        core.getPopupManager()->letSee(A_LOOK);
    }));
}

void LevelupPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true;
    for (const Dynamic& level : dialogData["levels"].items()) {
        int id = level.toInt();
        auto credit = bind(core, [core, id](const std::vector<ItemDef>& rewards) {
            InventoryManager& inventory = *core->getInventoryManager();
            core->getDataManager()->levelUpFakeAction(id, inventory.getAfterClaimUsables(rewards));
            inventory.collectReward("LevelupPopup.collectReward", rewards);
        });
        _levels.emplace_back(id, owe(core->getLoadersManager()->getLevelupsLoader()->getRewards(id), credit));
        _levels.back().second->isOfferedAgain = true;
    }
    setAutoZoom();
}

void LevelupPopup::show_protected() {
    addButton(Button::create(getElement("btn_claim"), bind(this, &LevelupPopup::onBtnClaim), _core));
    setText("txt_claim_label", LocalizationManager::trans("GUI2287"));
    setText("levelupStaticText", LocalizationManager::trans("MOB063"));
    _core->getSoundManager()->playSound(SoundManager::SND_LEVEL_UP);
    refresh();
    AbstractPopup::show_protected();
}

void LevelupPopup::refresh() {
    if (_levels.empty()) return;
    _core->getEnergyManager()->pause(EnergyManagers::STAMINA);
    setText("levelupText", formatNumber(_levels.front().first));
    RewardStage::show(*this, "levelupRewards", _levels.front().second->getRewards());
    _assetWrapper->loadAssets();
    addTween(GTween::delay(0.5, bind(this, &LevelupPopup::animateLevelupStart)));
}

void LevelupPopup::animateLevelupStart() {
    GUIElement* number = getElement("levelupText");
    auto* skin = number ? dynamic_cast<GUIFontSkin*>(number->getSkin()) : nullptr;
    if (!skin) return;
    double scale = skin->getFontScale();
    addTween(GTween::create(skin, 0.2)
                 ->to("fontScale", scale * 1.6)
                 ->next(0.5)
                 ->to("fontScale", scale)
                 ->ease(GElastic::easeOut));
    firework(number, "hviezda_ohnostroj", 24, 500);
    addTween(GTween::delay(0.1, bind(this, [this] { firework(getElement("levelupText"), "hviezda_zlta", 18, 420); })));
}

void LevelupPopup::onBtnClaim() {
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    if (!_levels.empty()) {
        WeakRef<Debt> debt = _levels.front().second;
        _levels.erase(_levels.begin());
        createRewardDrops(debt->getRewards());
        debt->pay();
    }
    _core->getEnergyManager()->unpause(EnergyManagers::STAMINA);
    if (_levels.empty()) return hideDialog();
    refresh();
    getElement("btn_claim")->renew(); // he hasn't seen the next one yet
}

void LevelupPopup::dispose_protected() {
    if (_core && _core->getEnergyManager()) _core->getEnergyManager()->unpause(EnergyManagers::STAMINA);
    AbstractPopup::dispose_protected();
}
