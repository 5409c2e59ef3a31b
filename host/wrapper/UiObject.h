#pragma once
#include "engine/GCallback.h"
#include "host/wrapper/Component.h"
#include <string>
#include <vector>

class RectTransform;
class Transform;

/// A node of a screen that stays built: a name, a rectangle, components and children. A tree takes part in the frames
/// once its rectangle hangs on an element of a screen or popup (`RectTransform::SetGUIElementParent`).
class UiObject final : public HostObject {
public:
    explicit UiObject(const std::string& name = "");
    const std::string& getName() const { return _name; }
    void setName(const std::string& value);
    Transform* getTransform() const;
    RectTransform* getRectTransform() const { return _rectTransform; }
    UiObject* getRoot(); // the topmost above it
    UiObject* getParent() const { return _parent; }
    const std::vector<Ref<UiObject>>& getChildren() const { return _children; } // owned: they end with it

    // Components; types may be interfaces
    template<class T> T* AddComponent() { return static_cast<T*>(AddComponent(make<T>())); }
    /// An object has one transform: another is destroyed and the one that it has returned.
    Component* AddComponent(const Ref<Component>& component, bool destroyNewComponentIfExist = true);
    void DestroyComponent(Component* component);
    const std::vector<Ref<Component>>& GetComponents() const { return _components; }
    template<class T> T* GetComponent() const {
        for (const Ref<Component>& component : _components)
            if (T* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    template<class T> T* GetComponentInParent() const { // above it only
        for (UiObject* o = _parent; o; o = o->_parent)
            if (T* found = o->GetComponent<T>()) return found;
        return nullptr;
    }
    template<class T> T* GetComponentInChildren() const { // below it only
        for (const Ref<UiObject>& child : _children) {
            if (T* found = child->GetComponent<T>()) return found;
            if (T* found = child->GetComponentInChildren<T>()) return found;
        }
        return nullptr;
    }
    template<class T> std::vector<T*> GetComponentsInChildren() const {
        std::vector<T*> found;
        for (const Ref<UiObject>& child : _children) child->GetComponentsInChildrenInternal(found);
        return found;
    }

    // Active or not
    void SetActive(bool value);
    bool isActiveSelf() const { return _activeSelf; }
    bool isActiveInHierarchy() const { return _activeInHierarchy; } // with all above it
    GCallback0 onChangedActiveInHierarchy;

    void SendMessage(UiObjectMessages message, HostObject* data);
    void ForceInvalidate(); // all components of it and of all below it
    void Update(double deltaMilliseconds);

protected:
    void OnDestroySchedule() override;
    void OnDestroy() override;

private:
    friend class Transform;
    template<class T> void GetComponentsInChildrenInternal(std::vector<T*>& found) const {
        for (const Ref<Component>& component : _components)
            if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
        for (const Ref<UiObject>& child : _children) child->GetComponentsInChildrenInternal(found);
    }
    Component* AddComponentInternal(const Ref<Component>& component);
    void detach();
    void InvalidateActive();
    void InvalidateActiveInternal(std::vector<Ref<Behaviour>>& woken);
    void TryCallAwake(Behaviour& behaviour);
    void TryCallStart(Behaviour& behaviour);
    void InvalidateBehaviourWithUpdateInHierarchy();

    std::string _name;
    WeakRef<UiObject> _parent;
    std::vector<Ref<UiObject>> _children;
    std::vector<Ref<Component>> _components; // the transform first
    Ref<RectTransform> _rectTransform;
    bool _activeSelf = true, _activeInHierarchy = true, _hasBehaviourWithUpdateInHierarchy = false;
};

template<class T> T* Component::GetComponent() const { return _uiObject ? _uiObject->GetComponent<T>() : nullptr; }
