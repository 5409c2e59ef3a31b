#include "host/wrapper/DataFileDeserializer.h"
#include "base/Class.h"
#include "base/Text.h"
#include "host/wrapper/Button.h"
#include "host/wrapper/GridLayoutGroup.h"
#include "host/wrapper/HostAdditionalData.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/Prefab.h"
#include "host/wrapper/ScrollRect.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Slider.h"
#include "host/wrapper/Text.h"
#include <stdexcept>
#include <unordered_map>

Ref<UiObject> Prefab::InstantiatePrefab(Transform* parentTransform) const {
    if (!parentTransform) throw std::runtime_error("Prefab.InstantiatePrefab: _prefabName is null!");
    return HostEngineWrapper::InstanteniatePrefab(_prefabName, parentTransform);
}

namespace {

using Maker = Ref<Component> (*)();
const std::unordered_map<std::string_view, Maker> kinds{
    {"rt", [] { return Ref<Component>(make<RectTransform>()); }},
    {"txt", [] { return Ref<Component>(make<Text>()); }},
    {"img", [] { return Ref<Component>(make<Image>()); }},
    {"vlg", [] { return Ref<Component>(make<VerticalLayoutGroup>()); }},
    {"hlg", [] { return Ref<Component>(make<HorizontalLayoutGroup>()); }},
    {"glg", [] { return Ref<Component>(make<GridLayoutGroup>()); }},
    {"sld", [] { return Ref<Component>(make<Slider>()); }},
    {"csf", [] { return Ref<Component>(make<ContentSizeFitter>()); }},
    {"le", [] { return Ref<Component>(make<LayoutElement>()); }},
    {"sr", [] { return Ref<Component>(make<ScrollRect>()); }},
    {"sw", [] { return Ref<Component>(make<ScrollView>()); }},
    {"btn", [] { return Ref<Component>(make<wrapper::Button>()); }},
};

/// Is a property's value one of an enum?
bool isEnum(const std::type_info& type) {
    for (const std::type_info* plain :
         {&typeid(void), &typeid(int), &typeid(double), &typeid(bool), &typeid(std::string)})
        if (type == *plain) return false;
    return true;
}

class Reader {
public:
    void read(std::string_view line) {
        if (line == "---") return;
        if (line.starts_with("o:")) object(line.substr(2));
        else if (line.starts_with("p:")) parent(std::string(line.substr(2)));
        else if (_current) property(line);
    }

    Ref<UiObject> finish() {
        if (!_root) throw std::runtime_error("no object in it");
        for (const Reference& reference : _references) reference.resolve(*this);
        _root->getTransform()->SetParent(nullptr); // now all awakes
        _holder->Destroy();
        return _root;
    }

    Reader() { _holder->SetActive(false); }

private:
    /// Set when all objects are there.
    struct Reference {
        Ref<HostObject> object;
        std::string property, keys;
        char kind; // one, a list of components, or of rectangles
        void resolve(Reader& reader) const {
            if (kind == 'r') {
                setProperty(*object, property, Dynamic(reader.find(keys)));
                return;
            }
            Dynamic list = Dynamic::array();
            for (const std::string& key : split(keys, "#")) {
                if (key.empty()) continue;
                HostObject* found = reader.find(key);
                if (kind == 'a') list.push(Dynamic(dynamic_cast<Component*>(found)));
                else list.push(Dynamic(dynamic_cast<RectTransform*>(found)));
            }
            setProperty(*object, property, list);
        }
    };

    HostObject* find(const std::string& key) const {
        auto found = _objects.find(key);
        return found == _objects.end() ? nullptr : found->second.get();
    }

    void object(std::string_view line) {
        size_t bar = std::min(line.find('|'), line.size());
        std::string key(line.substr(0, bar));
        if (HostObject* known = find(key)) {
            _current = known;
            return;
        }
        std::string_view kind = line.substr(0, line.find('_'));
        if (kind == "go") {
            _object = make<UiObject>();
            _current = _object;
            if (!_root) {
                _root = _object;
                _root->getTransform()->SetParent(_holder->getTransform());
            }
        } else if (Ref<Component> component = create(kind, std::string(line.substr(std::min(bar + 1, line.size()))))) {
            if (!_object) throw std::runtime_error("a component before the first object");
            _current = _object->AddComponent(component);
        }
        if (_current) _objects[key] = _current;
    }

    static Ref<Component> create(std::string_view kind, const std::string& className) {
        if (auto known = kinds.find(kind); known != kinds.end()) return known->second();
        const Class* type = kind == "cls" ? HostAdditionalData::GetComponentClass(className) : nullptr;
        Ref<Object> made = type ? type->create() : nullptr;
        return dynamic_cast<Component*>(made.get());
    }

    void parent(const std::string& key) {
        auto* above = dynamic_cast<UiObject*>(find(key));
        if (!above || !_object) throw std::runtime_error("no object " + key + " to be a parent");
        _object->getTransform()->SetParent(above->getTransform());
    }

    void property(std::string_view line) {
        std::vector<std::string> fields = split(std::string(line), "|");
        fields.resize(std::max<size_t>(3, fields.size()));
        const std::string &kind = fields[0], &name = fields[1], &value = fields[2];
        auto set = [&](const Dynamic& to) { setProperty(*_current, name, to); };
        if (kind == "s") set(value);
        else if (kind == "i") set(Dynamic(value).toInt());
        else if (kind == "f") set(Dynamic(value).toDouble());
        else if (kind == "b") {
            bool flag = value == "true" || value == "True";
            auto* object = dynamic_cast<UiObject*>(_current.get());
            if (object && name == "active") object->SetActive(flag);
            else set(flag);
        } else if (kind == "d") {
            if (isEnum(Class::of(*_current).propertyType(name))) set(value);
        } else if (kind == "p") {
            Ref<Prefab> prefab = make<Prefab>(value);
            set(Dynamic(prefab));
        } else if (kind == "r" || kind == "a" || kind == "ar") {
            _references.push_back({_current, name, value, kind == "r" ? 'r' : kind == "a" ? 'a' : 'R'});
        }
    }

    std::unordered_map<std::string, Ref<HostObject>> _objects;
    std::vector<Reference> _references;
    Ref<UiObject> _holder = make<UiObject>(), _root, _object;
    Ref<HostObject> _current;
};

} // namespace

Ref<UiObject> DataFileDeserializer::Deserialize(const std::string& text, const std::string& name) {
    Reader reader;
    int number = 0;
    try {
        for (size_t start = 0; start < text.size();) {
            size_t end = std::min(text.find('\n', start), text.size());
            std::string_view line(text.data() + start, end - start);
            if (line.ends_with('\r')) line.remove_suffix(1);
            ++number;
            reader.read(line);
            start = end + 1;
        }
        return reader.finish();
    } catch (const std::runtime_error& error) {
        throw std::runtime_error("Template " + name + ", line " + std::to_string(number) + ": " + error.what());
    }
}
