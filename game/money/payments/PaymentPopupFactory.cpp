#include "game/money/payments/PaymentPopupFactory.h"
#include "client/storage/PersistentStorageService.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/records/PassDefs.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/money/payments/GemsPopupFactory.h"
#include "game/money/payments/PaymentPopup.h"
#include "game/screens/PopupManager.h"
#include "game/screens/login/LinkAccountPopup.h"
#include "game/screens/templates/HostPopup.h"

namespace {

void open(Core* core, std::initializer_list<Dynamic::Field> data, bool hasNewerLook = false) {
    if (!core || core->isDisposed() || !core->getPopupManager()) return;
    PopupManager& popups = *core->getPopupManager();
    popups.hideDialogsByClass(Class::of<PaymentPopup>()); // what was said before is out of date
    PaymentPopupFactory::closeErrors(core);
    if (hasNewerLook && GemsPopupFactory::NEW_GEMS_POPUP)
        popups.showDialogByPopupId(Popups::PaymentPopup, Dynamic::object(data),
                                   {.alwaysOnTop = true, .multiInstance = false, .keepOnTop = true});
    else popups.showDialog<PaymentPopup>(Dynamic::object(data), {.alwaysOnTop = true});
}

} // namespace

void PaymentPopupFactory::closeErrors(Core* core) {
    if (!core || core->isDisposed() || !core->getPopupManager()) return;
    PopupManager& popups = *core->getPopupManager();
    std::vector<AbstractPopup*> told = popups.getDialogsByClass(Class::of<PaymentPopup>());
    for (HostPopupHolder* newer : popups.getDialogsByPopupId(Popups::PaymentPopup)) told.push_back(newer);
    for (AbstractPopup* popup : told)
        if (popup->getData().has("error")) popups.hideDialog(popup);
}

void PaymentPopupFactory::openPaymentErrorPopup(Core* core, const std::string& error) {
    open(core, {{"error", error}}, true);
}
void PaymentPopupFactory::openPaymentGemReceivedPopup(Core* core) { open(core, {{"gem", true}}, true); }
void PaymentPopupFactory::openPaymentPassOverPopup(Core* core, const std::string& why, int gems) {
    open(core, {{"why", why}, {"gemsForPass", gems}}, true);
}
void PaymentPopupFactory::openPaymentPackReceivedPopup(Core* core) { open(core, {{"pack", true}}); }
void PaymentPopupFactory::openPaymentLinkAccountPopup(Core* core, int gemReward) {
    open(core, {{"linkAccount", gemReward}});
}

void PaymentPopupFactory::openWaitingForAccount(Core* core) {
    constexpr int PRESENT_WAITS = 1, GEMS = 50, PRESENTS = 1;
    int allowed = core->getLoadersManager()->getConfigMobileLoader()->getConnectPopup();
    if (core->getPlayerSettings()->getPairedAccountBonus() == PRESENT_WAITS && allowed >= PRESENTS)
        openPaymentLinkAccountPopup(core, GEMS);
    if (!PersistentStorageService::instance().getBool("link_account_popup", false)) return;
    LinkAccountPopup::invite(core, "forced_update");
    PersistentStorageService::instance().setBool("link_account_popup", false);
}

static void openPassActivated(Core* core, PassType type, int passId) {
    if (core && !core->isDisposed())
        core->getPopupManager()->showDialogByPopupId(Popups::PassActivatedPopup,
                                                     Dynamic::object({{"PassId", passId}, {"PassType", int(type)}}));
}

void PaymentPopupFactory::openPaymentEventpassReceivedPopup(Core* core, int eventpassId) {
    openPassActivated(core, PassType::EVENT, eventpassId);
}
void PaymentPopupFactory::openPaymentStorypassReceivedPopup(Core* core, int storypassId) {
    openPassActivated(core, PassType::STORY, storypassId);
}
