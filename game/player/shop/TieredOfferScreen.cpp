#include "game/player/shop/TieredOfferScreen.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TieredOffersLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/hud/HudButton.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/shop/OffersManager.h"
#include "game/player/shop/ShopScreen.h"
#include "game/player/shop/TieredOffersManager.h"
#include "game/screens/rewards/GoodsCard.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

using L = LocalizationManager;

static const Register<TieredOfferScreen, CardsScreen> registered("TieredOfferScreen");

static TieredOffersManager* managerOf(Core& core) {
    return core.getGameManagers() ? core.getGameManagers()->getTieredOffersManager() : nullptr;
}
static int getTimeLeft(int finish) { return std::max(0, int(finish - ServerTime::getTimestamp())); }

static const HudButton::Register tiered(
    {.name = "tieredOfferButton",
     .icon = "ico_tiered_offer",
     .clip = "gui/tiered_offer/tiered_offer_button_new",
     .isShown =
         [](Core& core) {
             return HudButton::isInCamp(core) && managerOf(core) && managerOf(core)->getActiveOfferId() > 0;
         },
     .open = [](Core& core) { core.showScreen(ScreenType::TIERED_OFFER, Dynamic::object()); },
     .getText = [](Core& core) { return L::formatTime(getTimeLeft(managerOf(core)->getSpecialOfferFinishTime())); }});

static const HudButton::Register special(
    {.name = "offerButton",
     .icon = "ico_offer",
     .clip = "gui/special_offer/so_button",
     .isShown =
         [](Core& core) {
             OffersManager* offers = core.getGameManagers() ? core.getGameManagers()->getOffersManager() : nullptr;
             return HudButton::isInCamp(core) && offers && getTimeLeft(offers->getSpecialOfferFinishTime()) > 0 &&
                    core.getInventoryManager()->getLevel() >= ShopScreen::OFFER_MIN_LEVEL;
         },
     .open =
         [](Core& core) {
             core.showScreen(ScreenType::SHOP, Dynamic::object({{"activeTab", ShopScreen::TAB_OFFER}}));
         },
     .getText =
         [](Core& core) {
             return L::formatTime(getTimeLeft(core.getGameManagers()->getOffersManager()->getSpecialOfferFinishTime()));
         }});

TieredOffersManager& TieredOfferScreen::manager() const { return *managerOf(*_core); }
std::string TieredOfferScreen::getTopTitle() const { return L::trans("SPP753"); }
Ref<ScreenAssetWrapper> TieredOfferScreen::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core, "TieredOffersAssetWrapper");
}

void TieredOfferScreen::showStart() {
    manager().revalidateOffers(*_core);
    DWHEvents::sendShopOpened("tiered_offer", "");
    showCards("assets/shop/tiered_offers_prototype.xml", {"tiers"}, "tiers");
    GameHelper::setTextModel(getGUIElement("tiered_screen_desc"), L::trans("SPP754"));
    if (int offer = manager().getActiveOfferId()) manager().viewOffer(offer);
}

const std::vector<TieredOfferTierStruct>& TieredOfferScreen::getTiers() const {
    static const std::vector<TieredOfferTierStruct> none;
    int offer = manager().getActiveOfferId();
    return offer ? _core->getLoadersManager()->getTieredOffersLoader()->getTiers(offer) : none;
}

int TieredOfferScreen::listItems() { return int(getTiers().size()); }

/// It begins where he stopped.
void TieredOfferScreen::tabShown() {
    const TieredOfferTierStruct* next = manager().getEligibleTier(*_core->getLoadersManager()->getTieredOffersLoader());
    if (next && next - getTiers().data() > 2) scrollToItem(int(next - getTiers().data()) - 1);
}

void TieredOfferScreen::update_protected(double deltaMs) {
    CardsScreen::update_protected(deltaMs);
    if (!manager().getActiveOfferId() && !isChangingTab() && !isHidden()) _core->back();
}

void TieredOfferScreen::initCard(Card& card) {
    addButton(card, "button", [this](Card& tapped) { buy(tapped); });
}

void TieredOfferScreen::fillCard(Card& card, bool) {
    const TieredOfferTierStruct& tier = getTiers()[size_t(card.item)];
    const TieredOfferTierStruct* next = manager().getEligibleTier(*_core->getLoadersManager()->getTieredOffersLoader());
    auto part = [&](const char* name) { return card.element->getChildByName(name, true); };
    static constexpr const char* PLACES[] = {"item_wrapper_left", "item_wrapper_right", "item_wrapper_bottom"};
    for (size_t i = 0; i < std::size(PLACES); ++i) {
        part(PLACES[i])->disposeChildren();
        if (i < tier.items.size()) part(PLACES[i])->addChild(GoodsCard::create(*_core, *_assetWrapper, tier.items[i]));
    }
    GameHelper::setTextModel(part("tier_name"), L::trans(tier.name_loc));
    GameHelper::setTextModel(part("buttonLabel"), GameHelper::formatNumber(tier.gemsPrice));
    card.element->setState("default");
    card.element->setState(manager().isBought(tier.id)   ? "bought"
                           : next && next->id == tier.id ? "unlocked"
                                                         : "locked");
}

void TieredOfferScreen::buy(const Card& card) {
    const TieredOfferTierStruct* next = manager().getEligibleTier(*_core->getLoadersManager()->getTieredOffersLoader());
    if (!next || next != &getTiers()[size_t(card.item)]) return;
    bool hasGems = _core->getInventoryManager()->hasItem(ItemType::MATERIAL, ItemId::ITEM_GEM, next->gemsPrice);
    if (!hasGems) return _core->showGemScreen();
    auto price = [this, id = next->id] {
        const TieredOfferTierStruct* now =
            manager().getEligibleTier(*_core->getLoadersManager()->getTieredOffersLoader());
        return now && now->id == id ? now->gemsPrice : 0;
    };
    _core->checkGemsConfirmation(price, bind(this, [this, tier = *next, card] { offerBuyUp_confirm(tier, card); }));
}

void TieredOfferScreen::offerBuyUp_confirm(const TieredOfferTierStruct& tier, const Card& card) {
    InventoryManager& inventory = *_core->getInventoryManager();
    if (manager().isBought(tier.id) || !manager().getEligibleTier(*_core->getLoadersManager()->getTieredOffersLoader()))
        return;
    if (!inventory.removeItem(ItemType::MATERIAL, ItemId::ITEM_GEM, tier.gemsPrice)) return _core->showGemScreen();
    manager().buyOffer(tier);
    _core->getSoundManager()->playSound(SoundManager::SND_SHOP_BUY);
    for (const ItemDef& item : tier.items) {
        inventory.addReward("TieredOfferScreen", item.type, item.object_id, item.amount);
        flyOut(card, _core->getLoadersManager()->getObjectMobileAsset(item.object_id, item.type), false, item.amount);
    }
    invalidate(false);
}
