#include "game/world/finder/TileFinderPopup.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/gui/GUISkinManager.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/RewardFilm.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/screens/utils/SandGlass.h"
#include "game/world/finder/TileFinderManager.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineScreen.h"

static constexpr const char* VIDEO_PLACEMENT = VideoRewardsConstants::PLACEMENT_LTF_SPEEDUP;
static const Register<TileFinderPopup, AbstractPopup> registered("TileFinderPopup");

TileFinderManager& TileFinderPopup::finder() const { return *_core->getGameManagers()->getTileFinderManager(); }
MineScreen* TileFinderPopup::mine() const {
    return dynamic_cast<MineScreen*>(_core->getScreenManager()->getActiveScreenComponent());
}

void TileFinderPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _fewEnough = dialogData["tiles_left"].toInt() <= finder().getThreshold();
    setAutoZoom();
}

void TileFinderPopup::show_protected() {
    setText("mainLabel", LocalizationManager::trans("EXT56"));
    setText("text",
            LocalizationManager::trans(_fewEnough ? "GUI2997" : "GUI2998", {formatNumber(finder().getThreshold())}));
    setText("btn_ok_text", LocalizationManager::trans(_fewEnough ? "GUI2996" : "MOB103"));
    setText("speedup_text", LocalizationManager::trans("MOB108"));
    setText("gemcost_txt", GameHelper::formatNumber(finder().getSpeedupCost()));
    addButton(Button::create(getElement("btn_ok"), bind(this, &TileFinderPopup::onButtonOK), _core));
    addButton(Button::create(getElement("btn_close"), bind(this, &TileFinderPopup::close), _core));
    addButton(Button::create(getElement("speedupButton"), bind(this, &TileFinderPopup::speedup), _core));
    _sandGlass = make<SandGlass>(getElement("sand_glass"));
    getElement("videoButtonHolder")->addChild(_assetWrapper->createGUIElement("assets/popups/show_video_button.xml"));
    setText("show_video_btn_txt", LocalizationManager::trans("MOB108"));
    addButton(
        Button::create(getElement("videoButtonHolder"), bind(this, &TileFinderPopup::showVideoUp_handler), _core));
    update_protected(0);
    AbstractPopup::show_protected();
}

void TileFinderPopup::update_protected(double deltaMs) {
    AbstractPopup::update_protected(deltaMs);
    int left = _fewEnough ? truncToInt(finder().getRemainingTime()) : 0;
    bool isFilmOffered = left > 0 && RewardFilm::canWatch(*_core, VIDEO_PLACEMENT), isCharging = left > 0;
    if (std::exchange(_isCharging, isCharging) != isCharging)
        getElement("status_icon")
            ->setSkin(GUISkinManager::getSkin(isCharging ? "tile_finder_charging" : "tile_finder_activate"));
    _sandGlass->setTurning(RewardFilm::isRunning(VIDEO_PLACEMENT));
    // it needs more room
    if (std::exchange(_isFilmOffered, isFilmOffered) != isFilmOffered)
        _prototypeInstance->setState(isFilmOffered ? "film" : "default");
    getElement("charging")->setVisible(left > 0);
    getElement("videoButtonHolder")->setVisible(isFilmOffered);
    getElement("btn_ok")->setVisible(left < 1);
    if (left > 0) setText("status_text", LocalizationManager::formatTime(left));
}

void TileFinderPopup::onButtonOK() {
    MineScreen* screen = mine();
    if (_fewEnough && screen) {
        int id = screen->getMineId();
        _core->getDataManager()->activateTileFinder(id);
        finder().activateInLocation(id);
        finder().setLastUsedTime(ServerTime::getTimestamp());
        screen->getMineLoader()->findTile();
    }
    hideDialog();
}

void TileFinderPopup::showVideoUp_handler() {
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    if (!videos || !RewardFilm::canWatch(*_core, VIDEO_PLACEMENT)) return;
    if (!videos->getLastGeneratedVideoRewardID(VIDEO_PLACEMENT)) _core->getDataManager()->scheduleLtfVideoReward();
    auto reward = videos->getLastGeneratedVideoRewardID(VIDEO_PLACEMENT);
    if (!reward)
        return videos->addDebugLog(std::string("TFP.checkForPossibleVideo - Couldnt find generated video reward id: ") +
                                       VIDEO_PLACEMENT,
                                   true);
    auto pay = bind([reward](Core& core) {
        core.getDataManager()->processVideoReward(*reward);
        TileFinderManager& finder = *core.getGameManagers()->getTileFinderManager();
        finder.setLastUsedTime(ServerTime::getTimestamp() - finder.getCooldown());
    });
    Dynamic tracking = Dynamic::object({{"location_id", mine() ? mine()->getMineId() : 0}});
    RewardFilm::watch(*_core, {VIDEO_PLACEMENT, tracking, reward, pay});
}

void TileFinderPopup::speedup() {
    if (RewardFilm::isRunning(VIDEO_PLACEMENT)) return; // it charges the finder for nothing
    auto price = [this] { return finder().getRemainingTime() > 0 ? finder().getSpeedupCost() : NOT_FOR_SALE; };
    payGems(*_core, price, bind(this, [this] {
        _core->getDataManager()->speedupTileFinder();
        finder().setLastUsedTime(ServerTime::getTimestamp() - finder().getCooldown());
    }));
}
