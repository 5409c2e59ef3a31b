#pragma once
#include "game/backend/records/SaleItemStruct.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/money/ads/EnergyFilm.h"
#include <string>
#include <vector>

class GUIElement;

/// What a hero without energy is offered, whichever popup shows it: the best food that he has, the best that gems buy,
/// and a film that pays energy.
class EnergyOffers : public Object {
public:
    static constexpr const char* VIDEO_PLACEMENT = VideoRewardsConstants::PLACEMENT_NO_ENERGY;
    EnergyOffers(Core* core, const Dynamic& popupData); // "lastMineId", "calledFromHud"
    void chooseFood();

    // His own
    int ownFood = 0, ownValue = 0; // 0: nothing to eat
    void pointToFood(GUIElement* button) const; // newcomers don't know yet that it helps
    int eat(); // the energy that it gave; 0: it was gone. Chooses again

    // For gems
    int buyableFood = 0, buyableValue = 0; // 0: there is none
    int getPrice() const; // in gems
    void buy(const Callback<>& onBought, const Callback<>& onNoGems);

    // A film
    bool canWatchFilm() const { return _film->canWatch(); }
    bool isFilmRunning() const { return _film->isRunning(); }
    bool areFilmsUsedUp() const; // for today
    int getSecondsToNewFilms() const;
    int getMostFilmEnergy() const { return _film->getMostEnergy(); }
    std::vector<int> getFilmAmounts() const { return _film->getAmounts(); } // one of these
    void watchFilm(const Callback<int>& seen, const Callback<>& ended); // the energy that it has brought

    // For the reports
    void sendEvent(const std::string& action, int count = 0) const;
    void sendClosed(const std::string& state) const;

protected:
    void onDispose() override;

private:
    void chooseOwn();
    void chooseBuyable();
    WeakRef<Core> _core;
    Ref<EnergyFilm> _film;
    SaleItemStruct _sale; // of the buyable food
    int _lastMineId, _bought = 0, _eaten = 0, _watched = 0;
    bool _calledFromHud;
};
