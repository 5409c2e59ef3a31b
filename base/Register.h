#pragma once
#include "base/Class.h"

// For the source file of a class only:
//
//     static const Register<ChestPopup, AbstractPopup> registered("ChestPopup", [](auto& c) {
//         c.property("level", &ChestPopup::getLevel, &ChestPopup::setLevel);
//         c.method("claim_handler", &ChestPopup::claim_handler);
//     });
//
// Members are described when they are first asked for, so the order in which classes register doesn't matter.

/// One class in the list of all; it links itself in before main begins.
struct Class::Registration {
    const char* name;
    const std::type_info* type;
    const std::type_info* base; // void: none
    Maker maker;
    bool (*isInstance)(const Object&);
    void (*describe)(Data& data); // null: nothing to tell
    Registration* next = nullptr;
    static Registration* first;
    void link();
};

/// Fills in a class's members.
class ClassDescriber {
public:
    explicit ClassDescriber(Class::Data& data) : _data(data) {}
    void addProperty(const char* name, const Class::Property& property);
    void addMethod(const char* name, const Class::MethodEntry& method);
    void setMaker(Class::Maker maker);
    void addAlias(const char* name);

protected:
    Class::Data& _data;
};

template<class T> class Description : public ClassDescriber {
public:
    using ClassDescriber::ClassDescriber;

    /// Properties and methods that are called as in C++, without saying each name twice:
    ///
    ///     c.template members<&T::TitleText, &T::Icon, &T::OnClick>();
    template<auto... Members> void members() { (add<Members>(), ...); }

    /// Another name by which the class is found.
    void alias(const char* name) { addAlias(name); }

    /// It is made with these arguments, each taken from a dynamic value; missing ones are null.
    template<class... Args> void constructor() {
        setMaker([](const Dynamic* args, int count) {
            return [&]<size_t... I>(std::index_sequence<I...>) {
                return Ref<Object>(
                    make<T>(DynamicValue<std::decay_t<Args>>::from(int(I) < count ? args[I] : Dynamic())...));
            }(std::index_sequence_for<Args...>{});
        });
    }

    template<class U, class R> void property(const char* name, R (U::*getter)() const) {
        addProperty(name, readable<R>(static_cast<R (Object::*)() const>(static_cast<R (T::*)() const>(getter))));
    }
    template<class U, class R, class V, class W, class S>
    void property(const char* name, R (U::*getter)() const, S (V::*setter)(W)) {
        Class::Property p = readable<R>(static_cast<R (Object::*)() const>(static_cast<R (T::*)() const>(getter)));
        p.setter = __builtin_bit_cast(Class::Method, static_cast<S (Object::*)(W)>(static_cast<S (T::*)(W)>(setter)));
        p.set = [](Object& o, const Class::Property& p, const Dynamic& value) {
            std::decay_t<W> converted = DynamicValue<std::decay_t<W>>::from(value);
            (o.*__builtin_bit_cast(S(Object::*)(W), p.setter))(static_cast<W>(converted));
        };
        if constexpr (std::is_arithmetic_v<std::decay_t<W>> && !std::is_same_v<std::decay_t<W>, bool>)
            p.setNumber = [](Object& o, const Class::Property& p, double value) {
                (o.*__builtin_bit_cast(S(Object::*)(W), p.setter))(toNumber<std::decay_t<W>>(value));
            };
        else p.setNumber = [](Object& o, const Class::Property& p, double value) { p.set(o, p, value); };
        addProperty(name, p);
    }
    template<class U, class V>
        requires(!std::is_function_v<V>)
    void property(const char* name, V U::*field) {
        Class::Property p;
        p.type = &typeid(V);
        p.field = __builtin_bit_cast(std::ptrdiff_t, static_cast<V Object::*>(static_cast<V T::*>(field)));
        p.get = [](Object& o, const Class::Property& p) { return DynamicValue<V>::to(at<V>(o, p)); };
        if constexpr (std::is_arithmetic_v<V>)
            p.getNumber = [](Object& o, const Class::Property& p) { return double(at<V>(o, p)); };
        else p.getNumber = [](Object& o, const Class::Property& p) { return p.get(o, p).toDouble(); };
        if constexpr (!std::is_const_v<V>) {
            p.set = [](Object& o, const Class::Property& p, const Dynamic& value) {
                at<V>(o, p) = DynamicValue<V>::from(value);
            };
            if constexpr (std::is_arithmetic_v<V> && !std::is_same_v<V, bool>)
                p.setNumber = [](Object& o, const Class::Property& p, double value) {
                    at<V>(o, p) = toNumber<V>(value);
                };
            else p.setNumber = [](Object& o, const Class::Property& p, double value) { p.set(o, p, value); };
        }
        addProperty(name, p);
    }

    template<class U, class R, class... Args> void method(const char* name, R (U::*method)(Args...)) {
        Class::MethodEntry entry;
        entry.method = __builtin_bit_cast(Class::Method,
                                          static_cast<R (Object::*)(Args...)>(static_cast<R (T::*)(Args...)>(method)));
        entry.signature = &Class::signature<Args...>;
        entry.bind = [](Object* owner, Class::Method method, CallbackBase& result) {
            result = Binder::method(owner, __builtin_bit_cast(R(Object::*)(Args...), method));
        };
        entry.call = [](Object& o, Class::Method method, const Dynamic* args, int count) {
            return [&]<size_t... I>(std::index_sequence<I...>) -> Dynamic {
                std::tuple<std::decay_t<Args>...> values{
                    DynamicValue<std::decay_t<Args>>::from(int(I) < count ? args[I] : Dynamic())...};
                auto called = __builtin_bit_cast(R(Object::*)(Args...), method);
                if constexpr (std::is_void_v<R>) {
                    (o.*called)(static_cast<Args>(std::get<I>(values))...);
                    return {};
                } else {
                    return DynamicValue<std::decay_t<R>>::to((o.*called)(static_cast<Args>(std::get<I>(values))...));
                }
            }(std::index_sequence_for<Args...>{});
        };
        addMethod(name, entry);
    }
    template<class U, class R, class... Args> void method(const char* name, R (U::*m)(Args...) const) {
        method(name, __builtin_bit_cast(R(U::*)(Args...), m));
    }

private:
    template<auto Member> void add() {
        static const std::string name = nameOf<Member>();
        if constexpr (std::is_member_function_pointer_v<decltype(Member)>) method(name.c_str(), Member);
        else property(name.c_str(), Member);
    }
    /// The compiler tells: ".. [with auto Member = &ShopCard::Icon; ..]".
    template<auto Member> static std::string nameOf() {
        std::string_view text = __PRETTY_FUNCTION__;
        text = text.substr(text.find("Member = "));
        text = text.substr(0, text.find_first_of(";]"));
        return std::string(text.substr(text.rfind("::") + 2));
    }
    template<class V> static V& at(Object& o, const Class::Property& p) {
        return o.*__builtin_bit_cast(V Object::*, p.field);
    }
    template<class V> static V toNumber(double value) {
        if constexpr (std::is_integral_v<V>) return V(Dynamic(value).toInt());
        else return V(value);
    }
    template<class R> static Class::Property readable(R (Object::*getter)() const) {
        Class::Property p;
        p.type = &typeid(std::decay_t<R>);
        p.getter = __builtin_bit_cast(Class::Method, getter);
        p.get = [](Object& o, const Class::Property& p) {
            return DynamicValue<std::decay_t<R>>::to((o.*__builtin_bit_cast(R(Object::*)() const, p.getter))());
        };
        if constexpr (std::is_arithmetic_v<std::decay_t<R>>)
            p.getNumber = [](Object& o, const Class::Property& p) {
                return double((o.*__builtin_bit_cast(R(Object::*)() const, p.getter))());
            };
        else p.getNumber = [](Object& o, const Class::Property& p) { return p.get(o, p).toDouble(); };
        return p;
    }
};

/// Registers `T` below its nearest registered base.
template<class T, class Base = void> class Register {
public:
    explicit Register(const char* name) : Register(name, [](auto&) {}) {}
    template<class F> Register(const char* name, F) {
        static_assert(std::is_empty_v<F>, "the description captures nothing");
        static Class::Registration registration{
            name,
            &typeid(T),
            &typeid(Base),
            Class::maker<T>(),
            [](const Object& object) { return dynamic_cast<const T*>(&object) != nullptr; },
            [](Class::Data& data) {
                Description<T> description(data);
                F{}(description);
            }};
        registration.link();
    }
};

/// Names the values of an enum, so that texts in prototypes and templates can mean them.
template<class E> class RegisterEnum {
public:
    RegisterEnum(std::initializer_list<std::pair<const char*, E>> values) {
        for (const auto& [name, value] : values) EnumNames<E>::all().emplace_back(name, value);
    }
};
