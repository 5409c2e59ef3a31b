#include "game/player/shop/TieredOfferScreen.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GEase.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TieredOffersLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/hud/HudButton.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/GoodsCard.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/shop/TieredOffersManager.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>

using L = LocalizationManager;

static constexpr double CARD_WIDTH = 610;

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

TieredOffersManager& TieredOfferScreen::manager() const { return *managerOf(*_core); }
std::string TieredOfferScreen::getTopTitle() const { return L::trans("SPP753"); }
Ref<ScreenAssetWrapper> TieredOfferScreen::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core, "TieredOffersAssetWrapper");
}

void TieredOfferScreen::showStart() {
    manager().revalidateOffers(*_core);
    _offerId = manager().getActiveOfferId();
    _hasLeft = false;
    DWHEvents::sendShopOpened("tiered_offer", "");
    showCards("assets/shop/tiered_offers_prototype.xml", {"tiers"}, "tiers");
    GameHelper::setTextModel(getGUIElement("tiered_screen_desc"), L::trans("SPP754"));
    if (_offerId) manager().viewOffer(_offerId);
}

const std::vector<TieredOfferTierStruct>& TieredOfferScreen::getTiers() const {
    static const std::vector<TieredOfferTierStruct> none;
    return _offerId ? _core->getLoadersManager()->getTieredOffersLoader()->getTiers(_offerId) : none;
}

/// That he can buy now; null: none.
const TieredOfferTierStruct* TieredOfferScreen::getNext() const {
    return manager().getEligibleTier(*_core->getLoadersManager()->getTieredOffersLoader());
}

int TieredOfferScreen::listItems() { return int(getTiers().size()); }

// The row

void TieredOfferScreen::select(int item) {
    _selectedIndex = item;
    invalidate(false);
}

void TieredOfferScreen::selectNext() {
    const TieredOfferTierStruct* next = getNext();
    if (next && manager().getActiveOfferId() == _offerId) select(int(next - getTiers().data()));
}

/// With a bit of the one before it, and no further than to the last.
double TieredOfferScreen::getPosition(int item) const {
    const GViewport& view = getCamera()->getViewport();
    double first = view.screenLeft + 10 + GameHelper::getNotchOffset(*_core),
           last = std::min(first, view.screenRight - double(getTiers().size()) * CARD_WIDTH);
    return std::clamp(view.screenLeft - (item - 0.3) * CARD_WIDTH + 10, last, first);
}

/// It begins where he stopped.
void TieredOfferScreen::tabShown() {
    selectNext();
    getGUIElement("list")->setAnchorX(getPosition(_selectedIndex));
}

// The way out

void TieredOfferScreen::update_protected(double deltaMs) {
    CardsScreen::update_protected(deltaMs);
    bool isOver = !_offerId || manager().getActiveOfferId() != _offerId;
    if (isOver && !isChangingTab() && !isHidden() && !std::exchange(_hasLeft, true))
        _core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object({{"showWarning", L::trans("SPP755")}}));
}

/// The offer may have greeted him: then nothing was shown before it.
bool TieredOfferScreen::handleSystemBackButton() {
    if (_core->isBackPossible()) return _core->back();
    _core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object());
    return true;
}

// Cards

void TieredOfferScreen::initCard(Card& card) {
    addButton(card, "bg", [this](Card& tapped) { select(tapped.item); });
    addButton(card, "button", [this](Card& tapped) {
        if (tapped.item == _selectedIndex) buy(tapped);
        else select(tapped.item);
    });
}

void TieredOfferScreen::fillCard(Card& card, bool) {
    const TieredOfferTierStruct& tier = getTiers()[size_t(card.item)];
    const TieredOfferTierStruct* next = getNext();
    auto part = [&](const char* name) { return card.element->getChildByName(name, true); };
    card.element->setState("default");
    card.element->setState(manager().isBought(tier.id)   ? "bought"
                           : next && next->id == tier.id ? "unlocked"
                                                         : "locked");
    card.element->setState(card.item == _selectedIndex ? "selected" : "notselected");
    static constexpr const char* PLACES[] = {"item_wrapper_left", "item_wrapper_right", "item_wrapper_bottom"};
    for (size_t i = 0; i < std::size(PLACES); ++i) {
        part(PLACES[i])->disposeChildren();
        if (i < tier.items.size()) part(PLACES[i])->addChild(GoodsCard::create(*_core, *_assetWrapper, tier.items[i]));
    }
    GameHelper::setTextModel(part("tier_name"), L::trans(tier.name_loc));
    GameHelper::setTextModel(part("buttonLabel"), GameHelper::formatNumber(tier.gemsPrice));
}

void TieredOfferScreen::buy(const Card& card) {
    const TieredOfferTierStruct* next = getNext();
    if (!next || next != &getTiers()[size_t(card.item)]) return;
    auto price = [this, id = next->id] { // it may have been bought already, or be over
        const TieredOfferTierStruct* now = getNext();
        return now && now->id == id ? now->gemsPrice : NOT_FOR_SALE;
    };
    payGems(*_core, price, bind(this, [this, tier = *next, card] { offerBuyUp_confirm(tier, card); }));
}

void TieredOfferScreen::offerBuyUp_confirm(const TieredOfferTierStruct& tier, const Card& card) {
    manager().buyOffer(tier);
    _core->getSoundManager()->playSound(SoundManager::SND_SHOP_BUY);
    constexpr double STEP = 140; // each rises from a place of its own
    double aside = -STEP;
    for (const ItemDef& item : tier.items) {
        _core->getInventoryManager()->addReward("TieredOfferScreen", item.type, item.object_id, item.amount);
        flyOut(card, _core->getLoadersManager()->getObjectMobileAsset(item.object_id, item.type), false, item.amount,
               "", aside);
        aside += STEP;
    }
    invalidate(false);
    selectNext();
    GUIElement* list = getGUIElement("list");
    if (double x = getPosition(_selectedIndex); x < list->getAnchorX())
        GTween::create(list, 0.5)->to("anchorX", x)->ease(GQuad::easeOut);
}
