#include "host/text/HostTextInput.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/Engine.h"
#include "engine/context/IGContext.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/input/GMouseInput.h"
#include "engine/text/GFontManager.h"
#include "gui/text/WrittenText.h"
#include "host/device/HostDevice.h"
#include "host/services/TextInputWrapper.h"
#include <algorithm>

std::string HostTextInput::fontId = "font_regular";

namespace {

constexpr double LINE_SHARE = 0.58, LARGEST_LINE = 56, PARAGRAPH_LINE = 50; // of the field's height; units
constexpr const char *CARET = "|", *FIRST_FONT = "oswald_bold"; // which is there before all others
constexpr double PROMPT_ALPHA = 0.55;

struct Alignment {
    const char* name;
    GVAlignType vertical;
    GHAlignType horizontal;
};
using Names = TextInputWrapperAlignment;
constexpr Alignment ALIGNMENTS[] = {{Names::UpperLeft, GVAlignType::TOP, GHAlignType::LEFT},
                                    {Names::UpperCenter, GVAlignType::TOP, GHAlignType::CENTER},
                                    {Names::UpperRight, GVAlignType::TOP, GHAlignType::RIGHT},
                                    {Names::MiddleLeft, GVAlignType::MIDDLE, GHAlignType::LEFT},
                                    {Names::MiddleCenter, GVAlignType::MIDDLE, GHAlignType::CENTER},
                                    {Names::MiddleRight, GVAlignType::MIDDLE, GHAlignType::RIGHT},
                                    {Names::LowerLeft, GVAlignType::BOTTOM, GHAlignType::LEFT},
                                    {Names::LowerCenter, GVAlignType::BOTTOM, GHAlignType::CENTER},
                                    {Names::LowerRight, GVAlignType::BOTTOM, GHAlignType::RIGHT}};

std::string textOf(const std::vector<uint32_t>& codes, size_t from, size_t to) {
    std::string text;
    for (size_t i = from; i < to; ++i) text += fromCodePoint(codes[i]);
    return text;
}

} // namespace

HostTextInput::HostTextInput(TextInput* nativeControl)
    : _nativeControl(nativeControl), _inputElement(make<GUIElement>()), _label(make<GUIElement>()),
      _skin(make<GUIFontSkin>()) {
    _promptText = nativeControl->promptText;
    _password = nativeControl->displayAsPassword;
    _enabled = nativeControl->enabled;
    _isVisible = nativeControl->isVisible();
    _text = codePoints(nativeControl->text);
    _caret = _text.size();
    _lastValue = nativeControl->text;

    _skin->setFontId(GFontManager::getFont(fontId) ? fontId : FIRST_FONT);
    _skin->setHAlign(GHAlignType::LEFT);
    _skin->setVAlign(GVAlignType::MIDDLE);
    _label->setSkin(_skin);
    _label->setAnchorRight(1);
    _label->setAnchorBottom(1);
    _label->setMouseEnabled(false);
    _inputElement->addChild(_label);
    _inputElement->setUseMask(true);
    _inputElement->onMouseDown().add(bind(this, &HostTextInput::onFieldDown));
    updatePosition();
    nativeControl->setVisible(false);
    nativeControl->enabled = false;
}

/// It stands beside its placeholder, in the same place of the same layout.
void HostTextInput::updatePosition() {
    GUIElement* from = _nativeControl->getElement();
    GUIElement* parent = from ? from->getParent() : nullptr;
    if (!parent) return;
    if (_inputElement->getParent() != parent) parent->addChildAt(_inputElement, parent->getChildIndex(from) + 1);
    GUIElement& to = *_inputElement;
    to.setName(from->getName() + "_field");
    to.setPivotAlign(from->getPivotAlign());
    to.setAnchorAlign(from->getAnchorAlign());
    to.setAnchorBottom(from->getAnchorBottom());
    to.setAnchorTop(from->getAnchorTop());
    to.setAnchorRight(from->getAnchorRight());
    to.setAnchorLeft(from->getAnchorLeft());
    to.setAnchorX(from->getAnchorX());
    to.setAnchorY(from->getAnchorY());
    to.setLeft(from->getLeft());
    to.setTop(from->getTop());
    to.setRight(from->getRight());
    to.setBottom(from->getBottom());
    to.setPivotX(from->getPivotX());
    to.setPivotY(from->getPivotY());
    to.setPreferredWidth(std::max(from->getPreferredWidth(), from->isExpand() ? from->getMinWidth() : 0));
    to.setPreferredHeight(std::max(from->getPreferredHeight(), from->isExpand() ? from->getMinHeight() : 0));
    show();
}

