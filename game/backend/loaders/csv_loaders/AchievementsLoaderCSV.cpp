/*
 * Registers the achievement loaders by name and assembles the levels of an achievement from three
 * tables. The achievement's row lists level ids, each level's row lists reward ids, and the result
 * is kept for later callers.
 */
#include "game/backend/loaders/csv_loaders/AchievementsLoaderCSV.h"
#include "base/Register.h"

static const Register<AchievementsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("AchievementsLoaderCSV");
static const Register<AchievementsLevelsLoaderCSV, DefinitionLoaderCSVBaseClass> levels("AchievementsLevelsLoaderCSV");
static const Register<AchievementsLevelsRewardLoaderCSV, DefinitionLoaderCSVBaseClass>
    rewards("AchievementsLevelsRewardLoaderCSV");

AchievementLevelDef AchievementsLevelsLoaderCSV::getLevel(int id, AchievementsLevelsRewardLoaderCSV& rewards) {
    // The values follow the field order of AchievementLevelDef, so a reordered struct needs the
    // same change here.
    AchievementLevelDef level{getValueInt(id, _index_level_id), getValueString(id, _index_name),
                              getValueInt(id, _index_amount), getValueInt(id, _index_fb_points),
                              rewards.getItems(getValueVectorInt(id, _index_reward))};
    std::erase_if(level.rewards, &ItemsLoaderCSV::isNothing);
    return level;
}

AchievementsLoaderCSV::AchievementsLoaderCSV()
    : _rewardLoader(make<AchievementsLevelsRewardLoaderCSV>()), _levelsLoader(make<AchievementsLevelsLoaderCSV>()) {
    addSubmodule(_rewardLoader.get(), "achievements_levels_reward");
    addSubmodule(_levelsLoader.get(), "achievements_levels");
}

AchievementLevels AchievementsLoaderCSV::getLevels(int id) {
    AchievementLevels& known = _levels[id];
    // Null means not built yet. An achievement without levels gets an empty list, not null, so it
    // too is built only once.
    if (known) return known;
    auto made = std::make_shared<std::vector<AchievementLevelDef>>();
    for (int level : getValueVectorInt(id, _index_levels))
        made->push_back(_levelsLoader->getLevel(level, *_rewardLoader));
    return known = made;
}
