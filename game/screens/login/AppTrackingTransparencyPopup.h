#pragma once
#include "game/screens/AbstractPopup.h"

/// The game's own question before the system asks whether it may track the player. Its data: "callbackConfirm" and
/// "callbackCancel".
class AppTrackingTransparencyPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override {
        return "assets/popups/apptracking_transparency_popup_prototype.xml";
    }
    void show_protected() override;
    void onClose() override { answer("callbackCancel"); } // a video waits for the answer

private:
    void answer(const char* callback);
};
