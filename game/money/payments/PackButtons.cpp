// The buttons that lead to packs: those that share an icon share a button, and a page of the popup each.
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

constexpr const char* ICONS[] = {"icon_pack", "icon_pack_2", "icon_pack_3"};

IPackManager::Packs packsOf(Core& core, int group) {
    if (!core.getPackManager()) return {};
    const std::map<std::string, IPackManager::Packs>& all = core.getPackManager()->getPacksMap();
    auto found = all.find(ICONS[group]);
    IPackManager::Packs packs = found != all.end() ? found->second : IPackManager::Packs();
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

/// The first pack that he ever gets may come while he is elsewhere: then the way to it moves, and later the way back.
class FirstPackSign : public Object {
public:
    FirstPackSign(BottomMenu& menu, Core* core) : _menu(&menu), _core(core) {
        constexpr double AFTER_START = 6;                  // seconds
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
