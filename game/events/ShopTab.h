/*
 * Declares an event tab that keeps each sale together with its GUI element and button in one card,
 * so showing and buying work from the same record. A refresh goes through the cards already in the
 * list and does not add any.
 */
#pragma once
#include "game/events/EventTab.h"
#include "game/inventory/SaleItemStruct.h"
#include <vector>

class Button2;
class SaleCards;

/// What the event sells, also for some days after its end.
class ShopTab : public EventTab {
public:
    ShopTab(EventScreen* screen, GUIElement* element);
    void showTab() override;
    void refresh() override { invalidateAllCards(); }
    void scrollMouseDown_handler(const GMouseInput& input);

protected:
    void onDispose() override;

private:
    struct Card {
        SaleItemStruct sale;
        Ref<GUIElement> element;
        Ref<Button2> button;
    };
    std::vector<SaleItemStruct> getShopItemList() const;
    bool skipItem(int p_saleItemDefId) const;
    void addCardsToList();
    void invalidateAllCards();
    void buy(const Card& card);
    Ref<SaleCards> _sales;
    std::vector<Card> _cards;
    double _width = 0;
};
