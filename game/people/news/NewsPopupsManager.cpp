#include "game/people/news/NewsPopupsManager.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/SystemUtil.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MailLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/NewsPopupForcedLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/NewsPopupsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/people/news/NewsPopup.h"
#include "game/player/hud/HudButton.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/Greeting.h"
#include "game/screens/PopupManager.h"
#include "game/screens/rewards/EventPassXp.h"
#include "game/screens/templates/HostPopup.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/tutorial/TutorialManager.h"
#include <algorithm>
#include <cmath>
#include <random>

static const HudButton::Register button(
    {.name = "newsButton",
     .icon = "ico_mail",
     .isShown =
         [](Core& core) {
             return core.getActiveScreen() == ScreenType::CAMP_UPPER &&
                    core.getGameManagers()->getNewsPopupsManager()->hasAnyMail();
         },
     .open = [](Core& core) { core.getPopupManager()->showDialogByPopupId(Popups::NewsBoxPopup); },
     .getBadge =
         [](Core& core) { return core.getGameManagers()->getNewsPopupsManager()->numberOfUnreadOrUnclaimedMails(); }});

static constexpr double FORCED_DELAY = 0.1;
static constexpr const char* OTHER_GAME = "tessaly";

void NewsPopupsManager::readProfile(const Dynamic& profile) {
    _isPromotionOpen = readInt(profile["tessaly_promo_reward_gems"]) == 1;
}

void NewsPopupsManager::init(Core* core) {
    _core = core;
    evaluatePlatform();
    parseNewsPopup();
    parseNewsPopupForced();
    parseMails();
    core->getInventoryManager()->onNewLevelFinish.add(bind(this, [this](const std::vector<int>& levels) {
        for (int level : levels) triggerForcedNewsPopup(LEVEL_UP, level);
    }));
}

void NewsPopupsManager::evaluatePlatform() {
    _myPlatform = Config::isPlatform(Config::PLATFORM_GOOGLE)  ? "android"
                  : Config::isPlatform(Config::PLATFORM_APPLE) ? "ios"
                                                               : Config::PLATFORM;
}

static bool isForPlatform(const std::string& platforms, const std::string& mine) {
    return platforms == "all" || (!platforms.empty() && contains(platforms, mine));
}

// News that open by themselves

/// One of those that fit, each with its own chance. Within an hour it is the same again.
void NewsPopupsManager::parseNewsPopup() {
    NewsPopupsLoaderCSV& table = *_core->getLoadersManager()->getNewsPopupsLoader();
    std::vector<std::pair<int, int>> upTo; // the sum of chances so far, and whose it is
    int total = 0;
    for (int id : table.getKeys())
        if (isEligible(table, id)) upTo.emplace_back(total += table.getProbability(id), id);
    _activeNewsPopupsID = upTo.empty() ? -1 : 0;
    std::mt19937 random{unsigned(ServerTime::now() / 3600)};
    int drawn = int(std::floor(std::uniform_real_distribution<double>(0, 1)(random) * total));
    for (const auto& [limit, id] : upTo) {
        if (drawn >= limit) continue;
        _activeNewsPopupsID = id;
        break;
    }
}

bool NewsPopupsManager::isEligible(NewsPopupsLoaderCSV& table, int id) const {
    int now = ServerTime::now();
    if (now < table.getStart(id) || now > table.getEnd(id) || !isForPlatform(table.getPlatform(id), _myPlatform) ||
        table.getLevel(id) > _core->getInventoryManager()->getLevel())
        return false;
    if (table.getEvent(id) > 0 && !isEventEligible(table.getEvent(id), table.getRegionID(id))) return false;
    if (table.getSpecialWeek(id) > 0 &&
        !_core->getGameManagers()->getSpecialWeeksManager()->isActive(table.getSpecialWeek(id)))
        return false;
    QuestManager& quests = *_core->getQuestManager();
    for (int quest : table.getQuests(id))
        if (!quests.isQuestFinished(quest) && !quests.meetStartRequirements(quest)) return false;
    return isPromotionOpen(table, id);
}

/// Who has taken the promotion's gems isn't offered them again.
bool NewsPopupsManager::isPromotionOpen(NewsPopupsLoaderCSV& table, int id) const {
    return table.getButton(id) != OTHER_GAME || _isPromotionOpen;
}

bool NewsPopupsManager::takePromotion() { return std::exchange(_isPromotionOpen, false); }

