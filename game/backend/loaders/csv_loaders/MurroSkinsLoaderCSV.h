#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/IObjectLoader.h"

/// The hero's costumes. In lists of animations the usual one comes first.
class MurroSkinsLoaderCSV : public DefinitionLoaderCSVBaseClass, public IObjectLoader {
public:
    std::string getName(int id) { return getValueString(id, _index_name); }
    std::string getNameLoc(int id) override { return getValueString(id, _index_name_loc); }
    bool isFree(int id) { return getValueInt(id, _index_free) == 1; }          // everybody has it
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    std::string getSpineAsset(int id) { return getValueString(id, _index_spine_asset); }   // its files
    std::string getSpineSkin(int id) { return getValueString(id, _index_spine_skin); }     // its name in them
    const std::vector<std::string>& getSupportIdleAnimation(int id) {
        return getValueVectorString(id, _index_support_idle_animation);
    }
    const std::vector<std::string>& getSupportTiredAnimation(int id) {
        return getValueVectorString(id, _index_support_tired_animation);
    }
    std::vector<int> getAllFreeMurroSkins();
    // The table has these two under each other's name
    int getIdleAnimationDelay(int id) { return getValueInt(id, _index_tired_animation_delay); }
    int getTiredAnimationDelay(int id) { return getValueInt(id, _index_idle_animation_delay); }
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }        // the highest is shown first

private:
    Column _index_name{this, "name"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_free{this, "free"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_spine_asset{this, "spine_asset"};
    Column _index_spine_skin{this, "spine_skin"};
    Column _index_support_idle_animation{this, "support_idle_animation"};
    Column _index_support_tired_animation{this, "support_tired_animation"};
    Column _index_idle_animation_delay{this, "idle_animation_delay"};
    Column _index_tired_animation_delay{this, "tired_animation_delay"};
    Column _index_order_id{this, "order_id"};
};
