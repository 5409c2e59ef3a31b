#include "game/seasons/cooking/CookingRoadGame.h"
#include "base/Register.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/cooking/CookingEventDataManager.h"
#include "game/seasons/cooking/CookingEventManager.h"
#include "game/seasons/cooking/CookingEventScreen.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>

using L = LocalizationManager;

static const Register<CookingEventMapElement, UIBehaviour> tile("CookingEventMapElement", [](auto& c) {
    using T = CookingEventMapElement;
    c.property("BgImage", &T::BgImage), c.property("IngredientImage", &T::IngredientImage),
        c.property("NumberText", &T::NumberText), c.property("BonusText", &T::BonusText);
    c.property("CurrentImage", &T::CurrentImage), c.property("BonusPanel", &T::BonusPanel);
});
static const Register<CookingRoadGame, UIBehaviour> game("CookingRoadGame", [](auto& c) {
    using T = CookingRoadGame;
    c.property("Road", &T::Road), c.property("SackImage", &T::SackImage), c.property("Banner", &T::Banner),
        c.property("DeathPanel", &T::DeathPanel), c.property("StopPanel", &T::StopPanel);
    c.property("ResultPanel", &T::ResultPanel), c.property("DeathTokens", &T::DeathTokens),
        c.property("ScoreText", &T::ScoreText), c.property("SackText", &T::SackText);
    c.property("BannerText", &T::BannerText), c.property("DeathCostText", &T::DeathCostText),
        c.property("DeathScoreText", &T::DeathScoreText), c.property("StopText", &T::StopText);
    c.property("ResultText", &T::ResultText), c.property("AddButton", &T::AddButton),
        c.property("FinishButton", &T::FinishButton), c.property("TilePrefab", &T::TilePrefab);
    c.method("OnAddClicked", &T::OnAddClicked), c.method("OnFinishClicked", &T::OnFinishClicked),
        c.method("OnContinueClicked", &T::OnContinueClicked);
    c.method("OnStopClicked", &T::OnStopClicked), c.method("OnPayClicked", &T::OnPayClicked),
        c.method("OnCollectClicked", &T::OnCollectClicked);
});

static CookingEventManager& cooking() { return CookingEventScreen::cooking(); }
static void setShown(RectTransform* part, bool value) { part->getUiObject()->SetActive(value); }

// A tile

void CookingEventMapElement::Set(int number, int bonus) {
    _bonus = bonus;
    NumberText->setText(std::to_string(number));
    BonusText->setText("+" + std::to_string(bonus));
    Clear();
    setCurrent(false);
}

void CookingEventMapElement::setCurrent(bool value) { setShown(CurrentImage, value); }

void CookingEventMapElement::Reveal(const CookingEventItemDef& item, MurroBehaviour& parent) {
    setCurrent(false);
    setShown(BonusPanel, false);
    IngredientImage->getUiObject()->SetActive(true);
    BgImage->setColor(item.kind == CookingEventItemType::DEATH_TOKEN ? 0xe08a7a : 0xcdeab0);
    parent.LoadSpriteToImage(
        IngredientImage, getCore()->getLoadersManager()->getObjectMobileAsset(item.tokenId, CookingEventItemDef::TYPE),
        "graphics/all/");
}

void CookingEventMapElement::Clear() {
    IngredientImage->getUiObject()->SetActive(false);
    setShown(BonusPanel, _bonus > 0);
    BgImage->setColor(_bonus > 0 ? 0xffe9a0 : 0xffffff);
}

// Begin

/// One without a road when it has just ended: what is still in the air lands, and the screen goes.
const CookingEventDef& CookingRoadGame::event() const {
    static const CookingEventDef none{};
    const CookingEventDef* running = cooking().getActiveCookingEvent();
    return running ? *running : none;
}

void CookingRoadGame::listen() {
    CookingEventDataManager& data = cooking().getCookingEventDataManager();
    data.onStart.add(bind(this, &CookingRoadGame::begin));
    data.onItemAdded.add(bind(this, &CookingRoadGame::itemAdded));
    data.onGameEnded.add(bind(this, &CookingRoadGame::gameEnded));
}

