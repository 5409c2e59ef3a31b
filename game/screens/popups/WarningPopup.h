#pragma once
#include "game/screens/AbstractPopup.h"

/// Tells one thing and waits for OK. Its data: "text", and "callback", which is called however it was closed.
class WarningPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    void okMouseUp_handler(const GMouseInput& input);

protected:
    std::string getViewResourceId() const override { return "assets/popups/warning_popup_prototype.xml"; }
    void show_protected() override;
};
