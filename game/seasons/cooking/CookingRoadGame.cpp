#include "game/seasons/cooking/CookingRoadGame.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/inventory/Gems.h"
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
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Text.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

using L = LocalizationManager;

static const Register<CookingEventMapElement, UIBehaviour> tile("CookingEventMapElement", [](auto& c) {
    using T = CookingEventMapElement;
    c.template members<&T::BgImage, &T::IngredientImage, &T::NumberText, &T::BonusText, &T::CurrentImage,
                       &T::BonusPanel, &T::RoadImage>();
});
static const Register<CookingRoadGame, UIBehaviour> game("CookingRoadGame", [](auto& c) {
    using T = CookingRoadGame;
    c.template members<&T::Road, &T::SackImage, &T::Banner, &T::DeathPanel, &T::StopPanel, &T::ResultPanel,
                       &T::DeathTokens, &T::ScoreText, &T::SackText, &T::BannerText, &T::DeathCostText,
                       &T::DeathWholeText, &T::DeathLine, &T::DeathScoreText, &T::StopText, &T::ResultText,
                       &T::AddButton, &T::FinishButton, &T::TilePrefab, &T::RoadScroll, &T::SackPanel, &T::SackItems,
                       &T::BannerImages, &T::CombosText, &T::FlyingScore, &T::IngredientPrefab, &T::OnSackClicked,
                       &T::OnAddClicked, &T::OnFinishClicked, &T::OnContinueClicked, &T::OnStopClicked,
                       &T::OnPayClicked, &T::OnCollectClicked>();
});

static void setShown(RectTransform* part, bool value) { part->getUiObject()->SetActive(value); }

// A tile

void CookingEventMapElement::Set(int number, int bonus) {
    _bonus = bonus;
    NumberText->setText(std::to_string(number));
    BonusText->setText("+" + std::to_string(bonus));
    BonusPanel->GetGUIElement()->setAlpha(1);
    Clear();
    setCurrent(false);
}

/// A checkpoint that is passed fades, and comes back with its tile.
void CookingEventMapElement::fadeBonus(double alpha) {
    constexpr double FADE = 1;
    _fade = GTween::create(BonusPanel->GetGUIElement(), FADE)->to("alpha", alpha, GQuad::easeOut);
}

void CookingEventMapElement::setRoad(int x, int y) {
    setShown(RoadImage, x || y);
    RoadImage->setAnchoredPositionX(x * getRectTransform()->getSizeDeltaX() / 2);
    RoadImage->setAnchoredPositionY(y * getRectTransform()->getSizeDeltaY() / 2);
}

void CookingEventMapElement::setCurrent(bool value) { setShown(CurrentImage, value); }

void CookingEventMapElement::Reveal(const CookingEventItemDef& item, MurroBehaviour& parent) {
    _item = item.defId;
    setCurrent(false);
    fadeBonus(0);
    IngredientImage->getUiObject()->SetActive(true);
    BgImage->setColor(item.kind == CookingEventItemType::DEATH_TOKEN ? 0xe08a7a : 0xcdeab0);
    parent.LoadSpriteToImage(
        IngredientImage, getCore()->getLoadersManager()->getObjectMobileAsset(item.tokenId, CookingEventItemDef::TYPE),
        "graphics/all/");
}

void CookingEventMapElement::Clear() {
    _item = 0;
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
    RoadScroll->SetUiCamera(getCore()->getUiCameraNew());
    cooking().onGameReady.add(bind(this, &CookingRoadGame::begin));
    data.onItemAdded.add(bind(this, &CookingRoadGame::itemAdded));
    data.onGameEnded.add(bind(this, &CookingRoadGame::gameEnded));
    data.onNoAnswer.add(bind(this, &CookingRoadGame::noAnswer));
    begin();
}

void CookingRoadGame::leave() {
    if (std::exchange(_isRunning, false)) cooking().leaveGame();
}

void CookingRoadGame::begin() {
    if (!cooking().getActiveCookingEvent() || !cooking().takeGame()) return;
    getUiObject()->SetActive(true);
    _isRunning = true;
    _isDrawing = _isEnding = false;
    _drawn.clear();
    _currentMapPosition = _totalCookingScore = _foundDeathTokens = _returnedDeathTokens = _lastItem = 0;
    _revealedIngredientsFromSack.clear();
    _itemsInIngredientSack.clear();
    for (const CookingEventItemDef& item : cooking().getCookingEventItems())
        if (item.isForPot()) _itemsInIngredientSack.push_back(item);
    for (RectTransform* panel : {Banner.get(), DeathPanel.get(), StopPanel.get(), ResultPanel.get(), SackPanel.get()})
        setShown(panel, false);
    createRoad();
    AddButton->Text->setText(L::trans("GUI3434"));
    setBusy(false);
    refresh();
    showBanner(L::trans("GUI3411"));
}

