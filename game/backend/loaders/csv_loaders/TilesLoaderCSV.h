#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The looks that tiles can have.
class TilesSubtypesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    // of the dig; the first of several is played
    std::string getMobileSoundAsset(int id) { return getValueString(id, _index_mobile_sound_asset); }
    int getFrames(int id) { return getValueInt(id, _index_frames); }
    int getFrameRate(int id) { return getValueInt(id, _index_frame_rate); }
    int getBreakup(int id) { return getValueInt(id, _index_breakup); } // not 0: another look of the tile is its break
    int getRotation(int id) { return getValueInt(id, _index_rotation); } // degrees
    int getAlpha(int id) { return getValueInt(id, _index_alpha); } // 1: the background shows through
    int getAnimation(int id) { return getValueInt(id, _index_animation); } // the hero's, while he digs
    std::string getAnimationType(int id) { return getValueString(id, _index_animation_type); } // "yoyo", else a loop

private:
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_mobile_sound_asset{this, "mobile_sound_asset"};
    Column _index_frames{this, "frames"};
    Column _index_frame_rate{this, "frame_rate"};
    Column _index_breakup{this, "breakup"};
    Column _index_rotation{this, "rotation"};
    Column _index_alpha{this, "alpha"};
    Column _index_animation{this, "animation"};
    Column _index_animation_type{this, "animation_type"};
};

/// What other regions have in a tile's place.
class TilesOverridesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getRegionId(int id) { return getValueInt(id, _index_region_id); } // 0: all that have none of their own
    int getOverrideTileId(int id) { return getValueInt(id, _index_override_tile_id); }

private:
    Column _index_region_id{this, "region_id"};
    Column _index_override_tile_id{this, "override_tile_id"};
};

/// The kinds of tiles that fill a mine.
class TilesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TilesLoaderCSV();
    int getStamina(int id) { return getValueInt(id, _index_stamina); } // what digging it costs
    int getShadow(int id) { return getValueInt(id, _index_shadow); }
    int getTranslucent(int id) { return getValueInt(id, _index_translucent); } // 1: light passes
    const std::vector<int>& getSubtypeIds(int id) { return getValueVectorInt(id, _index_subtypes); } // its looks
    const std::vector<int>& getOverridesIds(int id) { return getValueVectorInt(id, _index_overrides); }
    int getOverridenTileIdForRegion(int id, int regionId);
    TilesSubtypesLoaderCSV& subtypes() const { return *_subtypesLoader; }

private:
    Column _index_stamina{this, "stamina"};
    Column _index_shadow{this, "shadow"};
    Column _index_translucent{this, "translucent"};
    Column _index_subtypes{this, "subtypes"};
    Column _index_overrides{this, "overrides"};
    Ref<TilesSubtypesLoaderCSV> _subtypesLoader;
    Ref<TilesOverridesLoaderCSV> _overridesLoader;
};
