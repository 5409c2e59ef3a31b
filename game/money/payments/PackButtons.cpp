// The buttons that lead to packs: those that share an icon share a button, and a page of the popup each.
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/money/payments/IPackManager.h"
#include "game/player/hud/HudButton.h"
#include "game/screens/PopupManager.h"
#include <algorithm>

namespace {

constexpr const char* ICONS[] = {"icon_pack", "icon_pack_2", "icon_pack_3"};

IPackManager::Packs packsOf(Core& core, int group) {
    if (!core.getPackManager()) return {};
    const std::map<std::string, IPackManager::Packs>& all = core.getPackManager()->getPacksMap();
    auto found = all.find(ICONS[group]);
    return found != all.end() ? found->second : IPackManager::Packs();
}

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

template<int group> HudButton describe(const char* name) {
    return {
        .name = name,
        .icon = ICONS[group],
        .isShown =
            [](Core& core) {
                IPackManager::Packs packs = packsOf(core, group);
                return core.getActiveScreen() == ScreenType::CAMP_UPPER && getLowestRemainingTime(packs) > 0 &&
                       !hasMaxBought(core, packs);
            },
        .open = [](Core& core) { core.getPopupManager()->showPackPopup(PackDef::toDynamic(packsOf(core, group)), {}); },
        .getText =
            [](Core& core) { return LocalizationManager::formatTime(getLowestRemainingTime(packsOf(core, group))); }};
}

const HudButton::Register first(describe<0>("packButton")), second(describe<1>("packButton2")),
    third(describe<2>("packButton3"));

} // namespace
