#pragma once
#include "base/Object.h"
#include <cstring>
#include <tuple>

/// What all callbacks have in common: their owner, and a method or a lambda of it. Two bindings of the same method to
/// the same object are equal; a lambda equals its own copies.
class CallbackBase {
public:
    CallbackBase() = default;
    CallbackBase(const CallbackBase& other);
    CallbackBase& operator=(const CallbackBase& other);
    ~CallbackBase();
    bool operator==(const CallbackBase& other) const;
    /// It can be called: its owner lives.
    explicit operator bool() const { return _call && (_ownerless || _owner.get()); }

    /// Calls it; `Args` must be those of the callback that this is the base of. Use `Callback` instead.
    template<class... Args> void callAs(Args... args) const {
        if (!*this) return;
        Parts parts{_owner.get(), _method, _inner, _function}; // the callback itself may be gone once the call began
        Hold hold(_function);
        reinterpret_cast<void (*)(const Parts&, Args...)>(_call)(parts, std::forward<Args>(args)...);
    }

protected:
    using Method = void (Object::*)();
    using Code = void (*)();
    struct Function {
        int refs = 0;
        Code identity = nullptr; // a free function, by which it is known again
        virtual ~Function() = default;
    };
    struct Parts {
        Object* owner;
        Method method;
        Code inner;
        Function* function;
    };
    struct Hold {
        explicit Hold(Function* function) : function(function) {
            if (function) ++function->refs;
        }
        ~Hold() {
            if (function && --function->refs == 0) delete function;
        }
        Hold(const Hold&) = delete;
        Function* function;
    };

    WeakRef<Object> _owner;
    Method _method = nullptr;
    Code _call = nullptr; // void (*)(const Parts&, Args...)
    Code _inner = nullptr; // what `_call` adapts, if it does
    Function* _function = nullptr;
    bool _ownerless = false;
};

/// Something to call back with these arguments. It holds its owner weakly: after the owner's disposal it does nothing.
/// Made by `bind`; one that takes fewer arguments, or convertible ones, fits too.
template<class... Args> class Callback : public CallbackBase {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template<class... Given>
        requires(sizeof...(Given) <= sizeof...(Args) && !std::is_same_v<std::tuple<Given...>, std::tuple<Args...>>)
    Callback(const Callback<Given...>& other) : CallbackBase(other) {
        if (!_call) return;
        if (_inner) { // adapted before: keep that one whole
            auto* held = new HeldCallback<Given...>(other);
            Hold old(_function);
            if (_function) --_function->refs;
            _function = held;
            ++held->refs;
            _inner = nullptr;
            _call = reinterpret_cast<Code>(static_cast<void (*)(const Parts&, Args...)>(&callHeld<Given...>));
            return;
        }
        _inner = _call;
        _call = reinterpret_cast<Code>(static_cast<void (*)(const Parts&, Args...)>(&adapt<Given...>));
    }

    void operator()(Args... args) const { callAs<Args...>(std::forward<Args>(args)...); }

private:
    template<class... Given> struct HeldCallback : Function {
        explicit HeldCallback(const Callback<Given...>& callback) : callback(callback) {}
        Callback<Given...> callback;
    };
    template<class... Given> static void adapt(const Parts& parts, Args... args) {
        std::tuple<Args&&...> all(std::forward<Args>(args)...);
        [&]<size_t... I>(std::index_sequence<I...>) {
            reinterpret_cast<void (*)(const Parts&, Given...)>(parts.inner)(
                parts, static_cast<Given>(std::get<I>(std::move(all)))...);
        }(std::index_sequence_for<Given...>{});
    }
    template<class... Given> static void callHeld(const Parts& parts, Args... args) {
        std::tuple<Args&&...> all(std::forward<Args>(args)...);
        [&]<size_t... I>(std::index_sequence<I...>) {
            static_cast<HeldCallback<Given...>*>(parts.function)
                ->callback(static_cast<Given>(std::get<I>(std::move(all)))...);
        }(std::index_sequence_for<Given...>{});
    }
};

