#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/backend/Figures.h"
#include "game/backend/loaders/IObjectLoader.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ArtifactsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ExtrasLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MurroSkinsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/PassiveExtensionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TabletsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include <map>

namespace {

constexpr const char *NAME = "LoadersManager.getObjectNameLoc", *ASSET = "LoadersManager.getObjectMobileAsset";
constexpr int COIN = 1, EXPERIENCE = 1, STAMINA = 2;

/// Names and icons that stand for a whole kind.
struct Fixed {
    const char *name, *asset;
};
const std::map<std::string, Fixed>& fixed() {
    static const std::map<std::string, Fixed> kinds = {
        {ItemType::CARAVAN, {"", "caravan_objective_clip"}},
        {ItemType::EVENTPASS_XP, {"GUI3165", "loot_event_pass_xp_drop_1"}},
        {ItemType::ENERGY_REGEN_INCREASE, {"GUI3760", "ico_tower_energy_regen"}},
        {ItemType::ENERGY_CAPACITY_INCREASE, {"GUI3759", "ico_tower_energy_capacity"}},
        {ItemType::TEAM_CHEST_MAP_TOKEN, {"GUI3581", nullptr}},
        {ItemType::DAILY_REWARD_TOKEN, {"GUI3589", nullptr}},
        {ItemType::DECORATION, {"", ""}},
        {ItemType::ROPE, {"", ""}},
        {ItemType::CAMP_SKIN, {"", ""}},
        {ItemType::CHEST_LOOT, {"", ""}},
    };
    return kinds;
}

struct AddonBuilding {
    const char *name, *asset;
};
const AddonBuilding* addonBuilding(int id) {
    static const AddonBuilding caravan{"ABNA001", "reward_caravan"}, foundry{"ABNA002", "reward_metalurg"},
        kitchen{"ABNA009", "reward_kitchen"};
    return id == 3 ? &caravan : id == 4 ? &foundry : id == 11 ? &kitchen : nullptr;
}

std::string unknownId(int id, const std::string& type) {
    return "Unknown id " + formatNumber(id) + " for type " + type;
}

std::string unsupported(int id, const std::string& type) {
    MurroError::warning(ASSET, "Unsupported/unknown loot type " + type + " id: " + formatNumber(id));
    return "";
}

} // namespace

/// The table of a kind; null for kinds without one.
IObjectLoader* LoadersManager::getObjectLoader(const std::string& type) const {
    if (type == ItemType::MATERIAL) return getMaterialsLoader();
    if (type == ItemType::USABLE) return getUsablesLoader();
    if (type == ItemType::BUILDING) return getBuildingsLoader();
    if (type == ItemType::TOKEN) return getTokensLoader();
    if (type == ItemType::TABLET) return getTabletsLoader();
    if (type == ItemType::ARTIFACT) return getArtifactLoader();
    if (type == ItemType::EXTENSION || type == ItemType::EXTRA) return getExtrasLoader();
    if (type == ItemType::PASSIVE_EFFECT_EXTENSION) return getPassiveExtensionsLoader();
    if (type == ItemType::MURRO_SKIN) return getMurroSkinsLoader();
    return nullptr;
}

std::string LoadersManager::getObjectNameLoc(int id, const std::string& type, const std::string& msg) {
    if (IObjectLoader* table = getObjectLoader(type)) return table->getNameLoc(id);
    if (type == ItemType::ADDON_BUILDING) {
        if (const AddonBuilding* building = addonBuilding(id)) return building->name;
        MurroError::warning(NAME, unknownId(id, type));
        return addonBuilding(3)->name;
    }
    if (type == ItemType::SYSTEM) return id == 0 || id == 2 ? "GUI0065" : id == 1 ? "GUI0064" : "";
    if (type == ItemType::ENERGY) return id == 0 ? "GUI0065" : id == 1 ? "GUI3741" : "";
    if (auto found = fixed().find(type); found != fixed().end()) return found->second.name;
    if (type == ItemType::BUILDING_REGE) MurroError::error(NAME, "getObject() ItemType.BUILDING_REGE");
    else if (type == ItemType::BUILDING_STORAGE) MurroError::error(NAME, "getObject() ItemType.BUILDING_STORAGE");
    else if (type == ItemType::EQUIP) MurroError::error(NAME, "Equipment not implemented! " + msg);
    else MurroError::error(NAME, "Invalid loot type " + type);
    return "";
}

