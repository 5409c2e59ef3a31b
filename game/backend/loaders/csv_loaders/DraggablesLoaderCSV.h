#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The kinds of things that the hero can move.
struct DraggableType {
    static constexpr const char *LIGHT = "light", *MIRROR = "mirror", *FILTER = "filter";
};

/// What other regions have in their place.
class DraggablesOverridesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }
    int getOverrideDragId(int id) { return getValueInt(id, _index_override_drag_id); }

private:
    Column _index_region_id{this, "region_id"};
    Column _index_override_drag_id{this, "override_drag_id"};
};

/// Things in mines that the hero pushes, pulls and turns.
class DraggablesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    DraggablesLoaderCSV();
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    std::string getMobileSoundAsset(int id) { return getValueString(id, _index_mobile_sound_asset); } // when it moves
    int getColorLight(int id) { return getValueInt(id, _index_color_light); } // of its beam
    int getStamina(int id) { return getValueInt(id, _index_stamina); } // what one move costs
    std::string getMoveable(int id) { return getValueString(id, _index_moveable); } // "1": yes
    std::string getManipulate(int id) { return getValueString(id, _index_manipulate); }
    std::string getRotate(int id) { return getValueString(id, _index_rotate); }
    std::string getType(int id) { return getValueString(id, _index_type); } // a DraggableType, or something plain
    int getColorFilter(int id) { return getValueInt(id, _index_color_filter); } // that a beam takes on
    int getColumns(int id) { return getValueInt(id, _index_columns); }
    int getRows(int id) { return getValueInt(id, _index_rows); }
    const std::vector<int>& getOverridesIds(int id) { return getValueVectorInt(id, _index_overrides); }
    /// The thing whose picture and price hold in that region; 0: its own.
    int getSegmentedId(int id, int regionId);

private:
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_mobile_sound_asset{this, "mobile_sound_asset"};
    Column _index_color_light{this, "color_light"};
    Column _index_stamina{this, "stamina"};
    Column _index_moveable{this, "moveable"};
    Column _index_manipulate{this, "manipulate"};
    Column _index_rotate{this, "rotate"};
    Column _index_type{this, "type"};
    Column _index_color_filter{this, "color_filter"};
    Column _index_columns{this, "columns"};
    Column _index_rows{this, "rows"};
    Column _index_overrides{this, "overrides"};
    Ref<DraggablesOverridesLoaderCSV> _overridesLoader;
};
