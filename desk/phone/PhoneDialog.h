#pragma once
#include "game/screens/AbstractPopup.h"

/// A question that the phone asks by itself, over whatever the game shows. Closed without an answer it is a no.
class PhoneDialog : public AbstractPopup {
public:
    /// Keys of the app's own texts: the phone may ask before any others are here.
    struct Question {
        std::string title, text, yes, no = "PHN03";
    };
    static void ask(const Question& question, const Callback<bool>& answer);
    void hide() override;
    void yesMouseUp_handler(const GMouseInput&) { answer(true); }
    void noMouseUp_handler(const GMouseInput&) { answer(false); }

protected:
    void show_protected() override;

private:
    void answer(bool isYes);
    bool _isYes = false, _isAnswered = false;
};
