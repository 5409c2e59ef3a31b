/*
 * Fits a text into the box of the element that shows it, by changing the font scale of the
 * element's skin. A new text first loses its colour markup, then goes to the holder as its model,
 * and the colour runs go to the skin as a text format; after that comes the fitting. A single line
 * is scaled by the ratio of the widths, while a wrapped text is measured again after each small
 * step, since its line breaks move with the scale. The scale lives in the skin, so a fitting
 * starts from what the last one left there.
 */
#include "gui/text/GUITextLabel.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr double SMALLEST = 0.01; // no fitting ends with letters of no size
constexpr int GROWTH_STEPS = 1000;

/// The box that a stretched element has only after its layout.
double boxOf(double given, double preferred, double laidOut) {
    // A given size of 0 counts as given; only -1 and below falls through. With -1 given, 0
    // preferred and 320 laid out, the box is 320.
    return given > -1 ? given : preferred > 0 ? preferred : laidOut;
}

} // namespace

GUITextLabel::GUITextLabel(GUIElement* holder, std::optional<std::string> text, const LabelOptions& options)
    : _scaleHeight(options.scaleHeight), _scaleWidth(options.scaleWidth), _noEnlarge(options.noEnlarge),
      _threshold(options.threshold) {
    // After this return the label has no holder, so `skin()` is null and the later calls for text,
    // fitting and resizing leave at once.
    if (!holder || !holder->getSkin()) {
        MurroError::warning("GUITextLabel.new", holder ? "p_holder.skin == null" : "p_holder is null");
        return;
    }
    _holder = holder;
    _originalWidth = boxOf(options.width, holder->getPreferredWidth(), holder->getFinalWidth());
    _originalHeight = boxOf(options.height, holder->getPreferredHeight(), holder->getFinalHeight());
    // The usual size has to be read before `setNewText`, which puts the scale of a wrapping skin
    // to 0.1.
    if (GUIFontSkin* font = skin()) {
        _defaultFontScale = options.defaultFontScale > 0 ? options.defaultFontScale : font->getFontScale();
        _defaultFormat = font->getTextFormat();
    }
    setNewText(text ? *text : holder->getModel().toText());
    setFontToMaxWidth();
    setEnabled(true);
}

GUIFontSkin* GUITextLabel::skin() const { return _holder ? dynamic_cast<GUIFontSkin*>(_holder->getSkin()) : nullptr; }

void GUITextLabel::setText(const std::string& text) {
    setNewText(text);
    setFontToMaxWidth();
}

void GUITextLabel::setNewText(const std::string& value) {
    GUIFontSkin* font = skin();
    if (!font) return;
    _text = value;
    processTextColor();
    _wrap = font->isWordWrap();
    // The renderer needs the box to break the lines. Starting at 0.1 lets the fitting grow the
    // text from small letters whatever size the last text had. The longest word is taken here,
    // before a space may be put in front.
    if (_wrap) {
        font->getTextRenderer().setWidth(_originalWidth);
        font->getTextRenderer().setHeight(_originalHeight);
        findLongestWord();
        font->setFontScale(0.1);
    }
    // A text without any blank, even an empty one, gets one in front, and the colour runs move
    // along: "red" with a run from 0 to 3 becomes " red" with 1 to 4. An end of -1 means that the
    // run was not closed, so it stays.
    if (!contains(_text, " ")) {
        _text.insert(0, " ");
        _forcedPrefixSpace = true;
        for (IndexColorData& run : _colors.Colors) {
            ++run.startIndex;
            if (run.endIndex >= 0) ++run.endIndex;
        }
    }
    _holder->setModel(_text);
    applyColorValues();
}

void GUITextLabel::processTextColor() {
    _colors = TextColorParser::getColorValues(_text);
    if (!_colors.Colors.empty()) {
        GUIFontSkin& font = *skin();
        auto channel = [](double part) { return uint32_t(std::clamp(truncToInt(part * 255), 0, 255)); };
        _defaultColor =
            0xFF000000 | channel(font.getRed()) << 16 | channel(font.getGreen()) << 8 | channel(font.getBlue());
    }
    _text = _colors.Text;
}

// Without runs this sets the default format again, which takes away the colours of the text
// before.
void GUITextLabel::applyColorValues() {
    skin()->setTextFormat(TextColorParser::getTextFormat(_colors.Colors, _defaultFormat, _defaultColor));
}

// Longest means most UTF-16 units, not most pixels; among equals the first one stays.
void GUITextLabel::findLongestWord() {
    _longestWord.clear();
    int longest = 0;
    for (const std::string& word : split(_text, " "))
        if (int length = utf16Length(word); length > longest) {
            _longestWord = word;
            longest = length;
        }
}

