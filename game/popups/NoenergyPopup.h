#pragma once
#include "game/inventory/ItemDef.h"
#include "game/screens/AbstractPopup.h"
#include <vector>

class EnergyFilm;

/// The hero is tired: here is what the player could eat. The best food that he has, with the shop in its place when there
/// is none, a film that brings some, and the best that he could buy for gems. Its data: "lastMineId", "calledFromHud".
class NoenergyPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void backMouseUp_handler(const GMouseInput& input) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/noenergy_prototype.xml"; }
    void show_protected() override;
    void handleSystemBackButton() override { hideDialogWithState("close"); }

private:
    void refresh();
    void initUsableFromStorage();
    void initUsableFromShop();
    void onShopMouseUp_handler();
    void onStorageMouseUp_handler();
    void onUsableBuyMouseUp_handler();
    void onGemsConfirmation();
    void onFilmMouseUp_handler();
    void filmEnded(int energy);
    void rise(const char* element, int value);             // "+80" rises from a button
    void hideDialogWithState(const std::string& state);    // tells why it was closed
    void sendEvent(const std::string& action, int count) const;
    void showPicture(const char* element, const std::string& asset, double width, bool small = false);

    int _myUsableFromStorageId = 0, _myUsableFromStorageValue = 0;   // 0: nothing to eat
    int _buyableSaleId = 0, _buyableObjectId = 0, _buyableObjectValue = 0;
    std::vector<ItemDef> _price;
    Ref<EnergyFilm> _film;
    int _wasBuyUsable = 0, _wasUseUsable = 0, _wasFilm = 0;
};
