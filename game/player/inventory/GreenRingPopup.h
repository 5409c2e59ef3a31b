#pragma once
#include "game/screens/AbstractPopup.h"

class Shopkeeper;

/// The hero wants to use a beacon that takes a green ring, and has none: two or ten are sold here. Its data: "location_id".
class GreenRingPopup : public AbstractPopup {
public:
    static constexpr int GREEN_RINGS_ID = 32; // the item
    static constexpr int GREEN_RINGS_2X_SALE_ID = 305, GREEN_RINGS_10X_SALE_ID = 307;
    /// Tells how players fare who lack the ring. Some of them never see the popup, and are told of as well.
    static void sendEvent(Core* core, const std::string& action, int locationId);
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;

    // Handlers that the prototype names
    void onShopMouseUp_handler(const GMouseInput& input);
    void onBuyDown_handler(const GMouseInput& input);
    void onBuyRings2x_handler(const GMouseInput& input);
    void onBuyRings10x_handler(const GMouseInput& input);

protected:
    void onClose() override { hideDialogSendState("close"); }
    std::string getViewResourceId() const override { return "assets/popups/NoGreenRingPopup_prototype.xml"; }
    void show_protected() override;

private:
    void refresh();
    void showSale(int sale, const std::string& button, const std::string& icon);
    void buy(int sale);
    void hideDialogSendState(const std::string& state);
    void sendEvent(const std::string& action) const { sendEvent(_core, action, _data["location_id"].toInt()); }
    Ref<Shopkeeper> _shopkeeper;
    bool _wasGemScreen = false; // that it led there is told once
};
