#pragma once
#include "game/managers/GameManagerInstance.h"
#include <string>
#include <vector>

class Core;

/// The player's tile finder: where it is switched on, and when it can be switched on somewhere else.
class TileFinderManager : public GameManagerInstance {
public:
    void readProfile(const Dynamic& profile) override;
    void init(int speedupCost, int cooldown, int threshold);
    bool wasActivatedInLocation(int locationId) const;
    void removeFromLocation(int locationId) { std::erase(_locations, locationId); }
    void activateInLocation(int locationId);
    double getLastUsedTime() const { return _lastUsed; }
    void setLastUsedTime(double seconds) { _lastUsed = int(seconds); }
    double getRemainingTime() const; // until it is charged; 0: it is
    int getThreshold() const { return _threshold; } // tiles that may be left at most
    int getSpeedupCost() const { return _speedupCost; }
    int getCooldown() const { return _cooldown; }
    static bool isOwned(const Core& core);

private:
    int _lastUsed = 0, _speedupCost = 0, _threshold = 0, _cooldown = 0;
    std::vector<int> _locations;
};
