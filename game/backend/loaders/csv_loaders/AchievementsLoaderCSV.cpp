#include "game/backend/loaders/csv_loaders/AchievementsLoaderCSV.h"
#include "base/Register.h"

static const Register<AchievementsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("AchievementsLoaderCSV");
static const Register<AchievementsLevelsLoaderCSV, DefinitionLoaderCSVBaseClass> levels("AchievementsLevelsLoaderCSV");
static const Register<AchievementsLevelsRewardLoaderCSV, DefinitionLoaderCSVBaseClass>
    rewards("AchievementsLevelsRewardLoaderCSV");
static const Register<AchievementsLevelsRewardABTestLoaderCSV, DefinitionLoaderCSVBaseClass>
    tests("AchievementsLevelsRewardABTestLoaderCSV");

AchievementsLevelsRewardLoaderCSV::AchievementsLevelsRewardLoaderCSV()
    : _abTestLoader(make<AchievementsLevelsRewardABTestLoaderCSV>()) {
    addSubmodule(_abTestLoader.get(), "achievements_levels_reward_ab_tests");
}

ItemDef AchievementsLevelsRewardLoaderCSV::getReward(int id) {
    int region = getValueInt(id, _index_region_id);
    if (int other = getEarlyRebalanceAbTestGroupId(_abTestLoader, id, getValueVectorInt(id, _index_ab_tests)))
        return {_abTestLoader->getObjectId(other), _abTestLoader->getType(other), _abTestLoader->getAmount(other),
                region};
    return {getValueInt(id, _index_object_id), getValueString(id, _index_type), getValueInt(id, _index_amount), region};
}

AchievementLevelDef AchievementsLevelsLoaderCSV::getLevel(int id, AchievementsLevelsRewardLoaderCSV& rewards) {
    AchievementLevelDef level{getValueInt(id, _index_level_id),
                              getValueString(id, _index_name),
                              getValueInt(id, _index_amount),
                              getValueInt(id, _index_fb_points),
                              {}};
    for (int reward : getValueVectorInt(id, _index_reward))
        if (ItemDef item = rewards.getReward(reward); item.object_id && item.amount) level.rewards.push_back(item);
    return level;
}

AchievementsLoaderCSV::AchievementsLoaderCSV()
    : _rewardLoader(make<AchievementsLevelsRewardLoaderCSV>()), _levelsLoader(make<AchievementsLevelsLoaderCSV>()) {
    addSubmodule(_rewardLoader.get(), "achievements_levels_reward");
    addSubmodule(_levelsLoader.get(), "achievements_levels");
}

AchievementLevels AchievementsLoaderCSV::getLevels(int id) {
    AchievementLevels& known = _levels[id];
    if (known) return known;
    auto made = std::make_shared<std::vector<AchievementLevelDef>>();
    for (int level : getValueVectorInt(id, _index_levels))
        made->push_back(_levelsLoader->getLevel(level, *_rewardLoader));
    return known = made;
}
