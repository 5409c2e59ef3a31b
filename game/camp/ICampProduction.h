#pragma once
#include "engine/GCallback.h"
#include <optional>
#include <string>

/// What the camp shows of the production, by kind: "caravan", "cooking", "metalurg". The production manager is it.
class ICampProduction {
public:
    /// How far a place of production is, in the order of what the player should hear of first.
    enum SlotState { LOCKED, EMPTY, IDLE, DELIVERING, DELIVERED };
    struct Slot {
        SlotState state = LOCKED;
        double arrival = 0;                                // the server's seconds
        int duration = 0;                                  // seconds that the thing takes
    };
    /// A building was bought, and later looked at for the first time.
    enum BuildingState { NONE, SPAWNED, VISITED };

    virtual ~ICampProduction() = default;
    virtual std::optional<Slot> getBusiestSlot(const std::string& kind) = 0;
    virtual bool hasStateChanged(const std::string& kind) = 0;             // since the camp last looked
    virtual void clearStateChange(const std::string& kind) = 0;
    virtual BuildingState getBuildingState(const std::string& kind) = 0;

    static inline ICampProduction* instance = nullptr;     // null: nothing is produced yet
    static inline GCallback2<const std::string&, BuildingState> onBuildingStateChanged;
};