// Measures the word in a renderer of its own that is given no width, at the scale the skin has
// now. So the result holds only until the scale changes, and `growStep` asks again each time.
double GUITextLabel::getLongestWordWidth() const {
    GUIFontSkin& font = *skin();
    Ref<GTextureTextRenderer> word = make<GTextureTextRenderer>();
    word->setTextureFont(dynamic_cast<GTextureFont*>(font.getFont()));
    word->setFontScale(font.getFontScale());
    word->setText(_longestWord);
    return word->getTextWidth();
}

double GUITextLabel::getTextWidth() const {
    GUIFontSkin* font = skin();
    return font ? font->getTextRenderer().getTextWidth() : 0;
}

double GUITextLabel::getTextHeight() const {
    GUIFontSkin* font = skin();
    return font ? font->getTextRenderer().getTextHeight() : 0;
}

// A wrapped text is too large here mostly when the box has changed without a new text, as
// `setWidth` does it; after `setNewText` it starts at 0.1 and usually grows.
void GUITextLabel::setFontToMaxWidth() {
    if (!skin()) return;
    if (!_wrap) fitLine();
    else if (_noEnlarge && (getTextWidth() > _originalWidth || getTextHeight() > _originalHeight)) shrinkWrapped();
    else growWrapped();
}

void GUITextLabel::fitLine() {
    GUIFontSkin& font = *skin();
    double width = getTextWidth();
    if (width <= 0 || _originalWidth <= 0) return; // nothing to fit, or no box to fit it into
    if (_noEnlarge && width < _originalWidth) {
        // Grows by 2 per cent of the usual scale 1 times the ratio: a text of 100 in a box of 200
        // gets 0.04 more. The last step starts below the usual size and may end a little above it.
        while (font.getFontScale() < _defaultFontScale && width < _originalWidth) {
            font.setFontScale(font.getFontScale() + _originalWidth / width * 0.02);
            width = getTextWidth();
        }
        return;
    }
    // The width follows the scale, so one step is enough: 100 wide at scale 1 in a box of 50 gives
    // 0.5. Without `_noEnlarge` this also enlarges.
    font.setFontScale(font.getFontScale() * _originalWidth / width);
    finish();
}

void GUITextLabel::shrinkWrapped() {
    GUIFontSkin& font = *skin();
    double width = getTextWidth(), height = getTextHeight();
    for (int i = 0; i < 20 && !(width < _originalWidth && height < _originalHeight); ++i) {
        // The tighter side sets the step: a text of 200 by 50 in a box of 100 by 40 has the ratios
        // 0.5 and 0.8, so the scale falls by 0.005.
        double step = 0.01 * std::min(_originalWidth / width, _originalHeight / height);
        font.setFontScale(std::max(SMALLEST, font.getFontScale() - step));
        width = getTextWidth();
        height = getTextHeight();
    }
    _holder->setPreferredHeight(_originalHeight);
    _holder->setPreferredWidth(_originalWidth);
    finish();
}

void GUITextLabel::growWrapped() {
    double width = getTextWidth(), height = getTextHeight(), word = getLongestWordWidth();
    _holder->setPreferredWidth(_originalWidth);
    _holder->setPreferredHeight(_originalHeight);
    if (_noEnlarge) {
        // A step that had to be taken back would only be tried again and again.
        for (int i = 0; i < GROWTH_STEPS && noEnlargeWhileCheck(width, height, word); ++i)
            if (!growStep(width, height, word)) break;
    } else {
        // Full means less than 4 pixels from the width and less than 4 left in height. `growStep`
        // leaves the sizes it measured in the variables even when it takes the step back, so a
        // step that went over the box also ends this loop.
        auto isFull = [&] { return std::abs(width - _originalWidth) < 4 && height > _originalHeight - 4; };
        for (int i = 0;
             i < 100 && !isFull() && width <= _originalWidth && word < _originalWidth - 2 && height <= _originalHeight;
             ++i)
            growStep(width, height, word);
    }
    finish();
}

// Makes the letters one step larger and tells whether the text is still smaller than the box on
// both sides; if not, the old scale returns. The arguments then still hold the sizes of the
// refused step.
bool GUITextLabel::growStep(double& textWidth, double& textHeight, double& wordWidth) {
    GUIFontSkin& font = *skin();
    double width = _originalWidth / std::max(textWidth, 1.0), height = _originalHeight / std::max(textHeight, 1.0);
    double word = _originalWidth / std::max(wordWidth, 1.0);
    // A wrapped text that nearly fills the width can still grow downwards, so the width counts
    // only above 1.2. With 190 of 200 in width, 40 of 80 in height and a word of 50, the ratios
    // are 1.05, 2 and 4, and the step is 0.02.
    double step = 0.01 * (width > 1.2 ? std::min({width, height, word}) : std::min(height, word));
    double before = font.getFontScale();
    font.setFontScale(before + step);
    textWidth = getTextWidth();
    textHeight = getTextHeight();
    wordWidth = getLongestWordWidth();
    if (textWidth < _originalWidth && textHeight < _originalHeight) return true;
    font.setFontScale(before);
    return false;
}

