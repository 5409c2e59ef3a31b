#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "engine/input/GMouseInput.h"
#include <optional>

class Class;
class Core;
class GUIElement;

/// Makes an element a button: it answers the press with a sound and by sinking a little (or by its own "pressed"
/// state), and reports the click when the finger is lifted. A finger that leaves cancels.
///
/// The button listens through itself, so whoever makes one keeps it; `AbstractPopup::addButton` does that for popups.
class ButtonBase : public AbstractGameObject {
public:
    static constexpr double DOWN_ANIMATION_SHIFT = 7;

    /// A button of any of the classes; null, and a note in the log, when that class is none.
    static Ref<ButtonBase> create(GUIElement* element, const Callback<ButtonBase*>& clickCallback, Core* core,
                                  const Class& buttonClass);

    /// Takes the place of all mouse handlers that the element had. `visualElement` shows the press in its stead.
    virtual void init(GUIElement* element, const Callback<ButtonBase*>& clickCallback,
                      GUIElement* visualElement = nullptr);
    GUIElement* getElement() const { return _visualElement; }

    bool getEnabled() const { return _enabled; }
    void setEnabled(bool value) { _enabled = value; }
    void setEnabledWithGrayscale(bool value); // a disabled one turns grey
    void setVisible(bool value);
    void setSoundEnabled(bool value) { _soundEnabled = value; }

    Dynamic data; // for the button's owner
    WeakRef<Core> core;

protected:
    virtual void postInit() {}
    virtual void processMouseDown();
    virtual void processMouseUp(); // ends with the click
    virtual void processMouseOut();
    void dispose_protected() override;
    WeakRef<GUIElement> _clickAreaElement, _visualElement;

private:
    void mouseDown_handler(const GMouseInput& input);
    void mouseUp_handler(const GMouseInput& input);
    void mouseOut_handler(const GMouseInput& input);
    void processGenomeMouseInput(const GMouseInput& input);
    bool wasPressedAt(const GMouseInput& input) const;
    void stopListeningForAnyMouseUp();
    void showReleased();

    GCallback1<ButtonBase*> _onClick;
    std::optional<GMouseInput> _currentMouseDown;
    bool _enabled = true, _soundEnabled = true, _repositionedAfterDown = false, _listeningForAnyMouseUp = false;
};

/// The usual button.
class Button : public ButtonBase {
public:
    static Ref<Button> create(GUIElement* element, const Callback<>& clickCallback, Core* core,
                              GUIElement* visualElement = nullptr);
    using ButtonBase::create;
};

/// One of many that share a handler: the click brings the button, and with it its data.
class Button2 : public ButtonBase {
public:
    static Ref<Button2> create(const Dynamic& data, GUIElement* element, const Callback<Button2*>& clickCallback,
                               Core* core, GUIElement* visualElement = nullptr);
};

/// The large buttons at the edge of full-screen screens, with a click area of their own size.
class ButtonBack : public Button {
protected:
    void postInit() override;
    void processMouseDown() override;
    void processMouseUp() override;
    void processMouseOut() override;
};
