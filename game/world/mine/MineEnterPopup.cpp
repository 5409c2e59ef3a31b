#include "game/world/mine/MineEnterPopup.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/VideoBonus.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/map/MapLocation.h"
#include "game/world/mine/MineRenderer.h"

static const Register<MineEnterPopup, AbstractPopup> registeredEnter("MineEnterPopup");

using L = LocalizationManager;

void MineEnterPopup::setup(Core* core, const Dynamic& dialogData) {
    LocationPopup::setup(core, dialogData);
    _inputDelay = dialogData["delay"].toBool();
}

void MineEnterPopup::show_protected() {
    showLocation();
    setText("enter_label", L::trans("MOB106"));
    setText("loot_label", L::trans("MOB107"));
    addButton(Button::create(getElement("btn_enter"), bind(this, &MineEnterPopup::enterMine), _core));
    addButton(Button::create(getElement("btn_close"), bind(this, &MineEnterPopup::close), _core));
    constexpr double TILE = 355; // two of them fill the box
    std::vector<ItemDef> found = _core->getLoadersManager()->getLocationLoader()->getLootDrop(_location->def_id);
    if (found.size() > 2) found.resize(2);
    for (const ItemDef& item : found) {
        Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(item, false);
        tile->setupReward(*_core->getLoadersManager(), *_assetWrapper);
        GUIElement* element = tile->getElement();
        element->setState("rewardText");
        element->setPreferredWidth(TILE);
        std::string name =
            L::trans(_core->getLoadersManager()->getObjectNameLoc(item.object_id, item.type, "MineEnterPopup"));
        GameHelper::setTextModel(element->getChildByName("rewardText", true),
                                 item.amount > 1 ? GameHelper::formatNumber(item.amount) + "x " + name : name);
        getElement("loot")->addChild(tile->getElement());
    }
    _assetWrapper->loadAssets();
    refresh();
    AbstractPopup::show_protected();
}

void MineEnterPopup::refresh() {
    bool refreshing = isRefreshing();
    int all = _location->getTotalTiles();
    getElement("progress")->setVisible(all > 0);
    setText("progress_text",
            GameHelper::formatNumber(_location->getDiggedTiles()) + " / " + GameHelper::formatNumber(all));
    getElement("btn_enter")->setVisible(!refreshing);
    getElement("refresh")->setVisible(refreshing);
    getElement("loot_box")->setVisible(!refreshing && getElement("loot")->getChildCount() > 0);
}

void MineEnterPopup::enterMine() {
    if (isClosed()) {
        tellClosed();
        return hideDialog();
    }
    int mine = _location->def_id;
    Ref<Core> core = _core.get();
    hideDialog();
    core->showScreen("mineScreen", Dynamic::object({{"mineId", mine}}));
}
