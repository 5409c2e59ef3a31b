#pragma once
#include "game/backend/ServerAlarm.h"
#include "game/screens/AbstractPopup.h"

class EnergyOffers;

/// The hero is tired: here is what the player could eat. The best food that he has, with the shop in its place when there
/// is none, a film that brings some, and the best that he could buy for gems. Its data: "lastMineId", "calledFromHud".
class NoenergyPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    void onClose() override { hideDialogWithState("close"); }
    std::string getViewResourceId() const override { return "assets/popups/noenergy_prototype.xml"; }
    void show_protected() override;

private:
    void refresh();
    void showFilmChest();
    void onShopMouseUp_handler();
    void onStorageMouseUp_handler();
    void onUsableBuyMouseUp_handler();
    void videoChestUp_handler();
    void onFilmMouseUp_handler();
    void filmSeen(int energy);
    void rise(const char* element, int value); // "+80" rises from a button
    void hideDialogWithState(const std::string& state); // tells why it was closed

    Ref<EnergyOffers> _offers;
    ServerAlarm _newFilms; // when he has seen all of this day
    bool _isContentShown = false; // of the film's chest
};
