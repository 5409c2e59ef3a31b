#pragma once
#include "game/inventory/BuildingFilter.h"
#include "game/inventory/ShopItemStruct.h"
#include "game/screens/AbstractScreen.h"
#include <map>

class BuildingsFilterController;
class Button;
class Button2;
class GMouseInput;
class GTweenStep;
class ImageAsset;

/// What the player owns, one kind a tab, as a strip of cards to drag: buildings to place or sell, food to eat, materials,
/// quest things and costumes. Its data: "activeTab", one of the tabs.
///
/// It makes only as many cards as the screen holds, and fills those that leave on one side with what comes on the other.
/// Its sources: StorageScreen.cpp (tabs, list, scrolling), StorageCards.cpp (what a card shows and does).
class StorageScreen : public AbstractScreen {
public:
    static constexpr const char *TAB_BUILDING = "building", *TAB_USABLE = "usable", *TAB_EXTRAS = "extras", *TAB_MATERIAL = "material", *TAB_QUEST = "quest", *TAB_SKINS = "skins";

    std::string getTopTitle() const override;

    // For the tutorial
    const std::string& getActiveTab() const { return _activeTab; }
    GUIElement* getTabElement(const std::string& tab) const;
    GUIElement* scrollOnItem(const std::string& itemId);   // its card; "": the first one
    GUIElement* getUsableEatButton() const { return getCardButton("buttonUse"); }
    GUIElement* getUsableEatAllButton() const { return getCardButton("buttonUseAll"); }

    // Handlers that the prototypes name
    void scrollMouseDown_handler(const GMouseInput& input);
    void buildingsFilterMouseUp_handler(const GMouseInput& input);

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void initBeforeFirstShow_custom() override { setupUI(); }
    void showStart() override;
    void hideStart() override;
    bool handleSystemBackButton() override;

private:
    struct Tab;
    struct Card {
        Ref<GUIElement> element;
        std::vector<Ref<Button2>> buttons;
        ShopItemStruct item;
        WeakRef<ImageAsset> waiting;                       // its picture, to be loaded when the strip rests
    };
    static const std::vector<Tab>& tabs();
    const Tab* getTab() const;

    // Tabs and list
    void showTab(const std::string& tab, bool force = false, bool initial = false);
    void finishShowTab();
    void setTabs();
    void disposeCards();
    std::vector<ShopItemStruct> listItems() const;
    void filterItems();
    double getStripPosition(double oldX, int oldWidth, int oldCount);
    void invalidate(bool dragging = true);
    void loadTimer_handler();
    double left() const;
    double right() const;
    double home() const;                                   // where the strip begins
    int recalculatePosition() const;

    // The buildings' filter
    void initBuildingFilter();
    void updateFilter(int filter);
    void toggleBuildingsFilterVisibility();

    // Cards
    void addCard(const Tab& tab);
    GUIElement* getCardButton(const char* name) const;
    void invalidateBuilding(Card& card, bool loadAsset);
    void invalidateUsable(Card& card, bool loadAsset);
    void invalidateMaterial(Card& card, bool loadAsset);
    void invalidateQuest(Card& card, bool loadAsset);
    void invalidateMurroSkin(Card& card, bool loadAsset);
    void showImage(Card& card, const std::string& asset, double width, bool loadAsset, const std::string& folder = "graphics/all/");
    int getAmount(const ShopItemStruct& item) const;

    // What their buttons do
    void buildingUse(const Card& card);
    void buildingSell(const Card& card);
    void usableEat(Card& card);
    void usableEatAll(const Card& card);
    void info(const Card& card);
    void murroSkinUse(const Card& card);

    std::vector<ShopItemStruct> _activeItems;
    int _activeBuildingFilter = BuildingFilter::NOT_CHOSEN;
    std::string _activeTab;
    std::map<std::string, double> _listAnchors;            // where each tab was left
    int _scrollOffset = 0, _scrollWidth = 0, _cardWidth = 1, _cardHeight = 0;   // the first column in view
    WeakRef<GUIElement> _list;
    std::vector<Card> _cards;
    bool _showingTab = false, _was_scroll = false;
    WeakRef<GTweenStep> _loadTimer, _showTimer;
    std::vector<Ref<Button>> _buttons;
    Ref<BuildingsFilterController> _buildingsFilterController;
};
