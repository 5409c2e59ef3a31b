#pragma once
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/MiniGameStruct.h"
#include <algorithm>
#include <optional>
#include <vector>

class MineLoader;

/// A feature that has a say in mines, as long as it lives. Mines ask all guests; where none has an answer there is
/// nothing to it.
class MineGuest {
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

    // What mines ask
    static std::optional<ItemDef> findThingToDigFor() {
        for (MineGuest* guest : guests)
            if (std::optional<ItemDef> item = guest->getThingToDigFor()) return item;
        return {};
    }
    static int findTowerCharacter() {
        for (MineGuest* guest : guests)
            if (int skin = guest->getTowerCharacter()) return skin;
        return 0;
    }

    static int findTimeToDig(int eventId) {
        for (MineGuest* guest : guests)
            if (int seconds = guest->getTimeToDig(eventId)) return seconds;
        return 0;
    }
    static bool isClosed(int locationId) {
        return std::ranges::any_of(guests, [=](MineGuest* guest) { return guest->closes(locationId); });
    }
    static bool areMinesClosed(int eventId) {
        return std::ranges::any_of(guests, [=](MineGuest* guest) { return guest->closesMinesOf(eventId); });
    }
    static int findDroppedCrown() {
        for (MineGuest* guest : guests)
            if (int crown = guest->getDroppedCrown()) return crown;
        return 0;
    }
    static std::vector<Ref<MiniGameStruct>> findMinigames(int locationId, int floorId, const std::vector<int>& solved) {
        for (MineGuest* guest : guests)
            if (auto games = guest->getMinigamesOfFloor(locationId, floorId, solved); !games.empty()) return games;
        return {};
    }
    static bool openScreenOf(int eventId) {
        return std::ranges::any_of(guests, [=](MineGuest* guest) { return guest->openOwnScreen(eventId); });
    }
    static bool hasCrown(int floor, int crown) {
        return std::ranges::any_of(guests, [=](MineGuest* guest) { return guest->hasCrownOnFloor(floor, crown); });
    }
    template<class... As, class... Bs> static void tellAll(void (MineGuest::*what)(As...), Bs... about) {
        for (MineGuest* guest : std::vector(guests)) (guest->*what)(about...);
    }

    MineGuest(const MineGuest&) = delete;
    MineGuest& operator=(const MineGuest&) = delete;

protected:
    MineGuest() { guests.push_back(this); }
    virtual ~MineGuest() { std::erase(guests, this); }

private:
    static inline std::vector<MineGuest*> guests;
};
