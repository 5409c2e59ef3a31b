#pragma once
#include "base/Guests.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/MiniGameStruct.h"
#include <optional>
#include <vector>

class MineLoader;

/// A feature that has a say in mines, as long as it lives. Mines ask all guests; where none has an answer there is
/// nothing to it.
class MineGuest : public Guests<MineGuest> {
public:
    virtual std::optional<ItemDef> getThingToDigFor() const { return {}; } // in the mines of the story
    virtual int getTowerCharacter() const { return 0; } // the skin chosen for the tower
    virtual int getTimeToDig(int /*eventId*/) const { return 0; } // seconds, where mines close before the end
    virtual bool closes(int /*locationId*/) const { return false; } // nobody may enter that mine now
    virtual bool closesMinesOf(int /*eventId*/) const { return false; } // its shelf leaves the map then
    virtual int getDroppedCrown() { return 0; } // of the tower: the one that flies to its place now, 1 to 3
    virtual std::vector<Ref<MiniGameStruct>> getMinigamesOfFloor(int /*locationId*/, int /*floorId*/,
                                                                 const std::vector<int>& /*solved*/) {
        return {};
    }
    virtual void floorReady(MineLoader* /*mine*/) {} // the hero stands there
    virtual void mineFinished(int /*eventId*/) {} // its last tile is dug
    virtual bool openOwnScreen(int /*eventId*/) { return false; } // of that event; 0: of the one that runs
    virtual bool hasCrownOnFloor(int /*floor*/, int /*crown*/) const { return false; } // of the tower
    virtual void setCrownToFloor(int /*floor*/, int /*crown*/, int /*locationId*/) {}
};