/// Makes callbacks; the functions below are its face.
struct Binder : CallbackBase {
    template<class R, class... Args> static Callback<Args...> method(Object* owner, R (Object::*method)(Args...)) {
        Binder made;
        made._owner = owner;
        // Every method is kept in one shape, so that two of them compare and no code is made for each binding.
        made._method = __builtin_bit_cast(Method, method);
        made._call =
            reinterpret_cast<Code>(static_cast<void (*)(const Parts&, Args...)>([](const Parts& parts, Args... args) {
                (parts.owner->*__builtin_bit_cast(R(Object::*)(Args...), parts.method))(std::forward<Args>(args)...);
            }));
        return made.as<Args...>();
    }
    template<class F, class R, class... Args>
    static Callback<Args...> lambda(Object* owner, bool ownerless, F function, R (F::*)(Args...) const) {
        struct Held : Function {
            explicit Held(F&& f) : f(std::move(f)) {}
            F f;
        };
        Binder made;
        made._owner = owner;
        made._ownerless = ownerless;
        made._function = new Held(std::move(function));
        made._function->refs = 1;
        made._call =
            reinterpret_cast<Code>(static_cast<void (*)(const Parts&, Args...)>([](const Parts& parts, Args... args) {
                static_cast<Held*>(parts.function)->f(std::forward<Args>(args)...);
            }));
        return made.as<Args...>();
    }
    template<class F, class R, class... Args>
    static Callback<Args...> lambda(Object* owner, bool ownerless, F function, R (F::*)(Args...)) { // mutable
        return lambda(owner, ownerless,
                      [f = std::move(function)](Args... args) mutable { f(std::forward<Args>(args)...); });
    }
    template<class F> static auto lambda(Object* owner, bool ownerless, F function) {
        return lambda(owner, ownerless, std::move(function), &F::operator());
    }
    template<class R, class... Args> static Callback<Args...> free(R (*function)(Args...)) {
        Callback<Args...> made =
            lambda(nullptr, true, [function](Args... args) { function(std::forward<Args>(args)...); });
        static_cast<Binder&>(static_cast<CallbackBase&>(made))._function->identity = reinterpret_cast<Code>(function);
        return made;
    }
    template<class... Args> Callback<Args...> as() const {
        Callback<Args...> result;
        static_cast<CallbackBase&>(result) = *this;
        return result;
    }
};

/// A method of an object.
template<class T, class R, class... Args>
Callback<Args...> bind(T* owner, R (std::type_identity_t<T>::*method)(Args...)) {
    return Binder::method(owner, static_cast<R (Object::*)(Args...)>(method));
}
template<class T, class U, class R, class... Args>
    requires(!std::is_same_v<T, U>)
Callback<Args...> bind(T* owner, R (U::*method)(Args...)) {
    return Binder::method(owner, static_cast<R (Object::*)(Args...)>(method));
}
template<class T, class U, class R, class... Args> Callback<Args...> bind(T* owner, R (U::*method)(Args...) const) {
    return Binder::method(owner,
                          __builtin_bit_cast(R(Object::*)(Args...), static_cast<R (Object::*)(Args...) const>(method)));
}
/// A lambda that is called only while `owner` lives.
template<class T, class F>
    requires std::is_class_v<F>
auto bind(T* owner, F function) {
    return Binder::lambda(ObjectAccess::objectOf(owner), false, std::move(function));
}
template<class T, class M> auto bind(const Ref<T>& owner, M&& method) {
    return bind(owner.get(), std::forward<M>(method));
}
template<class T, class M> auto bind(Ref<T>& owner, M&& method) { return bind(owner.get(), std::forward<M>(method)); }
/// A function without an owner: it can always be called. For static services and tests.
template<class R, class... Args> Callback<Args...> bind(R (*function)(Args...)) { return Binder::free(function); }
template<class F>
    requires std::is_class_v<F>
auto bind(F function) {
    return Binder::lambda(nullptr, true, std::move(function));
}
