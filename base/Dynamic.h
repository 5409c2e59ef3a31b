#pragma once
#include "base/Callback.h"
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

template<class T> struct DynamicValue;

/// A value of any kind: null, bool, int, double, text, array, object, function, object reference or record. Arrays and
/// objects are shared by reference; a key with the value null is told from an absent key. Reading never fails: what
/// isn't there is null, and what doesn't fit gives the fallback.
class Dynamic {
public:
    enum class Type : uint8_t { null, boolean, integer, number, text, array, object, function, reference, record };
    using Field = std::pair<std::string_view, Dynamic>;

    Dynamic() = default;
    Dynamic(std::nullptr_t) {}
    template<class T>
        requires std::is_arithmetic_v<T>
    Dynamic(T value) {
        if constexpr (std::is_same_v<T, bool>) setBool(value);
        else if constexpr (std::is_integral_v<T> && sizeof(T) <= 4 && !std::is_same_v<T, uint32_t>)
            setInt(int32_t(value));
        else setWide(double(value));
    }
    template<class T>
        requires std::is_enum_v<T>
    Dynamic(T value) {
        setInt(int32_t(value));
    }
    Dynamic(std::string_view text);
    Dynamic(const std::string& text) : Dynamic(std::string_view(text)) {}
    Dynamic(const char* text);
    template<class T>
        requires std::is_class_v<T>
    Dynamic(T* object) {
        setReference(object ? ObjectAccess::objectOf(object) : nullptr);
    }
    template<class T> Dynamic(const Ref<T>& object) : Dynamic(object.get()) {}
    template<class T> Dynamic(const WeakRef<T>& object) : Dynamic(object.get()) {}
    template<class... Args> Dynamic(const Callback<Args...>& callback);
    template<class T> Dynamic(const std::vector<T>& items) : Dynamic(array({})) {
        for (const T& item : items) push(DynamicValue<T>::to(item));
    }
    Dynamic(const Dynamic& other);
    Dynamic(Dynamic&& other) noexcept { steal(other); }
    Dynamic& operator=(const Dynamic& other) { return *this = Dynamic(other); }
    Dynamic& operator=(Dynamic&& other) noexcept;
    ~Dynamic() {
        if (_type >= HEAP_TEXT) release();
    }

    static Dynamic object(std::initializer_list<Field> fields = {});
    static Dynamic array(std::initializer_list<Dynamic> items = {});
    /// Holds a copy of a plain definition, or a pointer such as `GCallback0*`.
    template<class T> static Dynamic ofRecord(T value);
    /// Reads JSON. Broken text gives null and the reason in `error`; without that it throws std::runtime_error.
    static Dynamic fromJson(std::string_view text, std::string* error = nullptr);
    std::string toJson() const;

    // What it is
    Type type() const;
    bool isNull() const { return _type == NUL; }
    bool isNumber() const { return _type == INT || _type == DOUBLE; }
    bool isText() const { return _type == SMALL_TEXT || _type == HEAP_TEXT; }
    bool isBool() const { return _type == BOOL; }
    bool isArray() const { return _type == ARRAY; }
    bool isObject() const { return _type == OBJECT; }
    bool isFunction() const { return _type == FUNCTION; }
    explicit operator bool() const { return toBool(); }
    bool operator==(const Dynamic& other) const;

    // Its value; a number's text reads as a number, "1,500" too
    int toInt(int fallback = 0) const;
    double toDouble(double fallback = 0) const;
    bool toBool(bool fallback = false) const;
    std::string toText(std::string_view fallback = "") const; // numbers and bools as text, the rest as JSON
    template<class T> T* to() const { // the object, if it is a T and not disposed
        Object* object = reference();
        if constexpr (std::is_same_v<T, Object>) return object;
        else return object ? dynamic_cast<T*>(object) : nullptr;
    }
    template<class T> const T* record() const; // null if it holds no such record

    // Arrays and objects
    Dynamic operator[](std::string_view key) const; // null if absent; of a reference: its property
    Dynamic operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    Dynamic operator[](const std::string& key) const { return (*this)[std::string_view(key)]; }
    Dynamic operator[](int index) const; // null beyond the ends
    bool has(std::string_view key) const;
    const Dynamic& set(std::string_view key, Dynamic value) const; // of a reference: sets its property
    void remove(std::string_view key) const;
    std::vector<std::string> keys() const; // in the order of adding
    std::vector<Dynamic> items() const; // of an array, or an object's values
    int size() const; // 0 for what has no items
    void push(Dynamic value) const;
    void removeAt(int index) const;
    void clear() const;
    Dynamic copy() const; // of the outermost array or object

    /// Calls a function; anything else does nothing.
    template<class... Args> void operator()(const Args&... args) const {
        const Dynamic all[] = {Dynamic(), Dynamic(args)...};
        call(all + 1, int(sizeof...(Args)));
    }
    void callWith(const std::vector<Dynamic>& args) const { call(args.data(), int(args.size())); }
    /// The function as a callback: the very one that was put in if its arguments are these.
    template<class... Args> Callback<Args...> toCallback() const;

private:
    enum Kind : uint8_t { NUL, BOOL, INT, DOUBLE, SMALL_TEXT, HEAP_TEXT, ARRAY, OBJECT, FUNCTION, RECORD, REFERENCE };
    struct Heap {
        int refs = 1;
        virtual ~Heap() = default;
    };
    struct Text;
    struct Items;
    struct Fields;
    struct Function : Heap {
        CallbackBase callback;
        void (*call)(const CallbackBase& callback, const Dynamic* args, int count) = nullptr;
        const void* signature = nullptr;
    };
    struct Record : Heap {
        const void* type = nullptr;
        const void* value = nullptr;
    };
    template<class... Args> static inline char tag = 0;

