#include "game/player/unlocks/CampGuest.h"
#include <algorithm>

std::vector<WeakRef<CampGuest>>& CampGuest::all() {
    static std::vector<WeakRef<CampGuest>> guests;
    return guests;
}

bool CampGuest::doesAnyReceive(int npcId) {
    return std::ranges::any_of(all(), [=](const WeakRef<CampGuest>& guest) { return guest && guest->receive(npcId); });
}

void CampGuest::joinCamp() {
    std::erase_if(all(), [this](const WeakRef<CampGuest>& guest) { return !guest || guest.get() == this; });
    all().push_back(this);
}

std::vector<const CampWelcome*>& CampWelcome::all() {
    static std::vector<const CampWelcome*> welcomes;
    return welcomes;
}