/// It winds: one row to the right, the next one to the left.
void CookingRoadGame::createRoad() {
    constexpr int COLUMNS = CookingEventDef::TILES_IN_ROW;
    int count = std::max(1, event().fieldCount / COLUMNS) * COLUMNS;
    _mapTiles.clear();
    while (int(_grid.size()) < count)
        _grid.push_back(TilePrefab->InstantiatePrefab(Road->getTransform())->GetComponent<CookingEventMapElement>());
    for (int i = 0; i < count; ++i) {
        int row = i / COLUMNS, column = row % 2 ? COLUMNS - 1 - i % COLUMNS : i % COLUMNS;
        _mapTiles.push_back(_grid[size_t(row * COLUMNS + column)]);
        bool isTurn = i % COLUMNS == 0; // the road comes down from the row above
        _mapTiles.back()->setRoad(isTurn ? 0 : row % 2 ? 1 : -1, isTurn && row ? 1 : 0);
        _mapTiles.back()->Set(i + 1, i % COLUMNS == COLUMNS - 1 ? event().getCheckpointBonus(row) : 0);
    }
    _mapTiles.front()->setCurrent(true);
    RoadScroll->InvalidateLayouts();
    RoadScroll->SetItemSizes(
        std::vector<int>(size_t(count / COLUMNS), int(_mapTiles.front()->getRectTransform()->getSizeDeltaY())));
    RoadScroll->SetToStart();
}

void CookingRoadGame::showTile() {
    constexpr int MIDDLE = 1;
    _mapTiles[size_t(_currentMapPosition)]->setCurrent(true);
    RoadScroll->ScrollToIndex(_currentMapPosition / CookingEventDef::TILES_IN_ROW, MIDDLE);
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
    _waiting = 0;
    refresh();
}

/// What it is about gives it its colour, with a picture for each one that was drawn.
void CookingRoadGame::showBanner(const std::string& text, const CookingEventItemDef* item, int images) {
    constexpr double FADE = 0.3, SHOWN = 1;
    GUIElement* banner = Banner->GetGUIElement();
    if (!isShown(Banner)) banner->setAlpha(0);
    setShown(Banner, true);
    BannerText->setText(text);
    int color = item ? item->getItemColor() : 0x00ff00;
    BannerText->setR((color >> 16) / 255.0), BannerText->setG((color >> 8 & 255) / 255.0),
        BannerText->setB((color & 255) / 255.0);
    for (int i = 0; i < int(BannerImages.size()); ++i) {
        BannerImages[size_t(i)]->getUiObject()->SetActive(item && i < images);
        if (item && i < images)
            LoadSpriteToImage(BannerImages[size_t(i)],
                              getCore()->getLoadersManager()->getObjectMobileAsset(item->tokenId, item->TYPE),
                              "graphics/all/", {}, false);
    }
    _banner = GTween::create(banner, FADE)
                  ->to("alpha", 1)
                  ->next(SHOWN)
                  ->next(FADE)
                  ->to("alpha", 0, GQuad::easeOut)
                  ->onComplete(bind(this, [this] { setShown(Banner, false); }));
}

// What flies

void CookingRoadGame::fly(const CookingEventItemDef& item, GUIElement& from, GUIElement& to) {
    make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(),
                     ItemDef{item.tokenId, CookingEventItemDef::TYPE, 1}, RewardDrop::Way{.target = &to})
        ->setAnimateDropEndOnly(true)
        ->showAtElementPosition(&from);
}

static constexpr double SCORE_FLIGHT = 700;

void CookingRoadGame::flyScore(int score, GUIElement& from) {
    GUIElement &own = *GetGUIElement(), &to = *ScoreText->GetGUIElement();
    auto middle = [&own](GUIElement& part, bool isX) {
        auto center = [isX](GUIElement& element) {
            return isX ? (element.getWorldLeft() + element.getWorldRight()) / 2
                       : (element.getWorldTop() + element.getWorldBottom()) / 2;
        };
        return (center(part) - center(own)) * (isX ? 1 : -1);
    };
    _flight = {SCORE_FLIGHT, middle(from, true), middle(from, false), middle(to, true), middle(to, false)};
    FlyingScore->setText("+" + GameHelper::formatNumber(score));
    FlyingScore->getUiObject()->SetActive(true);
}

