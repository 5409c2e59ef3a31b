#include "host/services/TextInputWrapper.h"
#include "client/timers/TimeUtils.h"
#include "engine/input/GFocusManager.h"
#include "host/text/HostTextInput.h"

TextInputWrapper::TextInputWrapper(TextInput* textInput, int onChangeDelay)
    : _nativeTextInput(textInput), _hostTextInput(make<HostTextInput>(textInput)), _onChangeDelay(onChangeDelay) {
    onEnter().add(bind(this, &TextInputWrapper::onEnterInternal));
    onChange().add(bind(this, &TextInputWrapper::onChangeInternal));
}

event::Signal0& TextInputWrapper::onChange() { return _hostTextInput->onChange; }
event::Signal0& TextInputWrapper::onEnter() { return _hostTextInput->onEnter; }
std::string TextInputWrapper::getText() const { return _hostTextInput->getText(); }

void TextInputWrapper::setText(const std::string& value) {
    _hostTextInput->setText(value);
    _nativeTextInput->text = value;
}

bool TextInputWrapper::isVisible() const { return _hostTextInput->isVisible(); }
void TextInputWrapper::setVisible(bool value) { _hostTextInput->setVisible(value); }
bool TextInputWrapper::isEnabled() const { return _hostTextInput->isEnabled(); }
void TextInputWrapper::setEnabled(bool value) { _hostTextInput->setEnabled(value); }
std::string TextInputWrapper::getPromptText() const { return _hostTextInput->getPromptText(); }
void TextInputWrapper::setPromptText(const std::string& value) { _hostTextInput->setPromptText(value); }
void TextInputWrapper::setAlignment(const std::string& alignment) { _hostTextInput->setAlignment(alignment); }
void TextInputWrapper::setLineType(int type) { _hostTextInput->setLineType(type); }
void TextInputWrapper::setRgbColor(double red, double green, double blue) {
    _hostTextInput->setColor(red, green, blue);
}
void TextInputWrapper::setFocus() { GFocusManager::setFocus(_hostTextInput); }
void TextInputWrapper::updatePositionDelayed() { _hostTextInput->updatePosition(); }
/// The keyboard goes, unless another field has it already.
void TextInputWrapper::onEnterInternal() {
    if (GFocusManager::getFocus() == _hostTextInput.get()) GFocusManager::setFocus(nullptr);
}

void TextInputWrapper::onChangeInternal() {
    TimeUtils::clearTimeout(_timeoutId);
    _timeoutId = TimeUtils::setTimeout(bind(this, [this] { _delayedOnChange.dispatch(); }), _onChangeDelay);
}

void TextInputWrapper::onDispose() {
    TimeUtils::clearTimeout(_timeoutId);
    _hostTextInput->dispose();
    Object::onDispose();
}
