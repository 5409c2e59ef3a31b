#pragma once
#include "client/signals/BaseSignal.h"
#include "game/managers/GameManagerInstance.h"
#include <string>

class Core;
class Dynamic;

/// Tells the player of another game, after he has closed the popup about missing energy without using it. The server
/// says which game, and pays for the look at it. Once he has answered, it's over until the next start.
class CrossPromoManager : public GameManagerInstance {
public:
    static constexpr const char* GROUP_CONTROL = "control"; // only counted: these players see nothing
    Signal0 crossPromoChangeSignal;

    void setDependencies(Core* core); // asks the server at once
    void checkServerApi();
    bool isAvailable() const;
    void handleClosedEnergyPopup();
    void handleClickedCrossPromo();
    void handleClosedCrossPromo();

private:
    void checkServerApi_complete(const Dynamic& reply);
    void openPopup();
    void openStore();
    void handleRewardCallback(const Dynamic& task);
    WeakRef<Core> _core;
    bool _evaluating = false, _evaluated = false, _closedEnergyPopup = false, _clickedCrossPromo = false;
    int _crossPromoID = 0; // 0: there is none
    std::string _crossPromoGroup;
};
