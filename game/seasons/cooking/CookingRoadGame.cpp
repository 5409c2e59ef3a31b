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

using L = LocalizationManager;

static const Register<CookingEventMapElement, UIBehaviour> tile("CookingEventMapElement", [](auto& c) {
    using T = CookingEventMapElement;
    c.template members<&T::BgImage, &T::IngredientImage, &T::NumberText, &T::BonusText, &T::CurrentImage,
                       &T::BonusPanel, &T::RoadImage>();
});
static const Register<CookingRoadGame, UIBehaviour> game("CookingRoadGame", [](auto& c) {
    using T = CookingRoadGame;
    c.template members<&T::Road, &T::SackImage, &T::Banner, &T::BannerRow, &T::DeathPanel, &T::StopPanel,
                       &T::ResultPanel, &T::DeathTokens, &T::ScoreText, &T::SackText, &T::BannerText, &T::DeathCostText,
                       &T::DeathWholeText, &T::DeathLine, &T::DeathScoreText, &T::StopText, &T::ResultText,
                       &T::AddButton, &T::FinishButton, &T::TilePrefab, &T::RoadScroll, &T::SackPanel, &T::SackItems,
                       &T::BannerImages, &T::CombosText, &T::FlyingScore, &T::FlyingPrefab, &T::IngredientPrefab,
                       &T::OnSackClicked, &T::OnAddClicked, &T::OnFinishClicked, &T::OnContinueClicked,
                       &T::OnStopClicked, &T::OnPayClicked, &T::OnCollectClicked>();
});

static void setShown(RectTransform* part, bool value) { part->getUiObject()->SetActive(value); }

// A tile

void CookingEventMapElement::Set(int number, int bonus) {
    _bonus = bonus;
    NumberText->setText(std::to_string(number));
    BonusText->setText("+" + GameHelper::formatNumber(bonus));
    BonusPanel->GetGUIElement()->setAlpha(1);
    RoadImage->GetGUIElement()->setAlpha(1);
    Clear();
    setCurrent(false);
}

static GTweenStep* fade(RectTransform& part, double alpha) {
    return GTween::create(part.GetGUIElement(), 1)->to("alpha", alpha, GQuad::easeOut);
}

/// A checkpoint that is passed fades, and comes back with its tile.
void CookingEventMapElement::fadeBonus(double alpha) { _bonusFade = fade(*BonusPanel, alpha); }

void CookingEventMapElement::setRoad(int x, int y) {
    setShown(RoadImage, x || y);
    RoadImage->setAnchoredPositionX(x * getRectTransform()->getSizeDeltaX() / 2);
    RoadImage->setAnchoredPositionY(y * getRectTransform()->getSizeDeltaY() / 2);
}

/// The way that he has come fades.
void CookingEventMapElement::setCurrent(bool value) {
    setShown(CurrentImage, value);
    if (value) _roadFade = fade(*RoadImage, 0);
}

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

// What is going on

static constexpr double PATIENCE = 10000; // milliseconds until he may leave without an answer

bool CookingRoadGame::lets(Event event) const {
    bool isItLong = _sinceChange >= PATIENCE;
    switch (_state) {
    case State::READY: return event == Event::ADD || event == Event::FINISH;
    case State::ASKED: return event == Event::ITEM || event == Event::SILENCE || (event == Event::FINISH && isItLong);
    case State::DEATH: return event == Event::PAY || event == Event::STOP;
    case State::CONFIRM_STOP:
        if (event == Event::ITEM || event == Event::SILENCE) return _stoppedIn == State::ASKED;
        return event == Event::GO_ON || event == Event::STOP;
    case State::ENDING: return event == Event::SCORE || event == Event::SILENCE || (event == Event::FINISH && isItLong);
    case State::RESULT: return event == Event::COLLECT;
    case State::IDLE:
    case State::INTRO:
    case State::DRAWING:
    case State::COLLECTING: break;
    }
    return false;
}

