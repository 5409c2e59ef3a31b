#pragma once
#include "engine/components/GRenderable.h"
#include "engine/text/GTextureTextRenderer.h"

/// Text in the scene; its node is the top left corner of its box.
class GText : public GRenderable {
public:
    void init() override;
    GTextureTextRenderer& getRenderer() { return *_renderer; }
    const std::string& getText() const { return _renderer->getText(); }
    void setText(const std::string& text) { _renderer->setText(text); }
    void setFont(const std::string& fontId);
    const std::string& getFontId() const { return _fontId; }

    void render(GCamera& camera, bool useMatrix) override;
    bool getBounds(GRectangle& bounds) const override;

protected:
    void onDispose() override;

private:
    Ref<GTextureTextRenderer> _renderer;
    std::string _fontId;
};
