/*
 * Counts the player's actions toward achievement levels, holds a reached level until it is
 * claimed, then moves on to the next. Actions come to achievementChange, directly or through what
 * listen subscribes to, and checkLevel marks a level as waiting once its amount is reached. Then
 * confirm reports the claim and levels up, keeping the surplus. An achievement lies in at most one
 * of two maps: those in play, and those set aside until their story starts. A seen film is kept in
 * persistent storage, tied to its level.
 */
#include "game/world/museum/AchievementManager.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/EventAggregator.h"
#include "game/world/camp/CampEvents.h"
#include "game/world/hero/HeroEvents.h"
#include <algorithm>

static constexpr const char* DESKTOP = "desktop_only";

// One achievement

AchievementDef::AchievementDef(int id, AchievementLevels levels, int confirmedLevel, int level, int progress,
                               bool confirmed, bool done)
    : _id(id), _level(level), _progress(progress), _done(done), _confirmed(confirmed), _levels(std::move(levels)) {
    // back to the first that wasn't claimed, with all that came after it
    if (!confirmed) {
        // Amounts of the levels passed over are given back, so that each can be claimed in turn.
        // With amounts 10, 20 and 30, level 1 claimed and progress 5 in level 3, this becomes
        // level 2 with progress 25; claiming it leads to level 3 with 5 again.
        _level = truncToInt(double(confirmedLevel) + 1);
        for (const AchievementLevelDef& def : *_levels)
            if (def.level_id >= _level && def.level_id < level) _progress = truncToInt(double(_progress) + def.amount);
    }
    for (const AchievementLevelDef& def : *_levels) {
        _maxLevel = std::max(_maxLevel, def.level_id);
        _totalProgress = truncToInt(double(_totalProgress) + def.amount);
    }
    if (const AchievementLevelDef* def = getLevelDef(_level)) _maxProgress = def->amount;
    else
        MurroError::warning("AchievementDef.parseReward",
                            "id: " + std::to_string(id) + " -> _reward == null, level = " + std::to_string(_level));
}

// Levels are found by their level_id, not by their place in the list; null if there is none with
// it.
const AchievementLevelDef* AchievementDef::getLevelDef(int level) const {
    for (const AchievementLevelDef& def : *_levels)
        if (def.level_id == level) return &def;
    return nullptr;
}

void AchievementDef::levelUp() {
    // The surplus goes on to the next level: 25 of 20 leaves 5. This has to come before
    // _maxProgress takes the next level's amount. After the last level the level number stays and
    // only _done changes.
    _progress = truncToInt(double(_progress) - _maxProgress);
    if (_level >= _maxLevel) {
        _done = true;
        return;
    }
    ++_level;
    if (const AchievementLevelDef* def = getLevelDef(_level)) _maxProgress = def->amount;
}

// Decorations are left out, and a reward without a region_id counts in every region.
std::vector<ItemDef> AchievementDef::getRewardsForSegmentedRegion(int region) const {
    std::vector<ItemDef> rewards;
    if (const AchievementLevelDef* def = getLevelDef(_level))
        for (const ItemDef& reward : def->rewards)
            if (reward.type != ItemType::DECORATION && (!reward.region_id || reward.region_id == region))
                rewards.push_back(reward);
    return rewards;
}

// All