void CookingRoadGame::setState(State state) {
    _state = state;
    _sinceChange = 0;
    getUiObject()->SetActive(state != State::IDLE);
    for (auto [panel, itsState] : {std::pair(DeathPanel.get(), State::DEATH),
                                   {StopPanel.get(), State::CONFIRM_STOP},
                                   {ResultPanel.get(), State::RESULT}})
        setShown(panel, state == itsState);
    refresh();
}

void CookingRoadGame::Update(double deltaMilliseconds) {
    MurroBehaviour::Update(deltaMilliseconds);
    bool wasLong = _sinceChange >= PATIENCE;
    _sinceChange += deltaMilliseconds;
    if (!wasLong && _sinceChange >= PATIENCE) refresh();
}

// Begin

/// One without a road when it has just ended: what is still in the air lands, and the screen goes.
const CookingEventDef& CookingRoadGame::event() const {
    static const CookingEventDef none{};
    const CookingEventDef* running = CookingEventManager::current().getActiveCookingEvent();
    return running ? *running : none;
}

void CookingRoadGame::listen() {
    CookingEventDataManager& data = CookingEventManager::current().getCookingEventDataManager();
    RoadScroll->SetUiCamera(getCore()->getUiCameraNew());
    CookingEventManager::current().onGameReady.add(bind(this, &CookingRoadGame::begin));
    data.onItemAdded.add(bind(this, &CookingRoadGame::itemAdded));
    data.onGameEnded.add(bind(this, &CookingRoadGame::gameEnded));
    data.onNoAnswer.add(bind(this, &CookingRoadGame::noAnswer));
    begin();
}

void CookingRoadGame::leave() {
    bool isPlaying = _state != State::IDLE && _state < State::ENDING;
    if (isPlaying) CookingEventManager::current().leaveGame();
}

void CookingRoadGame::begin() {
    if (!CookingEventManager::current().getActiveCookingEvent() || !CookingEventManager::current().takeGame()) return;
    _currentMapPosition = _totalCookingScore = _foundDeathTokens = _returnedDeathTokens = _lastItem = _unseen = 0;
    _revealedIngredientsFromSack.clear();
    _itemsInIngredientSack.clear();
    for (const CookingEventItemDef& item : CookingEventManager::current().getCookingEventItems())
        if (item.isForPot()) _itemsInIngredientSack.push_back(item);
    setShown(SackPanel, false);
    createRoad();
    AddButton->Text->setText(L::trans("GUI3434"));
    setState(State::INTRO);
    showBanner(2.5, L::trans("GUI3411"), nullptr, 0, bind(this, [this] { setState(State::READY); }));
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
    int left = -_unseen;
    for (const CookingEventItemDef& item : _itemsInIngredientSack) left += item.currentAmount;
    SackText->setText(GameHelper::formatNumber(std::max(0, left)) + "x");
    ScoreText->setText(GameHelper::formatNumber(_totalCookingScore));
    for (int i = 0; i < int(DeathTokens.size()); ++i) setShown(DeathTokens[size_t(i)], i < _foundDeathTokens);
    AddButton->setEnabled(lets(Event::ADD) && left > 0);
    FinishButton->setEnabled(lets(Event::FINISH));
}

