#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// What lies behind, on and before the tiles.
class AddonsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getType(int id) { return getValueString(id, _index_type); } // "background", "static" or "foreground"
    int getRows(int id) { return getValueInt(id, _index_rows); }
    int getColumns(int id) { return getValueInt(id, _index_columns); }
    std::string getSolid(int id) { return getValueString(id, _index_solid); } // "0": one can walk over it
    std::string getAnimationType(int id) { return getValueString(id, _index_animation_type); } // "yoyo", else a loop
    int getFrames(int id) { return getValueInt(id, _index_frames); }
    int getFrameRate(int id) { return getValueInt(id, _index_frame_rate); }
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    int getDelay(int id) { return getValueInt(id, _index_delay); } // not 0: hidden until the tile is dug
    // a skeleton in place of the picture
    std::string getSpineAsset(int id) { return getValueString(id, _index_spine_asset); }
    int getRotation(int id) { return getValueInt(id, _index_rotation); } // degrees
    bool getHorizontalFlip(int id) { return getValueInt(id, _index_horizontal_flip) == 1; }
    bool getVerticalFlip(int id) { return getValueInt(id, _index_vertical_flip) == 1; }

private:
    Column _index_type{this, "type"};
    Column _index_rows{this, "rows"};
    Column _index_columns{this, "columns"};
    Column _index_solid{this, "solid"};
    Column _index_animation_type{this, "animation_type"};
    Column _index_frames{this, "frames"};
    Column _index_frame_rate{this, "frame_rate"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_delay{this, "delay"};
    Column _index_spine_asset{this, "spine_asset"};
    Column _index_rotation{this, "rotation"};
    Column _index_horizontal_flip{this, "horizontal_flip"};
    Column _index_vertical_flip{this, "vertical_flip"};
};
