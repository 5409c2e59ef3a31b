// The buttons that lead to packs: those that share an icon share a button, and a page of the popup each.
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/money/payments/IPackManager.h"
#include "game/player/hud/HudButton.h"
#include "game/screens/PopupManager.h"
#include <algorithm>

namespace {

constexpr std::string_view EMBEDDED_PACK_ICONS[] = {"icon_pack", "icon_pack_2", "icon_pack_3"}; // others are fetched

int getLowestRemainingTime(const IPackManager::Packs& packs) {
    int lowest = packs.empty() ? 0 : packs.front().getRemainingTime();
    for (const PackDef& pack : packs)
        if (int left = pack.getRemainingTime(); left > 0) lowest = std::min(lowest, left);
    return lowest;
}

bool hasMaxBought(Core& core, const IPackManager::Packs& packs) {
    return std::all_of(packs.begin(), packs.end(),
                       [&](const PackDef& pack) { return core.getPackManager()->isMaxBought(pack.id); });
}

/// One for each icon, by its place among all packs.
std::vector<HudButton::Entry> getGroups(Core& core) {
    std::vector<HudButton::Entry> groups;
    int id = 0;
    for (const auto& [icon, packs] : core.getPackManager()->getPacksMap()) {
        bool isEmbedded = std::ranges::count(EMBEDDED_PACK_ICONS, icon);
        if (int left = getLowestRemainingTime(packs); left > 0 && !hasMaxBought(core, packs))
            groups.push_back(
                {id, isEmbedded ? icon : "graphics/gui/packs/icons/" + icon, LocalizationManager::formatTime(left)});
        ++id;
    }
    return groups;
}

void openGroup(Core& core, int id) {
    const std::map<std::string, IPackManager::Packs>& all = core.getPackManager()->getPacksMap();
    if (id < int(all.size()))
        core.getPopupManager()->showPackPopup(PackDef::toDynamic(std::next(all.begin(), id)->second), {});
}

const HudButton::Register packs(
    {.name = "packButton",
     .isShown = [](Core& core) { return core.getActiveScreen() == ScreenType::CAMP_UPPER && core.getPackManager(); },
     .getEntries = getGroups,
     .openEntry = openGroup});

} // namespace