/// What it is about gives it its colour, with a picture for each one that was drawn. What follows waits until it has gone.
void CookingRoadGame::showBanner(double fadeIn, const std::string& text, const CookingEventItemDef* item, int images,
                                 const Callback<>& gone) {
    constexpr double SHOWN = 1, FADE_OUT = 0.3;
    GUIElement* banner = Banner->GetGUIElement();
    banner->setAlpha(0);
    setShown(Banner, true);
    BannerText->setText(text);
    int color = item ? item->getItemColor() : 0x00ff00;
    BannerText->setR((color >> 16) / 255.0);
    BannerText->setG((color >> 8 & 255) / 255.0);
    BannerText->setB((color & 255) / 255.0);
    setShown(BannerRow, item);
    for (int i = 0; i < int(BannerImages.size()); ++i) {
        BannerImages[size_t(i)]->getUiObject()->SetActive(item && i < images);
        if (item && i < images) showPicture(*BannerImages[size_t(i)], *item);
    }
    GTween::create(banner, fadeIn)
        ->to("alpha", 1)
        ->next(SHOWN)
        ->next(FADE_OUT)
        ->to("alpha", 0, GQuad::easeOut)
        ->onComplete(bind(this, [this, gone] {
            setShown(Banner, false);
            gone();
        }));
}

void CookingRoadGame::showPicture(Image& image, const CookingEventItemDef& item) {
    LoadSpriteToImage(&image, getCore()->getLoadersManager()->getObjectMobileAsset(item.tokenId, item.TYPE),
                      "graphics/all/", {}, false);
}

// What flies

static constexpr double RISE_TIME = 1, WAY_TIME = 0.5, FLIGHT = RISE_TIME + WAY_TIME;

/// It rises a little, so that he sees it, and is gone when it has arrived.
void CookingRoadGame::fly(RectTransform& thing, GUIElement& from, GUIElement& to, double endAlpha) {
    constexpr double RISE = 30;
    GUIElement& own = *GetGUIElement();
    auto x = [&own](GUIElement& part) {
        return (part.getWorldLeft() + part.getWorldRight() - own.getWorldLeft() - own.getWorldRight()) / 2;
    };
    auto y = [&own](GUIElement& part) {
        return (own.getWorldTop() + own.getWorldBottom() - part.getWorldTop() - part.getWorldBottom()) / 2;
    };
    thing.setAnchoredPositionX(x(from));
    thing.setAnchoredPositionY(y(from));
    thing.GetGUIElement()->setAlpha(1);
    thing.getUiObject()->SetActive(true);
    GTween::create(&thing, RISE_TIME)
        ->by("anchoredPositionY", RISE, GQuad::easeOut)
        ->next(WAY_TIME)
        ->to("anchoredPositionX", x(to), GQuad::easeOut)
        ->to("anchoredPositionY", y(to), GQuad::easeOut);
    GTween::create(thing.GetGUIElement(), RISE_TIME)
        ->next(WAY_TIME)
        ->to("alpha", endAlpha, GQuad::easeOut)
        ->onComplete(bind(&thing, [&thing] { thing.getUiObject()->SetActive(false); }));
}

void CookingRoadGame::fly(const CookingEventItemDef& item, GUIElement& from, GUIElement& to) {
    UiObject* thing = FlyingPrefab->InstantiatePrefab(getTransform());
    showPicture(*thing->GetComponent<Image>(), item);
    fly(*thing->getRectTransform(), from, to, 1);
    GTween::delay(FLIGHT, bind(thing, &UiObject::dispose));
}

// What is left

