#pragma once
#include "game/screens/AbstractPopup.h"

/// Asks whether the player has fun. One who does is led to the store's ratings and gets gems; the other finds help.
/// Data: "state", to begin at another one.
class SurveyPopup : public AbstractPopup {
public:
    static constexpr int START = 1, RATE = 2, REWARD = 3, NORATE = 4, GEM_REWARD = 50;
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/survey_popup_prototype.xml"; }
    void show_protected() override;
    void onClose() override { leave("close"); }

private:
    void refresh(int state);
    void reportOnce(const char* action);
    void leave(const char* action); // he may be asked again some other day
    void rewardMouseUp_handler();
    int _state = 0;
    WeakRef<Debt> _debt; // from the moment when he has rated
    bool _dwhDataSent = false;
};
