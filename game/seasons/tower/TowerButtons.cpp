#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/managers/GameManagers.h"
#include "game/player/hud/BottomMenu.h"
#include "game/screens/ScreenManager.h"
#include "game/seasons/passes/EventPassManager.h"
#include "game/seasons/tower/TowerEventManager.h"
#include "game/seasons/tower/TowerScreenBehaviour.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"

namespace {

/// On the tower's floors the lower edge leads to the tower and to its pass; that button tells how far the pass is.
class TowerButtons : public Object {
public:
    TowerButtons(BottomMenu& menu, Core* core) : _core(core), _bar(menu.getElement()) {
        core->getScreenManager()->onScreenChanged.add(bind(this, &TowerButtons::refresh));
        core->getGameManagers()->getEventPassManager()->onProgressChanged.add(bind(this, &TowerButtons::refresh));
        menu.addWay(BottomMenu::TOWER, {.go = [](Core* core) { return open(core, TowerScreenBehaviour::TOWER_TAB); }});
        menu.addWay(BottomMenu::TOWERPASS,
                    {.go = [](Core* core) { return open(core, TowerScreenBehaviour::TOWERPASS_TAB); }});
    }

private:
    static bool open(Core* core, int tab) {
        auto* mine = dynamic_cast<MineScreen*>(core->getScreenManager()->getActiveScreenComponent());
        if (!mine || mine->getMineRenderer()->isInteractable()) TowerScreenBehaviour::open(tab);
        return true;
    }

    void refresh() {
        GameManagers& managers = *_core->getGameManagers();
        PassInstance* pass =
            managers.getEventPassManager()->getPassById(managers.getTowerEventManager()->getEventPassId());
        if (!pass) return;
        int rewards = pass->getNumberOfUnclaimedRewards();
        get("towerPassNotification")->setVisible(rewards > 0);
        get("towerPassNotificationTxt")->setModel(rewards);
        constexpr int RIM = 12, SHORTEST = 30; // a shorter bar would be a dot
        double room = get("eventPassXpBar_bg")->getPreferredWidth() - RIM, width = room * pass->getRewardProgress();
        get("eventPassXpBar")->setPreferredWidth(roundHalfUp(width));
        get("eventPassXpBar")->setVisible(width > SHORTEST);
        get("eventPassXpText")->setModel(pass->getWayToReward().getText());
    }

    GUIElement* get(const char* name) const { return _bar->getChildByName(name, true); }

    WeakRef<Core> _core;
    WeakRef<GUIElement> _bar;
};

const BottomMenu::Guest buttons([](BottomMenu& menu, Core* core) {
    return Ref<Object>(make<TowerButtons>(menu, core));
});

} // namespace
