#pragma once
#include "game/backend/records/ItemDef.h"
#include <algorithm>
#include <optional>
#include <vector>

/// A feature that has a say in mines, as long as it lives. Mines ask all guests; where none has an answer there is
/// nothing to it.
class MineGuest {
public:
    virtual std::optional<ItemDef> getThingToDigFor() const { return {}; } // in the mines of the story
    virtual int getTowerCharacter() const { return 0; }    // the skin chosen for the tower
    virtual int getTimeToDig(int /*eventId*/) const { return 0; } // seconds, where mines close before the end
    virtual bool closes(int /*locationId*/) const { return false; } // nobody may enter that mine now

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

    MineGuest(const MineGuest&) = delete;
    MineGuest& operator=(const MineGuest&) = delete;

protected:
    MineGuest() { guests.push_back(this); }
    virtual ~MineGuest() { std::erase(guests, this); }

private:
    static inline std::vector<MineGuest*> guests;
};
