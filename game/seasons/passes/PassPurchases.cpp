#include "game/seasons/passes/PassPurchases.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/EventPassLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/GamePassLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ProductsLoaderCSV.h"
#include "game/managers/GameManagers.h"
#include "game/money/payments/PaymentManager.h"
#include "game/money/payments/PurchaseGrant.h"
#include "game/seasons/passes/EventPassManager.h"
#include "game/seasons/passes/StoryPassManager.h"
#include <cstdlib>

namespace {

const PaymentStruct* find(PassType type, int passId) {
    PaymentManager* payments = Core::instance ? Core::instance->getPaymentManager() : nullptr;
    return payments ? payments->getProduct(type == PassType::STORY ? PaymentStruct::PRODUCT_TYPE_STORYPASS
                                                                   : PaymentStruct::PRODUCT_TYPE_EVENTPASS,
                                           passId)
                    : nullptr;
}

PassManager& getPasses(Core& core, PassType type) {
    GameManagers& managers = *core.getGameManagers();
    return type == PassType::STORY ? static_cast<PassManager&>(*managers.getStoryPassManager())
                                   : *managers.getEventPassManager();
}

/// For a pass that can't be had any more: as many as the popular product has. The server counts the same.
int getPaidBack(Core& core) {
    ProductsLoaderCSV& products = *core.getLoadersManager()->getProductsLoader();
    for (int id : products.getKeys())
        if (products.getSelected(id) == 1) return products.getGems(id);
    return 0;
}

/// "E" and an event pass, "H" and the premium row of a story pass. The store may answer when that pass is over: then the
/// one that runs now is his, or gems are.
void grant(Core& core, const std::string& referenceId) {
    int number = std::atoi(referenceId.c_str() + 1);
    bool isStory = referenceId.starts_with(PaymentManager::STORYPASS_PREFIX);
    if (isStory) number = core.getLoadersManager()->getGamePassLoader()->getPassIdByRowId(number);
    PassManager& passes = getPasses(core, isStory ? PassType::STORY : PassType::EVENT);
    PassInstance *former = number ? passes.getPassById(number) : nullptr,
                 *pass = number ? passes.getPassById(number, false) : nullptr;
    bool isHis = pass && pass->isPremium(); // bought elsewhere, or an earlier payment came late and was counted for it
    if (isHis) pass = nullptr;
    for (PassInstance* other : pass ? std::vector<PassInstance*>() : passes.getAllInstances())
        if (!pass && !other->isPremium() && passes.getPassById(other->getPassId(), false) == other &&
            (!former || former->getType() == other->getType()))
            pass = other;
    if (!pass) core.getPurchaseGrant()->payBackPass(getPaidBack(core), isHis ? "PAY03" : "PAY02");
    if (!pass || pass->isPremium()) return;
    pass->enablePremium();
    pass->addPremiumSpeedPotion();
}

} // namespace

std::string PassManager::getPassCost(PassType type, int passId) {
    const PaymentStruct* product = find(type, passId);
    std::optional<StoreItemDef> item =
        product ? Core::instance->getPaymentManager()->getStoreItem(product->store_id) : std::nullopt;
    return item ? item->getPriceString() : "?? EUR";
}

bool PassManager::isProcessingPurchase(PassType type, int passId) {
    const PaymentStruct* product = find(type, passId);
    if (!product) return false;
    const PaymentManager& payments = *Core::instance->getPaymentManager();
    return !payments.getProcessingPurchase().empty() ||
           contains(payments.getProcessingPurchases(), product->reference_id);
}

/// What he owns, or has just paid for, isn't sold again, and one that is over would be worth nothing.
bool PassManager::buy(PassType type, int passId) {
    const PaymentStruct* product = find(type, passId);
    PassInstance* pass = product ? getPasses(*Core::instance, type).getPassById(passId, false) : nullptr;
    if (!pass || pass->isPremium() || isProcessingPurchase(type, passId)) return false;
    const char* kind = type == PassType::EVENT ? "Eventpass" : "Towerpass";
    MurroError::warning("PaymentTracking", std::string(kind) + " make purchase " + product->store_id);
    return Core::instance->getPaymentManager()->makePurchase(*product);
}

/// All passes that there are: one that is over may still have been paid for.
void PassPurchases::install(Core& core) {
    PaymentManager& payments = *core.getPaymentManager();
    EventPassLoaderCSV& events = *core.getLoadersManager()->getEventPassLoader();
    for (int id : events.getKeys())
        payments.addProduct({PaymentStruct::PRODUCT_TYPE_EVENTPASS, id,
                             PaymentManager::getStoreId(events.getAppleInappId(id), events.getGoogleInappId(id)),
                             PaymentManager::EVENTPASS_PREFIX + formatNumber(id)});
    GamePassLoaderCSV& stories = *core.getLoadersManager()->getGamePassLoader();
    for (int id : stories.getKeys())
        if (std::optional<GamePassRowDef> row = stories.getRow(id, true))
            payments.addProduct({PaymentStruct::PRODUCT_TYPE_STORYPASS, id,
                                 PaymentManager::getStoreId(row->AppleInappId, row->GoogleInappId),
                                 PaymentManager::STORYPASS_PREFIX + formatNumber(row->Id)});
    core.getPurchaseGrant()->onPassConfirmed.add(bind(&core, [&core](const std::string& id) { grant(core, id); }));
    for (GCallback0* change : {&payments.onProcessingChanged, &payments.getFetchDone()})
        change->add(bind(&core, [] { PassManager::onPurchaseChanged.dispatch(); }));
}
