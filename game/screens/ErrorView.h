#pragma once
#include "engine/GCallback.h"
#include "engine/components/GComponent.h"
#include <string>
#include <vector>

class GMouseInput;
class GSprite;
class MurroSprite;
class MurroText;

/// Takes the game's place when the player can't go on: a title, what happened, and a button that as a rule starts the
/// game anew. Each setter returns the view. It needs only what is loaded first.
class ErrorView : public GComponent {
public:
    void init() override;
    ErrorView* setTitle(const std::string& text);
    ErrorView* setDesc(const std::string& text);
    ErrorView* setDeveloperMessage(const std::string& text);
    ErrorView* setDeveloperInfo(const std::string& text);
    ErrorView* setCallback(const Callback<>& callback, bool once = true);
    ErrorView* restartBtnVisible(bool visible);
    ErrorView* restartBtnDesc(const std::string& text); // a label in place of the icon
    ErrorView* showNoConnectionIcon();
    ErrorView* showGameUpdatedIcon();

protected:
    void onDispose() override;

private:
    void onRestart_handler(const GMouseInput& input);
    MurroText* createText(double x, double y, double height, double fontScale);
    void showIcon(const char* texture, double fromMiddle, double y, double scale);
    void fitScreen(); // the window may change while it stands
    void layOut();

    double _middle = 1024;
    WeakRef<MurroText> _title, _desc, _developerMessage, _devInfo, _btnRestartText;
    WeakRef<MurroSprite> _btnRestart, _confirm_icon;
    struct Picture {
        WeakRef<MurroSprite> sprite;
        double fromMiddle, y;
    };
    std::vector<Picture> _pictures;
    WeakRef<MurroSprite> _background, _panel;
    bool _hasDesc = false, _hasIcon = false;
    GCallback0 _callbackSignal;
};
