#include "game/passes/PassPurchases.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/GamePassLoaderCSV.h"
#include "game/managers/GameManagers.h"
#include "game/passes/EventPassManager.h"
#include "game/passes/EventpassScreenController.h"
#include "game/passes/StoryPassManager.h"
#include "game/payments/PaymentManager.h"
#include <algorithm>

namespace {

PaymentManager* payments() { return Core::instance ? Core::instance->getPaymentManager() : nullptr; }

const PaymentStruct* productOf(PassType type, int passId) {
    return payments() ? payments()->getProduct(type == PassType::STORY ? PaymentStruct::PRODUCT_TYPE_STORYPASS : PaymentStruct::PRODUCT_TYPE_EVENTPASS, passId) : nullptr;
}

/// Both kinds of stores know other ids, and a story pass is sold by its premium row.
void offer(const PassInstance& pass) {
    LoadersManager& tables = *Core::instance->getLoadersManager();
    PaymentStruct product{.def_id = pass.getPassId()};
    if (pass.getType() == PassType::STORY) {
        struct Row {
            GamePassRowDef def;
            std::string getAppleInappId(int) const { return def.AppleInappId; }
            std::string getGoogleInappId(int) const { return def.GoogleInappId; }
        } row{tables.getGamePassLoader()->getRow(pass.getPassId(), true).value_or(GamePassRowDef())};
        product.product_type = PaymentStruct::PRODUCT_TYPE_STORYPASS;
        product.store_id = PaymentManager::getStoreId(row, 0);
        product.reference_id = PaymentManager::STORYPASS_PREFIX + std::to_string(row.def.Id);
    } else {
        product.product_type = PaymentStruct::PRODUCT_TYPE_EVENTPASS;
        product.store_id = PaymentManager::getStoreId(*tables.getEventPassLoader(), pass.getPassId());
        product.reference_id = PaymentManager::EVENTPASS_PREFIX + std::to_string(pass.getPassId());
    }
    payments()->addProduct(product);
}

void offerAll() {
    for (PassType type : {PassType::STORY, PassType::EVENT})
        for (const PassInstance* pass : EventpassScreenController::getPassManager(type).getAllInstances())
            if (!pass->isPremium() && !productOf(pass->getType(), pass->getPassId())) offer(*pass);
}

/// "E7" is an event's or a tower's pass, "H7" the seventh row of the story's.
void passConfirmed(const std::string& reference) {
    int id = std::atoi(reference.c_str() + 1);
    bool isStory = reference.starts_with(PaymentManager::STORYPASS_PREFIX);
    if (isStory) id = Core::instance->getLoadersManager()->getGamePassLoader()->getPassIdByRowId(id);
    PassInstance* pass = id ? EventpassScreenController::getPassManager(isStory ? PassType::STORY : PassType::EVENT).getPassById(id) : nullptr;
    if (!pass) return;
    pass->enablePremium();
    pass->addPremiumSpeedPotion();
}

} // namespace

void PassPurchases::install(Core& core) {
    PassManager::getPassCost = [](PassType type, int passId) {
        const PaymentStruct* product = productOf(type, passId);
        std::optional<StoreItemDef> item = product ? payments()->getStoreItem(product->store_id) : std::nullopt;
        return item ? item->getPriceString() : "?? EUR";
    };
    PassManager::buy = [](PassType type, int passId) {
        offerAll();                                        // it may have begun since
        const PaymentStruct* product = productOf(type, passId);
        return product && payments()->makePurchase(*product);
    };
    PassManager::isProcessingPurchase = [](PassType type, int passId) {
        const PaymentStruct* product = productOf(type, passId);
        return payments() && (!payments()->getProcessingPurchase().empty() || (product && std::ranges::count(payments()->getProcessingPurchases(), product->reference_id)));
    };
    auto changed = bind(&core, [] { PassManager::onPurchaseChanged.dispatch(); });
    for (GCallback0* signal : {&core.getPaymentManager()->getPurchaseFailure(), &core.getPaymentManager()->getPingPaymentFailed(), &core.getPaymentManager()->getFetchDone()}) signal->add(changed);
    core.onPassConfirmed.add(bind(&core, [](const std::string& reference) { passConfirmed(reference); }));
    offerAll();
}
