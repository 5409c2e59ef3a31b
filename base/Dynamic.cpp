/*
 * Keeps a value of any kind in a 14-byte buffer with a kind tag. Numbers, bools and short texts
 * sit in the buffer itself; longer texts, arrays, objects, functions and records are a pointer to
 * a counted Heap block, and a reference points to an Object with its own count. Copies share the
 * block, so a change to an array shows in each of them, and the changing methods can be const. The
 * setters don't let go of earlier content, so they are for fresh values only.
 */
#include "base/Dynamic.h"
#include "base/Class.h"
#include "base/Numbers.h"
#include <cmath>
#include <functional>

struct Dynamic::Text : Heap {
    explicit Text(std::string_view text) : text(text) {}
    std::string text;
};

struct Dynamic::Items : Heap {
    std::vector<Dynamic> items;
};

/// An object's fields in the order of their adding. Above eight of them an index finds the keys.
struct Dynamic::Fields : Heap {
    struct Field {
        std::string key;
        Dynamic value;
    };
    std::vector<Field> fields;
    std::vector<uint32_t> index; // open addressing; field number + 1, 0 is empty

    static size_t hash(std::string_view key) { return std::hash<std::string_view>()(key); }

    // Without an index the fields are tried in turn; with one, the search steps on from the key's
    // hash to the key or an empty slot. It ends for an absent key because `set` keeps at least
    // half of the slots empty. The pointer leads into the vector, so adding or removing a field
    // ends its use.
    Field* find(std::string_view key) {
        if (index.empty()) {
            for (Field& field : fields)
                if (field.key == key) return &field;
            return nullptr;
        }
        size_t mask = index.size() - 1;
        for (size_t i = hash(key) & mask; index[i]; i = (i + 1) & mask)
            if (fields[index[i] - 1].key == key) return &fields[index[i] - 1];
        return nullptr;
    }

    // Needs an index with a free slot and a power of two as its size, so that the mask wraps: of
    // 32 slots, 31 is followed by 0.
    void put(uint32_t number) {
        size_t mask = index.size() - 1, i = hash(fields[number].key) & mask;
        while (index[i]) i = (i + 1) & mask;
        index[i] = number + 1;
    }

    // Nine fields give 32 slots, as 16 is less than 18; 17 fields give 64. Eight or fewer drop the
    // index.
    void reindex() {
        size_t size = 16;
        while (size < fields.size() * 2) size *= 2;
        if (fields.size() <= 8) size = 0;
        index.assign(size, 0);
        if (size)
            for (uint32_t i = 0; i < fields.size(); ++i) put(i);
    }

    // A known key keeps its place and gets the new value. A new one goes last: the ninth field
    // builds the index, the next seven are just put in, and the 17th makes it grow.
    void set(std::string_view key, Dynamic value) {
        if (Field* field = find(key)) {
            field->value = std::move(value);
            return;
        }
        if (fields.capacity() == 0) fields.reserve(4);
        fields.push_back({std::string(key), std::move(value)});
        if (fields.size() > 8 && fields.size() * 2 > index.size()) reindex();
        else if (!index.empty()) put(uint32_t(fields.size() - 1));
    }

    void remove(std::string_view key) {
        Field* field = find(key);
        if (!field) return;
        Dynamic last = std::move(field->value); // its end may reach this object
        fields.erase(fields.begin() + (field - fields.data()));
        // The later fields have moved down by one, so their numbers in the index are all out of
        // date.
        reindex();
    }
};

Dynamic::Dynamic(std::string_view text) {
    // Up to 14 bytes fit inside. No zero marks their end, so the length must be kept too.
    if (text.size() <= sizeof _bytes) {
        if (!text.empty()) std::memcpy(_bytes, text.data(), text.size());
        _length = uint8_t(text.size());
        _type = SMALL_TEXT;
    } else {
        setHeap(HEAP_TEXT, new Text(text));
    }
}

Dynamic::Dynamic(const char* text) {
    if (text) *this = Dynamic(std::string_view(text));
}

Dynamic::Dynamic(const Dynamic& other) : _length(other._length), _type(other._type) {
    std::memcpy(_bytes, other._bytes, sizeof _bytes);
    // The test for HEAP_TEXT relies on the order of Kind: from there on each kind owns something
    // counted. A new kind that owns nothing must stand before it.
    if (_type == REFERENCE) ObjectAccess::retain(read<Object*>());
    else if (_type >= HEAP_TEXT) ++read<Heap*>()->refs;
}

Dynamic& Dynamic::operator=(Dynamic&& other) noexcept {
    if (this == &other) return *this;
    // The old content dies at the return, when this value already holds the new one, since its end
    // can run code that reads this value again.
    Dynamic old;
    old.steal(*this);
    steal(other);
    return *this;
}