    void setBool(bool value);
    void setInt(int32_t value);
    void setWide(double value); // as an int when it is one
    void setReference(Object* object);
    void setHeap(Kind kind, Heap* heap);
    void steal(Dynamic& other) noexcept;
    void release();
    Object* reference() const;
    void call(const Dynamic* args, int count) const;
    template<class T> T read() const {
        T value;
        std::memcpy(&value, _bytes, sizeof(T));
        return value;
    }
    template<class T> void write(T value) { std::memcpy(_bytes, &value, sizeof(T)); }

    alignas(8) char _bytes[14] = {};
    uint8_t _length = 0; // of a text that fits inside
    Kind _type = NUL;
};

/// How a C++ value becomes a dynamic one and back. Specialise it for types of your own; others pass as records.
template<class T> struct DynamicValue {
    static Dynamic to(const T& value) {
        if constexpr (std::is_convertible_v<const T&, Dynamic>) return Dynamic(value);
        else return Dynamic::ofRecord(value);
    }
    static T from(const Dynamic& value);
};

/// The names of an enum's values, for texts that mean one. Filled by `RegisterEnum`.
template<class E> struct EnumNames {
    static std::vector<std::pair<std::string, E>>& all() {
        static std::vector<std::pair<std::string, E>> names;
        return names;
    }
};

template<class T> struct IsRefLike : std::false_type {};
template<class T> struct IsRefLike<Ref<T>> : std::true_type {
    using Target = T;
};
template<class T> struct IsRefLike<WeakRef<T>> : std::true_type {
    using Target = T;
};
template<class T> struct IsVector : std::false_type {};
template<class T> struct IsVector<std::vector<T>> : std::true_type {
    using Item = T;
};
template<class T> struct IsCallback : std::false_type {};
template<class... A> struct IsCallback<Callback<A...>> : std::true_type {
    static Callback<A...> from(const Dynamic& value) { return value.toCallback<A...>(); }
};

template<class T> T DynamicValue<T>::from(const Dynamic& value) {
    if constexpr (std::is_same_v<T, Dynamic>) return value;
    else if constexpr (std::is_same_v<T, bool>) return value.toBool();
    else if constexpr (std::is_enum_v<T>) {
        if (value.isText())
            for (const auto& [name, e] : EnumNames<T>::all())
                if (name == value.toText()) return e;
        return T(value.toInt());
    } else if constexpr (std::is_integral_v<T> && sizeof(T) <= 4) return T(value.toInt());
    else if constexpr (std::is_arithmetic_v<T>) return T(value.toDouble());
    else if constexpr (std::is_same_v<T, std::string>) return value.toText();
    else if constexpr (std::is_same_v<T, const char*> || std::is_same_v<T, std::string_view>)
        static_assert(!sizeof(T), "a text taken from a dynamic value must be a std::string");
    else if constexpr (std::is_pointer_v<T>) {
        using Target = std::remove_const_t<std::remove_pointer_t<T>>;
        if constexpr (std::is_polymorphic_v<Target>)
            if (Target* object = value.to<Target>()) return object;
        const T* held = value.record<T>();
        return held ? *held : nullptr;
    } else if constexpr (IsRefLike<T>::value) return T(value.to<typename IsRefLike<T>::Target>());
    else if constexpr (IsCallback<T>::value) return IsCallback<T>::from(value);
    else if constexpr (IsVector<T>::value) {
        T items;
        for (const Dynamic& item : value.items()) items.push_back(DynamicValue<typename IsVector<T>::Item>::from(item));
        return items;
    } else {
        const T* held = value.record<T>();
        return held ? *held : T();
    }
}

template<class... Args> Dynamic::Dynamic(const Callback<Args...>& callback) {
    if (!callback) return;
    auto* function = new Function;
    function->callback = callback;
    function->signature = &tag<Args...>;
    function->call = [](const CallbackBase& callback, const Dynamic* args, int count) {
        [&]<size_t... I>(std::index_sequence<I...>) {
            std::tuple<std::decay_t<Args>...> values{
                DynamicValue<std::decay_t<Args>>::from(int(I) < count ? args[I] : Dynamic())...};
            callback.callAs<Args...>(static_cast<Args>(std::get<I>(values))...);
        }(std::index_sequence_for<Args...>{});
    };
    setHeap(FUNCTION, function);
}

template<class... Args> Callback<Args...> Dynamic::toCallback() const {
    if (!isFunction()) return {};
    auto* function = static_cast<Function*>(read<Heap*>());
    if (function->signature == &tag<Args...>) {
        Callback<Args...> same;
        static_cast<CallbackBase&>(same) = function->callback;
        return same;
    }
    if (function->signature == &tag<>) {
        Callback<> same;
        static_cast<CallbackBase&>(same) = function->callback;
        return same;
    }
    return ::bind([self = *this](Args... args) { self(DynamicValue<std::decay_t<Args>>::to(args)...); });
}

template<class T> Dynamic Dynamic::ofRecord(T value) {
    struct Held : Record {
        explicit Held(T&& v) : held(std::move(v)) {}
        T held;
    };
    auto* record = new Held(std::move(value));
    record->type = &tag<T>;
    record->value = &record->held;
    Dynamic made;
    made.setHeap(RECORD, record);
    return made;
}

template<class T> const T* Dynamic::record() const {
    if (_type != RECORD) return nullptr;
    auto* record = static_cast<Record*>(read<Heap*>());
    return record->type == &tag<T> ? static_cast<const T*>(record->value) : nullptr;
}
