/*
 * Brings together the server's choice of a promotion and the closing of the energy popup, and
 * handles the player's answer. The two may come in either order, and the later one leads to
 * openPopup(): a reply at once, a closing after A_MOMENT. isAvailable() joins all the conditions.
 * _clickedCrossPromo ends the matter, whether by a click, a close or the control group, and
 * nothing resets it.
 */
#include "game/money/ads/CrossPromoManager.h"
#include "base/Text.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/CrossPromoLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/money/ads/CrossPromoPopup.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"

static constexpr double A_MOMENT = 2; // seconds
static CrossPromoLoaderCSV& table(const Core& core) { return *core.getLoadersManager()->getCrossPromoLoader(); }

void CrossPromoManager::setDependencies(Core* core) {
    _core = core;
    checkServerApi();
}

void CrossPromoManager::checkServerApi() {
    // One request at a time: the flag stays until the reply clears it.
    if (_evaluating || isDisposed()) return;
    _evaluating = true;
    _core->getBackendManagers()->getServerApi()->crossPromo(bind(this, &CrossPromoManager::checkServerApi_complete));
}

void CrossPromoManager::checkServerApi_complete(const Dynamic& reply) {
    _evaluating = false;
    _evaluated = true;
    // Cleared first, so a reply without success or without a usable record leaves no promotion
    // from an earlier one.
    _crossPromoID = 0;
    _crossPromoGroup.clear();
    if (reply["status"].toText() == "success")
        for (const Dynamic& record : readList(reply["records"])) {
            // Records without an id are passed over and the first with one is taken: "", "7", "9"
            // gives 7.
            if (record["crosspromo_id"].toText().empty()) continue;
            _crossPromoID = readInt(record["crosspromo_id"]);
            _crossPromoGroup = record["group"].toText();
            break;
        }
    // The popup and the store look up everything by this id, so one that the table lacks is
    // dropped.
    if (_crossPromoID > 0 && !table(*_core).exists(_crossPromoID)) {
        MurroError::warning("CrossPromoManager.checkServerApi_complete",
                            "Unknown cross promo ID: " + std::to_string(_crossPromoID));
        _crossPromoID = 0;
    }
    if (isAvailable()) openPopup();
    crossPromoChangeSignal.dispatch();
}

bool CrossPromoManager::isAvailable() const {
    return _closedEnergyPopup && !_clickedCrossPromo && _crossPromoID >= 1 && _core && _core->isTutorialFinished();
}

void CrossPromoManager::handleClosedEnergyPopup() {
    if (isDisposed()) return;
    _closedEnergyPopup = true;
    // Nothing is lost by leaving here: the flag is set, and checkServerApi_complete() opens the
    // popup and sends the signal. If a request is already under way, its reply does so.
    if (!_evaluated) return checkServerApi();
    if (isAvailable()) GTween::delay(A_MOMENT, bind(this, &CrossPromoManager::openPopup));
    crossPromoChangeSignal.dispatch();
}

/// Two popups of energy may be closed within the moment.
void CrossPromoManager::openPopup() {
    // Checked again because the call may come after a delay, in which the state can have changed.
    if (!isAvailable() || !_core->getPopupManager()->getDialogsByClass(Class::of<CrossPromoPopup>()).empty()) return;
    DWHEvents::sendEventCrossPromo(_crossPromoID, "show", _crossPromoGroup);
    // The control group is counted as "show" like the others, and then treated as if it had
    // answered.
    if (_crossPromoGroup == GROUP_CONTROL) _clickedCrossPromo = true;
    else _core->getPopupManager()->showDialog<CrossPromoPopup>(Dynamic::object({{"cross_promo_id", _crossPromoID}}));
}

// His answer

void CrossPromoManager::handleClickedCrossPromo() {
    if (isDisposed()) return;
    // Set before the signal, so that listeners already find isAvailable() false.
    _clickedCrossPromo = true;
    crossPromoChangeSignal.dispatch();
    _core->getDataManager()->confirmCrossPromoReward(_crossPromoID, _crossPromoGroup, DWHEvents::getPlatformDWHFormat(),
                                                     bind(this, &CrossPromoManager::handleRewardCallback));
    // The store opens whatever becomes of the reward, which has its own callback.
    GTween::delay(A_MOMENT, bind(this, &CrossPromoManager::openStore));
}

void CrossPromoManager::handleClosedCrossPromo() {
    if (isDisposed()) return;
    _clickedCrossPromo = true;
    crossPromoChangeSignal.dispatch();
    DWHEvents::sendEventCrossPromo(_crossPromoID, "close", _crossPromoGroup);
}

void CrossPromoManager::openStore() {
    std::string link = table(*_core).getStoreLink(_crossPromoID);
    if (link.empty())
        return MurroError::warning("CrossPromoManager.openStore", "Empty/null link for cross promo: " +
                                                                      std::to_string(_crossPromoID) + " Link: " + link);
    // The links may hold escaped ampersands: "a=1&amp;b=2" is opened as "a=1&b=2".
    GetUrlUtil::getUrl(join(split(link, "&amp;"), "&"));
}

/// The server decides whether it pays.
void CrossPromoManager::handleRewardCallback(const Dynamic& task) {
    // The reply only says yes or no; the amount comes from the table. Anything but 1 gives 0, and
    // then nothing is added.
    int gems = readInt(task["rewarded"]) == 1 ? table(*_core).getRewardGems(_crossPromoID) : 0;
    if (gems > 0)
        _core->getInventoryManager()->addReward("CrossPromoManager.handleRewardCallback", ItemType::MATERIAL,
                                                ItemId::ITEM_GEM, gems);
}
