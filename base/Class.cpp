/*
 * Keeps the run-time table of classes and answers questions about names, ancestors, properties and
 * methods from it. Registrations form a linked list, and `ClassTable::get` takes new ones in
 * whenever the table is asked for. A class is described only when its members, maker or aliases
 * are first needed; its parent is described before it, so that inherited members can be copied
 * down. `getProperty`, `setProperty` and `NumberProperty` go from an object to its class and from
 * there to the property entry.
 */
#include "base/Class.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include <algorithm>
#include <map>
#include <unordered_map>

// Set before any constructor of a static object runs, so registrations may link themselves in
// whatever order the source files are initialized.
Class::Registration* Class::Registration::first = nullptr;

void Class::Registration::link() {
    next = first;
    first = this;
}

struct Class::Data {
    const Class* parent = nullptr;
    const std::type_info* type = nullptr;
    Maker maker = nullptr;
    bool (*isInstance)(const Object&) = nullptr;
    void (*describe)(Data&) = nullptr;
    bool described = false;
    std::vector<std::string> aliases;
    // Inherited members are found here too.
    std::unordered_map<std::string_view, const Property*> properties;
    std::unordered_map<std::string_view, const MethodEntry*> methods;
    std::map<std::string, Property, std::less<>> ownProperties;
    std::map<std::string, MethodEntry, std::less<>> ownMethods;
};

/// All classes. Registrations that came since the last question are taken in first.
struct ClassTable {
    std::vector<Class*> all;
    std::unordered_map<std::type_index, const Class*> byType; // also what was found for unregistered ones
    // asked for by type: they can be made all the same
    std::unordered_map<std::type_index, const Class*> unregistered;
    std::unordered_map<std::string, const Class*> byName;
    std::vector<std::string> doubled;
    Class::Registration* known = nullptr;

    static ClassTable& get() {
        // Made on first use and never deleted, so it can still be asked while static objects are
        // being destroyed.
        static ClassTable* table = new ClassTable;
        // `link` only puts entries at the front, so a changed head is enough to tell that there
        // are new ones.
        if (table->known != Class::Registration::first) table->takeIn();
        return *table;
    }

    static Class* newClass(const std::string& name, const std::type_info& type, Class::Maker maker,
                           bool (*isInstance)(const Object&), void (*describe)(Class::Data&)) {
        auto* made = new Class;
        made->_name = name;
        made->_data = new Class::Data;
        made->_data->maker = maker;
        made->_data->isInstance = isInstance;
        made->_data->describe = describe;
        made->_data->type = &type;
        return made;
    }

    Class* add(const std::string& name, const std::type_info& type, Class::Maker maker,
               bool (*isInstance)(const Object&), void (*describe)(Class::Data&)) {
        Class* made = newClass(name, type, maker, isInstance, describe);
        all.push_back(made);
        // Assigned and not emplaced: if `nearest` has stored an ancestor for this type before, the
        // real class replaces it.
        byType[type] = made;
        return made;
    }

    void takeIn() {
        std::vector<std::pair<Class*, const std::type_info*>> fresh;
        // Walks from the newest entry to the last known head. If A was known and B and C came
        // since, the list is C, B, A, and the loop takes C and B and stops at A.
        for (auto* r = Class::Registration::first; r != known; r = r->next) {
            Class* made = add(r->name, *r->type, r->maker, r->isInstance, r->describe);
            // The class taken in first keeps the name; a later one is still found by type, and its
            // name is noted as doubled.
            if (!byName.emplace(r->name, made).second) doubled.push_back(r->name);
            fresh.emplace_back(made, r->base);
        }
        known = Class::Registration::first;
        // Parents are looked up in a second pass because a class may come before its base in the
        // list. A base without an entry in `byType` leaves the parent null.
        for (auto& [made, base] : fresh) {
            auto found = byType.find(*base);
            if (found != byType.end()) made->_data->parent = found->second;
        }
    }

    /// The most special registered class of an object whose own class isn't registered.
    const Class& nearest(const Object& object) {
        const Class* best = nullptr;
        // A candidate replaces the best one only if it descends from it. With B derived from A, an
        // object of an unregistered child of B gives B in either order: B replaces A, but A
        // doesn't replace B.
        for (const Class* c : all)
            if (c->_data->isInstance(object) && (!best || c->isA(*best))) best = c;
        if (!best) {
            static const Class& plain = *add(
                "Object", typeid(Object), nullptr, [](const Object&) { return true; }, nullptr);
            best = &plain;
        }
        // Remembered by the object's actual type, so `Class::of` needs this search only once per
        // type.
        byType[typeid(object)] = best;
        return *best;
    }

    static Class::Data& described(const Class& c) {
        Class::Data& data = *c._data;
        if (data.described) return data;
        // Set before the work, so that a lookup of the same class from within `describe` returns
        // instead of recursing without end.
        data.described = true;
        if (data.parent) {
            // The parent's maps are copied first and the class's own entries written over them
            // below, so a redefined name wins over the inherited one.
            const Class::Data& above = described(*data.parent);
            data.properties = above.properties;
            data.methods = above.methods;
        }
        if (data.describe) data.describe(data);
        // The maps keep views of the names and pointers to the entries. Both stay valid because
        // nodes of a `std::map` don't move, but nothing may be erased from `ownProperties` or
        // `ownMethods` afterwards.
        for (auto& [name, property] : data.ownProperties) data.properties[name] = &property;
        for (auto& [name, method] : data.ownMethods) data.methods[name] = &method;
        return data;
    }
};

