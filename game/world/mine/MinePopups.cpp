/*
 * Shows the popups for entering, finishing and leaving a mine. The first two share LocationPopup,
 * which fills in the location, sells a refresh for gems and watches each update for the moment a
 * running refresh ends. Paid or waited out, the refresh ends in refreshed(), where the popup
 * reacts in its own way. The finished popup works out its rewards in setup(), shows them through a
 * video bonus and pays them in close(). The leave popup either takes the player out of the mine or
 * makes the mine respond to input again.
 */
#include "game/world/mine/MinePopups.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/VideoBonus.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/rewards/EventPassXp.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"

static const Register<MineEnterPopup, AbstractPopup> registeredEnter("MineEnterPopup");
static const Register<MineFinishedPopup, AbstractPopup> registeredFinished("MineFinishedPopup");
static const Register<LeaveMinePopup, AbstractPopup> registeredLeave("LeaveMinePopup");

constexpr int POSTCARD_WEEK_XP = 9; // so many times more

static std::string trans(const char* key) { return LocalizationManager::trans(key); }

// A location

void LocationPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _location = dialogData["location"].to<MapLocation>();
    setAutoZoom();
}

void LocationPopup::showLocation() {
    setText("location_name", GameHelper::reduceText(_location->getName(), 28));
    setText("refresh_label", trans("MOB108"));
    setText("refresh_gems", formatNumber(_location->getResetGemCost()));
    addButton(Button::create(getElement("btn_refresh"), bind(this, &LocationPopup::askForRefresh), _core));
    GUIElement* picture = getElement("location_picture");
    AssetSkin* skin = picture ? dynamic_cast<AssetSkin*>(picture->getSkin()) : nullptr;
    // The picture is optional: without the element, a fitting skin or an asset name the popup
    // opens without it.
    if (skin && !_location->mobile_asset.empty())
        skin->attachAsset(_assetWrapper->createAsset(_location->mobile_asset, false, "graphics/map/"), 300);
    // The starting state for update_protected(), which compares against it to notice that the
    // refresh has ended.
    _wasRefreshing = isRefreshing();
    // Closes the popup when the story it belongs to runs out. Going through the back handler lets
    // a subclass close in its own way, so the finished popup still pays its rewards.
    _core->getStoriesManager()->onDeadlineStory.add(bind(this, [this](int id) {
        if (_location && _location->getEventId() == id) backMouseUp_handler({});
    }));
    _assetWrapper->loadAssets();
}

bool LocationPopup::isRefreshing() const {
    return _location && _location->isRefreshable() && _location->isRefreshing();
}

void LocationPopup::update_protected(double deltaMs) {
    AbstractPopup::update_protected(deltaMs);
    bool refreshing = isRefreshing();
    if (refreshing)
        setText("refresh_time",
                describeWait(LocalizationManager::formatTime(truncToInt(_location->remainingRefreshTime()))));
    // Must come before the exchange below. If the refresh ends during a video, _wasRefreshing
    // stays true and the change is picked up in the first update after it.
    if (isWatching()) return;
    // True just once, in the update where refreshing turns from true to false. The exchange stores
    // the new state at the same time, so the next update doesn't fire again.
    if (std::exchange(_wasRefreshing, refreshing) && !refreshing) {
        _location->resetProgress();
        refreshed();
    }
}

void LocationPopup::askForRefresh() {
    if (isWatching()) return;
    // The price is a function rather than a number because the wait can run out while the purchase
    // is under way; from then on it gives NOT_FOR_SALE.
    auto price = [this] { return isRefreshing() ? _location->getResetGemCost() : NOT_FOR_SALE; };
    payGems(*_core, price, bind(this, [this] {
        _core->getDataManager()->speedupMine(_location->def_id);
        _location->setRefreshTime(0);
        _location->resetProgress();
        // The refresh is over by purchase, and refreshed() is called right here. Left at true, the
        // flag would make the next update see an ended refresh and do it all a second time.
        _wasRefreshing = false;
        refreshed();
    }));
}

// Before entering