void Dynamic::steal(Dynamic& other) noexcept {
    std::memcpy(_bytes, other._bytes, sizeof _bytes);
    _length = other._length;
    // The other becomes null, so the count moves along unchanged and isn't dropped twice.
    _type = std::exchange(other._type, NUL);
}

// Only for kinds from HEAP_TEXT on; the bytes of the others are no pointer. The kind isn't reset,
// which suits the destructor alone.
void Dynamic::release() {
    if (_type == REFERENCE) {
        ObjectAccess::release(read<Object*>());
    } else {
        Heap* heap = read<Heap*>();
        if (--heap->refs == 0) delete heap;
    }
}

void Dynamic::setBool(bool value) {
    write(value);
    _type = BOOL;
}

void Dynamic::setInt(int32_t value) {
    write(value);
    _type = INT;
}

void Dynamic::setWide(double value) {
    write(value);
    _type = DOUBLE;
}

void Dynamic::setReference(Object* object) {
    if (!object) return;
    ObjectAccess::retain(object);
    write(object);
    _type = REFERENCE;
}

// Takes over the one count that a new Heap starts with, so the caller doesn't raise it.
void Dynamic::setHeap(Kind kind, Heap* heap) {
    write(heap);
    _type = kind;
}

// A disposed object reads as null here, though the value still holds its count and `type()` still
// says reference.
Object* Dynamic::reference() const {
    if (_type != REFERENCE) return nullptr;
    Object* object = read<Object*>();
    return object->isDisposed() ? nullptr : object;
}

Dynamic Dynamic::object(std::initializer_list<Field> fields) {
    auto* made = new Fields;
    Dynamic result;
    result.setHeap(OBJECT, made);
    for (const Field& field : fields) made->set(field.first, field.second);
    return result;
}

Dynamic Dynamic::array(std::initializer_list<Dynamic> items) {
    auto* made = new Items;
    made->items.assign(items.begin(), items.end());
    Dynamic result;
    result.setHeap(ARRAY, made);
    return result;
}

Dynamic::Type Dynamic::type() const {
    switch (_type) {
    case NUL: return Type::null;
    case BOOL: return Type::boolean;
    case INT: return Type::integer;
    case DOUBLE: return Type::number;
    case SMALL_TEXT:
    case HEAP_TEXT: return Type::text;
    case ARRAY: return Type::array;
    case OBJECT: return Type::object;
    case FUNCTION: return Type::function;
    case RECORD: return Type::record;
    case REFERENCE: return Type::reference;
    }
    return Type::null;
}

bool Dynamic::operator==(const Dynamic& other) const {
    // An int and a double compare by number, so 1 equals 1.0; a bool is no number, so true doesn't
    // equal 1.
    if (isNumber() && other.isNumber()) return toDouble() == other.toDouble();
    if (isText() && other.isText()) return toText() == other.toText();
    if (_type != other._type) return false;
    switch (_type) {
    case NUL: return true;
    case BOOL: return read<bool>() == other.read<bool>();
    // Turning the same callback into a value twice makes two Function blocks, so the callbacks are
    // compared and not the pointers.
    case FUNCTION:
        return static_cast<Function*>(read<Heap*>())->callback == static_cast<Function*>(other.read<Heap*>())->callback;
    // Arrays, objects and records are equal only if they share one block; the same items in two
    // arrays don't count.
    default: return read<void*>() == other.read<void*>();
    }
}

int Dynamic::toInt(int fallback) const {
    if (_type == INT) return read<int32_t>();
    if (_type == DOUBLE) return truncToInt(read<double>());
    if (_type == BOOL) return read<bool>();
    if (!isText()) return fallback;
    std::optional<double> number = parseNumber(toText());
    return number ? truncToInt(*number) : fallback;
}

double Dynamic::toDouble(double fallback) const {
    if (_type == INT) return read<int32_t>();
    if (_type == DOUBLE) return read<double>();
    if (_type == BOOL) return read<bool>();
    if (!isText()) return fallback;
    return parseNumber(toText()).value_or(fallback);
}

// Only the listed texts have a meaning: "2" gives the fallback although the number 2 is true.
// Arrays and objects are true even when empty, a reference only until its object is disposed.
bool Dynamic::toBool(bool fallback) const {
    if (_type == BOOL) return read<bool>();
    if (isNumber()) return toDouble() != 0;
    if (isText()) {
        std::string text = toText();
        if (text == "true" || text == "True" || text == "1") return true;
        if (text == "false" || text == "False" || text == "0" || text.empty()) return false;
        return fallback;
    }
    if (_type == NUL) return fallback;
    return _type != REFERENCE || reference();
}

