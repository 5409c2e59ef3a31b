#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The kinds of things that the hero can move.
struct DraggableType {
    static constexpr const char *LIGHT = "light", *MIRROR = "mirror", *FILTER = "filter";
};

/// What other regions have in their place.
class DraggablesOverridesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getRegionId{this, "region_id"};
    IntColumn getOverrideDragId{this, "override_drag_id"};
};

/// Things in mines that the hero pushes, pulls and turns.
class DraggablesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    DraggablesLoaderCSV();
    TextColumn getMobileAsset{this, "mobile_asset"};
    TextColumn getMobileSoundAsset{this, "mobile_sound_asset"}; // when it moves
    IntColumn getColorLight{this, "color_light"}; // of its beam
    IntColumn getStamina{this, "stamina"}; // what one move costs
    TextColumn getMoveable{this, "moveable"}; // "1": yes
    TextColumn getManipulate{this, "manipulate"};
    TextColumn getRotate{this, "rotate"};
    TextColumn getType{this, "type"}; // a DraggableType, or something plain
    IntColumn getColorFilter{this, "color_filter"}; // that a beam takes on
    IntColumn getColumns{this, "columns"};
    IntColumn getRows{this, "rows"};
    IntsColumn getOverridesIds{this, "overrides"};
    /// The thing whose picture and price hold in that region; 0: its own.
    int getSegmentedId(int id, int regionId);

private:
    Ref<DraggablesOverridesLoaderCSV> _overridesLoader;
};
