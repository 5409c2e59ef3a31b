#include "game/screens/login/LinkAccountPopup.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/login/LoginManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<LinkAccountPopup, AbstractPopup> linkAccount("LinkAccountPopup");
static const Register<ConfirmFbLoginPopup, AbstractPopup> confirmLogin("ConfirmFbLoginPopup");

void LinkAccountPopup::connect(LoginManager* login) {
    if (login) login->loginWithFacebook();
}

void LinkAccountPopup::invite(Core* core, const std::string& source, int questId) {
    constexpr int INVITATIONS = 2; // how much the configuration allows
    if (core->getLoadersManager()->getConfigMobileLoader()->getConnectPopup() < INVITATIONS ||
        !core->getLoginManager()->hasGuestLogin())
        return;
    core->getPopupManager()->showDialog<LinkAccountPopup>(Dynamic::object({{"source", source}, {"quest_id", questId}}));
}

void LinkAccountPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = PopupId;
    setAutoZoom();
}

void LinkAccountPopup::show_protected() {
    addButton(Button::create(getElement("btn_connect"), bind(this, &LinkAccountPopup::connectMouseUp_handler), _core));
    addButton(Button::create(getElement("btn_remind"), bind(this, &LinkAccountPopup::close), _core));
    static constexpr const char* texts[][2] = {
        {"title", "MOB228"}, {"rate", "MOB229"}, {"remind", "MOB180"}, {"note1", "MOB230"}, {"note2", "MOB231"}};
    for (auto& [element, key] : texts) setText(element, LocalizationManager::trans(key));
    AbstractPopup::show_protected();
}

void LinkAccountPopup::report(const std::string& action) const {
    DWHEvents::sendEventConnectPopup(action, _data["source"].toText(), _data["quest_id"].toInt());
}

void LinkAccountPopup::connectMouseUp_handler() {
    report("connected");
    if (_core) _core->getOwedRewards()->payAll(); // the login ends this session, and what waits behind
    Ref<LoginManager> login = _core ? _core->getLoginManager() : nullptr;
    hideDialog();
    connect(login);
}

void LinkAccountPopup::onClose() {
    report("ignored");
    hideDialog();
}

void ConfirmFbLoginPopup::show_protected() {
    addButton(Button::create(getElement("btn_ok"), bind(this, &ConfirmFbLoginPopup::buttonOkUp_handler), _core));
    addButton(Button::create(getElement("btn_cancel"), bind(this, [this] { close(); }), _core));
    setText("text", LocalizationManager::trans("MOB229"));
    setText("btn_ok_text", LocalizationManager::trans("GUI3005"));
    setText("btn_cancel_text", LocalizationManager::trans("GUI3006"));
    AbstractPopup::show_protected();
}

void ConfirmFbLoginPopup::buttonOkUp_handler() {
    if (_core) _core->getOwedRewards()->payAll(); // as above
    Ref<LoginManager> login = _core ? _core->getLoginManager() : nullptr;
    hideDialog();
    LinkAccountPopup::connect(login);
}
