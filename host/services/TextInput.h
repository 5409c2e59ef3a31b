#pragma once
#include "client/signals/EventSignal.h"
#include "engine/gui/GUIElement.h"
#include <string>

/// Where an editable text belongs in a screen, and how it begins. The screen makes one on a placeholder element, fills
/// it in, and builds a `TextInputWrapper` around it.
class TextInput : public Object {
public:
    explicit TextInput(GUIElement* guiElement) : _guiElement(guiElement) {}
    GUIElement* getElement() const { return _guiElement.get(); }
    double getX() const { return _guiElement ? _guiElement->getWorldLeft() : 0; }
    double getY() const { return _guiElement ? _guiElement->getWorldTop() : 0; }
    double getWidth() const { return _guiElement ? _guiElement->getFinalWidth() : 0; }
    double getHeight() const { return _guiElement ? _guiElement->getFinalHeight() : 0; }
    bool isVisible() const { return _guiElement && _guiElement->isVisible(); }
    void setVisible(bool value) {
        if (_guiElement) _guiElement->setVisible(value);
    }

    bool enabled = true, displayAsPassword = false;
    std::string text, promptText;
    event::Signal0& onChange() { return _onChange; }
    event::Signal0& onEnter() { return _onEnter; }

protected:
    void onDispose() override {
        _guiElement = nullptr;
        Object::onDispose();
    }

private:
    WeakRef<GUIElement> _guiElement;
    event::Signal0 _onChange, _onEnter;
};
