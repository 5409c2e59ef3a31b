#pragma once
#include "host/wrapper/HostObject.h"
#include "host/wrapper/UiObjectMessages.h"
#include <vector>

class GUIElement;
class Transform;
class UiObject;

/// A part of a `UiObject`: what it shows or does. After `SetDirty` its `Invalidate` runs once, with the next frame in
/// which it is enabled and its object active.
class Component : public HostObject {
public:
    UiObject* getUiObject() const { return _uiObject; }
    Transform* getTransform() const;
    template<class T> T* GetComponent() const; // of the same object

    bool isEnabled() const { return _enabled; }
    void setEnabled(bool value);
    bool isEnabledAndActive() const; // enabled on an object that is active with all above it
    void SetDirty();
    bool isDirty() const { return _isDirty; }
    virtual GUIElement* GetGUIElement() const;

    // Hooks; an override begins with its base's
    virtual void Invalidate() { _isDirty = false; }
    virtual void InvalidateEnabledStatus() {} // `enabled` or the object's active state changed
    virtual void ReceiveMessage(UiObjectMessages message, HostObject* data) {}

    /// The properties that a copy of the object takes over, in the order in which they are set.
    virtual std::vector<const char*> prototypeValues() const { return {"enabled"}; }

protected:
    virtual void Init() {} // it got its object
    void OnDestroy() override { _enabled = false; }

private:
    friend class HostEngineWrapper;
    friend class UiObject;
    void TryToQueue();
    WeakRef<UiObject> _uiObject;
    bool _enabled = true, _isDirty = false, _isQueued = false;
};

/// A component with a beginning: both hooks run once, when it is first enabled on an active object. Of a whole screen
/// that becomes active, all awake before the first one starts.
class Behaviour : public Component {
public:
    bool CanAwake() const { return !_wasAwake && isEnabledAndActive(); }
    bool CanStart() const { return !_wasStart && isEnabledAndActive(); }

protected:
    virtual void Awake() {}
    virtual void Start() {}

private:
    friend class UiObject;
    bool _wasAwake = false, _wasStart = false;
};

/// For behaviours that want every frame while they are enabled and active.
class IUpdate {
public:
    virtual ~IUpdate() = default;
    virtual void Update(double deltaMilliseconds) = 0;
};

class RectTransform;

/// A behaviour that belongs to the rectangle of its object.
class UIBehaviour : public Behaviour {
public:
    RectTransform* getRectTransform() const;
};

/// A component that draws and therefore knows the least size that it needs.
class IRenderable {
public:
    virtual ~IRenderable() = default;
    virtual void renderableChanged() = 0; // its rectangle did
    virtual bool isRendering() const = 0;
    virtual double getMinWidth() const = 0;
    virtual double getMinHeight() const = 0;
};

#include "host/wrapper/UiObject.h" // what `GetComponent` needs
