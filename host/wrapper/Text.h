#pragma once
#include "host/wrapper/Component.h"
#include <string>

class GTextureTextRenderer;
class GUIFontSkin;

enum class TextAlignmentOptions { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

/// A text in the rectangle of its object, in front of its picture. It can wrap, and choose the largest size of letters
/// with which it fits.
class Text : public UIBehaviour, public IRenderable {
public:
    const std::string& getText() const { return _text; } // as it was set
    void setText(const std::string& value);
    bool Color = false; // colours written as markup
    const std::string& getFontTexture() const { return _fontTexture; }
    void setFontTexture(const std::string& value);
    double getR() const { return _r; }
    double getG() const { return _g; }
    double getB() const { return _b; }
    double getA() const;
    void setR(double value) { set(_r, value); }
    void setG(double value) { set(_g, value); }
    void setB(double value) { set(_b, value); }
    void setA(double value);
    double getRotation() const; // radians
    void setRotation(double value);

    int getFontSize() const { return _fontSize; } // points
    void setFontSize(int value) { set(_fontSize, value); }
    bool isEnableAutoSizing() const { return _enableAutoSizing; } // then between these two
    void setEnableAutoSizing(bool value) { set(_enableAutoSizing, value); }
    int getFontSizeMin() const { return _fontSizeMin; }
    void setFontSizeMin(int value) { set(_fontSizeMin, value); }
    int getFontSizeMax() const { return _fontSizeMax; }
    void setFontSizeMax(int value) { set(_fontSizeMax, value); }
    bool isEnableWordWrapping() const { return _enableWordWrapping; }
    void setEnableWordWrapping(bool value) { set(_enableWordWrapping, value); }
    TextAlignmentOptions getAlignment() const { return _alignment; }
    void setAlignment(TextAlignmentOptions value) { set(_alignment, value); }
    int lineSpacing = 0; // templates carry these two
    bool autoSizeTextContainer = false;

    bool isFlushBatch() const;
    void setFlushBatch(bool value);
    GUIFontSkin* getFontSkin() const { return _skin; }

    void renderableChanged() override { SetDirty(); }
    bool isRendering() const override { return isEnabled(); }
    double getMinWidth() const override; // of the text as it is laid out
    double getMinHeight() const override;
    void Invalidate() override;
    void InvalidateEnabledStatus() override;
    std::vector<const char*> prototypeValues() const override;

    /// The text with line ends in place of blanks, so that each line fits; false when no arrangement does. A limit of
    /// less than 1 is none.
    static bool WrapTextToFit(GTextureTextRenderer& textRenderer, const std::string& text, double maxW, double maxH,
                              std::string& wrapped);

protected:
    void Init() override;
    void OnDestroy() override;

private:
    template<class T> void set(T& field, T value) {
        field = value;
        SetDirty();
    }
    void applyText();
    bool fit(int size, double maxW, double maxH);

    Ref<GUIElement> _textElement;
    Ref<GUIFontSkin> _skin;
    std::string _text, _plain, _fontTexture; // `_plain`: without markup
    double _r = 1, _g = 1, _b = 1;
    int _fontSize = 0, _fontSizeMin = 0, _fontSizeMax = 0, _scaleOneSize = 32;
    bool _enableAutoSizing = false, _enableWordWrapping = false;
    TextAlignmentOptions _alignment = TextAlignmentOptions::TopLeft;
};
