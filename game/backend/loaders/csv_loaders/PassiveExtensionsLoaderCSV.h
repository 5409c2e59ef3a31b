/*
 * Describes upgrades at two stages: the loaders give access to raw rows, and the two structs hold
 * the joined result that getPassiveExtensionDef builds and keeps. Levels and attributes are tables
 * of their own, linked by ids.
 */
#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/IObjectLoader.h"
#include <map>

/// One level of an upgrade that now and then adds to a dig.
struct PassiveExtensionLevelDef {
    int level = 0, extension_id = 0;
    // These values remain when a level has no such attribute.
    double chance = 0, bonus_in_percent = 100;
};

// A pointer from getExtensionLevel leads into `levels`, so it lasts no longer than this object and
// an unchanged list.
struct PassiveExtensionDef {
    int id = 0;
    std::string type;
    std::vector<PassiveExtensionLevelDef> levels;
    const PassiveExtensionLevelDef* getExtensionLevel(int level) const; // null: none
};

/// Their figures.
class PassiveExtensionLevelAttributesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // "chance" or "bonus_in_percent"
    TextColumn getAttributeType{this, "attribute_type"};
    NumberColumn getAttributeValue{this, "attribute_value"};
};

/// Their levels.
class PassiveExtensionLevelsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getLevel{this, "level"};
    // Ids of rows in the attributes table, not the figures themselves.
    IntsColumn getAttributes{this, "attributes"};
};

/// Upgrades that now and then add to a dig.
class PassiveExtensionsLoaderCSV : public DefinitionLoaderCSVBaseClass, public IObjectLoader {
public:
    PassiveExtensionsLoaderCSV();
    std::string getNameLoc(int id) override { return getValueString(id, _index_name_loc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    TextColumn getType{this, "type"};
    // The reference leads into `_extensions` and stays good as long as the loader lives.
    const PassiveExtensionDef& getPassiveExtensionDef(int id);
    PassiveExtensionLevelsLoaderCSV& levels() const { return *_extensionsLevelsLoader; }
    PassiveExtensionLevelAttributesLoaderCSV& attributes() const { return *_extensionsLevelsAttributesLoader; }

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    // Row ids in the levels table, which may differ from the level numbers.
    Column _index_levels{this, "levels"};
    Ref<PassiveExtensionLevelsLoaderCSV> _extensionsLevelsLoader;
    Ref<PassiveExtensionLevelAttributesLoaderCSV> _extensionsLevelsAttributesLoader;
    std::map<int, PassiveExtensionDef> _extensions;
};