void MineEnterPopup::setup(Core* core, const Dynamic& dialogData) {
    LocationPopup::setup(core, dialogData);
    _inputDelay = dialogData["delay"].toBool();
}

void MineEnterPopup::show_protected() {
    showLocation();
    setText("enter_label", trans("MOB106"));
    setText("loot_label", trans("MOB107"));
    addButton(Button::create(getElement("btn_enter"), bind(this, &MineEnterPopup::enterMine), _core));
    addButton(Button::create(getElement("btn_close"), bind(this, &MineEnterPopup::hideDialog), _core));
    std::vector<ItemDef> found = _core->getLoadersManager()->getLocationLoader()->getLootDrop(_location->def_id);
    // At most the first two finds are shown.
    if (found.size() > 2) found.resize(2);
    for (const ItemDef& item : found) {
        Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(item, false);
        tile->setupReward(*_core->getLoadersManager(), *_assetWrapper);
        // The pointer stays null for a positive amount, so the label is hidden just for items
        // without one.
        if (GUIElement* amount = item.amount > 0 ? nullptr : tile->getElement()->getChildByName("rewardAmount", true))
            amount->setVisible(false);
        getElement("loot")->addChild(tile->getElement());
    }
    _assetWrapper->loadAssets();
    // Has to follow the loop above, since the loot box is shown or hidden by the number of tiles
    // already added.
    refresh();
    AbstractPopup::show_protected();
}

// Entering and refreshing exclude each other: during a refresh the enter button and the loot give
// way to the refresh part. A location with a total of 0 tiles shows no progress.
void MineEnterPopup::refresh() {
    bool refreshing = isRefreshing();
    int all = _location->getTotalTiles();
    getElement("progress")->setVisible(all > 0);
    setText("progress_text", formatNumber(_location->getDiggedTiles()) + " / " + formatNumber(all));
    getElement("btn_enter")->setVisible(!refreshing);
    getElement("refresh")->setVisible(refreshing);
    getElement("loot_box")->setVisible(!refreshing && getElement("loot")->getChildCount() > 0);
}

void MineEnterPopup::enterMine() {
    // The id and a counted reference to the core are taken before hideDialog(), so that changing
    // the screen needs nothing more from the popup.
    int mine = _location->def_id;
    Ref<Core> core = _core.get();
    hideDialog();
    core->showScreen("mineScreen", Dynamic::object({{"mineId", mine}}));
}

// After the last tile

void MineFinishedPopup::setup(Core* core, const Dynamic& dialogData) {
    LocationPopup::setup(core, dialogData);
    _inputDelay = true;
    // The rewards are fixed here, before anything is shown, and the bonus later works on this same
    // debt. The payout captures the event id by value, so it doesn't have to read _location when
    // it runs.
    _debt = owe(getRewards(), bind(core, [core, event = _location->getEventId()](const std::vector<ItemDef>& rewards) {
                    core->getInventoryManager()->collectReward("MineFinishedPopup.addRewards", rewards, event);
                }));
}

void MineFinishedPopup::show_protected() {
    showLocation();
    setText("cleared_label", trans("MOB109"));
    setText("reward_label", trans("MOB110"));
    addButton(Button::create(getElement("btn_ok"),
                             bind(this,
                                  [this] {
                                      if (!isWatching()) close();
                                  }),
                             _core));
    // The video is offered under a different placement when the location has to refresh before the
    // next visit.
    const char* placement = isRefreshing() ? VideoRewardsConstants::PLACEMENT_REFRESH_MINE_FINISHED
                                           : VideoRewardsConstants::PLACEMENT_MINE_FINISHED;
    // From here until close() or hide(), a non-null _bonus means that the popup is still open for
    // claiming.
    _bonus = make<VideoBonus>(_core.get(), placement, Dynamic::object({{"location_id", _location->def_id}}), _debt);
    for (PopupRewardItemElement* tile : _bonus->addRewards(*getElement("rewards"), *_assetWrapper))
        addRewardElement(tile->getElement());
    _bonus->addButton(*getElement("videoButtonHolder"), *_assetWrapper);
    setText("btn_ok_text", trans(_debt->getRewards().empty() ? "MOB103" : "GUI2287"));
    getElement("refresh")->setVisible(isRefreshing());
    _assetWrapper->loadAssets();
    _core->getSoundManager()->playSound(SoundManager::SND_MINE_COMPLETED);
    AbstractPopup::show_protected();
}

