#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The looks that tiles can have.
class TilesSubtypesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getMobileAsset{this, "mobile_asset"};
    // of the dig; the first of several is played
    TextColumn getMobileSoundAsset{this, "mobile_sound_asset"};
    IntColumn getFrames{this, "frames"};
    IntColumn getFrameRate{this, "frame_rate"};
    IntColumn getBreakup{this, "breakup"}; // not 0: another look of the tile is its break
    IntColumn getRotation{this, "rotation"}; // degrees
    IntColumn getAlpha{this, "alpha"}; // 1: the background shows through
    IntColumn getAnimation{this, "animation"}; // the hero's, while he digs
    TextColumn getAnimationType{this, "animation_type"}; // "yoyo", else a loop
};

/// What other regions have in a tile's place.
class TilesOverridesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getRegionId{this, "region_id"}; // 0: all that have none of their own
    IntColumn getOverrideTileId{this, "override_tile_id"};
};

/// The kinds of tiles that fill a mine.
class TilesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TilesLoaderCSV();
    IntColumn getStamina{this, "stamina"}; // what digging it costs
    IntColumn getShadow{this, "shadow"};
    IntColumn getTranslucent{this, "translucent"}; // 1: light passes
    IntsColumn getSubtypeIds{this, "subtypes"}; // its looks
    IntsColumn getOverridesIds{this, "overrides"};
    int getOverridenTileIdForRegion(int id, int regionId);
    TilesSubtypesLoaderCSV& subtypes() const { return *_subtypesLoader; }

private:
    Ref<TilesSubtypesLoaderCSV> _subtypesLoader;
    Ref<TilesOverridesLoaderCSV> _overridesLoader;
};