std::string Dynamic::toText(std::string_view fallback) const {
    switch (_type) {
    case NUL: return std::string(fallback);
    case BOOL: return read<bool>() ? "true" : "false";
    case INT: return formatNumber(int(read<int32_t>()));
    case DOUBLE: return formatNumber(read<double>());
    case SMALL_TEXT: return std::string(_bytes, _length);
    case HEAP_TEXT: return static_cast<Text*>(read<Heap*>())->text;
    default: return toJson();
    }
}

Dynamic Dynamic::operator[](std::string_view key) const {
    if (_type == OBJECT) {
        Fields::Field* field = static_cast<Fields*>(read<Heap*>())->find(key);
        // The copy still shares a nested array or object, so pushing to what is returned changes
        // the one inside.
        return field ? field->value : Dynamic();
    }
    if (Object* object = reference()) return getProperty(*object, key);
    return {};
}

Dynamic Dynamic::operator[](int index) const {
    // An object has text keys only, so 7 looks for "7".
    if (_type == OBJECT) return (*this)[std::string_view(formatNumber(index))];
    if (_type != ARRAY) return {};
    const std::vector<Dynamic>& items = static_cast<Items*>(read<Heap*>())->items;
    return index >= 0 && size_t(index) < items.size() ? items[index] : Dynamic();
}

bool Dynamic::has(std::string_view key) const {
    if (_type == OBJECT) return static_cast<Fields*>(read<Heap*>())->find(key);
    Object* object = reference();
    return object && Class::of(*object).hasProperty(key);
}

const Dynamic& Dynamic::set(std::string_view key, Dynamic value) const {
    if (_type == OBJECT) static_cast<Fields*>(read<Heap*>())->set(key, std::move(value));
    else if (Object* object = reference()) setProperty(*object, key, value);
    return *this;
}

void Dynamic::remove(std::string_view key) const {
    if (_type == OBJECT) static_cast<Fields*>(read<Heap*>())->remove(key);
}

std::vector<std::string> Dynamic::keys() const {
    std::vector<std::string> keys;
    if (_type == OBJECT)
        for (const Fields::Field& field : static_cast<Fields*>(read<Heap*>())->fields) keys.push_back(field.key);
    return keys;
}

std::vector<Dynamic> Dynamic::items() const {
    // The list is a copy, so the array may change while a caller walks through it.
    if (_type == ARRAY) return static_cast<Items*>(read<Heap*>())->items;
    std::vector<Dynamic> values;
    if (_type == OBJECT)
        for (const Fields::Field& field : static_cast<Fields*>(read<Heap*>())->fields) values.push_back(field.value);
    return values;
}

int Dynamic::size() const {
    if (_type == ARRAY) return int(static_cast<Items*>(read<Heap*>())->items.size());
    if (_type == OBJECT) return int(static_cast<Fields*>(read<Heap*>())->fields.size());
    return 0;
}

void Dynamic::push(Dynamic value) const {
    if (_type == ARRAY) static_cast<Items*>(read<Heap*>())->items.push_back(std::move(value));
}

void Dynamic::removeAt(int index) const {
    if (_type != ARRAY || index < 0) return;
    std::vector<Dynamic>& items = static_cast<Items*>(read<Heap*>())->items;
    if (size_t(index) >= items.size()) return;
    // Moved out first so that it ends after the erasing, when the array is whole again for any
    // code that its end runs.
    Dynamic last = std::move(items[index]);
    items.erase(items.begin() + index);
}

void Dynamic::clear() const {
    if (_type == ARRAY) {
        // The items end with this block, after the array is already empty. For an object below,
        // the index is emptied before that too, or it would name fields that are gone.
        std::vector<Dynamic> last;
        last.swap(static_cast<Items*>(read<Heap*>())->items);
    } else if (_type == OBJECT) {
        std::vector<Fields::Field> last;
        last.swap(static_cast<Fields*>(read<Heap*>())->fields);
        static_cast<Fields*>(read<Heap*>())->index.clear();
    }
}

Dynamic Dynamic::copy() const {
    Dynamic made;
    if (_type == ARRAY) {
        made = array();
        static_cast<Items*>(made.read<Heap*>())->items = static_cast<Items*>(read<Heap*>())->items;
    } else if (_type == OBJECT) {
        made = object();
        auto *to = static_cast<Fields*>(made.read<Heap*>()), *from = static_cast<Fields*>(read<Heap*>());
        to->fields = from->fields;
        // The index holds field numbers and no pointers, so it fits the copied fields as it is.
        to->index = from->index;
    } else {
        made = *this;
    }
    return made;
}

void Dynamic::call(const Dynamic* args, int count) const {
    if (_type != FUNCTION) return;
    // Keeps the function alive during the call, even if the callback overwrites the value that it
    // was called through.
    Dynamic held = *this;
    auto* function = static_cast<Function*>(held.read<Heap*>());
    function->call(function->callback, args, count);
}
