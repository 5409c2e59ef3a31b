#pragma once
#include "engine/gui/GUISkin.h"
#include "engine/text/GTextureTextRenderer.h"

/// Shows its element's model as text.
class GUIFontSkin : public GUISkin {
public:
    explicit GUIFontSkin(const std::string& id = "", GFont* font = nullptr, double fontScale = 1,
                         bool autoSize = false, GUIFontSkin* origin = nullptr);
    Ref<GUISkin> clone() override;

    GFont* getFont() const;
    void setFont(GFont* value);
    double getFontScale() const;
    void setFontScale(double value);
    bool isAutoSize() const;
    void setAutoSize(bool value);
    GTextFormat* getTextFormat() const;
    void setTextFormat(GTextFormat* value);
    GTextureTextRenderer& getTextRenderer() const { return *_renderer; }

    double getMinWidth() const override;          // the text's size with auto size, else 0
    double getMinHeight() const override;
    bool render(IGContext& context, double left, double top, double right, double bottom, double red, double green,
                double blue, double alpha) override;
    void bindPrototype(const GPrototype& prototype) override;

protected:
    void attach(GUIElement* element) override;
    void elementModelChanged(GUIElement* element) override;
    void onDispose() override;

private:
    Ref<GTextureTextRenderer> _renderer;
};