// The postcard part needs a postcard of the current week, a number of them for this location and
// the story requirements met. Its experience comes on top of the usual: 50 gives 50 and another
// 450, so 500 together. Rewards of disabled events are filtered out at the end.
std::vector<ItemDef> MineFinishedPopup::getRewards() const {
    std::vector<ItemDef> rewards;
    int event = _location->getEventId(),
        experience = _location->getRewardExp(_core->getStoriesManager()->getSegmentedRegionId(event));
    if (experience > 0) rewards.push_back({ItemId::SYSTEM_XP, ItemType::SYSTEM, experience});
    if (_location->getEventPassXP() > 0) rewards.push_back({0, ItemType::EVENTPASS_XP, _location->getEventPassXP()});
    int postcard = _core->getGameManagers()->getSpecialWeeksManager()->getPostcardId(),
        postcards = _core->getLoadersManager()->getLocationLoader()->getRewardPostcard(_location->def_id);
    if (postcard > 0 && postcards > 0 && _core->getStoriesManager()->requirementsForStoriesDone()) {
        rewards.push_back({ItemId::SYSTEM_XP, ItemType::SYSTEM, POSTCARD_WEEK_XP * experience});
        rewards.push_back({postcard, ItemType::MATERIAL, postcards});
    }
    return EventPassXp::filterDisabledEventRewardsByEventId(rewards, event);
}

bool MineFinishedPopup::isWatching() const { return _bonus && _bonus->isVideoInProgress(); }

std::string MineFinishedPopup::describeWait(const std::string& time) const {
    return LocalizationManager::trans("MOB111", {time});
}

void MineFinishedPopup::refreshed() {
    // Copied out first, because close() hides the popup and the callback is called after that.
    Dynamic callback = _data["callback"];
    close();
    callback();
}

// Going back counts as claiming: it takes the same way as the ok button and pays the rewards.
void MineFinishedPopup::backMouseUp_handler(const GMouseInput&) { close(); }

void MineFinishedPopup::close() {
    // Makes a second call harmless: the first one clears _bonus, so the rewards can't be dropped
    // and paid twice. Before show_protected() there is no bonus either, and nothing happens.
    if (!_bonus) return;
    createRewardDrops(_bonus->getRewards());
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    _debt->pay();
    // The drops above still read the bonus, so it goes after them. It's set to null before
    // hideDialog(), so hide() finds nothing left to dispose.
    std::exchange(_bonus, nullptr)->dispose();
    hideDialog();
}

void MineFinishedPopup::hide() {
    LocationPopup::hide();
    // Frees the bonus when the popup is hidden by another way than close().
    if (_bonus) std::exchange(_bonus, nullptr)->dispose();
}

// Leaving

void LeaveMinePopup::onConfirmButton_handler() {
    // Set before the base handler runs, because hide() reads it and would otherwise make the mine
    // interactable while the player is leaving.
    _confirmed = true;
    Ref<Core> core = _core.get();
    YesNoPopup::onConfirmButton_handler();
    // With the mine on screen it handles the exit itself; from any other screen the player is sent
    // straight to the camp.
    if (MineScreen* mine = dynamic_cast<MineScreen*>(core->getScreenManager()->getActiveScreenComponent()))
        mine->exitMine();
    else core->showScreen("campUpperScreen", Dynamic::object());
}

void LeaveMinePopup::hide() {
    // Read before the base class hides the popup, as the renderer is needed afterwards. Without a
    // confirmation the player stays, so the mine takes input again; the renderer may be missing.
    MineRenderer* renderer = _data["mineRenderer"].to<MineRenderer>();
    YesNoPopup::hide();
    if (renderer && !_confirmed) renderer->setInteractable(true);
}