// Has an effect on lookups only while the class is being described, since the own entries are
// merged right after that. A second property of the same name replaces the first.
void ClassDescriber::addProperty(const char* name, const Class::Property& property) {
    _data.ownProperties[name] = property;
}
void ClassDescriber::addMethod(const char* name, const Class::MethodEntry& method) { _data.ownMethods[name] = method; }
void ClassDescriber::setMaker(Class::Maker maker) { _data.maker = maker; }
void ClassDescriber::addAlias(const char* name) { _data.aliases.push_back(name); }

const Class* Class::find(std::string_view name) {
    ClassTable& table = ClassTable::get();
    auto found = table.byName.find(std::string(name));
    if (found != table.byName.end()) return found->second;
    // Iterates over a copy, because describing a class may make the table grow. `emplace` leaves
    // existing names alone, so an alias never hides a class that has that name. An unknown name
    // goes through all classes each time.
    for (const Class* c : std::vector<Class*>(table.all)) // aliases are known once a class is described
        for (const std::string& alias : ClassTable::described(*c).aliases) table.byName.emplace(alias, c);
    found = table.byName.find(std::string(name));
    return found != table.byName.end() ? found->second : nullptr;
}

const Class& Class::of(const Object& object) {
    ClassTable& table = ClassTable::get();
    auto found = table.byType.find(typeid(object));
    return found != table.byType.end() ? *found->second : table.nearest(object);
}

const Class& Class::ofType(const std::type_info& type, Maker maker, bool (*isInstance)(const Object&)) {
    ClassTable& table = ClassTable::get();
    auto found = table.byType.find(type);
    // `byType` may hold just the nearest ancestor for this type, so the types are compared too.
    if (found != table.byType.end() && *found->second->_data->type == type) return *found->second;
    // An unregistered type gets a nameless class of its own, kept apart from `all` and `byType`;
    // `Class::of` still answers with the registered ancestor.
    const Class*& made = table.unregistered[type];
    if (!made) made = ClassTable::newClass("", type, maker, isInstance, nullptr);
    return *made;
}

bool Class::isInstance(const Object& object) const { return _data->isInstance(object); }

Ref<Object> Class::create(const std::vector<Dynamic>& args) const {
    // Described first, because the description may set another maker.
    const Data& data = ClassTable::described(*this);
    return data.maker ? data.maker(args.data(), int(args.size())) : nullptr;
}

bool Class::isA(const Class& other) const {
    for (const Class* c = this; c; c = c->_data->parent)
        if (c == &other) return true;
    return false;
}

const Class::Property* Class::property(std::string_view name) const {
    const Data& data = ClassTable::described(*this);
    auto found = data.properties.find(name);
    return found != data.properties.end() ? found->second : nullptr;
}

const Class::MethodEntry* Class::method(std::string_view name) const {
    const Data& data = ClassTable::described(*this);
    auto found = data.methods.find(name);
    return found != data.methods.end() ? found->second : nullptr;
}

std::vector<std::string> Class::propertyNames() const {
    std::vector<std::string> names;
    for (const auto& [name, property] : ClassTable::described(*this).properties) names.emplace_back(name);
    std::sort(names.begin(), names.end());
    return names;
}

const std::type_info& Class::propertyType(std::string_view name) const {
    const Property* found = property(name);
    return found ? *found->type : typeid(void);
}

std::vector<const Class*> Class::all() {
    ClassTable& table = ClassTable::get();
    std::vector<const Class*> classes(table.all.begin(), table.all.end());
    for (const Class* c : classes) ClassTable::described(*c);
    return classes;
}

std::string Class::liveObjects() {
    std::map<std::string, std::pair<int, int>> counts;
    for (Object* object : Object::all()) {
        const std::string& name = of(*object).getName();
        auto& [live, disposed] = counts[name.empty() ? typeid(*object).name() : name];
        ++live;
        // Adds 0 or 1. Disposed objects are counted in `live` as well, so three objects with two
        // disposed read "3 Name, 2 of them disposed".
        disposed += object->isDisposed();
    }
    std::string text;
    for (const auto& [name, count] : counts) {
        if (!text.empty()) text += "\n";
        text += formatNumber(count.first) + " " + name;
        if (count.second) text += ", " + formatNumber(count.second) + " of them disposed";
    }
    return text;
}

std::vector<std::string> Class::doubledNames() { return ClassTable::get().doubled; }

Dynamic getProperty(Object& object, std::string_view name) {
    const Class::Property* property = Class::of(object).property(name);
    return property ? property->get(object, *property) : Dynamic();
}

bool setProperty(Object& object, std::string_view name, const Dynamic& value) {
    const Class::Property* property = Class::of(object).property(name);
    if (!property || !property->set) return false;
    property->set(object, *property, value);
    return true;
}

NumberProperty::NumberProperty(Object* object, std::string_view name) {
    const Class::Property* property = object ? Class::of(*object).property(name) : nullptr;
    // For a missing or read-only property both members stay empty: the object then tests false,
    // `get` gives 0 and `set` does nothing.
    if (!property || !property->set) return;
    _object = object;
    _property = property;
}
