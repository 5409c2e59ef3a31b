#include "game/seasons/daily/DailyRewardsPopup.h"
#include "base/Register.h"
#include "client/SystemUtil.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/DailyRewardsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/PushNotificationText.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/hud/HudButton.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/daily/DailyRewardsManager.h"
#include <algorithm>

static const Register<DailyRewardsPopup, AbstractPopup> registered("DailyRewardsPopup");
static const Register<BeginnerRewardsPopup, DailyRewardsPopup> beginner("BeginnerRewardsPopup");

static DailyRewardsManager* managerOf(Core& core) {
    return core.getGameManagers() ? core.getGameManagers()->getDailyRewardsManager() : nullptr;
}

static const HudButton::Register
    button({.name = "dailyRewardButton",
            .icon = "ico_gift",
            .isShown =
                [](Core& core) {
                    return core.getActiveScreen() == ScreenType::CAMP_UPPER && managerOf(core) &&
                           managerOf(core)->isActivated();
                },
            .open = DailyRewardsPopup::open,
            .getText = [](Core& core) -> std::string {
                DailyRewardsManager& rewards = *managerOf(core);
                if (rewards.getCurrentRewardId()) return "";
                return LocalizationManager::formatTime(
                    std::max(0, int(rewards.getNextRewardTimestamp() - ServerTime::getTimestamp())));
            },
            .getBadge = [](Core& core) { return managerOf(core)->getCurrentRewardId() ? 1 : 0; }});

void DailyRewardsPopup::open(Core& core) {
    DailyRewardsManager* rewards = managerOf(core);
    int current = rewards ? rewards->getCurrentRewardId() : 0, last = rewards ? rewards->getLastConfirmedRewardId() : 0;
    if (!current && !last) return;
    bool isBeginner = core.getLoadersManager()->getDailyRewardsLoader()->getGroup(current ? current : last) ==
                      DailyRewardsManager::GROUP_BEGINNER;
    const Class& popup = isBeginner ? Class::of<BeginnerRewardsPopup>() : Class::of<DailyRewardsPopup>();
    core.getPopupManager()->hideDialogsByClass(popup);
    core.getPopupManager()->showDialog(popup, Dynamic::object({{"reward_id", current}, {"last_confirmed_id", last}}));
}

DailyRewardsManager& DailyRewardsPopup::rewards() const { return *managerOf(*_core); }

void DailyRewardsPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
    _reward_id = dialogData["reward_id"].toInt();
    _last_confirmed_id = dialogData["last_confirmed_id"].toInt();
    if (_reward_id && rewards().isLastInGroup(_last_confirmed_id)) _last_confirmed_id = 0; // the calendar begins anew
}

std::string DailyRewardsPopup::getTitle() const { return LocalizationManager::trans("GUI2082"); }

void DailyRewardsPopup::show_protected() {
    addButton(Button::create(getElement("btn_ok"), bind(this, &DailyRewardsPopup::buttonOkUp_handler), _core));
    addButton(Button::create(getElement("btn_cancel"), bind(this, &DailyRewardsPopup::close), _core));
    addButton(Button::create(getElement("btn_cancel2"), bind(this, &DailyRewardsPopup::close), _core));
    setText("title_text", getTitle());
    setText("btn_ok_text", LocalizationManager::trans("GUI2129"));
    setText("btn_cancel2_text", LocalizationManager::trans("MOB103"));
    refresh();
    AbstractPopup::show_protected();
}

void DailyRewardsPopup::refresh() {
    constexpr double WIDTH = 322, HEIGHT = 300, SHIFT = 160; // every second row begins between two days
    GUIElement* container = getElement("rewards_container");
    container->disposeChildren();
    clearRewardElements();
    int day = 0, level = _core->getInventoryManager()->getLevel(), region = _core->getDataManager()->getLastRegion();
    std::vector<int> days = rewards().getRewardsByGroup(_reward_id ? _reward_id : _last_confirmed_id);
    for (int id : days) {
        std::optional<ItemDef> reward =
            _core->getLoadersManager()->getDailyRewardsLoader()->getReward(id, level, region);
        if (!reward) continue;
        Ref<GUIElement> tile = _assetWrapper->createGUIElement(getTilePrototype());
        auto part = [&](const char* name) { return tile->getChildByName(name, true); };
        GameHelper::setTextModel(part("day_text"), getDayText(day + 1));
        GameHelper::setTextModel(part("value_text"), GameHelper::formatNumber(reward->amount));
        tile->setState(id == _reward_id                         ? "today"
                       : id <= _last_confirmed_id               ? "claimed"
                       : day % getColumns() == getColumns() - 1 ? "special"
                                                                : "default");
        if (auto* skin = dynamic_cast<AssetSkin*>(part("rewardImage")->getSkin())) {
            skin->setPreferred(150, 150);
            skin->attachAsset(_assetWrapper->createAsset(
                _core->getLoadersManager()->getObjectMobileAsset(reward->object_id, reward->type), false,
                RewardIcon::getIconFolder(reward->type)));
        }
        if (id == _reward_id) _today = tile.get();
        part("next")->setVisible(day % getColumns() != getColumns() - 1);
        decorate(*tile, id == _last_confirmed_id, id == days.back());
        tile->setAnchorX(day % getColumns() * WIDTH + day / getColumns() % 2 * SHIFT);
        tile->setAnchorY(day / getColumns() * HEIGHT);
        container->addChild(tile);
        ++day;
    }
    container->setPreferredWidth(std::min(day, getColumns()) * WIDTH + (day > getColumns() ? SHIFT : 0));
    container->setPreferredHeight((day + getColumns() - 1) / getColumns() * HEIGHT);
    getElement("btn_ok")->setVisible(_reward_id);
    getElement("btn_cancel2")->setVisible(!_reward_id);
    getElement("btn_cancel")->setVisible(canClose());
    _assetWrapper->loadAssets();
}