// At exactly the full width it may go on while there is height left. The longest word keeps a
// margin of 3 per cent, at least 3 pixels: it must stay below 194 in a box of 200 and below 57 in
// one of 60.
bool GUITextLabel::noEnlargeWhileCheck(double skinW, double skinH, double copySkinW) const {
    return (skinW < _originalWidth || (skinW == _originalWidth && skinH < _originalHeight)) &&
           skinH <= _originalHeight && skin()->getFontScale() < _defaultFontScale &&
           copySkinW < _originalWidth - roundHalfUp(std::max(3.0, 0.03 * _originalWidth));
}

void GUITextLabel::finish() {
    double scale = skin()->getFontScale();
    _thresholdExceeded = std::abs(scale - _defaultFontScale) > _threshold;
    _fontReScale = scale / _defaultFontScale;
}

void GUITextLabel::setWidth(double value) {
    _originalWidth = value;
    setFontToMaxWidth();
}

void GUITextLabel::setHeight(double value) {
    _originalHeight = value;
    setFontToMaxWidth();
}

// The ratios are changes in per cent of the present box, so they add up: 10 makes 220 of 200, and
// another 10 makes 242. A wrapped text is set anew because the renderer must learn the new box.
void GUITextLabel::onResize(double wRatio, double hRatio) {
    if (!_holder) return;
    if (_scaleWidth) _originalWidth += _originalWidth / 100 * wRatio;
    if (_scaleHeight) _originalHeight += _originalHeight / 100 * hRatio;
    if (_wrap) setNewText(std::string(_text));
    setFontToMaxWidth();
}

void GUITextLabel::setEnabled(bool value) {
    _enabled = value;
    if (_holder) _holder->setVisible(value);
}

// The preferred size is copied before the label is made, since the label reads its box from it.
// Both elements use the same skin and so the same font scale.
void GUITextLabel::createShadow() {
    if (_textShadow || !_holder || !_holder->getParent()) return;
    Ref<GUIElement> shadow = make<GUIElement>(_holder->getSkin());
    shadow->setPreferredWidth(_holder->getPreferredWidth());
    shadow->setPreferredHeight(_holder->getPreferredHeight());
    shadow->setAnchorAlign(_holder->getAnchorAlign());
    shadow->setPivotAlign(_holder->getPivotAlign());
    shadow->setAnchorX(_holder->getAnchorX());
    shadow->setAnchorY(_holder->getAnchorY() + 5);
    _holder->getParent()->addChild(shadow);
    make<GUITextLabel>(shadow, _text);
    _textShadow = shadow;
}

void GUITextLabel::dispose_protected() {
    _holder = nullptr;
    _defaultFormat = nullptr;
    AbstractGameObject::dispose_protected();
}

GUITextLabel* TextLabelContainer::addTextLabel(const Ref<GUITextLabel>& label) {
    if (std::none_of(_labels.begin(), _labels.end(),
                     [&](const Ref<GUITextLabel>& held) { return held.get() == label.get(); }))
        _labels.push_back(label);
    return label;
}

GUITextLabel* TextLabelContainer::getTextLabel(const GUIElement* element) const {
    // From the back, so that the newest label wins. The check for null keeps a label without a
    // holder from matching.
    for (size_t i = _labels.size(); i-- > 0;)
        if (element && _labels[i]->getElement() == element) return _labels[i];
    return nullptr;
}

// Ends every label on the element, not just the newest, and also drops labels that were disposed
// elsewhere.
void TextLabelContainer::removeTextLabel(const GUIElement* element) {
    for (const Ref<GUITextLabel>& label : _labels)
        if (element && label->getElement() == element) label->dispose();
    std::erase_if(_labels, [](const Ref<GUITextLabel>& label) { return label->isDisposed(); });
}

void TextLabelContainer::invalidate() {
    for (const Ref<GUITextLabel>& label : _labels) label->invalidate();
}

void TextLabelContainer::onResize(double widthRatio, double heightRatio) {
    for (const Ref<GUITextLabel>& label : _labels) label->onResize(widthRatio, heightRatio);
}

void TextLabelContainer::dispose_protected() {
    // The list is emptied first, so whatever a label does while it ends finds no half-disposed
    // list.
    for (const Ref<GUITextLabel>& label : std::exchange(_labels, {})) label->dispose();
    AbstractGameObject::dispose_protected();
}
