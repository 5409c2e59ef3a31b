#pragma once
#include "game/screens/AbstractPopup.h"

/// Base of all questions that are answered by yes or no; by itself it asks whether to leave, and closes. A question of
/// one's own sets its texts after the base's `show_protected`, and does its work around the base's handlers.
class YesNoPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/yes_no_popup_prototype.xml"; }
    void show_protected() override;
    virtual void onConfirmButton_handler();
    virtual void onCancelButton_handler();
};
