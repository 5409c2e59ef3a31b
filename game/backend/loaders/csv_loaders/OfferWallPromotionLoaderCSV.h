#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Times in which the offer wall pays more.
class OfferWallPromotionLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getStart{this, "start"}; // the server's seconds, both included
    IntColumn getFinish{this, "finish"};
    // or "all"
    TextsColumn getProviders{this, "provider"};
    IntsColumn getOfferWallNpcArray{this, "offer_wall_npc"};
    TextColumn getDisplayedCoefficient{this, "displayed_coefficient"};
};
