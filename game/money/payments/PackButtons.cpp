// The buttons that lead to packs: those that share an icon share a button, and a page of the popup each.
#include "base/Lists.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/money/payments/IPackManager.h"
#include "game/money/payments/PacksSystemPopup.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/HudButton.h"
#include "game/screens/PopupManager.h"
#include <algorithm>

namespace {

constexpr std::string_view EMBEDDED_PACK_ICONS[] = {"icon_pack", "icon_pack_2", "icon_pack_3"}; // others are fetched

/// Those of one icon: the map's n-th.
IPackManager::Packs packsOf(Core& core, int group) {
    const std::map<std::string, IPackManager::Packs>& all = core.getPackManager()->getPacksMap();
    if (group >= int(all.size())) return {};
    IPackManager::Packs packs = std::next(all.begin(), group)->second;
    std::erase_if(packs, [](const PackDef& pack) { return pack.getRemainingTime() <= 0; }); // over while he was away
    return packs;
}

int getLowestRemainingTime(const IPackManager::Packs& packs) {
    int lowest = packs.empty() ? 0 : packs.front().getRemainingTime();
    for (const PackDef& pack : packs) lowest = std::min(lowest, pack.getRemainingTime());
    return lowest;
}

bool hasMaxBought(Core& core, const IPackManager::Packs& packs) {
    return std::all_of(packs.begin(), packs.end(),
                       [&](const PackDef& pack) { return core.getPackManager()->isMaxBought(pack.id); });
}

std::vector<HudButton::Entry> getGroups(Core& core) {
    std::vector<HudButton::Entry> groups;
    int group = 0;
    for (const auto& [icon, all] : core.getPackManager()->getPacksMap()) {
        IPackManager::Packs packs = packsOf(core, group);
        if (int left = getLowestRemainingTime(packs); left > 0 && !hasMaxBought(core, packs))
            groups.push_back({group, contains(EMBEDDED_PACK_ICONS, icon) ? icon : "graphics/gui/packs/icons/" + icon,
                              LocalizationManager::formatTime(left)});
        ++group;
    }
    return groups;
}

const HudButton::Register packs(
    {.name = "packButton",
     .isShown = [](Core& core) { return core.getActiveScreen() == ScreenType::CAMP_UPPER && core.getPackManager(); },
     .getEntries = getGroups,
     .openEntry =
         [](Core& core, int group) {
             core.getPopupManager()->showPackPopup(PackDef::toDynamic(packsOf(core, group)), {});
         }});

/// The first pack that he ever gets may come while he is elsewhere: then the way to it moves, and later the way back.
class FirstPackSign : public Object {
public:
    FirstPackSign(BottomMenu& menu, Core* core) : _menu(&menu), _core(core) {
        constexpr double AFTER_START = 6; // seconds
        GTween::delay(AFTER_START, bind(this, [this] {
                          IPackManager* packs = _core ? _core->getPackManager() : nullptr;
                          if (packs && packs->getViewedPackCount() == 0)
                              packs->onEvaluatePack().add(
                                  bind(this, [this](const IPackManager::Packs&, PacksLoaderCSV*) { show(); }), true);
                      }));
    }

private:
    void show() {
        if (!_menu || _core->getActiveScreen() == ScreenType::CAMP_UPPER) return;
        _menu->animateButton(BottomMenu::CAMP, true);
        PacksSystemPopup::showsWayToMine = true;
    }
    WeakRef<BottomMenu> _menu;
    WeakRef<Core> _core;
};

const BottomMenu::Guest firstPack([](BottomMenu& menu, Core* core) {
    return Ref<Object>(make<FirstPackSign>(menu, core));
});

} // namespace
