#pragma once
#include "game/backend/records/ItemDef.h"
#include "game/screens/AbstractPopup.h"

/// A message to this player alone, perhaps with a present. Data: "direct_message_def_id".
class DirectMessagesPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/direct_messages_popup_prototype.xml"; }
    void show_protected() override;
    bool canClose() const override { return false; } // it wants to be read

private:
    void onButtonOK();
    int _message_def_id = 0;
    ItemDef _item; // the present; no id: none
};

/// Invites the player to a survey on the web. Data: "direct_message_def_id".
class TakeSurveyPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/take_survey_popup_prototype.xml"; }
    void show_protected() override;

private:
    void onButtonOK();
    int _message_def_id = 0;
};
