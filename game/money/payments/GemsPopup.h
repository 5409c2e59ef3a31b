#pragma once
#include "game/money/payments/PurchasePopup.h"
#include <vector>

class PackageDescriptor;

/// The shop for gems: a card for each product, the cheapest first. Those that a sale makes better say so.
class GemsPopup : public PurchasePopup {
public:
    static constexpr int MAX_SUPPORTED_GEM_PRODUCTS = 6;
    /// All gems that can be bought here, the cheapest first.
    struct PricedProduct {
        PaymentStruct product;
        double price;
        std::string text; // the price as its button shows it
    };
    static std::vector<PricedProduct> getPricedProducts(PaymentManager& payments);
    static bool isGemProduct(const PaymentManager& payments, const std::string& referenceId);
    static void reportOpened(PaymentManager& payments); // the shop for gems, to the statistics
    static void enterShop(Core& core); // the gems that he has are seen above it
    static void leaveShop(Core& core);
    void hide() override;
    void scrollMouseDown_handler(const GMouseInput& input); // the prototype names it

protected:
    std::string getViewResourceId() const override { return "assets/popups/gems_popup_prototype.xml"; }
    Ref<PopupAssetWrapper> getAssetWrapperInstance() override;
    void show_protected() override;
    void showReady() override;
    bool isMine(const std::string& referenceId) const override;
    std::vector<const char*> getContent() const override { return {"payment_main"}; }
    void refresh() override;
    void tick() override;
    /// The products that are shown, in the order of their cards.
    virtual std::vector<PricedProduct> getProducts();
    virtual std::string getTitle() const;
    virtual void sendShopOpenedEvent() const;
    void makeRoomForCross(); // the counter of his gems gives way
    const std::vector<Ref<GUIElement>>& getCards() const { return _cards; }
    std::vector<int> getSaleIds() const; // of the products that a sale makes better for this player

private:
    void refreshSaleTime();
    void refreshOfferWall(); // gems for who does something for a sponsor
    void fillCard(GUIElement& card, const PricedProduct& priced, bool isOnSale);
    double getOverhang() const; // by how much the cards are wider than the panel
    std::vector<Ref<GUIElement>> _cards;
    Ref<GPrototype> _card;
};

/// What the shop for gems shows first while a sale runs: three products that now give more.
class GemSalePopup : public GemsPopup {
protected:
    std::string getViewResourceId() const override { return "assets/popups/special_week_gem_sale_prototype.xml"; }
    void show_protected() override;
    std::vector<PricedProduct> getProducts() override;
    std::string getTitle() const override;
    void tick() override { makeRoomForCross(), refreshGemSale(); }
    void refresh() override;
    void sendShopOpenedEvent() const override {}

private:
    void enterGemShop();
    void refreshGemSale();
};
