#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// What lies behind, on and before the tiles.
class AddonsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getType{this, "type"}; // "background", "static" or "foreground"
    IntColumn getRows{this, "rows"};
    IntColumn getColumns{this, "columns"};
    TextColumn getSolid{this, "solid"}; // "0": one can walk over it
    TextColumn getAnimationType{this, "animation_type"}; // "yoyo", else a loop
    IntColumn getFrames{this, "frames"};
    IntColumn getFrameRate{this, "frame_rate"};
    TextColumn getMobileAsset{this, "mobile_asset"};
    IntColumn getDelay{this, "delay"}; // not 0: hidden until the tile is dug
    // a skeleton in place of the picture
    TextColumn getSpineAsset{this, "spine_asset"};
    IntColumn getRotation{this, "rotation"}; // degrees
    FlagColumn getHorizontalFlip{this, "horizontal_flip"};
    FlagColumn getVerticalFlip{this, "vertical_flip"};
};