AchievementManager::AchievementManager(LoadersManager* loadersManager, DataManager* dataManager,
                                       StoriesManager* storyManager)
    : _loadersManager(loadersManager), _dataManager(dataManager), _storyManager(storyManager) {
    storyManager->onStoryStart.add(bind(this, &AchievementManager::eventAchievementStart));
    for (const Dynamic& record : readList(dataManager->getMainXml()["achievs"])) {
        int id = readInt(record["def_id"]);
        // Records whose id the table doesn't have, or which are for desktop only, are dropped.
        if (!table().exists(id) || table().getPlatform(id) == DESKTOP) continue;
        AchievementDef achievement(id, table().getLevels(id), readInt(record["confirmed_level"]),
                                   readInt(record["level"]), readInt(record["progress"]),
                                   readInt(record["confirmed"]) == 1, readInt(record["done"]) == 1);
        // An event's achievement is set aside while its story isn't active, unless it is completed
        // or a reward waits; a waiting one stays in play so that it can still be claimed.
        bool rests = table().getEventId(id) && !achievement.isCompleted() && achievement.isConfirmed() &&
                     !_storyManager->isStoryActive(table().getEventId(id));
        (rests ? _hiddenStoryAchievements : _achievements)[id] = achievement;
    }
    // Those without a record start at level 1 with nothing done: an event's while its story is
    // active, others once the player's last region has reached theirs.
    for (int id : table().getKeys()) {
        if (id < 1 || table().getHide(id) || table().getPlatform(id) == DESKTOP || _achievements.contains(id)) continue;
        int event = table().getEventId(id);
        if (event ? _storyManager->isStoryActive(event) : dataManager->getLastRegion() >= table().getRegionId(id))
            _achievements[id] = AchievementDef(id, table().getLevels(id), 0, 1, 0, true);
    }
}

AchievementsLoaderCSV& AchievementManager::table() const { return *_loadersManager->getAchievementsLoader(); }

void AchievementManager::listen(Core* core) {
    core->getInventoryManager()->onCollected.add(bind(
        this, [this](const std::string& type, int id, int amount) { achievementChange(type, "collect", id, amount); }));
    EventAggregator* events = core->getEventAggregator();
    events->Register<HeroActed>(bind(this, [this](const HeroActed& event) {
        if (event.kind == HeroActed::dug) achievementChange("dig", "collect", 0, 1);
    }));
    // Any kind other than debrisRemoved counts as a building that was bought.
    events->Register<CampActed>(bind(this, [this](const CampActed& event) {
        if (event.kind == CampActed::debrisRemoved) achievementChange("debris", "remove", 0, 1);
        else achievementChange("building", "buy", 0, 1);
    }));
    events->Register<ProductionActed>(
        bind(this, [this](const ProductionActed& event) { achievementChange(event.type, event.action, 0, 1); }));
}

void AchievementManager::achievementChange(const std::string& type, const std::string& action, int objectId,
                                           int amount) {
    // Type, action and object must all be equal; events that concern no particular object pass 0.
    auto isMeant = [&](int id) {
        return table().getObjectId(id) == objectId && table().getType(id) == type && table().getAction(id) == action;
    };
    bool known = false;
    // One action can count for several achievements. Hidden ones move only for testers.
    for (auto& [id, achievement] : _achievements) {
        if (!isMeant(id) || (table().getHide(id) && !Session::isTester())) continue;
        achievement.setProgress(truncToInt(double(achievement.getProgress()) + amount));
        checkLevel(achievement);
        known = true;
    }
    if (known) return;
    for (int id : table().getKeys())
        if (id > 0 && !table().getHide(id) && isMeant(id) && !_hiddenStoryAchievements.contains(id))
            checkLevel(_achievements[id] = AchievementDef(id, table().getLevels(id), 0, 1, amount, true));
}

void AchievementManager::checkLevel(AchievementDef& achievement) {
    // A level that waits already isn't announced again, though its progress goes on growing.
    if (achievement.isCompleted() || !achievement.isConfirmed() ||
        achievement.getProgress() < achievement.getMaxProgress())
        return;
    // Set before the dispatches, so that listeners already find the level waiting.
    achievement.setConfirm(false);
    onAchievementLevelUp.dispatch();
    CampGuest::onChanged.dispatch();
}

void AchievementManager::eventAchievementStart(int eventId) {
    for (int id : table().getKeys()) {
        if (id < 1 || table().getHide(id) || table().getEventId(id) != eventId || _achievements.contains(id)) continue;
        // One that was set aside comes back with its level and progress, and extract takes it out
        // of the other map; without one it starts anew.
        auto hidden = _hiddenStoryAchievements.extract(id);
        _achievements[id] = hidden ? hidden.mapped() : AchievementDef(id, table().getLevels(id), 0, 1, 0, true);
    }
}