static bool isSpeedup(IObjectLoader* usables, int id) { return usables && usables->getAction(id) == "speedup_ctrl"; }

std::string LoadersManager::getObjectNameLoc2(int id, const std::string& type) {
    std::string name = getObjectNameLoc(id, type);
    bool isFood = type == ItemType::USABLE && !isSpeedup(getObjectLoader(type), id); // tea saves time
    return type == ItemType::MURRO_SKIN ? "GUI3192" : isFood ? "QINA757" : type == ItemType::BUILDING ? "MOB002" : name;
}

std::string LoadersManager::getObjectMobileAsset(int id, const std::string& type, const std::string& msg, int) {
    std::string asset;
    if (IObjectLoader* table = getObjectLoader(type)) {
        asset = table->getMobileAsset(id);
        if (!asset.empty() && type == ItemType::MATERIAL && id == COIN) asset += "_webgl";
    } else if (type == ItemType::ADDON_BUILDING) {
        if (const AddonBuilding* building = addonBuilding(id)) return building->asset;
        MurroError::warning(ASSET, unknownId(id, type));
        return addonBuilding(3)->asset;
    } else if (type == ItemType::SYSTEM) asset = id == EXPERIENCE ? EXP_ASSET_ID : id == STAMINA ? ENERGY_ASSET_ID : "";
    else if (type == ItemType::ENERGY) asset = id == 0 ? ENERGY_ASSET_ID : id == 1 ? "loot_tower_energy" : "";
    else if (type == ItemType::BUILDING_REGE) return "hud_regen";
    else if (type == ItemType::BUILDING_STORAGE) return "hud_storage";
    else if (type == ItemType::EQUIP) MurroError::error(ASSET, "Equipment not implemented! " + msg);
    else if (auto found = fixed().find(type); found != fixed().end() && found->second.asset)
        asset = found->second.asset;
    else {
        MurroError::error(ASSET, "Invalid loot type " + type);
        return "";
    }
    return asset.empty() ? unsupported(id, type) : asset;
}

std::string LoadersManager::getObjectMobileAssetSmall(int id, const std::string& type) {
    std::string asset = getObjectMobileAsset(id, type);
    bool hasSmall = (type == ItemType::SYSTEM && (id == EXPERIENCE || id == STAMINA)) ||
                    (type == ItemType::ENERGY && !asset.empty());
    return hasSmall ? asset + "_small" : asset;
}

std::string LoadersManager::getObjectValue(int id, const std::string& type) {
    IObjectLoader* table = getObjectLoader(type);
    if (!table) return "";
    if (type == ItemType::BUILDING) {
        int regeneration = table->getStaminaReg(id);
        return formatThousands(regeneration < 1 ? table->getMaxStamina(id) : regeneration);
    }
    if (type != ItemType::USABLE) return "";
    int value = table->getValue(id);
    return isSpeedup(table, id) ? LanguageFormat::hours(value) : formatThousands(value);
}

std::string LoadersManager::getObjectStringAmount(int id, const std::string& type, int amount) {
    std::string text = formatThousands(amount);
    if (type == ItemType::BUILDING) return (amount >= 2 ? formatNumber(amount) + "x " : "") + getObjectValue(id, type);
    if (type == ItemType::ENERGY_CAPACITY_INCREASE) return "+" + text;
    if (type == ItemType::ENERGY_REGEN_INCREASE) return "+" + text + LocalizationManager::trans("GUI3859");
    if (type != ItemType::USABLE) return text;
    std::string value = getObjectValue(id, type);
    return isSpeedup(getObjectLoader(type), id) && amount < 2 ? value : formatNumber(amount) + "x " + value;
}

int LoadersManager::getObjectBadgeMark(int id, const std::string& type, const std::string&) {
    IObjectLoader* table = type == ItemType::BUILDING || type == ItemType::USABLE ? getObjectLoader(type) : nullptr;
    return table ? table->getBadgeMark(id) : 0;
}
