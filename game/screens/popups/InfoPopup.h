#pragma once
#include "game/screens/AbstractPopup.h"

/// What an InfoPopup shows; the text may have colours.
struct InfoPopupData {
    std::string title, text;
    bool smallerPopup = false;
};

/// Explains something: a title, a text and a button. Its data is an InfoPopupData.
class InfoPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/info_popup_prototype.xml"; }
    void show_protected() override;

private:
    InfoPopupData _info;
};
