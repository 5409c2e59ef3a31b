#pragma once
#include <cstdint>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

template<class T> class Ref;
template<class T> class WeakRef;

/// Whatever has an identity: nodes, elements, managers, popups. Made with `make`, owned with `Ref`, remembered with
/// `WeakRef`. Disposing ends it at once; its memory goes at the end of the frame in which the last `Ref` went.
class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    /// Ends the object, once: weak references read null from here on, its callbacks fall silent, then `onDispose` runs.
    void dispose();
    bool isDisposed() const { return _state & DISPOSED; }

    /// Frees what nobody holds any more. The engine's last act in a frame; tests call it before they count.
    static void sweep();
    static int liveCount();
    static const std::vector<Object*>& all();

protected:
    Object();
    virtual ~Object();
    /// Lets go of what the object holds. An override ends with its base's; `dispose` throws if it doesn't.
    virtual void onDispose();
    /// Takes a disposed object into use again, for those that are made ready anew after each dispose.
    void revive();

private:
    enum State : uint8_t { DISPOSED = 1, PARKED = 2, DISPOSE_ENDED = 4, DISPOSING = 8 };
    friend struct ObjectAccess;
    void park();
    uint32_t slot();

    int32_t _refs = 0;
    uint32_t _slot = 0; // its place in the table that weak references ask; 0: none yet
    uint32_t _index = 0; // its place among all objects
    uint8_t _state = 0;
};

/// What references do behind the scenes.
struct ObjectAccess {
    static inline uint32_t* generations = nullptr; // by slot; grows one with each end of an object

    static void retain(Object* object) {
        if (object) ++object->_refs;
    }
    static void release(Object* object) {
        if (object && --object->_refs == 0) object->park();
    }
    static uint32_t slot(Object* object) { return object->slot(); }
    template<class T> static Object* objectOf(T* pointer) {
        using Plain = std::remove_const_t<T>;
        if constexpr (std::is_convertible_v<Plain*, Object*>) return const_cast<Plain*>(pointer);
        else return dynamic_cast<Object*>(const_cast<Plain*>(pointer)); // an interface beside Object
    }
};

/// Owns an object together with all its other owners. Converts from and to a plain pointer. `T` may be only declared
/// where a `Ref<T>` is a member.
template<class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* pointer) : _pointer(pointer), _object(pointer ? ObjectAccess::objectOf(pointer) : nullptr) {
        ObjectAccess::retain(_object);
    }
    Ref(const Ref& other) : _pointer(other._pointer), _object(other._object) { ObjectAccess::retain(_object); }
    Ref(Ref&& other) noexcept
        : _pointer(std::exchange(other._pointer, nullptr)), _object(std::exchange(other._object, nullptr)) {}
    template<class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : _pointer(other._pointer), _object(other._object) {
        ObjectAccess::retain(_object);
    }
    ~Ref() { ObjectAccess::release(_object); }
    Ref& operator=(Ref other) noexcept {
        std::swap(_pointer, other._pointer);
        std::swap(_object, other._object);
        return *this;
    }

    T* get() const { return _pointer; }
    T* operator->() const { return _pointer; }
    T& operator*() const { return *_pointer; }
    operator T*() const { return _pointer; }

private:
    template<class U> friend class Ref;
    T* _pointer = nullptr;
    Object* _object = nullptr;
};

/// Remembers an object without owning it: reads as null once the object is disposed. Copied like a number.
template<class T> class WeakRef {
public:
    WeakRef() = default;
    WeakRef(std::nullptr_t) {}
    WeakRef(T* pointer) {
        Object* object = pointer ? ObjectAccess::objectOf(pointer) : nullptr;
        if (!object || object->isDisposed()) return;
        _pointer = pointer;
        _slot = ObjectAccess::slot(object);
        _generation = ObjectAccess::generations[_slot];
    }
    WeakRef(const Ref<T>& ref) : WeakRef(ref.get()) {}
    template<class U>
        requires std::is_convertible_v<U*, T*>
    WeakRef(const WeakRef<U>& other) : _pointer(other._pointer), _slot(other._slot), _generation(other._generation) {}

    T* get() const { return _pointer && ObjectAccess::generations[_slot] == _generation ? _pointer : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    operator T*() const { return get(); }
    /// The same object, also when it is disposed meanwhile.
    bool isSame(const WeakRef& other) const {
        return _pointer == other._pointer && _slot == other._slot && _generation == other._generation;
    }

private:
    template<class U> friend class WeakRef;
    T* _pointer = nullptr;
    uint32_t _slot = 0, _generation = 0;
};

/// The one way to make an object.
template<class T, class... Args> Ref<T> make(Args&&... args) { return Ref<T>(new T(std::forward<Args>(args)...)); }
