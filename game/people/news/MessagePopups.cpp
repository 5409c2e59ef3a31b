#include "game/people/news/MessagePopups.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/DirectMessagesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/news/DirectMessagesManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static const Register<DirectMessagesPopup, AbstractPopup> message("DirectMessagesPopup");
static const Register<TakeSurveyPopup, AbstractPopup> survey("TakeSurveyPopup");

static constexpr double PICTURE = 420;
static DirectMessagesLoaderCSV& table(Core& core) { return *core.getLoadersManager()->getDirectMessagesLoader(); }
static void markAsRead(Core& core, int message) {
    core.getGameManagers()->getDirectMessagesManager()->markMessageAsRead(message);
}

void DirectMessagesPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _message_def_id = dialogData["direct_message_def_id"].toInt();
    setAutoZoom();
}

void DirectMessagesPopup::show_protected() {
    addButton(Button::create(getElement("btn_ok"), bind(this, &DirectMessagesPopup::onButtonOK), _core));
    getElement("items")->setVisible(false);
    if (_message_def_id > 0) {
        DirectMessagesLoaderCSV& messages = table(*_core);
        std::string picture = messages.getMobileAsset(_message_def_id);
        auto* skin = dynamic_cast<AssetSkin*>(getElement("image")->getSkin());
        if (skin && !picture.empty())
            skin->attachAsset(_assetWrapper->createAsset(picture, false, "graphics/all/"), PICTURE);
        setText("text", LocalizationManager::trans(messages.getMessageLoc(_message_def_id)));
        _item = {messages.getObjectId(_message_def_id), messages.getType(_message_def_id),
                 messages.getAmount(_message_def_id)};
    }
    setText("btn_ok_text", LocalizationManager::trans(_item.object_id < 1 ? "MOB103" : "GUI2287"));
    if (_item.object_id >= 1) {
        LoadersManager& loaders = *_core->getLoadersManager();
        std::string picture = loaders.getObjectMobileAsset(_item.object_id, _item.type, "DirectMessagesPopup.refresh");
        Ref<GUIElement> tile = GameHelper::getPopupRewardElement(
            loaders, _item, _assetWrapper->createAsset(picture, false, RewardIcon::getIconFolder(_item.type)), true);
        getElement("items")->setVisible(true);
        getElement("items")->addChild(tile);
        addRewardElement(tile);
    }
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
}

void DirectMessagesPopup::onButtonOK() {
    if (_message_def_id > 0) markAsRead(*_core, _message_def_id);
    if (_item.object_id >= 1) {
        createRewardDrops({_item});
        _core->getInventoryManager()->collectReward("DirectMessage.collectReward", {_item});
    }
    hideDialog();
}

// Surveys

void TakeSurveyPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _message_def_id = dialogData["direct_message_def_id"].toInt();
    setAutoZoom();
}

/// The last time that it is offered it counts as read.
void TakeSurveyPopup::show_protected() {
    addButton(Button::create(getElement("btn_ok"), bind(this, &TakeSurveyPopup::onButtonOK), _core));
    if (_message_def_id > 0) {
        DirectMessagesLoaderCSV& messages = table(*_core);
        setText("text", LocalizationManager::trans(messages.getMessageLoc(_message_def_id)));
        setText("btn_ok_text", LocalizationManager::trans("GUI3104"));
        if (messages.getMessageType(_message_def_id) == "survey" &&
            DirectMessagesManager::getNumberOfViews(_message_def_id, true) + 1 >=
                messages.getShowLimit(_message_def_id))
            markAsRead(*_core, _message_def_id);
    }
    AbstractPopup::show_protected();
}

void TakeSurveyPopup::onButtonOK() {
    hideDialog();
    if (_message_def_id <= 0) return;
    if (table(*_core).getMessageType(_message_def_id) != "survey") return markAsRead(*_core, _message_def_id);
    std::string form = table(*_core).getFormUrl(_message_def_id);
    if (!form.empty()) GetUrlUtil::getUrl(replaceAll(form, "{player_id}", Session::getUid()));
}
