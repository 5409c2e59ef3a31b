#pragma once
#include "engine/gui/GUISkin.h"
#include "engine/text/GTextureTextRenderer.h"

/// Shows its element's model as text. Letters of a skin from a prototype get smaller when they don't fit their box:
/// captions differ in length from language to language.
class GUIFontSkin : public GUISkin {
public:
    explicit GUIFontSkin(const std::string& id = "", GFont* font = nullptr, double fontScale = 1, bool autoSize = false,
                         GUIFontSkin* origin = nullptr);
    Ref<GUISkin> clone() override;

    GFont* getFont() const;
    void setFont(GFont* value);
    std::string getFontId() const { return _fontId; }
    void setFontId(const std::string& id);
    double getFontScale() const;
    void setFontScale(double value);
    bool isAutoSize() const;
    void setAutoSize(bool value);
    bool isWordWrap() const;
    void setWordWrap(bool value);
    GHAlignType getHAlign() const;
    void setHAlign(GHAlignType value);
    GVAlignType getVAlign() const;
    void setVAlign(GVAlignType value);
    double getLineSpace() const;
    void setLineSpace(double value);
    GTextFormat* getTextFormat() const;
    void setTextFormat(GTextFormat* value);
    GTextureTextRenderer& getTextRenderer() const { return *_renderer; }

    double getMinWidth() const override; // the text's size with auto size, else 0
    double getMinHeight() const override;
    bool render(IGContext& context, double left, double top, double right, double bottom, double red, double green,
                double blue, double alpha) override;
    void bindPrototype(const GPrototype& prototype) override;

protected:
    void elementModelChanged(GUIElement* element) override;
    void elementPlaced(double width, double height) override;
    void onDispose() override;

private:
    void findFont() const;
    void fitLater();
    void fit();
    Ref<GTextureTextRenderer> _renderer;
    std::string _fontId;
    double _fontScale = 1; // as wanted
    bool _shrinks = false, _isFitted = false;
};