std::string CookingRoadGame::describeCombos() const {
    int most = 0, factor = 0;
    for (const CookingEventItemDef& item : CookingEventManager::current().getCookingEventItems()) {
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
            ->Set(item, GameHelper::formatNumber(item.currentAmount) + "x", *this);
    CombosText->setText(describeCombos());
}

// One draw after the other

void CookingRoadGame::OnAddClicked() {
    if (!lets(Event::ADD)) return;
    setState(State::ASKED);
    AddButton->Text->setText(L::trans("GUI3407"));
    CookingEventManager::current().getCookingEventDataManager().addGameItem(event().eventId);
}

CookingEventItemDef* CookingRoadGame::findInSack(int itemId) {
    auto found = std::ranges::find(_itemsInIngredientSack, itemId, &CookingEventItemDef::defId);
    return found == _itemsInIngredientSack.end() ? nullptr : &*found;
}

/// The sack shrinks and springs back while he reaches into it.
void CookingRoadGame::itemAdded(int itemId, int score) {
    constexpr double SHRINK = 0.8, SPRING = 0.4;
    if (!lets(Event::ITEM)) return; // he has stopped meanwhile: the result counts it
    const CookingEventItemDef* item = findInSack(itemId);
    if (!item) return noAnswer();
    setState(State::DRAWING);
    _lastItem = itemId;
    double width = SackImage->getSizeDeltaX(), height = SackImage->getSizeDeltaY();
    GTween::create(SackImage, SHRINK)
        ->to("sizeDeltaX", 1)
        ->to("sizeDeltaY", 1)
        ->next(SPRING)
        ->to("sizeDeltaX", width, GQuad::easeInOut)
        ->to("sizeDeltaY", height, GQuad::easeInOut)
        ->onComplete(bind(this, [this, item = *item, score] { takeOut(item, score); }));
}

/// What he asked for was done, but nothing of it came back: he goes on, or leaves.
void CookingRoadGame::noAnswer() {
    if (!lets(Event::SILENCE)) return;
    if (_state == State::ENDING) return close();
    ++_unseen;
    _stoppedIn = State::READY;
    if (_state == State::ASKED) setState(State::READY);
    refresh();
}

void CookingRoadGame::takeOut(const CookingEventItemDef& item, int score) {
    constexpr double UNTIL_SEEN = 1;
    --findInSack(item.defId)->currentAmount;
    ++_revealedIngredientsFromSack[item.defId];
    refresh();
    make<RewardDrop>(getCore(), getCore()->getPopupManager()->getAssetWrapper(),
                     ItemDef{item.tokenId, CookingEventItemDef::TYPE, 1},
                     RewardDrop::Way{.target = _mapTiles[size_t(_currentMapPosition)]->GetGUIElement()})
        ->setAnimateDropEndOnly(true)
        ->showAtElementPosition(SackImage->GetGUIElement());
    GTween::delay(UNTIL_SEEN, bind(this, [this, item, score] { reveal(item, score); }));
}

void CookingRoadGame::reveal(const CookingEventItemDef& item, int score) {
    constexpr double FADE_IN = 0.3;
    CookingEventMapElement& tile = *_mapTiles[size_t(_currentMapPosition)];
    tile.Reveal(item, *this);
    int equal = _revealedIngredientsFromSack[item.defId];
    if (item.kind == CookingEventItemType::DEATH_TOKEN) {
        showBanner(FADE_IN, L::trans("GUI3410"), &item, equal, bind(this, [this, item, tile = WeakRef(&tile)] {
                       fly(item, *tile->GetGUIElement(), *DeathTokens[size_t(_foundDeathTokens)]->GetGUIElement());
                       GTween::delay(FLIGHT, bind(this, &CookingRoadGame::potBurnt));
                   }));
        if (_foundDeathTokens + 1 == MAX_DEATH_TOKENS) return; // the tile stays his, in case he pays
    }
    ++_currentMapPosition;
    Callback<> count = bind(this, [this, score, tile = WeakRef(&tile)] { flyScore(score, *tile->GetGUIElement()); });
    bool isCombo = item.kind != CookingEventItemType::DEATH_TOKEN && equal > 1;
    if (isCombo) showBanner(FADE_IN, L::trans("GUI3409"), &item, equal, count);
    else count();
}

void CookingRoadGame::flyScore(int score, GUIElement& from) {
    constexpr double END_ALPHA = 0.3;
    if (score <= 0) return scoreLanded(0);
    FlyingScore->setText("+" + GameHelper::formatNumber(score));
    fly(*FlyingScore->getRectTransform(), from, *ScoreText->GetGUIElement(), END_ALPHA);
    GTween::delay(FLIGHT, bind(this, [this, score] { scoreLanded(score); }));
}

void CookingRoadGame::scoreLanded(int score) {
    _totalCookingScore += score;
    refresh();
    if (_currentMapPosition < int(_mapTiles.size())) showTile();
    const CookingEventItemDef* item = findInSack(_lastItem);
    bool isPotOnItsWay = item && item->kind == CookingEventItemType::DEATH_TOKEN;
    if (!isPotOnItsWay) drawn();
}

void CookingRoadGame::potBurnt() {
    if (++_foundDeathTokens < MAX_DEATH_TOKENS) return drawn();
    DeathCostText->setText(GameHelper::formatNumber(getRemovalCost()));
    showLoss();
    setState(State::DEATH);
}

void CookingRoadGame::drawn() {
    if (_currentMapPosition < int(_mapTiles.size())) setState(State::READY);
    else end();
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
        *getCore(), [this] { return lets(Event::PAY) ? getRemovalCost() : NOT_FOR_SALE; },
        bind(this, &CookingRoadGame::afterPayment));
}

