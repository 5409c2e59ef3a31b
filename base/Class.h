#pragma once
#include "base/Dynamic.h"
#include <cstddef>
#include <typeindex>

/// What is known of a class at run time: its name, how to make one, its properties and methods. A class registers
/// itself in its own source file (see Register.h); one that doesn't counts as its nearest registered ancestor.
class Class {
public:
    static const Class* find(std::string_view name); // by name or alias; null: none
    static const Class& of(const Object& object);
    template<class T> static const Class& of() {
        static const Class& found =
            ofType(typeid(T), maker<T>(), [](const Object& o) { return dynamic_cast<const T*>(&o) != nullptr; });
        return found;
    }

    const std::string& getName() const { return _name; }
    Ref<Object> create(const std::vector<Dynamic>& args = {}) const; // null for one that can't be made by name
    bool isA(const Class& other) const; // by registered ancestors
    bool isInstance(const Object& object) const;
    bool hasProperty(std::string_view name) const { return property(name); }
    bool hasMethod(std::string_view name) const { return method(name); }
    std::vector<std::string> propertyNames() const;
    /// The C++ type of a property's value; void for an unknown one.
    const std::type_info& propertyType(std::string_view name) const;

    static std::vector<const Class*> all();
    /// "3 ChestPopup, 3 of them disposed": names every leak.
    static std::string liveObjects();
    /// Names that two classes took; a test keeps this empty.
    static std::vector<std::string> doubledNames();

    // For Register.h and the functions below
    using Method = void (Object::*)();
    struct Property {
        Method getter = nullptr, setter = nullptr;
        std::ptrdiff_t field = 0;
        Dynamic (*get)(Object&, const Property&) = nullptr;
        void (*set)(Object&, const Property&, const Dynamic&) = nullptr;
        double (*getNumber)(Object&, const Property&) = nullptr;
        void (*setNumber)(Object&, const Property&, double) = nullptr;
        const std::type_info* type = &typeid(void);
    };
    struct MethodEntry {
        Method method = nullptr;
        const void* signature = nullptr;
        void (*bind)(Object* owner, Method method, CallbackBase& result) = nullptr;
        Dynamic (*call)(Object&, Method, const Dynamic* args, int count) = nullptr;
    };
    using Maker = Ref<Object> (*)(const Dynamic* args, int count);
    struct Registration;
    template<class... Args> static inline char signature = 0;
    template<class T> static constexpr Maker maker() {
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T> && std::is_base_of_v<Object, T>)
            return [](const Dynamic*, int) { return Ref<Object>(make<T>()); };
        else return nullptr;
    }
    const Property* property(std::string_view name) const;
    const MethodEntry* method(std::string_view name) const;
    struct Data;

private:
    friend struct ClassTable;
    static const Class& ofType(const std::type_info& type, Maker maker, bool (*isInstance)(const Object&));
    std::string _name;
    Data* _data = nullptr;
};

Dynamic getProperty(Object& object, std::string_view name); // null: none of that name
bool setProperty(Object& object, std::string_view name, const Dynamic& value); // false: none, or only readable

/// A numeric property found once and then read and written quickly: what tweens use.
class NumberProperty {
public:
    NumberProperty() = default;
    NumberProperty(Object* object, std::string_view name);
    explicit operator bool() const { return _property; }
    double get() const {
        Object* o = _object.get();
        return o ? _property->getNumber(*o, *_property) : 0;
    }
    void set(double value) const {
        if (Object* o = _object.get()) _property->setNumber(*o, *_property, value);
    }

private:
    WeakRef<Object> _object;
    const Class::Property* _property = nullptr;
};

/// A method found by its name, as a callback; one without arguments fits too. Empty when there is none.
template<class... Args> Callback<Args...> bindNamed(Object* owner, std::string_view name) {
    const Class::MethodEntry* entry = owner ? Class::of(*owner).method(name) : nullptr;
    if (!entry) return {};
    if (entry->signature == &Class::signature<Args...>) {
        Callback<Args...> made;
        entry->bind(owner, entry->method, made);
        return made;
    }
    if (entry->signature == &Class::signature<>) {
        Callback<> made;
        entry->bind(owner, entry->method, made);
        return made;
    }
    return bind(owner, [owner, entry](Args... args) {
        const Dynamic all[] = {Dynamic(), DynamicValue<std::decay_t<Args>>::to(args)...};
        entry->call(*owner, entry->method, all + 1, int(sizeof...(Args)));
    });
}
