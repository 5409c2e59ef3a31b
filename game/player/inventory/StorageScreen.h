#pragma once
#include "game/player/inventory/CardsScreen.h"
#include "game/player/inventory/ShopItemStruct.h"

/// The player goes back from there. Whoever waits for it registers with the core's `EventAggregator`.
struct StorageLeft {};

/// What the player owns, one kind a tab: buildings to place or sell, food to eat, materials, quest things and costumes.
/// Its data: "activeTab", one of the tabs.
///
/// Its sources: StorageScreen.cpp (tabs and list), StorageCards.cpp (what a card shows and does).
class StorageScreen : public CardsScreen {
public:
    static constexpr const char *TAB_USABLE = "usable", *TAB_EXTRAS = "extras", *TAB_MATERIAL = "material",
                                *TAB_QUEST = "quest", *TAB_SKINS = "skins";

    std::string getTopTitle() const override;
    bool handleSystemBackButton() override;

    // For the tutorial
    GUIElement* scrollOnItem(const std::string& itemId); // its card; "": the first one
    GUIElement* getUsableEatButton() const { return getCardButton("buttonUse"); }
    GUIElement* getUsableEatAllButton() const { return getCardButton("buttonUseAll"); }

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void showStart() override;
    void hideStart() override;
    int listItems() override;
    std::string getCardPrototype(int item) const override;
    int getCardRows() const override;
    void initCard(Card& card) override;
    void fillCard(Card& card, bool loadAsset) override;
    void tabOpened(const std::string& tab) override;
    void tabShown() override;

private:
    const ShopItemStruct& getItem(const Card& card) const { return _activeItems[size_t(card.item)]; }
    std::vector<ShopItemStruct> getItems(const std::string& tab);
    int getAmount(const ShopItemStruct& item) const;
    void forgetEmptyFilter();

    // What cards show
    void invalidateBuilding(Card& card, bool loadAsset);
    void invalidateUsable(Card& card, bool loadAsset);
    void invalidateMaterial(Card& card);
    void invalidateQuest(Card& card);
    void invalidateMurroSkin(Card& card, bool loadAsset);

    // What their buttons do
    void buildingUse(const ShopItemStruct& item);
    void buildingSell(const ShopItemStruct& item);
    void usableEat(Card& card);
    void usableEatAll(const Card& card);
    void info(const ShopItemStruct& item);
    void murroSkinUse(const ShopItemStruct& item);

    std::vector<ShopItemStruct> _activeItems;
    bool _was_scroll = false;
};