void HostTextInput::show() {
    _inputElement->setVisible(_isVisible);
    double height = _inputElement->getFinalHeight();
    bool single = _lineType == TextInputWrapperLineType::SingleLine;
    double line = single && height > 0 ? std::min(height * LINE_SHARE, LARGEST_LINE) : PARAGRAPH_LINE;
    if (auto* font = dynamic_cast<GTextureFont*>(_skin->getFont()); font && font->getLineHeight() > 0)
        _skin->setFontScale(line / (font->getLineHeight() * font->getUnit()));
    _skin->setWordWrap(!single);
    bool prompt = _text.empty() && !_editing;
    _skin->setRed(_red);
    _skin->setGreen(_green);
    _skin->setBlue(_blue);
    _skin->setAlpha(prompt ? PROMPT_ALPHA : 1);
    _label->setModel(prompt ? _promptText : asWritten(fitted()));
    _label->setTop(single ? 0 : getTop());
}

Ref<GTextureTextRenderer> HostTextInput::measure(const std::string& text) const {
    Ref<GTextureTextRenderer> lines = make<GTextureTextRenderer>();
    lines->setTextureFont(GFontManager::getTextureFont(_skin->getFont()->getId()));
    lines->setFontScale(_skin->getFontScale());
    lines->setWordWrap(true);
    lines->setWidth(_inputElement->getFinalWidth());
    lines->setHeight(_inputElement->getFinalHeight());
    lines->setHAlign(_skin->getHAlign());
    lines->setVAlign(_skin->getVAlign());
    lines->setText(asWritten(text));
    return lines;
}

/// Of several lines that of the caret can be seen, and they stay where they are as long as it can.
double HostTextInput::getTop() const {
    if (!_editing || !_skin->getFont()) return 0;
    double height = _inputElement->getFinalHeight(), line = measure(CARET)->getTextHeight(),
           toCaret = measure(textOf(_text, 0, _caret) + CARET)->getTextHeight(),
           whole = measure(getText() + CARET)->getTextHeight();
    double top = std::max({_label->getTop(), line - toCaret, height - whole}); // no room is left empty below
    return std::min({top, height - toCaret, 0.0});
}

std::vector<uint32_t> HostTextInput::masked() const {
    return _password ? std::vector<uint32_t>(_text.size(), '*') : _text;
}

/// Of one line, in units; below 0: that can't be told.
double HostTextInput::getWidth(const std::string& text) const {
    GFont* font = _skin->getFont();
    if (_lineType != TextInputWrapperLineType::SingleLine || !font) return -1;
    Ref<GTextureTextRenderer> measure = make<GTextureTextRenderer>();
    measure->setTextureFont(GFontManager::getTextureFont(font->getId()));
    measure->setAutoSize(true);
    measure->setFontScale(_skin->getFontScale());
    measure->setText(text);
    return measure->getTextWidth();
}

/// The caret stays in sight, and the text where it is as long as it does.
size_t HostTextInput::getFirstShown() {
    double width = _inputElement->getFinalWidth();
    std::vector<uint32_t> shown = masked();
    if (!_editing || width <= 0) return _firstShown = 0;
    auto widthFrom = [&](size_t from, size_t to) { return getWidth(textOf(shown, from, to) + CARET); };
    _firstShown = std::min(_firstShown, _caret);
    while (_firstShown < _caret && widthFrom(_firstShown, _caret) > width) ++_firstShown;
    while (_firstShown > 0 && widthFrom(_firstShown - 1, shown.size()) <= width) --_firstShown; // no room is left empty
    return _firstShown;
}

std::string HostTextInput::fitted() {
    std::vector<uint32_t> shown = masked();
    size_t from = getFirstShown();
    return _editing ? textOf(shown, from, _caret) + CARET + textOf(shown, _caret, shown.size())
                    : textOf(shown, from, shown.size());
}

/// In several lines.
size_t HostTextInput::getLetterAt(double x, double y) {
    constexpr uint32_t BREAK = 0x200B; // no letter of his: long words may be parted there
    std::string text = fitted();
    size_t letter = measure(text)->getLetterAt(x, y - _label->getTop());
    std::vector<uint32_t> written = codePoints(asWritten(text));
    letter -= size_t(std::count(written.begin(), written.begin() + long(letter), BREAK));
    return _editing && letter > _caret ? letter - 1 : letter; // the caret stands among them
}

/// Between which letters a tap falls; the end when that can't be told.
size_t HostTextInput::getCaretAt(double x, double y) {
    if (_lineType != TextInputWrapperLineType::SingleLine && _skin->getFont()) return getLetterAt(x, y);
    std::vector<uint32_t> shown = masked();
    size_t from = getFirstShown();
    double whole = getWidth(textOf(shown, from, shown.size())), free = _inputElement->getFinalWidth() - whole;
    if (whole <= 0) return shown.size();
    if (_skin->getHAlign() == GHAlignType::CENTER) x -= std::max(0.0, free / 2);
    if (_skin->getHAlign() == GHAlignType::RIGHT) x -= std::max(0.0, free);
    double left = 0;
    for (size_t i = from; i < shown.size(); ++i) {
        double right = getWidth(textOf(shown, from, i + 1));
        if (x < (left + right) / 2) return i;
        left = right;
    }
    return shown.size();
}

