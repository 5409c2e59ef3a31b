#pragma once
#include "game/screens/AbstractPopup.h"

/// Shows testers which steps and hints of the tutorial are on, while they play. Its data: "callback", for its end.
class TutorialDevPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void okMouseUp_handler(const GMouseInput& input);

protected:
    void onClose() override;
    std::string getViewResourceId() const override { return "assets/popups/tutorial_dev_popup_prototype.xml"; }
    void show_protected() override;

private:
    void refresh();
};
