#include "game/player/inventory/CardsScreen.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/Screen.h"
#include "engine/geom/GPoint.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUILayout.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/BuildingsFilterController.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>
#include <cmath>

static const Register<CardsScreen, AbstractScreen> registered("CardsScreen", [](auto& c) {
    c.method("scrollMouseDown_handler", &CardsScreen::scrollMouseDown_handler);
    c.method("buildingsFilterMouseUp_handler", &CardsScreen::buildingsFilterMouseUp_handler);
});

static constexpr int EDGE = 24, FILTER_EDGE = 40, TABS = 230;

// Life

void CardsScreen::open(Core& core, const std::string& screenId, const Dynamic& data) {
    std::string tab = data["activeTab"].toText();
    auto* shown = dynamic_cast<CardsScreen*>(core.getScreenManager()->getScreen(screenId));
    bool isHere = shown && core.getActiveScreen() == screenId && !core.isChangingScreen();
    if (!isHere || !contains(shown->_tabs, tab))
        return core.showScreen(screenId, data, {.loading = false, .force = isHere});
    for (const std::string& key : shown->_data.keys())
        if (key != "previous") shown->_data.remove(key);
    for (const std::string& key : data.keys()) shown->_data.set(key, data[key]);
    shown->showTab(tab, {.force = true});
}

void CardsScreen::showCards(const std::string& prototype, const std::vector<std::string>& tabs,
                            const std::string& firstTab) {
    setContent(prototype);
    _tabs = tabs;
    _list = getGUIElement("list");
    GameHelper::setTextModel(getGUIElement("noItemsText"), LocalizationManager::trans("MOB007"));
    GameHelper::setTextModel(getGUIElement("loading"), LocalizationManager::trans("MOB089"));
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    initBuildingFilter();

    GUIElement* back = getGUIElement("btn_back");
    back->setVisible(false);
    _buttons.push_back(Button::create(back, bind(this, [this] { handleSystemBackButton(); }), _core));
    GUIElement* bar = getGUIElement("tabs");
    for (int i = 0; i < bar->getChildCount(); ++i) bar->getChildAt(i)->setVisible(false);
    for (const std::string& tab : tabs) {
        GUIElement* element = getTabElement(tab);
        if (!element) continue;
        element->setVisible(true);
        _buttons.push_back(Button::create(element,
                                          bind(this,
                                               [this, tab] {
                                                   _core->getSoundManager()->playSound(SoundManager::SND_TAB);
                                                   showTab(tab, {});
                                               }),
                                          _core));
        _buttons.back()->setSoundEnabled(false);
    }
    showTab(!firstTab.empty()     ? firstTab
            : !_activeTab.empty() ? _activeTab
                                  : tabs.front(),
            {.force = true, .initial = true});
    showEnd();
}

void CardsScreen::fitScreen() {
    if (!_list) return;
    GameHelper::extendElements(getCamera()->getViewport(), *_prototypeInstance,
                               {"shop_bg", "shop_border_top", "shop_border_bottom", "listBackground"});
    int notch = GameHelper::getNotchOffset(*_core), notchOnLeft = _core->getScreenShape()->getLeftNotch();
    getGUIElement("btn_back")->setAnchorX(left() + EDGE + notchOnLeft);
    getGUIElement("btn_buildings_filter")->setAnchorX(-FILTER_EDGE - (notch - notchOnLeft));
    GUIElement *bar = getGUIElement("tabs"), *first = _tabs.empty() ? nullptr : getTabElement(_tabs.front());
    bar->setAnchorX(TABS + notchOnLeft);
    if (first && bar->getLayout()) { // on small screens they overlap
        // the back button, and what a tab has on the right
        constexpr double BESIDE = 620, GAP = 8, NARROWEST = -40;
        double room = Screen::screenWidth / getCamera()->getViewport().zoom - BESIDE - notch;
        bar->getLayout()->setGap(std::clamp(room / double(_tabs.size()) - first->getPreferredWidth(), NARROWEST, GAP));
    }
    if (_showingTab || isHidden()) return;
    keepPlace();
    createCards(); // as many as there is room for now
    filterItems();
}

void CardsScreen::unpauseScreen() {
    AbstractScreen::unpauseScreen();
    filterItems();
}