void CookingRoadGame::begin() {
    if (!cooking().getActiveCookingEvent()) return;
    cooking().gameStarted();
    getUiObject()->SetActive(true);
    _isRunning = true;
    _currentMapPosition = _totalCookingScore = _foundDeathTokens = _returnedDeathTokens = _lastItem = 0;
    _revealedIngredientsFromSack.clear();
    _itemsInIngredientSack.clear();
    for (const CookingEventItemDef& item : cooking().getCookingEventItems())
        if (item.isForPot()) _itemsInIngredientSack.push_back(item);
    for (RectTransform* panel : {Banner.get(), DeathPanel.get(), StopPanel.get(), ResultPanel.get()})
        setShown(panel, false);
    createRoad();
    setBusy(false);
    refresh();
    showBanner(L::trans("GUI3411"));
}

/// It winds: one row to the right, the next one to the left.
void CookingRoadGame::createRoad() {
    constexpr int COLUMNS = CookingEventDef::TILES_IN_ROW;
    for (const auto& old : _mapTiles) old->getUiObject()->SetActive(false);
    int count = event().fieldCount / COLUMNS * COLUMNS;
    for (int i = 0; i < count; ++i) {
        if (i >= int(_mapTiles.size()))
            _mapTiles.push_back(
                TilePrefab->InstantiatePrefab(Road->getTransform())->GetComponent<CookingEventMapElement>());
        CookingEventMapElement& tile = *_mapTiles[size_t(i)];
        tile.getUiObject()->SetActive(true);
        int row = i / COLUMNS, column = row % 2 ? COLUMNS - 1 - i % COLUMNS : i % COLUMNS;
        double width = tile.getRectTransform()->getSizeDeltaX(), height = tile.getRectTransform()->getSizeDeltaY();
        tile.getRectTransform()->setAnchoredPositionX(column * width);
        tile.getRectTransform()->setAnchoredPositionY(-row * height);
        tile.Set(i + 1, i % COLUMNS == COLUMNS - 1 ? event().getCheckpointBonus(row) : 0);
    }
    _mapTiles.front()->setCurrent(true);
}

void CookingRoadGame::refresh() {
    int left = 0;
    for (const CookingEventItemDef& item : _itemsInIngredientSack) left += item.currentAmount;
    SackText->setText(std::to_string(left) + "x");
    ScoreText->setText(GameHelper::formatNumber(_totalCookingScore));
    for (int i = 0; i < int(DeathTokens.size()); ++i) setShown(DeathTokens[size_t(i)], i < _foundDeathTokens);
    AddButton->setEnabled(!_busy && left > 0);
    FinishButton->setEnabled(!_busy);
}

void CookingRoadGame::setBusy(bool value) {
    _busy = value;
    refresh();
}

void CookingRoadGame::showBanner(const std::string& text) {
    constexpr double SHOWN = 1.3;
    setShown(Banner, true);
    BannerText->setText(text);
    GTween::delay(SHOWN, bind(this, [this, text] {
                      if (BannerText->getText() == text) setShown(Banner, false); // no other one has come since
                  }));
}

// One draw after the other

void CookingRoadGame::OnAddClicked() {
    if (_busy) return;
    setBusy(true);
    cooking().getCookingEventDataManager().addGameItem(event().eventId);
}

CookingEventItemDef* CookingRoadGame::findInSack(int itemId) {
    auto found = std::ranges::find(_itemsInIngredientSack, itemId, &CookingEventItemDef::defId);
    return found == _itemsInIngredientSack.end() ? nullptr : &*found;
}

void CookingRoadGame::itemAdded(int itemId, int score) {
    constexpr double FLIGHT = 1;
    CookingEventItemDef* item = findInSack(itemId);
    if (!item || !_isRunning || _currentMapPosition >= event().fieldCount) return setBusy(false);
    --item->currentAmount;
    _lastItem = itemId;
    refresh();
    make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(),
                     ItemDef{item->tokenId, CookingEventItemDef::TYPE, 1}, true, false,
                     _mapTiles[size_t(_currentMapPosition)]->GetGUIElement())
        ->setAnimateDropEndOnly(true)
        ->showAtElementPosition(SackImage->GetGUIElement());
    GTween::delay(FLIGHT, bind(this, [this, item = *item, score] { reveal(item, score); }));
}

