#pragma once
#include "engine/geom/GRectangle.h"
#include "engine/input/GFocusManager.h"
#include "host/services/TextInput.h"
#include <cstdint>
#include <vector>

class GFont;
class GMouseInput;
class GTextureTextRenderer;
class GUIFontSkin;

/// A text field in place of a screen's placeholder. A tap gives it the keyboard; it keeps that until the edit ends.
class HostTextInput : public Object, public IGFocusable {
public:
    static std::string fontId; // of the letters, once it is loaded
    explicit HostTextInput(TextInput* nativeControl);

    event::Signal0 onChange, onEnter;
    std::string getText() const;
    void setText(const std::string& value);
    bool isVisible() const { return _isVisible; }
    void setVisible(bool value);
    bool isEnabled() const { return _enabled; }
    void setEnabled(bool value);
    std::string getPromptText() const { return _promptText; }
    void setPromptText(const std::string& value);
    void setAlignment(const std::string& name);
    void setLineType(int type);
    void setColor(double red, double green, double blue);
    void updatePosition();
    void gotFocus() override;
    void lostFocus() override;

protected:
    void onDispose() override;

private:
    void onKeys(); // once a frame while it has the keyboard
    void onMouse(const GMouseInput& input);
    void onFieldDown(const GMouseInput& input);
    void changed();
    void endEdit();
    void show();
    Ref<GTextureTextRenderer> measure(const std::string& text) const; // as several lines
    double getTop() const;
    std::vector<uint32_t> masked() const; // nobody reads a password over his shoulder
    double getWidth(const std::string& text) const;
    size_t getFirstShown();
    size_t getLetterAt(double x, double y);
    size_t getCaretAt(double x, double y);
    std::string fitted(); // what of a long line can be seen around the caret

    GRectangle _place; // which the keyboard must not cover; pixels
    Ref<TextInput> _nativeControl;
    Ref<GUIElement> _inputElement, _label;
    Ref<GUIFontSkin> _skin;
    std::vector<uint32_t> _text;
    std::string _lastValue, _promptText;
    size_t _caret = 0, _firstShown = 0;
    int _lineType = 0;
    double _red = 1, _green = 1, _blue = 1;
    bool _isVisible = true, _enabled = true, _password = false, _editing = false;
    bool _tapped = false; // the press that everybody hears of now began here
};
