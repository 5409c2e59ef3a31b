#include "game/player/inventory/SellBuildingPoupup.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/BuildingGround.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/text/GUITextLabel.h"

static const Register<SellBuildingPoupup, AbstractPopup> registered("SellBuildingPoupup", [](auto& c) {
    c.method("okMouseDown_handler", &SellBuildingPoupup::okMouseDown_handler);
});

void SellBuildingPoupup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void SellBuildingPoupup::show_protected() {
    BuildingsLoaderCSV* table = _core->getLoadersManager()->getBuildingsLoader();
    int id = _data["buildingId"].toInt(), rows = table->getRows(id), columns = table->getColumns(id);
    double ground = rows == 2 ? 330 : 375, width = showBuildingGround(*_prototypeInstance, rows, columns);
    if (GUIElement* grid = getElement("grid" + std::to_string(rows))) grid->setAnchorY(ground);
    else MurroError::warning("SellBuildingPopup.refresh", "Invalid rows for building " + std::to_string(id));
    auto show = [this](GUIElement* element, const std::string& name, double imageWidth) {
        ImageAsset* asset = _assetWrapper->createAsset(name);
        AssetSkin::show(element, asset, imageWidth);
    };
    getElement("popupImage")->setAnchorY(ground);
    show(getElement("popupImage"), table->getMobileAsset(id), width ? width : columns * 60);
    addTextLabel(
        make<GUITextLabel>(getElement("popupText"),
                           LocalizationManager::trans("MOB113", {LocalizationManager::trans(table->getNameLoc(id))})));
    setText("popupStaticLabel1", LocalizationManager::trans("MOB112"));
    showRegionBadge(*_prototypeInstance, table->getBadgeMark(id), columns == 3 ? 120 : columns == 2 ? 100 : 60);
    if (GUIElement* badge = getElement("region_badge_holder")) badge->setAnchorY(ground);

    Ref<GUIElement> reward = _assetWrapper->createGUIElement("assets/popups/popup_reward_prototype.xml");
    show(reward->getChildByName("rewardImage", true),
         _core->getLoadersManager()->getMaterialsLoader()->getMobileAsset(ItemId::ITEM_COIN), 125);
    GameHelper::setTextModel(reward->getChildByName("rewardAmount", true),
                             GameHelper::formatNumber(table->getSellPrice(id)));
    reward->setState("short_element");
    getElement("popupRewards")->addChild(reward);
    _assetWrapper->loadAssets();
    addTween(GTween::delay(0.2, bind(this, [this] { AbstractPopup::show_protected(); })));
}

void SellBuildingPoupup::okMouseDown_handler(const GMouseInput&) {
    Dynamic callback = _data["callback"], id = _data["buildingId"];
    hideDialog();
    callback(id);
}
