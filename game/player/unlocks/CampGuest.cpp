#include "game/player/unlocks/CampGuest.h"

std::vector<const CampWelcome*>& CampWelcome::all() {
    static std::vector<const CampWelcome*> welcomes;
    return welcomes;
}
