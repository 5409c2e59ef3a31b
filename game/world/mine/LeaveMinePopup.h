#pragma once
#include "game/screens/popups/YesNoPopup.h"

/// Asks before the hero leaves the mine. The data "mineRenderer" takes taps again if he stays.
class LeaveMinePopup : public YesNoPopup {
public:
    void hide() override;

protected:
    void onConfirmButton_handler() override;

private:
    bool _confirmed = false;
};
