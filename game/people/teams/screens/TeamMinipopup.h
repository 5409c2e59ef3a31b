#pragma once
#include "game/screens/AbstractPopup.h"

/// The small popup of all team screens: a notice with one button, or a question with two. Its data:
///
/// - "headerText", "text", "noticeText" (a smaller line below), "yesText"
/// - "singleButton": a notice; "singleButtonHandler" is called when it is closed by its button
/// - "yesHandler", "noHandler": called with "parametersYes" and "parametersNo" if they are given
/// - "gemButton": "yesText" is a price in gems; "switchButtons": yes stands where no usually does, and is red
/// - "updateCallback": called each frame with the popup and the label of its text
class TeamMinipopup : public AbstractPopup {
public:
    void hide() override;

    // The usual ones; headers and notices are given by their keys
    static void showNotice(Core& core, const std::string& header, const std::string& text,
                           const Callback<>& closed = {});
    static void ask(Core& core, const std::string& header, const std::string& text, const Callback<>& yes,
                    const Dynamic& more = Dynamic::object());
    /// Tells how long the player has to wait, until the time is up.
    static void showWait(Core& core, const Callback<TeamMinipopup*, GUITextLabel*>& update);

protected:
    std::string getViewResourceId() const override {
        return "assets/popups/team_confirmation_mini_popup_prototype.xml";
    }
    void show_protected() override;
    void update_protected(double deltaMs) override;
    bool closesBeside() const override { return false; }
    void onClose() override;

private:
    void invokeUpdateCallback();
    void answer(const char* handler, const char* parameter);
    void teamMinipopupYes_handler();
    void teamMinipopupOk_handler();
    void teamMinipopupNo_handler();

    WeakRef<GUITextLabel> _textLabel;
};