std::string HostTextInput::getText() const { return textOf(_text, 0, _text.size()); }

void HostTextInput::setText(const std::string& value) {
    _text = codePoints(value);
    _caret = _text.size();
    changed();
}

void HostTextInput::changed() {
    show();
    std::string text = getText();
    if (text == _lastValue) return;
    _lastValue = text;
    onChange.dispatch();
}

void HostTextInput::setVisible(bool value) {
    _isVisible = value;
    if (!value) endEdit();
    updatePosition();
}

void HostTextInput::setEnabled(bool value) {
    _enabled = value;
    if (!value) endEdit();
}

void HostTextInput::setPromptText(const std::string& value) {
    _promptText = value;
    show();
}

void HostTextInput::setAlignment(const std::string& name) {
    for (const Alignment& alignment : ALIGNMENTS) {
        if (name != alignment.name) continue;
        _skin->setVAlign(alignment.vertical);
        _skin->setHAlign(alignment.horizontal);
        return;
    }
    MurroError::warning("HostTextInput.setAlignment", "invalid alignment: " + name);
}

void HostTextInput::setLineType(int type) {
    if (type < TextInputWrapperLineType::SingleLine || type > TextInputWrapperLineType::MultiLineSubmit) return;
    _lineType = type;
    show();
}

void HostTextInput::setColor(double red, double green, double blue) {
    _red = red;
    _green = green;
    _blue = blue;
    show();
}

// The keyboard

void HostTextInput::gotFocus() {
    if (_editing || !_enabled || !_isVisible) return;
    _editing = true;
    _caret = _text.size();
    HostDevice::showKeyboard(true, _place);
    Engine::instance().onUpdate.add(bind(this, &HostTextInput::onKeys));
    if (IGContext* context = Engine::instance().getContext())
        context->onMouseInput.add(bind(this, &HostTextInput::onMouse));
    show();
}

void HostTextInput::lostFocus() { endEdit(); }

void HostTextInput::endEdit() {
    if (!std::exchange(_editing, false)) return;
    HostDevice::showKeyboard(false);
    Engine::instance().onUpdate.remove(bind(this, &HostTextInput::onKeys));
    if (IGContext* context = Engine::instance().getContext())
        context->onMouseInput.remove(bind(this, &HostTextInput::onMouse));
    show();
    onEnter.dispatch();
    if (GFocusManager::getFocus() == this) GFocusManager::setFocus(nullptr);
}

void HostTextInput::onFieldDown(const GMouseInput& input) {
    _tapped = true;
    double height = _inputElement->getFinalHeight() * HostDevice::screen.height / 1080;
    _place = {input.contextX, std::max(0.0, input.contextY - height), 1, 2 * height}; // wherever in it he tapped
    if (!_enabled) return;
    size_t caret = getCaretAt(input.localX, input.localY), first = _firstShown;
    GFocusManager::setFocus(this);
    if (!_editing) return;
    _caret = caret;
    _firstShown = first; // the words stay under the finger
    show();
}

/// A tap elsewhere ends the edit.
void HostTextInput::onMouse(const GMouseInput& input) {
    if (input.type != GMouseInput::DOWN || !_editing) return;
    bool here = std::exchange(_tapped, false);
    if (!here) endEdit();
}

void HostTextInput::onKeys() {
    bool submits = _lineType != TextInputWrapperLineType::MultiLineNewline;
    for (const HostDevice::Keystroke& stroke : HostDevice::keys) {
        std::vector<uint32_t> typed = codePoints(stroke.text);
        if (_lineType != TextInputWrapperLineType::MultiLineNewline) // what was pasted may have lines
            std::replace_if(
                typed.begin(), typed.end(), [](uint32_t code) { return code < ' '; }, uint32_t(' '));
        if (stroke.key == "return") {
            if (submits) {
                changed();
                return endEdit();
            }
            typed = {'\n'};
        } else if (stroke.key == "backspace" && _caret > 0) _text.erase(_text.begin() + long(--_caret));
        else if (stroke.key == "delete" && _caret < _text.size()) _text.erase(_text.begin() + long(_caret));
        else if (stroke.key == "left" && _caret > 0) --_caret;
        else if (stroke.key == "right" && _caret < _text.size()) ++_caret;
        else if (stroke.key == "home") _caret = 0;
        else if (stroke.key == "end") _caret = _text.size();
        else if (stroke.key == "escape") {
            changed();
            return endEdit();
        }
        _text.insert(_text.begin() + long(_caret), typed.begin(), typed.end());
        _caret += typed.size();
    }
    if (!HostDevice::keys.empty()) changed();
}

void HostTextInput::onDispose() {
    onEnter.dispose();
    onChange.dispose();
    endEdit();
    GFocusManager::forget(this);
    _inputElement->dispose();
    Object::onDispose();
}