void CardsScreen::hideStart() {
    keepPlace();
    for (RunningTween* timer : {&_loadTimer, &_showTimer}) timer->stop();
    _showingTab = false;
    disposeCards();
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    if (_buildingsFilterController) _buildingsFilterController->dispose();
    _buildingsFilterController = nullptr;
    _assetWrapper->dispose();
    AbstractScreen::hideStart();
}

bool CardsScreen::handleSystemBackButton() { return _core->back(); }

double CardsScreen::left() const { return getCamera()->getViewport().screenLeft; }
double CardsScreen::right() const { return getCamera()->getViewport().screenRight; }
double CardsScreen::home() const { return left() + 10 + GameHelper::getNotchOffset(*_core); }
int CardsScreen::recalculatePosition() const {
    return roundHalfUp(GameHelper::getScaleDiff(*_core) * ScreenShape::NATIVE_SCREEN_WIDTH + left());
}

// Tabs

GUIElement* CardsScreen::getTabElement(const std::string& tab) const { return getGUIElement(tab + "Tab"); }

void CardsScreen::showTab(const std::string& tab, const Showing& how) {
    if ((how.force || tab != _activeTab) && !_showingTab) {
        if (!how.initial) keepPlace();
        _scrollOffset = 0;
        _activeTab = tab;
        _data.set("activeTab", tab); // for who comes back to it
        setTabs();
        getGUIElement("noItemsText")->setVisible(false);
        getGUIElement("loading")->setVisible(true);
        _prototypeInstance->setState(tab);
        disposeCards();
        _showingTab = true;
        _showTimer = GTween::delay(how.initial ? 0.5 : 0.2, bind(this, &CardsScreen::finishShowTab));
    }
    tabOpened(tab);
}

/// The open tab stands higher and in another skin.
void CardsScreen::setTabs() {
    for (const std::string& tab : _tabs) {
        GUIElement* element = getTabElement(tab);
        if (!element) continue;
        bool isActive = tab == _activeTab;
        element->setAnchorY(isActive ? -20 : 0);
        element->setSkin(GUISkinManager::getSkin(isActive ? "tab2" : "tab1"));
        element->setState(isActive ? "selected" : "notSelected");
        GUIElement* text = element->getChildByName("text");
        text->setModel(toUpperCase(text->getModel().toText()));
    }
}

void CardsScreen::finishShowTab() {
    if (isHidden() || !_list) return;
    _showingTab = false;
    getGUIElement("btn_back")->setVisible(true);
    getGUIElement("loading")->setVisible(false);
    _assetWrapper->resetLoadingQueue();
    createCards();
    getGUIElement("btn_buildings_filter")->setVisible(_activeTab == TAB_BUILDING);
    filterItems();
    tabShown();
}

// Cards

void CardsScreen::addCard(int item) {
    Card card;
    card.item = item;
    card.element = _assetWrapper->createGUIElement(getCardPrototype(item));
    _cardWidth = std::max(1, roundHalfUp(card.element->getPreferredWidth()));
    _cardHeight = getCardRows() > 1 ? roundHalfUp(card.element->getPreferredHeight()) : 0;
    _list->addChild(card.element);
    _cards.push_back(card);
    initCard(_cards.back());
}

/// As many as fill the screen when the first is nearly out of view.
void CardsScreen::createCards() {
    constexpr double NARROWEST = 400;
    disposeCards();
    int count = hasMixedCards() ? 0 : (truncToInt(std::ceil((right() - left()) / NARROWEST)) + 1) * getCardRows();
    for (int i = 0; i < count; ++i) addCard(0);
}

void CardsScreen::disposeCards() {
    for (Card& card : std::exchange(_cards, {})) {
        for (const Ref<Button2>& button : card.buttons) button->dispose();
        card.element->dispose();
    }
}

void CardsScreen::addButton(Card& card, const char* name, const std::function<void(Card&)>& action) {
    GUIElement* element = card.element->getChildByName(name, true);
    if (!element) return;
    card.buttons.push_back(Button2::create(int(_cards.size()) - 1, element,
                                           bind(this,
                                                [this, action](Button2* button) {
                                                    size_t i = size_t(button->data.toInt());
                                                    if (i < _cards.size()) action(_cards[i]);
                                                }),
                                           _core));
}

GUIElement* CardsScreen::getCardButton(const char* name) const {
    auto first = std::ranges::min_element(_cards, {}, &Card::item);
    return first == _cards.end() ? nullptr : first->element->getChildByName(name, true);
}

