/*
 * Declares a scene that is at once the controller of its screen and the source of event pass
 * answers. It holds on to what its constructor builds, so that the handlers can use it and
 * onDispose can release it.
 */
#pragma once
#include "engine/node/GNode.h"
#include "game/screens/rewards/EventPassXp.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "gui/components/GUITooltip.h"
#include "gui/scroll/SlideController.h"
#include "host/wrapper/UiObject.h"

class GMouseInput;
class GUI;
class LoadersManager;
class ScreenAssetWrapper;

/// All kinds of reward tiles, a tooltip, a row of cards to drag, the hand that shows where to tap, and a fly-out.
class RewardsScene : public Object, public EventPassXp {
public:
    RewardsScene();
    // These three answer yes whatever id is asked for, so no event has to be running.
    bool isXPEventPassActive() const override { return true; }
    bool isActivePassAndCorrectXPEvent(int) const override { return true; }
    bool allowEventpassXPRewardsByEventId(int) const override { return true; }
    void double_handler(const GMouseInput& input);
    void cards_handler(const GMouseInput& input);

protected:
    void onDispose() override;

private:
    void addTiles(GUIElement& holder);
    void addOldTiles(GUIElement& holder);
    void addTemplateTiles(GUIElement& holder);
    void addCards(GUIElement& holder);
    Ref<GNode> _node;
    Ref<LoadersManager> _loaders;
    Ref<ScreenAssetWrapper> _assets;
    Ref<GUIElement> _screen;
    // The tiles from addTiles; those of the other two methods aren't in here.
    std::vector<Ref<PopupRewardItemElement>> _rewards;
    Ref<GUITooltip> _tooltip;
    Ref<SlideController> _cards;
    Ref<UiObject> _list;
};
