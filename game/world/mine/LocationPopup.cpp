/*
 * Shows a location's name, picture and refresh price, and follows its refresh until the mine is
 * new. A subclass calls showLocation after setup, which stores the location. The refresh ends
 * either in update_protected, when the wait is over, or in askForRefresh, when gems are paid; both
 * reset the progress and call refreshed().
 */
#include "game/world/mine/LocationPopup.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/VideoBonus.h"
#include "game/player/inventory/Gems.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/map/MapLocation.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"

void LocationPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _location = dialogData["location"].to<MapLocation>();
    setAutoZoom();
}

void LocationPopup::showLocation() {
    setText("location_name", GameHelper::reduceText(_location->getName(), 28));
    setText("refresh_label", LocalizationManager::trans("MOB108"));
    setText("refresh_gems", GameHelper::formatNumber(_location->getResetGemCost()));
    addButton(Button::create(getElement("btn_refresh"), bind(this, &LocationPopup::askForRefresh), _core));
    GUIElement* picture = getElement("location_picture");
    AssetSkin* skin = picture ? dynamic_cast<AssetSkin*>(picture->getSkin()) : nullptr;
    // A layout without this picture, or a location without an asset, simply shows none.
    if (skin && !_location->mobile_asset.empty())
        skin->attachAsset(_assetWrapper->createAsset(_location->mobile_asset, false, "graphics/map/"), 300);
    // Starts from the present state, so that a location which isn't refreshing doesn't look as if
    // it had just finished.
    _wasRefreshing = isRefreshing();
    // The popup closes itself when the deadline of its location's event is announced.
    _core->getStoriesManager()->onDeadlineStory.add(bind(this, [this](int id) {
        if (_location && _location->getEventId() == id) close();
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
    // Leaves before _wasRefreshing is updated, so a wait that ends during a film is still noticed
    // on the first update after it.
    if (isWatching()) return;
    // True for one update only, when the state goes from refreshing to not refreshing.
    if (std::exchange(_wasRefreshing, refreshing) && !refreshing) {
        _location->resetProgress();
        refreshed();
    }
}

bool LocationPopup::isClosed() const { return _location && MapManager::isMineDisabled(_core, _location->def_id); }
void LocationPopup::tellClosed() { _core->showWarning(LocalizationManager::trans("EVE003")); }

void LocationPopup::askForRefresh() {
    if (isWatching()) return;
    if (isClosed()) return tellClosed();
    // A function rather than a number, so the price can be asked again later: once the wait is
    // over or the mine has closed, it is no longer for sale.
    auto price = [this] { return isRefreshing() && !isClosed() ? _location->getResetGemCost() : NOT_FOR_SALE; };
    payGems(*_core, price, bind(this, [this] {
        _core->getDataManager()->speedupMine(_location->def_id);
        _location->setRefreshTime(0);
        _location->resetProgress();
        // Without this the next update would see the refresh end and call refreshed() a second
        // time.
        _wasRefreshing = false;
        refreshed();
    }));
}
