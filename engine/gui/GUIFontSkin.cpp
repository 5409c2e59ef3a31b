/*
 * Draws text for an element through a renderer that belongs to one skin. The font is kept by id
 * and looked up when it is first needed. New text, a new box or a changed wrap puts the letters
 * back to the wanted scale and marks them unfitted; the next render() shrinks them until they fit
 * the box, then draws. Shrinking is for skins that went through bindPrototype() and for their
 * clones, and has no effect while auto size is on.
 */
#include "engine/gui/GUIFontSkin.h"
#include "base/Register.h"
#include "engine/context/IGContext.h"
#include "engine/gui/GUIElement.h"
#include "engine/text/GFontManager.h"

static const RegisterEnum<GHAlignType> horizontal{
    {"LEFT", GHAlignType::LEFT}, {"CENTER", GHAlignType::CENTER}, {"RIGHT", GHAlignType::RIGHT}};
static const RegisterEnum<GVAlignType> vertical{
    {"TOP", GVAlignType::TOP}, {"MIDDLE", GVAlignType::MIDDLE}, {"BOTTOM", GVAlignType::BOTTOM}};
static const Register<GUIFontSkin, GUISkin> registered("GUIFontSkin", [](auto& c) {
    c.alias("fontSkin");
    c.property("font", &GUIFontSkin::getFontId, &GUIFontSkin::setFontId);
    c.property("fontScale", &GUIFontSkin::getFontScale, &GUIFontSkin::setFontScale);
    c.property("autoSize", &GUIFontSkin::isAutoSize, &GUIFontSkin::setAutoSize);
    c.property("wordWrap", &GUIFontSkin::isWordWrap, &GUIFontSkin::setWordWrap);
    c.property("hAlign", &GUIFontSkin::getHAlign, &GUIFontSkin::setHAlign);
    c.property("vAlign", &GUIFontSkin::getVAlign, &GUIFontSkin::setVAlign);
    c.property("lineSpace", &GUIFontSkin::getLineSpace, &GUIFontSkin::setLineSpace);
});

GUIFontSkin::GUIFontSkin(const std::string& id, GFont* font, double fontScale, bool autoSize, GUIFontSkin* origin)
    : GUISkin(id, origin), _renderer(make<GTextureTextRenderer>()), _fontScale(fontScale) {
    _renderer->setFontScale(fontScale);
    _renderer->setAutoSize(autoSize);
    if (font) setFont(font);
}

Ref<GUISkin> GUIFontSkin::clone() {
    // Having an origin keeps the clone out of the registry, so it needs no id. getFontScale()
    // hands over the wanted scale, not the one reduced for this box; the clone fits itself to its
    // own.
    Ref<GUIFontSkin> made = make<GUIFontSkin>("", getFont(), getFontScale(), isAutoSize(), this);
    copyTo(*made);
    // The constructor takes the id from the font, so one that was not found yet would leave the
    // clone without an id to look for.
    made->_fontId = _fontId;
    made->_shrinks = _shrinks;
    GTextureTextRenderer &to = *made->_renderer, &from = *_renderer;
    to.setWordWrap(from.isWordWrap());
    to.setHAlign(from.getHAlign());
    to.setVAlign(from.getVAlign());
    to.setLineSpace(from.getLineSpace());
    to.setTextFormat(from.getTextFormat());
    return made;
}

void GUIFontSkin::findFont() const {
    if (!_renderer->getTextureFont() && !_fontId.empty())
        _renderer->setTextureFont(GFontManager::getTextureFont(_fontId));
}

GFont* GUIFontSkin::getFont() const {
    findFont();
    return _renderer->getTextureFont();
}

void GUIFontSkin::setFont(GFont* value) {
    _fontId = value ? value->getId() : "";
    _renderer->setTextureFont(dynamic_cast<GTextureFont*>(value));
    changed();
}

void GUIFontSkin::setFontId(const std::string& id) {
    _fontId = id.starts_with("@") ? id.substr(1) : id;
    // The old font has to go, since findFont() looks nothing up while the renderer has one.
    _renderer->setTextureFont(nullptr);
    changed();
}

double GUIFontSkin::getFontScale() const { return _shrinks ? _fontScale : _renderer->getFontScale(); }
bool GUIFontSkin::isAutoSize() const { return _renderer->isAutoSize(); }
bool GUIFontSkin::isWordWrap() const { return _renderer->isWordWrap(); }
GHAlignType GUIFontSkin::getHAlign() const { return _renderer->getHAlign(); }
GVAlignType GUIFontSkin::getVAlign() const { return _renderer->getVAlign(); }
double GUIFontSkin::getLineSpace() const { return _renderer->getLineSpace(); }
GTextFormat* GUIFontSkin::getTextFormat() const { return _renderer->getTextFormat(); }
void GUIFontSkin::setTextFormat(GTextFormat* value) { _renderer->setTextFormat(value); }

void GUIFontSkin::setFontScale(double value) {
    if (value == getFontScale()) return;
    _fontScale = value;
    _renderer->setFontScale(value);
    _isFitted = false;
    changed();
}