void CookingRoadGame::afterPayment() {
    ++_returnedDeathTokens;
    --_foundDeathTokens;
    --_revealedIngredientsFromSack[_lastItem];
    CookingEventManager::current().getCookingEventDataManager().removeDeathToken(event().eventId);
    _mapTiles[size_t(_currentMapPosition)]->Clear();
    _mapTiles[size_t(_currentMapPosition)]->fadeBonus(1);
    _mapTiles[size_t(_currentMapPosition)]->setCurrent(true);
    setState(State::DRAWING);
    if (const CookingEventItemDef* pot = findInSack(_lastItem))
        fly(*pot, *DeathTokens[size_t(_foundDeathTokens)]->GetGUIElement(), *SackImage->GetGUIElement());
    GTween::delay(FLIGHT, bind(this, [this] {
                      if (CookingEventItemDef* pot = findInSack(_lastItem)) ++pot->currentAmount;
                      setState(State::READY);
                  }));
}

// The end

bool CookingRoadGame::goBack() {
    if (_state == State::IDLE || _state == State::COLLECTING) return false;
    if (lets(Event::GO_ON)) OnContinueClicked();
    else if (isShown(SackPanel)) OnSackClicked();
    else OnFinishClicked();
    return true;
}

/// Who has waited long for the result leaves without it; the points follow when it comes.
void CookingRoadGame::OnFinishClicked() {
    if (!lets(Event::FINISH)) return;
    if (_state == State::ENDING) return close();
    StopText->setText(L::trans("GUI3404") + ": " + GameHelper::formatNumber(_totalCookingScore));
    _stoppedIn = _state;
    setState(State::CONFIRM_STOP);
}

void CookingRoadGame::OnContinueClicked() {
    if (lets(Event::GO_ON)) setState(_stoppedIn);
}

void CookingRoadGame::OnStopClicked() {
    if (lets(Event::STOP)) end();
}

void CookingRoadGame::end() {
    setState(State::ENDING);
    CookingEventManager::current().getCookingEventDataManager().endCookingGame(event().eventId);
}

void CookingRoadGame::gameEnded(int gameScore, int) {
    if (!lets(Event::SCORE)) return;
    _totalCookingScore = gameScore;
    ResultText->setText("+ " + GameHelper::formatNumber(gameScore));
    setState(State::RESULT);
}

/// All that lies on the road goes back into the sack.
void CookingRoadGame::OnCollectClicked() {
    constexpr double FLIGHTS = 1.7;
    if (!lets(Event::COLLECT)) return;
    setState(State::COLLECTING);
    for (const auto& tile : _mapTiles)
        if (const CookingEventItemDef* item = tile->getItem() ? findInSack(tile->getItem()) : nullptr) {
            fly(*item, *tile->GetGUIElement(), *SackImage->GetGUIElement());
            tile->Clear();
        }
    GTween::delay(FLIGHTS, bind(this, &CookingRoadGame::close));
}

void CookingRoadGame::close() {
    setState(State::IDLE);
    onFinished();
}
