#include "host/wrapper/Text.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/text/GFontManager.h"
#include "gui/text/TextColorParser.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/LayoutElement.h"
#include "host/wrapper/RectTransform.h"
#include <algorithm>

static const RegisterEnum<TextAlignmentOptions> alignments{
    {"TopLeft", TextAlignmentOptions::TopLeft},        {"Top", TextAlignmentOptions::Top},
    {"TopRight", TextAlignmentOptions::TopRight},      {"Left", TextAlignmentOptions::Left},
    {"Center", TextAlignmentOptions::Center},          {"Right", TextAlignmentOptions::Right},
    {"BottomLeft", TextAlignmentOptions::BottomLeft},  {"Bottom", TextAlignmentOptions::Bottom},
    {"BottomRight", TextAlignmentOptions::BottomRight}};
static const Register<Text, UIBehaviour> registered("Text", [](auto& c) {
    c.property("text", &Text::getText, &Text::setText);
    c.property("Color", &Text::Color);
    c.property("fontTexture", &Text::getFontTexture, &Text::setFontTexture);
    c.property("r", &Text::getR, &Text::setR);
    c.property("g", &Text::getG, &Text::setG);
    c.property("b", &Text::getB, &Text::setB);
    c.property("a", &Text::getA, &Text::setA);
    c.property("rotation", &Text::getRotation, &Text::setRotation);
    c.property("fontSize", &Text::getFontSize, &Text::setFontSize);
    c.property("enableAutoSizing", &Text::isEnableAutoSizing, &Text::setEnableAutoSizing);
    c.property("fontSizeMin", &Text::getFontSizeMin, &Text::setFontSizeMin);
    c.property("fontSizeMax", &Text::getFontSizeMax, &Text::setFontSizeMax);
    c.property("enableWordWrapping", &Text::isEnableWordWrapping, &Text::setEnableWordWrapping);
    c.property("alignment", &Text::getAlignment, &Text::setAlignment);
    c.property("lineSpacing", &Text::lineSpacing);
    c.property("autoSizeTextContainer", &Text::autoSizeTextContainer);
    c.property("flushBatch", &Text::isFlushBatch, &Text::setFlushBatch);
});

std::vector<const char*> Text::prototypeValues() const {
    return {"enabled",
            "a",
            "b",
            "g",
            "r",
            "rotation",
            "autoSizeTextContainer",
            "fontTexture",
            "fontSizeMax",
            "fontSizeMin",
            "flushBatch",
            "enableAutoSizing",
            "Color",
            "text",
            "fontSize",
            "lineSpacing",
            "alignment",
            "enableWordWrapping"};
}

void Text::Init() {
    // In front of the object's picture, behind its children.
    GUIElement& holder = *getRectTransform()->GetGUIElement();
    _textElement = make<GUIElement>();
    holder.addChildAt(_textElement, int(holder.getChildCount()) - int(getUiObject()->getChildren().size()));
    _skin = make<GUIFontSkin>();
    _textElement->setSkin(_skin);
    _textElement->setAnchorRight(1);
    _textElement->setAnchorBottom(1);
    _textElement->setMouseEnabled(false);
    _textElement->setMouseChildren(false);
}

void Text::OnDestroy() {
    if (_textElement) _textElement->dispose();
    UIBehaviour::OnDestroy();
}

void Text::InvalidateEnabledStatus() { _textElement->setVisible(isEnabledAndActive()); }

void Text::setText(const std::string& value) {
    if (value == _text) return;
    _text = value;
    applyText();
    SetDirty();
}

/// Letters multiply their skin's colour: with markup the skin is white, and the text's own colour stands in its format.
void Text::applyText() {
    TextColorParserResult parsed;
    parsed.Text = _text;
    if (Color) parsed = TextColorParser::getColorValues(_text);
    Ref<GTextFormat> format;
    if (!parsed.Colors.empty()) {
        auto channel = [](double part) { return uint32_t(std::clamp(truncToInt(part * 255), 0, 255)); };
        uint32_t own = 0xFF000000 | channel(_r) << 16 | channel(_g) << 8 | channel(_b);
        format = TextColorParser::getTextFormat(parsed.Colors, nullptr, own);
        if (!format->getColors().contains(0)) format->setIndexColor(0, own);
    }
    _skin->setTextFormat(format);
    _skin->setRed(format ? 1 : _r);
    _skin->setGreen(format ? 1 : _g);
    _skin->setBlue(format ? 1 : _b);
    _textElement->setModel(parsed.Text);
    _plain = _textElement->getModel().toText(); // whoever checks all texts may have changed it
}

