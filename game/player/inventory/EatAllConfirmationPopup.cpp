#include "game/player/inventory/EatAllConfirmationPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/BuildingGround.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static const Register<EatAllConfirmationPopup, AbstractPopup> registered("EatAllConfirmationPopup");

void EatAllConfirmationPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void EatAllConfirmationPopup::show_protected() {
    addButton(Button::create(getElement("btn_ok"), bind(this, &EatAllConfirmationPopup::buttonOkUp_handler), _core));
    addButton(Button::create(getElement("btn_cancel"), bind(this, [this] { close(); }), _core));
    UsablesLoaderCSV* table = _core->getLoadersManager()->getUsablesLoader();
    int id = _data["usable_id"].toInt(), amount = _core->getInventoryManager()->getItemAmount(ItemType::USABLE, id);
    double all = double(amount) * table->getValue(id);
    bool isPotion = table->getAction(id) == InventoryManager::SPEEDUP_CTRL;
    setText("btn_ok_text", LocalizationManager::trans("MOB103"));
    setText("btn_cancel_text", LocalizationManager::trans("MOB098"));
    setText("text", LocalizationManager::transToUpperCase("MOB202"));
    setText("usableAmount", GameHelper::formatNumber(amount) + "x");
    setText("energyText", LocalizationManager::trans("MOB203"));
    setText("energyValue", isPotion ? LanguageFormat::hours(all) : GameHelper::formatNumber(all));
    showRegionBadge(*_prototypeInstance, table->getBadgeMark(id), 24);
    auto show = [this](const char* element, ImageAsset* asset) { AssetSkin::show(getElement(element), asset); };
    show("usableAsset", _assetWrapper->createAsset(table->getMobileAsset(id)));
    getElement("energyAsset")->setVisible(!isPotion);
    getElement("timeIcon")->setVisible(isPotion);
    if (!isPotion)
        show("energyAsset", _assetWrapper->createAsset(_core->getLoadersManager()->getObjectMobileAsset(
                                0, ItemType::ENERGY, "EatAllConfirmationPopup")));
    _assetWrapper->loadAssets();
    addTween(GTween::delay(0.2, bind(this, [this] { AbstractPopup::show_protected(); })));
}

void EatAllConfirmationPopup::buttonOkUp_handler() {
    Dynamic callback = _data["callback"];
    hideDialog();
    callback();
}