/// The present trembles for a moment before it opens.
void DailyRewardsPopup::buttonOkUp_handler() {
    if (_tween || !_reward_id) return;
    if (SystemUtil::instance().isFakeLoginUsed()) {
        MurroError::info("Daily reward: fake login - popup closed");
        return hideDialog();
    }
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    getElement("btn_ok")->setVisible(false);
    _tween = addTween(GTween::delay(playClaimedAnimation(_today), bind(this, &DailyRewardsPopup::claim)));
}

double DailyRewardsPopup::playClaimedAnimation(GUIElement* today) {
    constexpr double TREMBLES = 0.7;
    if (GUIElement* picture = today ? today->getChildByName("rewardImage", true) : nullptr)
        addTween(GTween::create(picture, 0.1)
                     ->name("start")
                     ->by("anchorY", -24)
                     ->next(0.1)
                     ->by("anchorY", 24)
                     ->repeat("start", 2));
    return TREMBLES;
}

void DailyRewardsPopup::claim() {
    _tween = nullptr;
    DailyRewardsLoaderCSV& table = *_core->getLoadersManager()->getDailyRewardsLoader();
    std::optional<ItemDef> reward =
        table.getReward(_reward_id, _core->getInventoryManager()->getLevel(), _core->getDataManager()->getLastRegion());
    int claimed = std::exchange(_reward_id, 0);
    if (!reward) return hideDialog(); // there is nothing to take: he isn't held up
    _core->getDataManager()->confirmDailyReward(table.getOrderId(claimed),
                                                _core->getInventoryManager()->getAfterClaimUsables({*reward}));
    clearRewardElements();
    addRewardElement(_today);
    createRewardDrops({*reward});
    _core->getInventoryManager()->collectReward("DailyRewardsPopup.claim", {*reward});
    _last_confirmed_id = claimed;
    refresh();
    rewards().confirm(); // may open the next calendar at once
}

bool DailyRewardsPopup::canClose() const {
    return !_tween && (!_reward_id || canCloseUnclaimed() || SystemUtil::instance().isFakeLoginUsed());
}

void DailyRewardsPopup::hide() {
    AbstractPopup::hide();
    if (_core) _core->displayPushDialog(false, PushNotificationText::TYPE_DAILY_REWARD);
}

void DailyRewardsPopup::onDispose() {
    GameHelper::disposeTween(_tween);
    AbstractPopup::onDispose();
}

std::string BeginnerRewardsPopup::getTitle() const { return LocalizationManager::trans("MOB199"); }
std::string BeginnerRewardsPopup::getDayText(int day) const {
    return LocalizationManager::trans("GUI0111") + " " + std::to_string(day);
}

void BeginnerRewardsPopup::show_protected() {
    setText("footer_text", LocalizationManager::trans("MOB201"));
    setText("last_text", LocalizationManager::trans("MOB200"));
    DailyRewardsPopup::show_protected();
}

void BeginnerRewardsPopup::decorate(GUIElement& tile, bool isLatest, bool isLast) {
    if (isLast) getElement("footer_text")->setVisible(!isLatest && !isToday(tile)); // the next calendar begins at once
    tile.getChildByName("red_outline", true)->setVisible(isLatest);
    tile.getChildByName("next", true)->setVisible(!isLast);
    if (isLatest) _latest = &tile;
}

double BeginnerRewardsPopup::playClaimedAnimation(GUIElement* today) {
    constexpr double FADES = 1;
    if (_latest) addTween(GTween::create(_latest->getChildByName("red_outline", true), FADES)->to("alpha", 0));
    if (today) {
        GUIElement* outline = today->getChildByName("red_outline", true);
        outline->setVisible(true);
        outline->setAlpha(0);
        addTween(GTween::create(outline, FADES)->to("alpha", 1));
    }
    return FADES;
}
