#pragma once
#include "game/screens/popups/YesNoPopup.h"

/// Asks whether to spend so many gems, see `Core::checkGemsConfirmation`.
class ConfirmGemsSpentPopup : public YesNoPopup {
public:
    static constexpr int GEMS = 2;                         // the material's id
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/confirm_gem_spent_popup_prototype.xml"; }
    void show_protected() override;
    void onConfirmButton_handler() override { answer("callback"); }
    void onCancelButton_handler() override { answer("cancelCallback"); }
    void backMouseUp_handler(const GMouseInput&) override { answer("cancelCallback"); }
    void handleSystemBackButton() override { answer("cancelCallback"); }

private:
    void answer(const char* callback);
};