void Text::setFontTexture(const std::string& value) {
    if (value == _fontTexture) return;
    _fontTexture = value;
    _skin->setFont(GFontManager::getTextureFont(value));
    for (const FontMetadata& font : HostEngineWrapper::GetFontsMetadata())
        if (font.TextureFont == value) _scaleOneSize = std::max(1, font.ScaleOneSize);
    SetDirty();
}

double Text::getA() const { return _skin->getAlpha(); }
void Text::setA(double value) { _skin->setAlpha(value); }
double Text::getRotation() const { return _skin->getRotation(); }
void Text::setRotation(double value) { _skin->setRotation(value); }
bool Text::isFlushBatch() const { return _textElement->isFlushBatch(); }
void Text::setFlushBatch(bool value) { _textElement->setFlushBatch(value); }
double Text::getMinWidth() const { return _skin->getTextRenderer().getTextWidth(); }
double Text::getMinHeight() const { return _skin->getTextRenderer().getTextHeight(); }

void Text::Invalidate() {
    RectTransform& rectangle = *getRectTransform();
    double maxW = rectangle.getRectW(), maxH = rectangle.getRectH(); // a layout that they need makes this dirty again
    UIBehaviour::Invalidate();
    applyText();
    static constexpr GVAlignType rows[] = {GVAlignType::TOP, GVAlignType::MIDDLE, GVAlignType::BOTTOM};
    static constexpr GHAlignType columns[] = {GHAlignType::LEFT, GHAlignType::CENTER, GHAlignType::RIGHT};
    _skin->setVAlign(rows[int(_alignment) / 3]);
    _skin->setHAlign(columns[int(_alignment) % 3]);

    auto* fitter = GetComponent<ContentSizeFitter>();
    if (fitter && !_enableAutoSizing) {
        if (fitter->horizontalFit) maxW = -1;
        if (fitter->verticalFit) maxH = -1;
    }
    // Lines are broken here, so the renderer leaves them as they are.
    _skin->setWordWrap(false);
    int largest = _enableAutoSizing ? _fontSizeMax : _fontSize,
        smallest = _enableAutoSizing ? std::min(_fontSizeMin, largest) : largest;
    int size = largest;
    while (!fit(size, maxW, maxH) && size > smallest) --size;
    if (!fitter) return;
    if (maxW == -1) rectangle.setSizeDeltaX(rectangle.getMinWidth() + 10);
    if (maxH == -1) rectangle.setSizeDeltaY(rectangle.getMinHeight() + 10);
}

/// Leaves the letters at that size, and the text wrapped as well as it can be.
bool Text::fit(int size, double maxW, double maxH) {
    GTextureTextRenderer& renderer = _skin->getTextRenderer();
    renderer.setFontScale(double(size) / _scaleOneSize);
    if (_enableWordWrapping) {
        std::string wrapped;
        bool fits = WrapTextToFit(renderer, _plain, maxW, maxH, wrapped);
        renderer.setText(wrapped);
        return fits;
    }
    renderer.setText(_plain);
    return (maxW == -1 || renderer.getTextWidth() <= maxW - 1) && (maxH == -1 || renderer.getTextHeight() <= maxH - 1);
}

bool Text::WrapTextToFit(GTextureTextRenderer& renderer, const std::string& text, double maxW, double maxH,
                         std::string& wrapped) {
    double width = maxW - 1, height = maxH - 1;
    bool fits = true;
    auto isTooWide = [&](std::string_view line) {
        renderer.setText(std::string(line));
        return width > 0 && renderer.getTextWidth() > width;
    };
    wrapped = text;
    size_t paragraph = 0;
    while (paragraph <= wrapped.size()) {
        size_t end = std::min(wrapped.find('\n', paragraph), wrapped.size());
        std::string_view line(wrapped.data() + paragraph, end - paragraph);
        size_t next = end + 1;
        if (isTooWide(line)) {
            std::vector<size_t> blanks;
            for (size_t i = 0; i < line.size(); ++i)
                if (line[i] == ' ') blanks.push_back(i);
            // The last blank before which all fits; without one the first word is too wide itself.
            auto broken = std::partition_point(blanks.begin(), blanks.end(),
                                               [&](size_t blank) { return !isTooWide(line.substr(0, blank)); });
            if (broken == blanks.begin()) fits = false;
            if (!blanks.empty()) {
                size_t at = paragraph + (broken == blanks.begin() ? blanks.front() : broken[-1]);
                wrapped[at] = '\n';
                next = at + 1;
            }
        }
        paragraph = next;
    }
    renderer.setText(wrapped);
    return fits && !(height > 0 && renderer.getTextHeight() > height);
}