/// There are more of them than fit: those beyond the edge wait for a finger that pulls.
static bool isInView(const GUIElement& card) {
    const GUIElement& screen = *card.getRoot();
    double middle = (card.getWorldLeft() + card.getWorldRight()) / 2;
    return card.isVisible() && middle > screen.getWorldLeft() && middle < screen.getWorldRight();
}

GUIElement* CardsScreen::getCard(const std::function<bool(int item)>& isWanted) const {
    for (const Card& card : _cards)
        if (card.item < _itemCount && isWanted(card.item) && isInView(*card.element)) return card.element;
    return nullptr;
}

void CardsScreen::showImage(Card& card, const std::string& asset, double width, bool loadAsset,
                            const std::string& folder) {
    ImageAsset* image = _assetWrapper->createAsset(asset, false, folder, loadAsset);
    card.waiting = loadAsset ? nullptr : image;
    if (std::exchange(card.picture, asset) != asset) card.element->renew();
    GUIElement* element = card.element->getChildByName("image", true);
    AssetSkin::show(element, image, width);
}

void CardsScreen::flyOut(const Card& card, const std::string& icon, bool small, int amount, const std::string& textKey,
                         double aside) {
    GPoint place{card.element->getAnchorX() + card.element->getPreferredWidth() / 2 + aside, 500 + aside};
    GameHelper::createFlyoutIcon(*_list, icon.empty() ? nullptr : _assetWrapper->createAsset(icon, small), amount,
                                 &place,
                                 textKey.empty() ? std::nullopt : std::optional(LocalizationManager::trans(textKey)));
    _assetWrapper->loadAssets();
}

// The list

void CardsScreen::filterItems() {
    if (!_list || _showingTab || isHidden()) return;
    int oldCount = _scrollOffset ? _itemCount : 0, oldWidth = _scrollWidth;
    _itemCount = listItems();
    getGUIElement("noItemsText")->setVisible(_itemCount == 0);
    if (hasMixedCards()) {
        disposeCards();
        _scrollWidth = 0;
        for (int i = 0; i < _itemCount; ++i) {
            addCard(i);
            _cards.back().element->setAnchorX(_scrollWidth);
            _scrollWidth += _cardWidth;
        }
    } else {
        _scrollWidth = _cardWidth * ((_itemCount + getCardRows() - 1) / getCardRows());
    }
    int window = truncToInt(right() - home() - 2 * GameHelper::getNotchOffset(*_core)); // what a finger can't pull
    _scrollWidth = std::max(_scrollWidth, window);
    _list->setAnchorX(getStripPosition(_list->getAnchorX(), oldWidth, oldCount));
    _stripStart = home();
    invalidate(false);
}

/// A tab that is only coming has its place from before.
void CardsScreen::keepPlace() {
    if (_list && !_showingTab) _listAnchors[_activeTab] = _list->getAnchorX() - _stripStart;
}

/// A tab that was left comes back where it was; a list that changed keeps its place as well as it can.
double CardsScreen::getStripPosition(double oldX, int oldWidth, int oldCount) {
    double start = home(), edge = right(), end = std::min(start, edge - (_scrollWidth - edge + recalculatePosition()));
    if (auto known = _listAnchors.extract(_activeTab))
        return DragController::keepInside(start + known.mapped(), start, _scrollWidth,
                                          right() - 2 * GameHelper::getNotchOffset(*_core));
    if (oldCount < 1) return start;
    double x = truncToInt(oldX), oldSpan = oldWidth - edge + recalculatePosition() + 10 + left(),
           endRatio = (x - edge) / oldSpan, startRatio = x / oldSpan;
    if (endRatio < -0.999) return end;
    if (startRatio > -0.009) return start;
    return std::clamp((startRatio + endRatio) * 0.5 * (edge - end + 10 + left()) + edge * 0.5, end, start);
}

