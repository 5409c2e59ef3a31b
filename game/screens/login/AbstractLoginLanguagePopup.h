#pragma once
#include "client/AbstractGameObject.h"
#include "engine/tween/RunningTween.h"
#include "game/screens/AbstractPopup.h"
#include <string>

class Button;
class LoginManager;
class LoginScreenManager;

/// One language in the bar, under its own name.
class LoginLanguageRow : public AbstractGameObject {
public:
    LoginLanguageRow(const std::string& lang, GUIElement* element, Core* core,
                     const Callback<const std::string&>& onClick);
    void placeAt(int index); // in the bar's grid
    static constexpr int LANGS_IN_ROW = 5;

protected:
    void dispose_protected() override;

private:
    std::string _lang;
    WeakRef<GUIElement> _element;
    Ref<Button> _button;
};

/// Base of the login's popups. Before the player is known it has a bar of languages that slides down from the top.
class AbstractLoginLanguagePopup : public AbstractPopup {
public:
    static constexpr double ANIMATION_DURATION = 0.5;
    /// Closes the bar, or else perhaps the popup; true: the key is used up.
    bool nativeBackButton();
    void hide() override;

protected:
    void show_protected() override;
    void dispose_protected() override;
    virtual bool closeByNativeBackButton();
    void onClose() override { nativeBackButton(); }
    LoginScreenManager* getLoginScreenManager() const;
    LoginManager* getLoginManager() const;

private:
    void createLanguageHolder();
    void changeLanguage(const std::string& lang);
    void switchVisibility();
    void slide(bool open);
    void slid();

    Ref<GUIElement> _languageBar;
    std::vector<Ref<LoginLanguageRow>> _languages; // the first is the current one, in the handle
    WeakRef<Button> _showHideButton;
    RunningTween _tween;
    bool _languageVisible = false; // open, or opening
};