AchievementDef* AchievementManager::getAchievement(int id) {
    // A std::map doesn't move its entries, so the pointer stays good when other achievements are
    // added later.
    auto found = _achievements.find(id);
    return found == _achievements.end() ? nullptr : &found->second;
}

bool AchievementManager::haveAchievements() const {
    return std::any_of(_achievements.begin(), _achievements.end(),
                       [](const auto& entry) { return entry.second.getLevel() > 1; });
}

bool AchievementManager::isWaitingConfirmation() const {
    return std::any_of(_achievements.begin(), _achievements.end(),
                       [](const auto& entry) { return !entry.second.isConfirmed(); });
}

bool AchievementManager::isInABVideoTesting() const {
    const Dynamic& profile = _dataManager->getMainXml();
    // Without the entry in the profile films are on; with it, only "1" turns them on.
    return !profile.has("video_ad_achievement_active") || profile["video_ad_achievement_active"].toText() == "1";
}

// Films

static std::string getFilmSetting(int id) { return "achievement_film_" + Session::getUid() + "_" + std::to_string(id); }

void AchievementManager::filmSeen(int id, const VideoRewardGeneratedId& film) {
    // Kept as three words, the level, def_id and generated_def_id, such as "3 12 abc". The id must
    // be in play, since at() throws otherwise.
    PersistentStorageService::instance().setString(getFilmSetting(id), std::to_string(_achievements.at(id).getLevel()) +
                                                                           " " + std::to_string(film.def_id) + " " +
                                                                           film.generated_def_id);
}

std::optional<VideoRewardGeneratedId> AchievementManager::getFilm(int id) const {
    std::vector<std::string> film = split(PersistentStorageService::instance().getString(getFilmSetting(id)), " ");
    // A film seen for another level doesn't count, and neither does an empty or incomplete entry.
    if (film.size() != 3 || film[0] != std::to_string(_achievements.at(id).getLevel())) return std::nullopt;
    return VideoRewardGeneratedId{parseInt(film[1]).value_or(0), film[2]};
}

void AchievementManager::confirm(int id, const std::map<int, int>& afterClaimUsables) {
    AchievementDef* achievement = getAchievement(id);
    // A claim for an unknown achievement, or one where no reward waits, does nothing.
    if (!achievement || achievement->isConfirmed()) return;
    achievement->setConfirm(true);
    // The film is read before the entry is cleared and before levelUp, since getFilm compares it
    // with the current level. Without a film, 0 and "0" are sent.
    VideoRewardGeneratedId film = getFilm(id).value_or(VideoRewardGeneratedId{0, "0"});
    PersistentStorageService::instance().setString(getFilmSetting(id), ""); // an event's begin anew
    // The claimed level and its full progress are reported, so this has to come before levelUp
    // changes both.
    _dataManager->confirmAchievement(id, achievement->getLevel(), achievement->getProgress(), film.def_id,
                                     film.generated_def_id, afterClaimUsables);
    achievement->levelUp();
    // the next one is reached too
    if (!achievement->isCompleted() && achievement->getProgress() >= achievement->getMaxProgress())
        achievement->setConfirm(false);
    // Listeners are told last and find the next level in place. If that one waits too,
    // onAchievementLevelUp isn't sent for it.
    onAchievementConfirmed.dispatch(id);
    CampGuest::onChanged.dispatch();
}

/// While he learns, somebody else leads him: then only the museum's own sign tells of it.
static const BottomMenu::Guest trophies([](BottomMenu& menu, Core* core) {
    // The sign appears when a level starts to wait, not for one that was waiting at the start. The
    // guest has no object of its own, so an empty Ref is returned.
    core->getAchievementManager()->onAchievementLevelUp.add(bind(&menu, [&menu, core] {
        if (core->isTutorialFinished()) menu.showNotif("ico_trophy", LocalizationManager::trans("HUD003"));
    }));
    return Ref<Object>();
});
