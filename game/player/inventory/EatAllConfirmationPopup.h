#pragma once
#include "game/screens/AbstractPopup.h"

/// Asks before all of one food is eaten at once. Its data: "usable_id", and "callback" for a yes.
class EatAllConfirmationPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/eat_all_confirmation_popup_prototype.xml"; }
    void show_protected() override;

private:
    void buttonOkUp_handler();
};
