#pragma once
#include "game/screens/AbstractPopup.h"

/// Asks whether to leave the game. In the game the server hears of it first, so that nothing is lost.
class ExitGamePopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/exit_game_popup_prototype.xml"; }
    void show_protected() override;

private:
    void onConfirmButton_handler();
    void showLoading(); // turns the icon while the server is asked
    void exitGame();
    bool _leaving = false;
};
