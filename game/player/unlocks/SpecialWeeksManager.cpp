#include "game/player/unlocks/SpecialWeeksManager.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Config.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/csv_loaders/SpecialWeeksLoaderCSV.h"
#include <algorithm>

namespace {

/// The table has its own word for one of the platforms.
std::string getPlatformWord() { return Config::isPlatform(Config::PLATFORM_APPLE) ? "apple" : Config::PLATFORM; }

} // namespace

// A week

const std::vector<int>& SpecialWeeksInstance::getInfoArr() const {
    if (info_arr) return *info_arr;
    info_arr.emplace();
    if (!info.empty())
        for (const std::string& piece : split(info, ",")) info_arr->push_back(parseInt(piece).value_or(-1));
    return *info_arr;
}

/// Three packs in a row; the dearer the country, the later they begin.
std::vector<int> SpecialWeeksInstance::getInfoByPriceCategory(int p_priceCategory) const {
    size_t band = p_priceCategory >= 0 && p_priceCategory <= 20    ? 0
                  : p_priceCategory >= 21 && p_priceCategory <= 99 ? 1
                                                                   : 2;
    const std::vector<int>& all = getInfoArr();
    return {all.begin() + long(std::min(band, all.size())), all.begin() + long(std::min(band + 3, all.size()))};
}

bool SpecialWeeksInstance::HasSaleOnGemPack(int p_packId, int p_priceCategory) const {
    return contains(getInfoByPriceCategory(p_priceCategory), p_packId);
}

// All weeks

void SpecialWeeksManager::init(SpecialWeeksLoaderCSV& table) {
    int now = ServerTime::now();
    for (int id : table.getKeys()) {
        std::string platform = table.getPlatform(id);
        if (platform != "all" && platform.find(getPlatformWord()) == std::string::npos) continue;
        SpecialWeeksInstance week;
        week.id = id;
        week.type = table.getType(id);
        week.info = table.getInfo(id);
        week.time_start = table.getStart(id);
        week.time_finish = table.getFinish(id);
        week.priority = table.getPriority(id);
        week.coefficient = table.getCoefficient(id);
        (week.time_start > now    ? _comingInstances
         : week.time_finish < now ? _pastInstances
                                  : _instances)
            .push_back(week);
    }
}

std::vector<SpecialWeeks::Week> SpecialWeeksManager::getWeeks(const std::string& type) const {
    std::vector<Week> found;
    for (const auto* list : {&_instances, &_pastInstances})
        for (const SpecialWeeksInstance& week : *list)
            if (week.type == type)
                found.push_back({double(week.time_start), double(week.time_finish), week.coefficient});
    return found;
}

int SpecialWeeksManager::getMaterialSeller() const {
    const SpecialWeeksInstance* week = getSpecialWeekMaterialSeller();
    return week && !week->getInfoArr().empty() ? week->getInfoArr().front() : 0;
}

void SpecialWeeksManager::update() {
    double now = ServerTime::getTimestamp();
    auto move = [](std::vector<SpecialWeeksInstance>& from, std::vector<SpecialWeeksInstance>& to, const auto& isDue) {
        auto due = std::stable_partition(from.begin(), from.end(), [&](const auto& week) { return !isDue(week); });
        bool isAny = due != from.end();
        to.insert(to.end(), due, from.end());
        from.erase(due, from.end());
        return isAny;
    };
    bool haveBegun = move(_comingInstances, _instances, [now](const auto& week) { return week.time_start <= now; });
    bool haveEnded = move(_instances, _pastInstances, [now](const auto& week) { return week.time_finish < now; });
    if (haveBegun || haveEnded) onWeeksChanged.dispatch();
}

const SpecialWeeksInstance* SpecialWeeksManager::getSpecialWeekInstance(const std::string& p_type) const {
    auto week = std::find_if(_instances.begin(), _instances.end(),
                             [&](const SpecialWeeksInstance& each) { return each.type == p_type; });
    return week == _instances.end() ? nullptr : &*week;
}

std::vector<const SpecialWeeksInstance*> SpecialWeeksManager::getMysteryBox() const {
    std::vector<const SpecialWeeksInstance*> found;
    for (const SpecialWeeksInstance& week : _instances)
        if (week.type == SPECIAL_WEEK_MYSTERY_BOX) found.push_back(&week);
    return found;
}

bool SpecialWeeksManager::isActive(int p_id) const {
    return std::any_of(_instances.begin(), _instances.end(),
                       [p_id](const SpecialWeeksInstance& week) { return week.id == p_id; });
}

bool SpecialWeeksManager::lists(const char* type, int id) const {
    return std::any_of(_instances.begin(), _instances.end(), [=](const SpecialWeeksInstance& week) {
        return week.type == type && contains(week.getInfoArr(), id);
    });
}

bool SpecialWeeksManager::isSpecialWeekDoubleUsableSo(int p_offer_id) const {
    return lists(SPECIAL_WEEK_DOUBLE_USABLE_SO, p_offer_id);
}
bool SpecialWeeksManager::isSpecialWeekOfferDiscountSo(int p_offer_id) const {
    return lists(SPECIAL_WEEK_DISCOUNT_SO, p_offer_id);
}

std::string SpecialWeeksManager::getCampParticleEffect() const {
    const SpecialWeeksInstance* week = getSpecialWeekInstance(SPECIAL_WEEK_CAMP_PARTICLE_EFFECT);
    return week ? week->info : "";
}

int SpecialWeeksManager::getPostcardId() const {
    const SpecialWeeksInstance* week = getSpecialWeekInstance(SPECIAL_WEEK_POSTCARDS);
    return week && !week->getInfoArr().empty() ? week->getInfoArr().front() : 0;
}

int SpecialWeeksManager::getPostcardsFinishTime() const {
    const SpecialWeeksInstance* week = getSpecialWeekInstance(SPECIAL_WEEK_POSTCARDS);
    return week ? week->time_finish : 0;
}

int SpecialWeeksManager::getDoubleDropFinishTime() const {
    const SpecialWeeksInstance* week = getSpecialWeekInstance(SPECIAL_WEEK_REFRESH_DROP);
    return week ? week->time_finish : 0;
}

const SpecialWeeksInstance* SpecialWeeksManager::getSpecialWeekInstanceAtTime(const std::string& p_type,
                                                                              double p_time) const {
    for (const auto* list : {&_instances, &_pastInstances})
        for (const SpecialWeeksInstance& week : *list)
            if (week.type == p_type && week.time_start <= p_time && p_time <= week.time_finish) return &week;
    return nullptr;
}

void SpecialWeeksManager::dispose_protected() {
    _comingInstances.clear();
    _instances.clear();
    _pastInstances.clear();
    GameManagerInstance::dispose_protected();
}
