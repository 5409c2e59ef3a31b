#pragma once
#include "engine/GCallback.h"
#include "game/backend/records/ItemDef.h"
#include "game/money/payments/IPackManager.h"
#include "game/money/payments/PaymentStruct.h"
#include <optional>

class Button;
class Core;
class GMouseInput;
class GUIElement;
class PopupAssetWrapper;

/// One page of the popup that offers packs. Which prototype it is made from depends on the pack; it fills whatever that
/// has: name, picture, items, energy and gems as figures, cards of a pack that can be bought again, price, time left.
class PackController : public Object {
public:
    // looks, from the packs table
    static constexpr int G_PACK_ZERO = 0, G_PACK_VARIANT_D_2 = 8, G_PACK_GREEN_ACT = 10;

    PackController(Core* core, PopupAssetWrapper* assetWrapper, const PackDef& packDef);
    GUIElement* getElement() const { return _prototypeInstance; }
    int getPackDefId() const { return _packDef.id; }
    bool isOver() const { return _packDef.getRemainingTime() < 1; }
    GCallback1<int> onBtnBuySignal; // with the pack's id
    void refresh(); // prices, once the store has told them
    void update(); // once a second: the time left
    void refreshBtnBuy(); // it can be tapped again

    /// Handlers that prototypes name
    static inline std::string TREES_URL = "https://trees.murro.example/"; // the partner's page
    void partnerMouseUp_handler(const GMouseInput& input);
    void bodyMouseUp_handler(const GMouseInput& input);
    void infoMouseUp_handler(const GMouseInput& input);

protected:
    void onDispose() override;

private:
    std::string getView() const;
    GUIElement* part(const char* name, GUIElement* in = nullptr) const;
    void setText(const char* name, const std::string& text, GUIElement* in = nullptr) const;
    void showPicture(const char* name, const std::string& asset, double width, const std::string& path,
                     GUIElement* in = nullptr) const;
    void refreshBackground();
    void refreshItems(GUIElement* holder);
    void refreshFigures();
    void refreshCards();
    void refreshPrice(GUIElement* in = nullptr);
    void onBtnBuy();

    WeakRef<Core> _core;
    WeakRef<PopupAssetWrapper> _assetWrapper;
    PackDef _packDef;
    std::optional<PaymentStruct> _paymentPack;
    bool _rebuyable;
    Ref<GUIElement> _prototypeInstance;
    Ref<Button> _buttonBuy, _buttonQuestion;
    std::vector<Ref<GUIElement>> _cards;
};
