#pragma once
#include "base/Dynamic.h"
#include "game/managers/GameManagerInstance.h"

class PopupManager;
class ServerApi;

/// What the game server thinks the player may spend. It decides which gems a sale offers him, and whom the offer wall
/// meets first.
class PriceLevelManager : public GameManagerInstance {
public:
    event::Signal1<int> onPriceLevelChangeSignal; // with each answer of the server

    void setDependencies(ServerApi* serverApi); // asks at once; later ones ask nobody
    void checkPriceLevel();
    int getPriceLevel() const { return _priceLevel; } // -1 until the server has told
    bool areDataReceived() const { return _dataReceived; }
    void checkPriceLevel_complete(const Dynamic& reply);

private:
    WeakRef<ServerApi> _serverApi;
    int _priceLevel = -1;
    bool _dataReceived = false;
};
