#pragma once
#include "game/screens/AbstractPopup.h"

class RizavidSpine;

/// A piece of a statue was found, and falls into its place. Its data: "tablet_id", "def_id".
class RizavidPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/pantheon_prototype.xml"; }
    void show_protected() override;
    bool canClose() const override { return _isSeen; }

private:
    Ref<RizavidSpine> _spine;
    bool _isSeen = false;
};
