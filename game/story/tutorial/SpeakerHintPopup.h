#pragma once
#include "game/backend/loaders/PopupType.h"
#include "game/screens/AbstractPopup.h"

/// Somebody of the game explains something: his head and a bubble with texts and pictures, at one of nine places of the
/// screen. A tap goes on; or he asks for a tap on what the tutorial's hand points at, and only that will do. Its data:
/// "content", a HintPopupContent.
class SpeakerHintPopup : public AbstractPopup {
public:
    static constexpr const char *INFO = "info", *CALL_TO_ACTION = "call_to_action";
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    void okMouseUp_handler(const GMouseInput& input);

protected:
    std::string getViewResourceId() const override { return "assets/popups/speaker_hint_popup.xml"; }
    void show_protected() override;
    void showReady() override;
    void update_protected(double deltaMs) override;
    bool canClose() const override { return false; } // he wants to be heard

private:
    bool isCallToAction() const; // and there is something to tap
    void addContent();
    void showPicture(GUIElement* element, const std::string& asset, const char* folder, double width);
    void setPosition();
    HintPopupContent _content;
    double _withoutHand = 0; // milliseconds
};