bool NewsPopupsManager::isEventEligible(int event, int region) const {
    StoriesManager& stories = *_core->getStoriesManager();
    const StoryDef* story = stories.getStoryDef(event);
    if (!stories.isStoryActive(event) && !(story && story->waiting_for_start_quest)) return false;
    if (region < 1) return true;
    int segmented = stories.getSegmentedRegionId(event);
    return region == (segmented > 0 ? segmented : _core->getDataManager()->getLastRegion());
}

/// Whoever is greeted by an offer has enough to close: his letters wait behind their button.
static bool canGreet(Core& core) { return core.getActiveScreen() != ScreenType::TIERED_OFFER; }

/// Not while an event is taught: it has enough to tell.
static void checkNewsPopup(Core& core) {
    if (!core.getTutorialManager()->isTutorialEventActive())
        core.getGameManagers()->getNewsPopupsManager()->showActiveNewsPopup();
}

static const Greeting::Register news({.name = "news", .isDue = canGreet, .tell = checkNewsPopup});

void NewsPopupsManager::showActiveNewsPopup() {
    if (!showUnreadMail()) showNewsPopup(_activeNewsPopupsID);
}

void NewsPopupsManager::showNewsPopup(int news_def_id) {
    if (news_def_id < 1 || !_core || _core->isDisposed() || !_core->getPopupManager() || !_core->getLoadersManager())
        return;
    NewsPopupsLoaderCSV& table = *_core->getLoadersManager()->getNewsPopupsLoader();
    if (!isPromotionOpen(table, news_def_id)) return;
    Dynamic data = Dynamic::object(
        {{"news_popup_img", table.getMobileAsset(news_def_id)}, {"news_popup_txt", table.getDesc(news_def_id)}});
    std::string segmented = table.getSegmentedData(news_def_id);
    if (segmented.empty()) {
        data.set("news_link_name", table.getLinkName(news_def_id))
            .set("news_button", table.getButton(news_def_id))
            .set("news_link_target", table.getLinkTarget(news_def_id));
        data.set("news_close_button_loca", table.getCloseButtonLoca(news_def_id))
            .set("news_link_button_loca", table.getLinkButtonLoca(news_def_id));
        _core->getPopupManager()->showDialog<NewsPopup>(data);
        return;
    }
    std::vector<std::string> parts = split(segmented, ",");
    if (parts.size() < 3) return;
    Dynamic materials = Dynamic::array();
    for (size_t i = 2; i < parts.size(); ++i) materials.push(Dynamic(trim(parts[i])).toInt());
    data.set("news_popup_txt_materials", parts[0])
        .set("news_popup_txt_experience", parts[1])
        .set("news_popup_materials", materials);
    _core->getPopupManager()->showDialog<NewsSegmentedEventPopup>(data);
}

// News that come with a level

void NewsPopupsManager::parseNewsPopupForced() {
    NewsPopupForcedLoaderCSV& table = *_core->getLoadersManager()->getNewsPopupForcedLoader();
    NewsPopupsLoaderCSV& news = *_core->getLoadersManager()->getNewsPopupsLoader();
    int now = ServerTime::now(), level = _core->getInventoryManager()->getLevel();
    for (int id : table.getKeys()) {
        Forced forced{table.getStart(id),
                      table.getEnd(id),
                      table.getMinLevel(id),
                      table.getMaxLevel(id),
                      table.getOriginNewsPopupId(id),
                      table.getPlacement(id)};
        bool tooOld = forced.maxLevel >= 1 && forced.maxLevel < level;
        if (forced.end < now || tooOld || !isForPlatform(news.getPlatform(forced.newsId), _myPlatform)) continue;
        if (forced.placement != LEVEL_UP)
            MurroError::info("NewsPopupForcedPlacement.parsePlacementType - unknown type " + forced.placement);
        _activeNewsPopupForcedList.push_back(forced);
    }
}

void NewsPopupsManager::triggerForcedNewsPopup(const std::string& placement, int level) {
    if (level < 1) level = _core->getInventoryManager()->getLevel();
    int now = ServerTime::now();
    for (const Forced& forced : _activeNewsPopupForcedList) {
        bool isTriggering = forced.placement == placement && forced.start <= now && now <= forced.end &&
                            level >= forced.minLevel && (forced.maxLevel < 1 || level <= forced.maxLevel);
        if (isTriggering) GTween::delay(FORCED_DELAY, bind(this, [this, id = forced.newsId] { showNewsPopup(id); }));
    }
}

