#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/IObjectLoader.h"
#include <map>

/// One level of an upgrade that now and then adds to a dig.
struct PassiveExtensionLevelDef {
    int level = 0, extension_id = 0;
    double chance = 0, bonus_in_percent = 100;
};

struct PassiveExtensionDef {
    int id = 0;
    std::string type;
    std::vector<PassiveExtensionLevelDef> levels;
    const PassiveExtensionLevelDef* getExtensionLevel(int level) const;    // null: none
};

/// Their figures.
class PassiveExtensionLevelAttributesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // "chance" or "bonus_in_percent"
    std::string getAttributeType(int id) { return getValueString(id, _index_attribute_type); }
    double getAttributeValue(int id) { return getValueNumber(id, _index_attribute_value); }

private:
    Column _index_attribute_type{this, "attribute_type"};
    Column _index_attribute_value{this, "attribute_value"};
};

/// Their levels.
class PassiveExtensionLevelsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getLevel(int id) { return getValueInt(id, _index_level); }
    const std::vector<int>& getAttributes(int id) { return getValueVectorInt(id, _index_attributes); }

private:
    Column _index_level{this, "level"};
    Column _index_attributes{this, "attributes"};
};

/// Upgrades that now and then add to a dig.
class PassiveExtensionsLoaderCSV : public DefinitionLoaderCSVBaseClass, public IObjectLoader {
public:
    PassiveExtensionsLoaderCSV();
    std::string getNameLoc(int id) override { return getValueString(id, _index_name_loc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    const PassiveExtensionDef& getPassiveExtensionDef(int id);
    PassiveExtensionLevelsLoaderCSV& levels() const { return *_extensionsLevelsLoader; }
    PassiveExtensionLevelAttributesLoaderCSV& attributes() const { return *_extensionsLevelsAttributesLoader; }

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_type{this, "type"};
    Column _index_levels{this, "levels"};
    Ref<PassiveExtensionLevelsLoaderCSV> _extensionsLevelsLoader;
    Ref<PassiveExtensionLevelAttributesLoaderCSV> _extensionsLevelsAttributesLoader;
    std::map<int, PassiveExtensionDef> _extensions;
};
