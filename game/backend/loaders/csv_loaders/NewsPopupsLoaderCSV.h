#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// News that open by themselves after the start, one at a time.
class NewsPopupsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // a picture; one that begins with "spine" moves
    TextColumn getMobileAsset{this, "mobile_asset"};
    IntColumn getEnd{this, "end"};
    IntColumn getStart{this, "start"};
    TextColumn getDesc{this, "desc_mobile"};
    // "tessaly": pays gems for a look at our other game
    TextColumn getButton{this, "button"};
    IntColumn getLevel{this, "level"}; // from which on
    IntColumn getEvent{this, "event"};
    IntColumn getProbability{this, "probability"}; // against that of the others
    IntColumn getSpecialWeek{this, "special_week"};
    // finished, or ready to begin
    IntsColumn getQuests{this, "quests"};
    // of an event for some players: two texts, then materials
    TextColumn getSegmentedData{this, "segmented_data"};
    TextColumn getPlatform{this, "platform"};
    IntColumn getRegionID{this, "region_id"};
    TextColumn getLinkName{this, "link_name"};
    TextColumn getLinkTarget{this, "link_target"};
    TextColumn getLinkButtonLoca{this, "link_button_loca"};
    TextColumn getCloseButtonLoca{this, "close_button_loca"};
};