void CookingRoadGame::Update(double deltaMilliseconds) {
    MurroBehaviour::Update(deltaMilliseconds);
    if (_busy) _waiting += deltaMilliseconds;
    squeezeSack(deltaMilliseconds);
    if (_flight.time <= 0) return;
    _flight.time -= deltaMilliseconds;
    double left = std::max(0.0, _flight.time / SCORE_FLIGHT), part = 1 - left * left;
    FlyingScore->getRectTransform()->setAnchoredPositionX(_flight.fromX + (_flight.toX - _flight.fromX) * part);
    FlyingScore->getRectTransform()->setAnchoredPositionY(_flight.fromY + (_flight.toY - _flight.fromY) * part);
    if (_flight.time <= 0) FlyingScore->getUiObject()->SetActive(false);
}

/// It shrinks and springs back while he reaches into it.
void CookingRoadGame::squeezeSack(double deltaMilliseconds) {
    constexpr double SQUEEZE = 450, SIZE = 190, LESS = 60;
    if (_squeezed <= 0) return;
    _squeezed -= deltaMilliseconds / SQUEEZE;
    double size = SIZE - LESS * std::sin(std::max(0.0, _squeezed) * std::numbers::pi);
    SackImage->setSizeDeltaX(size);
    SackImage->setSizeDeltaY(size);
}

// What is left

std::string CookingRoadGame::describeCombos() const {
    int most = 0, factor = 0;
    for (const CookingEventItemDef& item : cooking().getCookingEventItems()) {
        if (item.kind != CookingEventItemType::INGREDIENT) continue;
        most = std::max(most, item.limit);
        if (!factor) factor = std::max(1, int(item.coefficient));
    }
    std::string text;
    double points = event().stepRewardScore;
    for (int i = 1; i <= most; ++i, points *= factor)
        text += (i > 1 ? "\n" : "") + std::to_string(i) + "x  +" + GameHelper::formatNumber(int(std::min(points, 2e9)));
    return text;
}

void CookingRoadGame::OnSackClicked() {
    setShown(SackPanel, !isShown(SackPanel));
    for (const Ref<UiObject>& old : std::vector<Ref<UiObject>>(SackItems->getUiObject()->getChildren())) old->dispose();
    if (!isShown(SackPanel)) return;
    for (const CookingEventItemDef& item : _itemsInIngredientSack)
        IngredientPrefab->InstantiatePrefab(SackItems->getTransform())
            ->GetComponent<CookingIngredientBehaviour>()
            ->Set(item, std::to_string(item.currentAmount) + "x", *this);
    CombosText->setText(describeCombos());
    getCore()->rest();
}

// One draw after the other

void CookingRoadGame::OnAddClicked() {
    if (_busy) return;
    setBusy(true);
    AddButton->Text->setText(L::trans("GUI3407"));
    cooking().getCookingEventDataManager().addGameItem(event().eventId);
}

CookingEventItemDef* CookingRoadGame::findInSack(int itemId) {
    auto found = std::ranges::find(_itemsInIngredientSack, itemId, &CookingEventItemDef::defId);
    return found == _itemsInIngredientSack.end() ? nullptr : &*found;
}

void CookingRoadGame::itemAdded(int itemId, int score) {
    _drawn.emplace_back(itemId, score);
    drawNext();
}

/// One flies at a time: answers that were late come together.
void CookingRoadGame::drawNext() {
    constexpr double FLIGHT = 1;
    if (_isDrawing || _drawn.empty()) return;
    auto [itemId, score] = _drawn.front();
    _drawn.pop_front();
    CookingEventItemDef* item = findInSack(itemId);
    if (!item || !_isRunning || _currentMapPosition >= int(_mapTiles.size())) return setBusy(false);
    _isDrawing = true;
    --item->currentAmount;
    _lastItem = itemId;
    refresh();
    _squeezed = 1;
    fly(*item, *SackImage->GetGUIElement(), *_mapTiles[size_t(_currentMapPosition)]->GetGUIElement());
    GTween::delay(FLIGHT, bind(this, [this, item = *item, score = score] {
                      _isDrawing = false;
                      reveal(item, score);
                      drawNext();
                  }));
}

void CookingRoadGame::reveal(const CookingEventItemDef& item, int score) {
    if (!_isRunning) return;
    CookingEventMapElement& tile = *_mapTiles[size_t(_currentMapPosition)];
    tile.Reveal(item, *this);
    int equal = ++_revealedIngredientsFromSack[item.defId];
    if (item.kind == CookingEventItemType::DEATH_TOKEN) {
        showBanner(L::trans("GUI3410"), &item, equal);
        if (_foundDeathTokens < int(DeathTokens.size()))
            fly(item, *tile.GetGUIElement(), *DeathTokens[size_t(_foundDeathTokens)]->GetGUIElement());
        if (++_foundDeathTokens == MAX_DEATH_TOKENS) { // the tile stays his, in case he pays
            DeathCostText->setText(GameHelper::formatNumber(getRemovalCost()));
            showLoss();
            setShown(DeathPanel, true);
            getCore()->rest(); // its price comes up under the finger
            return refresh();
        }
    } else if (equal > 1) showBanner(L::trans("GUI3409"), &item, equal);
    ++_currentMapPosition;
    if (score > 0) flyScore(score, *tile.GetGUIElement());
    addScore(score);
    if (_currentMapPosition >= int(_mapTiles.size())) {
        _isEnding = true;
        return cooking().getCookingEventDataManager().endCookingGame(event().eventId);
    }
    showTile();
    setBusy(false);
}