void CardsScreen::invalidate(bool dragging) {
    if (!_list || _showingTab) return;
    int offset = truncToInt(std::abs(std::min(0.0, _list->getAnchorX() - left())) / _cardWidth), rows = getCardRows();
    if (std::exchange(_scrollOffset, offset) == offset && dragging) return;
    if (hasMixedCards()) {
        if (!dragging)
            for (Card& card : _cards) fillCard(card, true);
    } else {
        for (size_t i = 0; i < _cards.size(); ++i) {
            size_t item = i + size_t(offset * rows);
            Card& card = _cards[item % _cards.size()]; // those that stay in view can be tapped all the time
            card.item = int(item);
            card.element->setVisible(card.item < _itemCount);
            if (card.item >= _itemCount) continue;
            card.element->setAnchorX(_cardWidth * (card.item / rows));
            card.element->setAnchorY(_cardHeight * (card.item % rows));
            fillCard(card, !dragging);
        }
    }
    if (!dragging) _assetWrapper->loadAssets();
}

void CardsScreen::scrollToItem(int item) {
    if (!_list) return;
    double x = 0;
    if (hasMixedCards() && item < int(_cards.size())) x = _cards[size_t(item)].element->getAnchorX();
    else x = double(item / getCardRows()) * _cardWidth;
    double end = right() - _scrollWidth - GameHelper::getNotchOffset(*_core); // as far as a finger could pull it
    _list->setAnchorX(std::max(left() - x + 10, std::min(home(), end)));
    invalidate(false);
}

void CardsScreen::scrollMouseDown_handler(const GMouseInput& input) {
    if (!_list || _showingTab) return;
    int notch = GameHelper::getNotchOffset(*_core);
    Ref<DragController> drag = DragController::initializeDrag(
        _list, roundHalfUp(-10 - left() - notch), roundHalfUp(_scrollWidth - right() + recalculatePosition()), notch,
        roundHalfUp(right() - 2 * notch), getCamera()->getViewport().zoom, roundHalfUp(input.contextX));
    for (GCallback0* moved : {&drag->onDragging, &drag->onUpdating}) moved->add(bind(this, [this] { invalidate(); }));
    for (GCallback0* ended : {&drag->onDragFinished, &drag->onUpdateFinished})
        ended->add(bind(this, [this] { _loadTimer = GTween::delay(1, bind(this, &CardsScreen::loadTimer_handler)); }));
    drag->setSoundEnabled(true);
    addDragController(drag);
}

void CardsScreen::loadTimer_handler() {
    if (isHidden()) return;
    for (Card& card : _cards)
        if (ImageAsset* asset = std::exchange(card.waiting, {}).get()) _assetWrapper->enqueueAsset(asset);
    _assetWrapper->loadAssets();
}

// The buildings' filter

void CardsScreen::initBuildingFilter() {
    GUIElement* holder = getGUIElement("buildings_filter_popup");
    holder->disposeChildren();
    holder->setVisible(false);
    Ref<GUIElement> panel = _assetWrapper->createGUIElement("assets/shop/buildings_filter_prototype.xml");
    holder->addChild(panel);
    if (_buildingsFilterController) _buildingsFilterController->dispose();
    _buildingsFilterController = make<BuildingsFilterController>(
        _core, panel,
        hasRegionFilter() ? BuildingsFilterController::REGIONS_ON : BuildingsFilterController::REGIONS_OFF);
    _buildingsFilterController->onFilterChange.add(bind(this, &CardsScreen::updateFilter));
    for (GUIElement* button :
         {getGUIElement("btn_buildings_filter"), holder->getChildByName("btn_close_filter_popup", true)})
        if (button)
            _buttons.push_back(
                Button::create(button, bind(this, &CardsScreen::toggleBuildingsFilterVisibility), _core));
}

void CardsScreen::updateFilter(int filter) {
    _activeBuildingFilter = filter;
    _core->getSoundManager()->playSound(SoundManager::SND_BTN_2);
    filterItems();
}

bool CardsScreen::isFilterOpen() const {
    GUIElement* filter = getGUIElement("buildings_filter_popup");
    return filter && filter->isVisible();
}

bool CardsScreen::closePanel() {
    bool isOpen = isFilterOpen() && !isPaused();
    if (isOpen) toggleBuildingsFilterVisibility();
    return isOpen;
}

void CardsScreen::toggleBuildingsFilterVisibility() {
    GUIElement* holder = getGUIElement("buildings_filter_popup");
    holder->setVisible(!holder->isVisible());
    if (holder->isVisible()) _buildingsFilterController->refresh(_activeBuildingFilter);
}

void CardsScreen::buildingsFilterMouseUp_handler(const GMouseInput& input) {
    GUIElement* holder = getGUIElement("buildings_filter_popup");
    if (input.dispatcher.get() == holder) holder->setVisible(false);
}
