/*
 * Joins three tables into one definition per upgrade: its row lists level ids, and each level's
 * row lists attribute ids. The first request for an id builds the definition, and later ones get
 * the same object.
 */
#include "game/backend/loaders/csv_loaders/PassiveExtensionsLoaderCSV.h"
#include "base/Register.h"
#include "client/log/MurroError.h"

static const Register<PassiveExtensionsLoaderCSV, DefinitionLoaderCSVBaseClass>
    registered("PassiveExtensionsLoaderCSV");

const PassiveExtensionLevelDef* PassiveExtensionDef::getExtensionLevel(int level) const {
    // Levels are found by their number, not their place in the list, so gaps do no harm. Of two
    // with the same number the first is taken.
    for (const PassiveExtensionLevelDef& each : levels)
        if (each.level == level) return &each;
    return nullptr;
}

PassiveExtensionsLoaderCSV::PassiveExtensionsLoaderCSV()
    : _extensionsLevelsLoader(make<PassiveExtensionLevelsLoaderCSV>()),
      _extensionsLevelsAttributesLoader(make<PassiveExtensionLevelAttributesLoaderCSV>()) {
    addSubmodule(_extensionsLevelsLoader.get(), "extensions_levels");
    addSubmodule(_extensionsLevelsAttributesLoader.get(), "extensions_levels_attributes");
}

const PassiveExtensionDef& PassiveExtensionsLoaderCSV::getPassiveExtensionDef(int id) {
    // A std::map doesn't move its entries, so references handed out earlier stay valid when other
    // ids are added.
    auto [found, isNew] = _extensions.try_emplace(id);
    PassiveExtensionDef& extension = found->second;
    if (!isNew) return extension;
    extension.id = id;
    extension.type = getType(id);
    for (int levelId : getValueVectorInt(id, _index_levels)) {
        PassiveExtensionLevelDef level{_extensionsLevelsLoader->getLevel(levelId), id};
        bool hasChance = false, hasBonus = false;
        for (int attribute : _extensionsLevelsLoader->getAttributes(levelId)) {
            std::string type = _extensionsLevelsAttributesLoader->getAttributeType(attribute);
            double value = _extensionsLevelsAttributesLoader->getAttributeValue(attribute);
            if (type == "chance") level.chance = value, hasChance = true;
            if (type == "bonus_in_percent") level.bonus_in_percent = value, hasBonus = true;
        }
        // A missing attribute is reported, but the level is still added with its default. With
        // just "chance" at 5, the level gets chance 5, bonus 100 and one warning.
        for (auto& [has, name] : {std::pair(hasBonus, "bonus_in_percent"), {hasChance, "chance"}})
            if (!has)
                MurroError::warning("Extension mandatory attribute missing",
                                    std::string("attribute: ") + name +
                                        " extension_level_def_id: " + std::to_string(levelId));
        extension.levels.push_back(level);
    }
    return extension;
}
