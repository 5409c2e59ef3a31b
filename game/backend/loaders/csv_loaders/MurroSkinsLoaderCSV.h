#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/IObjectLoader.h"

/// The hero's costumes. In lists of animations the usual one comes first.
class MurroSkinsLoaderCSV : public DefinitionLoaderCSVBaseClass, public IObjectLoader {
public:
    TextColumn getName{this, "name"};
    std::string getNameLoc(int id) override { return getValueString(id, _index_name_loc); }
    FlagColumn isFree{this, "free"}; // everybody has it
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    TextColumn getSpineAsset{this, "spine_asset"}; // its files
    TextColumn getSpineSkin{this, "spine_skin"}; // its name in them
    const std::vector<std::string>& getSupportIdleAnimation(int id) {
        return getValueVectorString(id, _index_support_idle_animation);
    }
    const std::vector<std::string>& getSupportTiredAnimation(int id) {
        return getValueVectorString(id, _index_support_tired_animation);
    }
    std::vector<int> getAllFreeMurroSkins();
    // The table has these two under each other's name
    IntColumn getIdleAnimationDelay{this, "tired_animation_delay"};
    IntColumn getTiredAnimationDelay{this, "idle_animation_delay"};
    IntColumn getOrderId{this, "order_id"}; // the highest is shown first

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_support_idle_animation{this, "support_idle_animation"};
    Column _index_support_tired_animation{this, "support_tired_animation"};
};