// Mails

void NewsPopupsManager::parseMails() {
    MailLoaderCSV& table = *_core->getLoadersManager()->getMailLoader();
    for (const Dynamic& record : readList(_core->getDataManager()->getMainXml()["mail"])) {
        Ref<NewsMessageData> mail = make<NewsMessageData>();
        mail->num_id = record["num_id"].isNull() ? "null" : record["num_id"].toText();
        mail->def_id = readInt(record["def_id"]);
        if (!table.exists(mail->def_id)) {
            MurroError::warning("NewsPopupsManager.parseMails", "unknown mail def_id " + formatNumber(mail->def_id));
            continue;
        }
        std::string platform = table.getPlatform(mail->def_id);
        if (platform != "all" && platform != "mobile" && !contains(platform, Config::PLATFORM)) continue;
        mail->created_at = record["created_at"].toDouble();
        mail->read_at = readInt(record["read_at"]);
        mail->expires_at = readInt(record["expires_at"]);
        mail->claimed = record["is_reward_claimed"].toBool();
        mail->important = table.isImportant(mail->def_id);
        for (const Dynamic& reward : readList(record["rewards"]))
            if (!readText(reward["type"]).empty())
                mail->rewards.push_back(
                    {readInt(reward["object_id"]), readText(reward["type"]), readInt(reward["amount"])});
        mail->rewardsFromDefinition = table.getRewards(mail->def_id);
        _mails.push_back(mail);
    }
    std::stable_sort(_mails.begin(), _mails.end(), [](const auto& a, const auto& b) {
        return a->created_at != b->created_at ? a->created_at > b->created_at : a->def_id > b->def_id;
    });
}

std::vector<NewsMessageData*> NewsPopupsManager::getUnExpiredMails() const {
    std::vector<NewsMessageData*> mails;
    for (const Ref<NewsMessageData>& mail : _mails)
        if (mail->expires_at == 0 || ServerTime::getTimestamp() < mail->expires_at) mails.push_back(mail);
    return mails;
}

int NewsPopupsManager::numberOfUnreadOrUnclaimedMails() const {
    std::vector<NewsMessageData*> mails = getUnExpiredMails();
    return int(std::count_if(mails.begin(), mails.end(),
                             [](const NewsMessageData* mail) { return mail->isNew() || mail->isReadyToClaim(); }));
}

/// An important one goes before others.
bool NewsPopupsManager::showUnreadMail() {
    NewsMessageData* chosen = nullptr;
    for (NewsMessageData* mail : getUnExpiredMails())
        if (mail->isNew() && (!chosen || (mail->important && !chosen->important))) chosen = mail;
    if (chosen)
        _core->getPopupManager()->showDialogByPopupId(
            Popups::NewsBoxPopup, Dynamic::object({{"MessageToOpen", Dynamic(chosen)}}), {.multiInstance = false});
    return chosen;
}

void NewsPopupsManager::readMail(NewsMessageData* mail) {
    if (!mail->isNew()) return;
    mail->read_at = ServerTime::now();
    onChangeMail.dispatch(mail->num_id);
    if (!SystemUtil::instance().isFakeLoginUsed()) _core->getDataManager()->newsReadMail(mail->num_id);
}

bool NewsPopupsManager::claimMail(NewsMessageData* mail) {
    if (std::exchange(mail->claimed, true)) return false;
    onChangeMail.dispatch(mail->num_id);
    int event = _core->getLoadersManager()->getMailLoader()->getEventId(mail->def_id);
    claimRewards(mail->rewards, event);
    claimRewards(mail->rewardsFromDefinition, event);
    if (!SystemUtil::instance().isFakeLoginUsed()) _core->getDataManager()->newsClaimRewards(mail->num_id);
    return true;
}

void NewsPopupsManager::claimRewards(const std::vector<ItemDef>& rewards, int eventId) {
    if (std::ranges::count(rewards, ItemType::EVENTPASS_XP, &ItemDef::type) && !EventPassXp::isCounted(eventId))
        MurroError::warning("NewsPopupsManager.ClaimRewards",
                            "eventpass is not active, event_id: " + formatNumber(eventId));
    _core->getInventoryManager()->collectReward("NewsPopupManager.ClaimRewards", rewards, eventId);
}

void NewsPopupsManager::dispose_protected() {
    _mails.clear();
    GameManagerInstance::dispose_protected();
}
