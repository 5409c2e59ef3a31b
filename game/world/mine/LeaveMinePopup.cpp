/*
 * Leaves the mine once the player confirms, or shows the camp if no mine is on the screen.
 */
#include "game/world/mine/LeaveMinePopup.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/screens/ScreenManager.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"

static const Register<LeaveMinePopup, AbstractPopup> registeredLeave("LeaveMinePopup");

void LeaveMinePopup::onConfirmButton_handler() {
    // Set before the base handler, because hide() reads it and would otherwise make the mine take
    // taps again.
    _confirmed = true;
    // Held here so that the core can still be used should the base handler close the popup.
    Ref<Core> core = _core.get();
    YesNoPopup::onConfirmButton_handler();
    if (MineScreen* mine = dynamic_cast<MineScreen*>(core->getScreenManager()->getActiveScreenComponent()))
        mine->exitMine();
    else core->showScreen("campUpperScreen", Dynamic::object());
}

void LeaveMinePopup::hide() {
    // Read before the base class hides the popup, so it doesn't depend on the data outliving that.
    MineRenderer* renderer = _data["mineRenderer"].to<MineRenderer>();
    YesNoPopup::hide();
    if (renderer && !_confirmed) renderer->setInteractable(true);
}
