#include "game/money/payments/GemsPopupFactory.h"
#include "game/Core.h"
#include "game/managers/GameManagers.h"
#include "game/money/payments/PriceLevelManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/templates/HostPopup.h"

void GemsPopupFactory::openGemsPopup(Core* core, bool checkGemSale) {
    if (!core || core->isDisposed()) return;
    // First: while a newer popup stands, an older one would lie over the gem counter, too.
    core->getPopupManager()->hidePopupsByPopupId(Popups::FindThePairPopup);
    PopupOptions options{.alwaysOnTop = true, .multiInstance = false};
    if (NEW_GEMS_POPUP)
        return core->getPopupManager()->showDialogByPopupId(Popups::GemPopup, Dynamic::object(), options);
    core->getPopupManager()->hidePopupsByPopupId(Popups::EventShopPopup);
    GameManagers* managers = core->getGameManagers();
    bool isSale = checkGemSale && managers->getSpecialWeeksManager()->getSpecialWeekGemSale() &&
                  managers->getPriceLevelManager()->getPriceLevel() > 0;
    core->getPopupManager()->showDialog(isSale ? "GemSalePopup" : "GemsPopup", Dynamic::object(), options);
}
