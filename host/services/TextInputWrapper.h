#pragma once
#include "host/services/TextInput.h"

class HostTextInput;

/// Names of the places that a text can take in its field.
class TextInputWrapperAlignment {
public:
    static constexpr const char *UpperLeft = "UpperLeft", *UpperCenter = "UpperCenter", *UpperRight = "UpperRight",
                                *MiddleLeft = "MiddleLeft", *MiddleCenter = "MiddleCenter",
                                *MiddleRight = "MiddleRight", *LowerLeft = "LowerLeft", *LowerCenter = "LowerCenter",
                                *LowerRight = "LowerRight";
};

/// What the enter key does: ends the edit, or begins a new line.
class TextInputWrapperLineType {
public:
    static constexpr int SingleLine = 0, MultiLineNewline = 1, MultiLineSubmit = 2;
};

/// An editable text over a placeholder of a screen.
class TextInputWrapper : public Object {
public:
    /// `onChangeDelay`: milliseconds of rest after which `onDelayedChange` tells of changes.
    explicit TextInputWrapper(TextInput* textInput, int onChangeDelay = 0);

    std::string getText() const;
    void setText(const std::string& value);
    bool isVisible() const;
    void setVisible(bool value);
    bool isEnabled() const;
    void setEnabled(bool value);
    std::string getPromptText() const;
    void setPromptText(const std::string& value);
    void setAlignment(const std::string& alignment); // a name of TextInputWrapperAlignment
    void setLineType(int type);
    void setRgbColor(double red, double green, double blue);
    void setFocus();
    void updatePositionDelayed(); // after the placeholder moved

    event::Signal0& onChange();
    event::Signal0& onEnter(); // the edit ended
    event::Signal0& onDelayedChange() { return _delayedOnChange; }

protected:
    void onDispose() override;

private:
    void onEnterInternal();
    void onChangeInternal();
    Ref<TextInput> _nativeTextInput;
    Ref<HostTextInput> _hostTextInput;
    int _onChangeDelay, _timeoutId = 0;
    event::Signal0 _delayedOnChange;
};