void CookingRoadGame::reveal(const CookingEventItemDef& item, int score) {
    _mapTiles[size_t(_currentMapPosition)]->Reveal(item, *this);
    int equal = ++_revealedIngredientsFromSack[item.defId];
    if (item.kind == CookingEventItemType::DEATH_TOKEN) {
        showBanner(L::trans("GUI3410"));
        if (++_foundDeathTokens == MAX_DEATH_TOKENS) { // the tile stays his, in case he pays
            DeathCostText->setText(GameHelper::formatNumber(getRemovalCost()));
            DeathScoreText->setText(GameHelper::formatNumber(_totalCookingScore / 2));
            setShown(DeathPanel, true);
            getCore()->rest();                             // its price comes up under the finger
            return refresh();
        }
    } else if (equal > 1) showBanner(L::trans("GUI3409") + " " + std::to_string(equal) + "x");
    ++_currentMapPosition;
    addScore(score);
    if (_currentMapPosition >= int(event().fieldCount / CookingEventDef::TILES_IN_ROW * CookingEventDef::TILES_IN_ROW))
        return cooking().getCookingEventDataManager().endCookingGame(event().eventId);
    _mapTiles[size_t(_currentMapPosition)]->setCurrent(true);
    setBusy(false);
}

void CookingRoadGame::addScore(int score) {
    _totalCookingScore += score;
    refresh();
}

// Three burnt pots

int CookingRoadGame::getRemovalCost() const { return event().removeDeathTokenCost * (_returnedDeathTokens + 1); }

void CookingRoadGame::OnPayClicked() {
    getCore()->checkGemsConfirmation([this] { return isShown(DeathPanel) ? getRemovalCost() : 0; },
                                     bind(this, &CookingRoadGame::afterPayment));
}

void CookingRoadGame::afterPayment() {
    if (!isShown(DeathPanel)) return;
    InventoryManager& inventory = *getCore()->getInventoryManager();
    if (!inventory.hasItem("material", 2, getRemovalCost())) return getCore()->showGemScreen();
    inventory.removeItem("material", 2, getRemovalCost());
    ++_returnedDeathTokens;
    --_foundDeathTokens;
    if (CookingEventItemDef* pot = findInSack(_lastItem))
        ++pot->currentAmount, --_revealedIngredientsFromSack[_lastItem];
    cooking().getCookingEventDataManager().removeDeathToken(event().eventId);
    _mapTiles[size_t(_currentMapPosition)]->Clear();
    _mapTiles[size_t(_currentMapPosition)]->setCurrent(true);
    setShown(DeathPanel, false);
    setBusy(false);
}

// The end

bool CookingRoadGame::askToStop() {
    if (!_isRunning) return false;
    if (!_busy) OnFinishClicked();
    return true;
}

void CookingRoadGame::OnFinishClicked() {
    if (_busy) return;
    StopText->setText(L::trans("GUI3404") + ": " + GameHelper::formatNumber(_totalCookingScore));
    setShown(StopPanel, true);
    getCore()->rest();
}

void CookingRoadGame::OnContinueClicked() { setShown(StopPanel, false); }

void CookingRoadGame::OnStopClicked() {
    setShown(StopPanel, false);
    setShown(DeathPanel, false);
    setBusy(true);
    cooking().getCookingEventDataManager().endCookingGame(event().eventId);
}

void CookingRoadGame::gameEnded(int gameScore, int) {
    if (!_isRunning) return;
    _totalCookingScore = gameScore;
    refresh();
    ResultText->setText("+ " + GameHelper::formatNumber(gameScore));
    setShown(ResultPanel, true);
    getCore()->rest();
}

void CookingRoadGame::OnCollectClicked() {
    if (!std::exchange(_isRunning, false)) return;
    cooking().addScore(_totalCookingScore);
    getUiObject()->SetActive(false);
    onFinished();
}
