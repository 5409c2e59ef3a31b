#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Times in which the offer wall pays more.
class OfferWallPromotionLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getStart(int id) { return getValueInt(id, _index_start); }             // the server's seconds, both included
    int getFinish(int id) { return getValueInt(id, _index_finish); }
    // or "all"
    const std::vector<std::string>& getProviders(int id) { return getValueVectorString(id, _index_provider); }
    const std::vector<int>& getOfferWallNpcArray(int id) { return getValueVectorInt(id, _index_offer_wall_npc); }
    std::string getDisplayedCoefficient(int id) { return getValueString(id, _index_displayed_coefficient); }

private:
    Column _index_start{this, "start"};
    Column _index_finish{this, "finish"};
    Column _index_provider{this, "provider"};
    Column _index_offer_wall_npc{this, "offer_wall_npc"};
    Column _index_displayed_coefficient{this, "displayed_coefficient"};
};
