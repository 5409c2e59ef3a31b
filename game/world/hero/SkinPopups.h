#pragma once
#include "game/screens/AbstractPopup.h"
#include "game/world/hero/CharacterSpineAnimation.h"

/// Tells of a costume that the player has won, and offers to put it on. Data: "skin_id", and "gems" that he got in its
/// place when he had it already.
class NewMurroSkinPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/new_murro_skin_popup_prototype.xml"; }
    void show_protected() override;

private:
    void onConfirmButton_handler();
    int _skinId = 0;
    Ref<CharacterSpineAnimation> _hero;
};

/// Five diggers side by side. The game is still loading: their pictures come with the app.
class OnStartSkinSelectionPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/loading_new/skin_selection_popup_prototype.xml"; }
    void show_protected() override;
    bool canClose() const override { return false; } // the manager knows the way back

private:
    void selectSkin(int skinId);
    void moveConfirmButton(int skinId);
    void onConfirmButton_handler();
    int _currentlySelectedSkin = 0;
};

/// Asks once more, for the choice is for good.
class OnStartSkinSelectionConfirmPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override {
        return "assets/loading_new/skin_selection_confirmation_popup_prototype.xml";
    }
    void show_protected() override;

private:
    void confirmSelection();
};
