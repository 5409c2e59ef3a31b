/*
 * Keeps one shared list of guests and one of welcomes; joining drops dead entries and an earlier
 * one of the same guest.
 */
#include "game/world/camp/CampGuest.h"

std::vector<WeakRef<CampGuest>>& CampGuest::all() {
    static std::vector<WeakRef<CampGuest>> guests;
    return guests;
}

void CampGuest::joinCamp() {
    std::erase_if(all(), [this](const WeakRef<CampGuest>& guest) { return !guest || guest.get() == this; });
    all().push_back(this);
}

std::vector<const CampWelcome*>& CampWelcome::all() {
    static std::vector<const CampWelcome*> welcomes;
    return welcomes;
}