void GUIFontSkin::setAutoSize(bool value) {
    _renderer->setAutoSize(value);
    changed();
}

void GUIFontSkin::setWordWrap(bool value) {
    _renderer->setWordWrap(value);
    fitLater();
    changed();
}

void GUIFontSkin::setHAlign(GHAlignType value) { _renderer->setHAlign(value); }
void GUIFontSkin::setVAlign(GVAlignType value) { _renderer->setVAlign(value); }

void GUIFontSkin::setLineSpace(double value) {
    _renderer->setLineSpace(value);
    changed();
}

void GUIFontSkin::bindPrototype(const GPrototype& prototype) {
    _renderer->setAutoSize(true); // text from a prototype takes its natural size unless that says otherwise
    // Both are set before the properties are applied: a fontScale among them then replaces the
    // wanted scale, and a wordWrap reaches fitLater() with shrinking on.
    _fontScale = _renderer->getFontScale();
    _shrinks = true;
    GUISkin::bindPrototype(prototype);
}

void GUIFontSkin::elementModelChanged(GUIElement* element) {
    _renderer->setText(element->getModel().toText());
    fitLater();
}

void GUIFontSkin::elementPlaced(double width, double height) {
    // An unchanged box keeps the fit already found instead of starting over after each layout.
    if (_renderer->isAutoSize() || (width == _renderer->getWidth() && height == _renderer->getHeight())) return;
    _renderer->setWidth(width);
    _renderer->setHeight(height);
    fitLater();
}

void GUIFontSkin::fitLater() {
    if (!_shrinks) return; // whoever made it by hand chooses the size by hand
    _isFitted = false;
    _renderer->setFontScale(_fontScale); // who measures the text meanwhile finds it as it is wanted
}

void GUIFontSkin::fit() {
    constexpr double STEP = 0.95, SMALLEST = 0.4, TOLERANCE = 1.03;
    // Set before the early return, so a skin that needs no fitting doesn't come back here at the
    // next render.
    _isFitted = true;
    GTextureTextRenderer& text = *_renderer;
    double width = text.getWidth() * TOLERANCE, height = text.getHeight() * TOLERANCE;
    if (!_shrinks || text.isAutoSize() || width <= 0) return;
    // A single line may be higher than the box: height counts from two lines on, and a box without
    // height sets no limit.
    auto fits = [&] {
        return text.getTextWidth() <= width &&
               (text.getLineCount() < 2 || height <= 0 || text.getTextHeight() <= height);
    };
    // Expects the renderer at the wanted scale, as fitLater() and setFontScale() leave it. Text
    // 120 wide in a box of 100 may take 103: if its width follows the scale, it goes to 114, 108.3
    // and 102.9, and stops at 0.857 of the wanted scale. The limit is tested before the step, so
    // 18 steps at most end at about 0.397; text that is still too large is drawn so.
    for (double scale = _fontScale; !fits() && scale > _fontScale * SMALLEST;) text.setFontScale(scale *= STEP);
}

double GUIFontSkin::getMinWidth() const {
    findFont();
    return _renderer->isAutoSize() ? _renderer->getTextWidth() : 0;
}

double GUIFontSkin::getMinHeight() const {
    findFont();
    return _renderer->isAutoSize() ? _renderer->getTextHeight() : 0;
}

bool GUIFontSkin::render(IGContext& context, double left, double top, double right, double bottom, double red,
                         double green, double blue, double alpha) {
    findFont();
    if (!_renderer->getTextureFont() || _renderer->getText().empty()) return false;
    if (!_isFitted) fit();
    double x = left, y = top, unit = getElement() ? getElement()->getUnit() : 1;
    if (_renderer->isAutoSize()) { // the text keeps its size and sits in a larger element as it is aligned
        // Text 80 wide in 200 leaves 120 free: an alignment value of 1 moves it by 60, 2 by 120.
        // For text larger than the element the rest is negative, and 1 lets it stick out equally
        // on both sides.
        double freeX = right - left - _renderer->getTextWidth() * unit,
               freeY = bottom - top - _renderer->getTextHeight() * unit;
        x += freeX * int(_renderer->getHAlign()) / 2;
        y += freeY * int(_renderer->getVAlign()) / 2;
    }
    // A word's own colour is the one shown, on a brown skin too.
    auto without = [](double tinted, double own) { return own > 0 ? tinted / own : 1; };
    // The colour passed in has the skin's own in it, which is divided out here: 0.3 with an own
    // 0.6 leaves 0.5. An own channel of 0 can't be divided out and gives 1.
    GColor marked{without(red, getRed()), without(green, getGreen()), without(blue, getBlue()), alpha};
    _renderer->render(context, x, y, unit, unit, getRotation(), {red, green, blue, alpha}, GBlendMode::NORMAL, &marked);
    return true;
}

void GUIFontSkin::onDispose() {
    _renderer->dispose();
    GUISkin::onDispose();
}
