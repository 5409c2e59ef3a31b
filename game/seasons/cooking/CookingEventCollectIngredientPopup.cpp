#include "game/seasons/cooking/CookingEventCollectIngredientPopup.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/seasons/cooking/CookingEventManager.h"
#include "game/seasons/cooking/CookingEventScreen.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include <algorithm>
#include <cmath>

static const Register<CookingEventCollectIngredientPopup, UIBehaviour>
    registered("CookingEventCollectIngredientPopup", [](auto& c) {
        using T = CookingEventCollectIngredientPopup;
        c.property("Grid", &T::Grid), c.property("FillImage", &T::FillImage),
            c.property("ProgressBar", &T::ProgressBar), c.property("IngredientPrefab", &T::IngredientPrefab);
        c.property("SpinButton", &T::SpinButton), c.property("CollectButton", &T::CollectButton);
        c.method("OnSpinClicked", &T::OnSpinClicked), c.method("OnCollectClicked", &T::OnCollectClicked);
    });

void CookingEventCollectIngredientPopup::Start() {
    HostPopupBehaviour::Start();
    CookingEventManager& cooking = CookingEventScreen::cooking();
    int won = _openProperties["wonIngredientId"].toInt();
    for (const CookingEventItemDef& item : cooking.getCookingEventItems()) {
        if (item.kind == CookingEventItemType::DEATH_TOKEN) continue;
        if (item.defId == won) _won = _items.size();
        int left = item.kind == CookingEventItemType::TICKET ? item.limit - cooking.getClaimedTickets()
                                                             : item.getAvailableCount();
        auto* card =
            IngredientPrefab->InstantiatePrefab(Grid->getTransform())->GetComponent<CookingIngredientBehaviour>();
        card->Set(item, std::to_string(std::max(0, left)) + "x", *this);
        card->Image->setA(left > 0 ? 1 : 0.35);
        card->Highlight->getUiObject()->SetActive(false);
        _items.push_back(item);
        _cards.push_back(card);
    }
    CollectButton->getUiObject()->SetActive(false);
    if (const CookingEventDef* event = cooking.getActiveCookingEvent()) _step = std::max(1, event->deathTokenStep);
    int finds = _openProperties["deathTokenProgress"].toInt();
    _finds = finds == 0 ? _step : finds;                    // 0: this one fills the bar
    showProgress(_finds - 1);
    _assetsWrapper->loadAssets();
}

/// What he has found is his, also when the event ends before he looks.
void CookingEventCollectIngredientPopup::Update(double deltaMilliseconds) {
    HostPopupBehaviour::Update(deltaMilliseconds);
    if (!CookingEventScreen::cooking().getActiveCookingEvent()) OnCollectClicked();
}

void CookingEventCollectIngredientPopup::showProgress(int finds) {
    FillImage->getUiObject()->SetActive(finds > 0);
    FillImage->setSizeDeltaX(std::round(ProgressBar->getSizeDeltaX() * std::min(finds, _step) / _step));
}

/// Once over all that can still be won, then on to what was.
void CookingEventCollectIngredientPopup::OnSpinClicked() {
    SpinButton->getUiObject()->SetActive(false);
    if (_items.empty()) return OnCloseButtonClick();
    for (size_t last : {_items.size() - 1, _won})
        for (size_t i = 0; i <= last; ++i)
            if (_items[i].getAvailableCount() > 0 || i == _won) _order.push_back(i);
    shine(0);
}

void CookingEventCollectIngredientPopup::shine(size_t step) {
    constexpr double SLOWER = 0.02, SLOWEST = 0.5;
    if (step > 0) _cards[_order[step - 1]]->Highlight->getUiObject()->SetActive(false);
    _cards[_order[step]]->Highlight->getUiObject()->SetActive(true);
    if (step + 1 == _order.size()) return CollectButton->getUiObject()->SetActive(true);
    GTween::delay(std::min(SLOWEST, SLOWER * double(step + 1)), bind(this, [this, step] { shine(step + 1); }));
}

void CookingEventCollectIngredientPopup::OnCollectClicked() {
    constexpr double TO_SEE_IT = 0.8;
    if (std::exchange(_collected, true)) return;
    CookingEventManager& cooking = CookingEventScreen::cooking();
    const CookingEventItemDef& won = _items[_won];
    ItemDef item = won.kind == CookingEventItemType::GEMS ? ItemDef{2, "material", won.gemsAmount}
                                                          : ItemDef{won.tokenId, CookingEventItemDef::TYPE, 1};
    make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(), item, true, true)
        ->showAtElementPosition(_cards[_won]->GetGUIElement());
    cooking.collectIngredient(won);
    showProgress(_finds);
    const CookingEventItemDef* pot = cooking.getItem(CookingEventItemType::DEATH_TOKEN);
    if (pot && pot->getAvailableCount() > 0 && _finds >= _step)
        getCore()->getInventoryManager()->addItem(CookingEventItemDef::TYPE, pot->tokenId, 1);
    GTween::delay(TO_SEE_IT, bind(this, &CookingEventCollectIngredientPopup::OnCloseButtonClick));
}
