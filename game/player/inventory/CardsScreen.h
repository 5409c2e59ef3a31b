#pragma once
#include "engine/tween/RunningTween.h"
#include "game/backend/records/BuildingFilter.h"
#include "game/screens/AbstractScreen.h"
#include "game/screens/OpenPanel.h"
#include <functional>
#include <map>

class BuildingsFilterController;
class Button;
class Button2;
class GMouseInput;
class ImageAsset;

/// Base of the storage and the shop: tabs, and below them a strip of cards to drag. It makes only as many cards as the
/// screen holds, and fills those that leave on one side with what comes on the other; pictures load when the strip rests.
///
/// A screen lists its items, names the prototype of their cards, and fills them:
///
///     void showStart() override { showCards("assets/shop/shop_prototype.xml", {TAB_FOOD, TAB_TOOLS}, TAB_FOOD); }
///     int listItems() override { _items = ..; return int(_items.size()); }
///     std::string getCardPrototype(int) const override { return "assets/shop/shop_card_prototype.xml"; }
///     void initCard(Card& card) override { addButton(card, "buttonBuy", [this](Card& c) { buy(_items[c.item]); }); }
///     void fillCard(Card& card, bool loadAsset) override { .. }
class CardsScreen : public AbstractScreen, public OpenPanel {
public:
    static constexpr const char* TAB_BUILDING = "building"; // the one with the buildings' filter

    /// Shows such a screen with the tab that the data name as "activeTab", also to who is there already.
    static void open(Core& core, const std::string& screenId, const Dynamic& data);
    const std::string& getActiveTab() const { return _activeTab; }
    GUIElement* getTabElement(const std::string& tab) const;

    void unpauseScreen() override; // lists what there is now
    bool closePanel() override; // the buildings' filter

    // Handlers that the prototypes name
    void scrollMouseDown_handler(const GMouseInput& input);
    void buildingsFilterMouseUp_handler(const GMouseInput& input);

protected:
    struct Card {
        Ref<GUIElement> element;
        std::vector<Ref<Button2>> buttons;
        int item = 0; // its place in the list
        std::string picture;
        WeakRef<ImageAsset> waiting; // to be loaded when the strip rests
    };

    // What screens fill in
    virtual int listItems() = 0; // how many there are
    virtual std::string getCardPrototype(int item) const = 0;
    // each item has a card of its own kind; they are all made at once
    virtual bool hasMixedCards() const { return false; }
    virtual int getCardRows() const { return 1; } // below each other
    virtual bool hasRegionFilter() const { return false; } // buildings can be told by their region
    virtual void initCard(Card& card) = 0;
    virtual void fillCard(Card& card, bool loadAsset) = 0;
    virtual void tabOpened(const std::string& tab) {} // tapped, also the one that is open
    virtual void tabShown() {} // its cards are there

    // What they use
    void showCards(const std::string& prototype, const std::vector<std::string>& tabs, const std::string& firstTab);
    struct Showing {
        bool force = false, initial = false; // though it is open; with the screen
    };
    void showTab(const std::string& tab, const Showing& how);
    void filterItems(); // the list has changed
    void invalidate(bool dragging = true); // the cards have
    // none of that name: nothing
    void addButton(Card& card, const char* name, const std::function<void(Card&)>& action);
    void showImage(Card& card, const std::string& asset, double width, bool loadAsset,
                   const std::string& folder = "graphics/all/");
    // "+5" rises from it, or a text; so far right of its middle and below it
    void flyOut(const Card& card, const std::string& icon, bool small, int amount, const std::string& textKey = "",
                double aside = 0);
    void scrollToItem(int item);
    // on the screen; null: none
    GUIElement* getCard(const std::function<bool(int item)>& isWanted) const;
    GUIElement* getCardButton(const char* name) const; // of the first card
    bool isFilterOpen() const;
    bool isChangingTab() const { return _showingTab; }
    int getBuildingFilter() const { return _activeBuildingFilter; }
    void forgetBuildingFilter() { _activeBuildingFilter = BuildingFilter::NOT_CHOSEN; }

    void initBeforeFirstShow_custom() override { setupUI(); }
    void fitScreen() override;
    void hideStart() override;
    bool handleSystemBackButton() override;

private:
    void finishShowTab();
    void setTabs();
    void addCard(int item);
    void createCards();
    void disposeCards();
    void keepPlace();
    double getStripPosition(double oldX, int oldWidth, int oldCount);
    void loadTimer_handler();
    double left() const;
    double right() const;
    double home() const; // where the strip begins
    int recalculatePosition() const;
    void initBuildingFilter();
    void updateFilter(int filter);
    void toggleBuildingsFilterVisibility();

    std::vector<std::string> _tabs;
    std::string _activeTab;
    std::map<std::string, double> _listAnchors; // where each tab was left, counted from the strip's start
    double _stripStart = 0; // in the window's present shape
    int _scrollOffset = 0; // the first column in view
    int _itemCount = 0, _scrollWidth = 0, _cardWidth = 1, _cardHeight = 0;
    WeakRef<GUIElement> _list;
    std::vector<Card> _cards;
    bool _showingTab = false;
    RunningTween _loadTimer, _showTimer;
    std::vector<Ref<Button>> _buttons;
    int _activeBuildingFilter = BuildingFilter::NOT_CHOSEN;
    Ref<BuildingsFilterController> _buildingsFilterController;
};
