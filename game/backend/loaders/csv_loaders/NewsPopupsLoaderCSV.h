#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// News that open by themselves after the start, one at a time.
class NewsPopupsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // a picture; one that begins with "spine" moves
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    int getEnd(int id) { return getValueInt(id, _index_end); }
    int getStart(int id) { return getValueInt(id, _index_start); }
    std::string getDesc(int id) { return getValueString(id, _index_desc_mobile); }
    // "tessaly": pays gems for a look at our other game
    std::string getButton(int id) { return getValueString(id, _index_button); }
    int getLevel(int id) { return getValueInt(id, _index_level); }   // from which on
    int getEvent(int id) { return getValueInt(id, _index_event); }
    int getProbability(int id) { return getValueInt(id, _index_probability); }   // against that of the others
    int getSpecialWeek(int id) { return getValueInt(id, _index_special_week); }
    // finished, or ready to begin
    const std::vector<int>& getQuests(int id) { return getValueVectorInt(id, _index_quests); }
    // of an event for some players: two texts, then materials
    std::string getSegmentedData(int id) { return getValueString(id, _index_segmented_data); }
    std::string getPlatform(int id) { return getValueString(id, _index_platform); }
    int getRegionID(int id) { return getValueInt(id, _index_region_id); }
    std::string getLinkName(int id) { return getValueString(id, _index_link_name); }
    std::string getLinkTarget(int id) { return getValueString(id, _index_link_target); }
    std::string getLinkButtonLoca(int id) { return getValueString(id, _index_link_button_loca); }
    std::string getCloseButtonLoca(int id) { return getValueString(id, _index_close_button_loca); }

private:
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_end{this, "end"};
    Column _index_start{this, "start"};
    Column _index_desc_mobile{this, "desc_mobile"};
    Column _index_button{this, "button"};
    Column _index_level{this, "level"};
    Column _index_event{this, "event"};
    Column _index_probability{this, "probability"};
    Column _index_special_week{this, "special_week"};
    Column _index_quests{this, "quests"};
    Column _index_segmented_data{this, "segmented_data"};
    Column _index_platform{this, "platform"};
    Column _index_region_id{this, "region_id"};
    Column _index_link_name{this, "link_name"};
    Column _index_link_target{this, "link_target"};
    Column _index_link_button_loca{this, "link_button_loca"};
    Column _index_close_button_loca{this, "close_button_loca"};
};
