#pragma once
#include "client/AbstractGameObject.h"
#include "gui/text/TextColorParser.h"
#include <optional>
#include <string>

class GUIElement;
class GUIFontSkin;

/// How a text fits its box.
struct LabelOptions {
    bool noEnlarge = true; // stops at the usual size
    double width = -1, height = -1; // the box; below 0: the holder's preferred one
    bool scaleWidth = false, scaleHeight = false; // does it follow `onResize`?
    double threshold = 999999; // from which change of size on `thresholdExceeded` tells it
    double defaultFontScale = -1; // the usual size; below 0: the skin's
};

/// A text that fits its box: it takes the colours out of the markup and then chooses the size of the letters. A text
/// that wraps grows up to the usual size, a single line shrinks to the width.
class GUITextLabel : public AbstractGameObject {
public:
    /// `holder` has a font skin. Without a text it keeps its own.
    explicit GUITextLabel(GUIElement* holder, std::optional<std::string> text = {}, const LabelOptions& options = {});

    void setText(const std::string& text);
    const std::string& getText() const { return _text; } // without markup
    void setNewText(const std::string& value); // without fitting
    void setFontToMaxWidth(); // the fitting alone
    void invalidate() { setText(std::string(_text)); }

    // The box
    void setWidth(double value);
    void setHeight(double value);
    double getWidth() const { return _originalWidth; }
    double getHeight() const { return _originalHeight; }
    void setScaleWidth(bool value) { _scaleWidth = value; } // does it follow `onResize`?
    void setScaleHeight(bool value) { _scaleHeight = value; }
    bool getScaleWidth() const { return _scaleWidth; }
    bool getScaleHeight() const { return _scaleHeight; }
    void onResize(double wRatio, double hRatio); // per cent

    // How far the letters are from their usual size
    void setThreshold(double value) { _threshold = value; }
    double getThreshold() const { return _threshold; }
    bool thresholdExceeded() const { return _thresholdExceeded; }
    double getFontRescale() const { return _fontReScale; }

    void setWrap(bool value) { _wrap = value; }
    bool getWrap() const { return _wrap; }
    void setEnabled(bool value); // a disabled label is hidden
    bool getEnabled() const { return _enabled; }
    GUIElement* getElement() const { return _holder; }
    bool isForcedPrefixSpace() const { return _forcedPrefixSpace; }
    double getTextWidth() const;
    double getTextHeight() const;
    void createShadow(); // 5 below, once

protected:
    void dispose_protected() override;

private:
    GUIFontSkin* skin() const;
    void processTextColor();
    void applyColorValues();
    void findLongestWord();
    double getLongestWordWidth() const;
    bool noEnlargeWhileCheck(double skinW, double skinH, double copySkinW) const;
    void fitLine();
    void shrinkWrapped();
    void growWrapped();
    bool growStep(double& textWidth, double& textHeight, double& wordWidth);
    void finish();

    WeakRef<GUIElement> _holder;
    std::string _text, _longestWord;
    bool _wrap = false, _enabled = false, _scaleHeight = false, _scaleWidth = false, _noEnlarge = true;
    double _originalWidth = 0, _originalHeight = 0, _defaultFontScale = 1, _threshold = 999999, _fontReScale = 1;
    bool _thresholdExceeded = false, _forcedPrefixSpace = false;
    WeakRef<GUIElement> _textShadow;
    TextColorParserResult _colors;
    uint32_t _defaultColor = 0xFFFFFFFF;
    Ref<GTextFormat> _defaultFormat;
};

/// All labels of one screen or popup, to resize, renew and end them together.
class TextLabelContainer : public AbstractGameObject {
public:
    GUITextLabel* addTextLabel(const Ref<GUITextLabel>& label);
    GUITextLabel* getTextLabel(const GUIElement* element) const; // the last one on it, or null
    void removeTextLabel(const GUIElement* element);
    void invalidate();
    void onResize(double widthRatio, double heightRatio);

protected:
    void dispose_protected() override;

private:
    std::vector<Ref<GUITextLabel>> _labels;
};
