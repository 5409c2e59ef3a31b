#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include <map>
#include <optional>

/// One kind of reminder that the device shows while the player is away. Times are seconds.
struct PushNotificationStruct {
    int def_id = 0;
    std::string type, title, text, pack_id; // texts as the player reads them now
    std::map<std::string, std::string> data; // "ref" is what a tap on it reports
    int repeat_interval = 0; // 0: it comes once
    int time_from_last_action = 0, time_before_occurrence = 0, min_time_spread = 0;
};

class PushNotificationsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    /// Nothing when there is none of that kind, or it is switched off.
    std::optional<PushNotificationStruct> getDataStructWithType(const std::string& type);
    std::map<std::string, std::string> getDataAsMap(int id);

private:
    Column _index_type{this, "type"};
    Column _index_title_loc{this, "title_loc"};
    Column _index_text_loc{this, "text_loc"};
    Column _index_data{this, "data"};
    Column _index_repeat_interval{this, "repeat_interval"};
    Column _index_time_from_last_action{this, "time_from_last_action"};
    Column _index_time_before_occurrence{this, "time_before_occurrence"};
    Column _index_min_time_spread{this, "min_time_spread"};
    Column _index_enabled{this, "enabled"};
    Column _index_pack_id{this, "pack_id"};
};