void CookingRoadGame::addScore(int score) {
    _totalCookingScore += score;
    refresh();
}

/// What he asked for was done, but nothing of it came back: he goes on, or leaves.
void CookingRoadGame::noAnswer() {
    if (!_isRunning) return;
    if (_isEnding) return close();
    setBusy(false);
}

// Three burnt pots

/// The whole amount, crossed out, beside the half that is left of it.
void CookingRoadGame::showLoss() {
    constexpr double DIGIT = 28, BESIDE = 120;
    std::string whole = GameHelper::formatNumber(_totalCookingScore);
    DeathWholeText->setText(whole);
    DeathLine->setSizeDeltaX(DIGIT * double(whole.size()) + BESIDE);
    DeathScoreText->setText(GameHelper::formatNumber(_totalCookingScore / 2));
}

int CookingRoadGame::getRemovalCost() const { return event().removeDeathTokenCost * (_returnedDeathTokens + 1); }

void CookingRoadGame::OnPayClicked() {
    payGems(
        *getCore(), [this] { return isShown(DeathPanel) ? getRemovalCost() : NOT_FOR_SALE; },
        bind(this, &CookingRoadGame::afterPayment));
}

void CookingRoadGame::afterPayment() {
    ++_returnedDeathTokens;
    --_foundDeathTokens;
    if (CookingEventItemDef* pot = findInSack(_lastItem))
        ++pot->currentAmount, --_revealedIngredientsFromSack[_lastItem];
    cooking().getCookingEventDataManager().removeDeathToken(event().eventId);
    _mapTiles[size_t(_currentMapPosition)]->Clear();
    _mapTiles[size_t(_currentMapPosition)]->fadeBonus(1);
    _mapTiles[size_t(_currentMapPosition)]->setCurrent(true);
    setShown(DeathPanel, false);
    setBusy(false);
}

// The end

/// Who has waited long for an answer may leave as well.
bool CookingRoadGame::askToStop() {
    constexpr double PATIENCE = 10000;
    if (!_isRunning) return false;
    if (isShown(SackPanel)) return OnSackClicked(), true;
    if (_busy && _waiting > PATIENCE && !isShown(DeathPanel) && !isShown(ResultPanel)) setBusy(false);
    OnFinishClicked();
    return true;
}

void CookingRoadGame::OnFinishClicked() {
    if (_busy) return;
    if (_isEnding) return close();
    StopText->setText(L::trans("GUI3404") + ": " + GameHelper::formatNumber(_totalCookingScore));
    setShown(StopPanel, true);
    getCore()->rest();
}

void CookingRoadGame::OnContinueClicked() { setShown(StopPanel, false); }

void CookingRoadGame::OnStopClicked() {
    setShown(StopPanel, false);
    setShown(DeathPanel, false);
    setBusy(true);
    _isEnding = true;
    cooking().getCookingEventDataManager().endCookingGame(event().eventId);
}

/// Without the server's last word; the points follow when it comes.
void CookingRoadGame::close() {
    _isRunning = false;
    getUiObject()->SetActive(false);
    onFinished();
}

void CookingRoadGame::gameEnded(int gameScore, int) {
    if (!_isRunning) return;
    _totalCookingScore = gameScore;
    refresh();
    ResultText->setText("+ " + GameHelper::formatNumber(gameScore));
    setShown(ResultPanel, true);
    getCore()->rest();
}

/// All that lies on the road goes back into the sack.
void CookingRoadGame::OnCollectClicked() {
    constexpr double FLIGHTS = 1.2;
    if (!std::exchange(_isRunning, false)) return;
    setShown(ResultPanel, false);
    for (const auto& tile : _mapTiles)
        if (const CookingEventItemDef* item = tile->getItem() ? findInSack(tile->getItem()) : nullptr) {
            fly(*item, *tile->GetGUIElement(), *SackImage->GetGUIElement());
            tile->Clear();
        }
    GTween::delay(FLIGHTS, bind(this, &CookingRoadGame::close));
}
