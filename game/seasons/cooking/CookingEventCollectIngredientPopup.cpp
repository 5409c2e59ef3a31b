#include "game/seasons/cooking/CookingEventCollectIngredientPopup.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/cooking/CookingEventManager.h"
#include "game/seasons/cooking/CookingEventScreen.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>
#include <cmath>

static const Register<CookingEventCollectIngredientPopup, UIBehaviour>
    registered("CookingEventCollectIngredientPopup", [](auto& c) {
        using T = CookingEventCollectIngredientPopup;
        c.template members<&T::Grid, &T::FillImage, &T::ProgressBar, &T::IngredientPrefab, &T::PotImage, &T::SackImage,
                           &T::CauldronImage, &T::InfoBubble, &T::SackText, &T::OnInfoClicked, &T::SpinButton,
                           &T::CollectButton, &T::OnSpinClicked, &T::OnCollectClicked>();
    });

void CookingEventCollectIngredientPopup::Start() {
    HostPopupBehaviour::Start();
    CookingEventManager& cooking = CookingEventManager::current();
    int won = _openProperties["wonIngredientId"].toInt();
    for (const CookingEventItemDef& item : cooking.getCookingEventItems()) {
        if (item.defId == won) {
            _won = item;
            _wonCard = _items.size();
        }
        if (item.kind == CookingEventItemType::DEATH_TOKEN) continue;
        int left = item.kind == CookingEventItemType::TICKET ? item.limit - cooking.getClaimedTickets()
                                                             : item.getAvailableCount();
        auto* card =
            IngredientPrefab->InstantiatePrefab(Grid->getTransform())->GetComponent<CookingIngredientBehaviour>();
        card->Set(item,
                  item.kind == CookingEventItemType::GEMS ? "+" + GameHelper::formatNumber(item.gemsAmount)
                                                          : GameHelper::formatNumber(std::max(0, left)) + "x",
                  *this);
        card->Image->setA(left > 0 ? 1 : 0.35);
        card->Highlight->getUiObject()->SetActive(false);
        _items.push_back(item);
        _cards.push_back(card);
    }
    CollectButton->getUiObject()->SetActive(false);
    if (const CookingEventDef* event = cooking.getActiveCookingEvent()) _step = std::max(1, event->deathTokenStep);
    int finds = _openProperties["deathTokenProgress"].toInt();
    _finds = finds == 0 ? _step : finds; // 0: this one fills the bar
    const CookingEventItemDef* pot = cooking.getItem(CookingEventItemType::DEATH_TOKEN);
    if (!pot || pot->getAvailableCount() < 1) _finds = 0; // he has them all: the bar rests
    showProgress(_finds - 1);
    showSack();
    setShown(InfoBubble, false);
    if (!_won || _won->kind == CookingEventItemType::DEATH_TOKEN) _wonCard = _items.size();
    if (!_won) MurroError::info("CookingEventCollectIngredientPopup: there is no item " + std::to_string(won));
    _assetsWrapper->loadAssets();
}

/// What he has found is his, also when the event ends before he looks.
void CookingEventCollectIngredientPopup::Update(double deltaMilliseconds) {
    HostPopupBehaviour::Update(deltaMilliseconds);
    if (!CookingEventManager::current().getActiveCookingEvent()) OnCollectClicked();
}

void CookingEventCollectIngredientPopup::showSack() {
    int owned = 0;
    for (const CookingEventItemDef& item : CookingEventManager::current().getCookingEventItems())
        owned += item.isForPot() ? item.currentAmount : 0;
    SackText->setText(GameHelper::formatNumber(owned) + "x");
}

void CookingEventCollectIngredientPopup::OnInfoClicked() { setShown(InfoBubble, !isShown(InfoBubble)); }

void CookingEventCollectIngredientPopup::showProgress(int finds) {
    finds = std::max(0, finds);
    FillImage->getUiObject()->SetActive(finds > 0);
    FillImage->setSizeDeltaX(std::round(ProgressBar->getSizeDeltaX() * std::min(finds, _step) / _step));
}

/// Once over all that can still be won, then on to what was. What has no card of its own is his at once.
void CookingEventCollectIngredientPopup::OnSpinClicked() {
    SpinButton->getUiObject()->SetActive(false);
    if (_wonCard >= _items.size()) return OnCollectClicked();
    for (size_t last : {_items.size() - 1, _wonCard})
        for (size_t i = 0; i <= last; ++i)
            if (_items[i].getAvailableCount() > 0 || i == _wonCard) _order.push_back(i);
    shine(0);
}

void CookingEventCollectIngredientPopup::shine(size_t step) {
    constexpr double SLOWER = 0.05, SLOWEST = 1;
    if (step > 0) _cards[_order[step - 1]]->Highlight->getUiObject()->SetActive(false);
    _cards[_order[step]]->Highlight->getUiObject()->SetActive(true);
    if (step + 1 == _order.size()) return CollectButton->getUiObject()->SetActive(true);
    GTween::delay(std::min(SLOWEST, SLOWER * double(step)), bind(this, [this, step] { shine(step + 1); }));
}

GUIElement* CookingEventCollectIngredientPopup::getPlaceOfWon() const {
    return _wonCard < _cards.size() ? _cards[_wonCard]->GetGUIElement() : PotImage->GetGUIElement();
}

void CookingEventCollectIngredientPopup::OnCollectClicked() {
    constexpr double TO_SEE_IT = 2.4; // until it has landed
    if (std::exchange(_collected, true)) return;
    CookingEventManager& cooking = CookingEventManager::current();
    auto fly = [this](const ItemDef& item, GUIElement* from, GUIElement* to) {
        make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(), item,
                         RewardDrop::Way{.usePopupCamera = true, .target = to})
            ->showAtElementPosition(from);
    };
    if (_won) {
        bool isGems = _won->kind == CookingEventItemType::GEMS, isTrophy = _won->kind == CookingEventItemType::TROPHY;
        setShown(CauldronImage, isTrophy);
        fly(isGems ? ItemDef{ItemId::ITEM_GEM, ItemType::MATERIAL, _won->gemsAmount}
                   : ItemDef{_won->tokenId, CookingEventItemDef::TYPE, 1},
            getPlaceOfWon(), isGems ? nullptr : (isTrophy ? CauldronImage : SackImage)->GetGUIElement());
        cooking.collectIngredient(*_won);
    }
    showProgress(_finds);
    const CookingEventItemDef* pot = cooking.getItem(CookingEventItemType::DEATH_TOKEN);
    if (pot && pot->getAvailableCount() > 0 && _finds >= _step) {
        ItemDef burnt{pot->tokenId, CookingEventItemDef::TYPE, 1};
        fly(burnt, PotImage->GetGUIElement(), SackImage->GetGUIElement());
        getCore()->getInventoryManager()->addItem(burnt.type, burnt.object_id, burnt.amount);
    }
    showSack();
    GTween::delay(TO_SEE_IT, bind(this, &CookingEventCollectIngredientPopup::OnClose));
}
