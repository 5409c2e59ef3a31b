/*
 * Keeps the colour and rotation of an element's look, and a registry of skins by id. Giving a skin
 * an id registers it, and changing the id moves the entry. The registry holds references, which
 * keep a skin alive until its entry is replaced or removed. Clones point to the first skin they
 * came from and ignore the id passed to the constructor.
 */
#include "engine/gui/GUISkin.h"
#include "base/Register.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include <algorithm>
#include <unordered_map>

static const Register<GUISkin> registered("GUISkin", [](auto& c) {
    c.property("id", &GUISkin::getId, &GUISkin::setId);
    c.property("red", &GUISkin::getRed, &GUISkin::setRed);
    c.property("green", &GUISkin::getGreen, &GUISkin::setGreen);
    c.property("blue", &GUISkin::getBlue, &GUISkin::setBlue);
    c.property("alpha", &GUISkin::getAlpha, &GUISkin::setAlpha);
    // Overwrites red, green and blue, so whichever comes later in a prototype wins.
    c.property("color", &GUISkin::getColor, &GUISkin::setColor);
    c.property("rotation", &GUISkin::getRotation, &GUISkin::setRotation);
});

GUISkin::GUISkin(const std::string& id, GUISkin* origin)
    : _origin(origin && origin->getOrigin() ? origin->getOrigin() : origin) {
    if (!origin) setId(id);
}

void GUISkin::setId(const std::string& id) {
    if (_id == id) return;
    if (!_id.empty()) GUISkinManager::removeSkin(_id, this);
    _id = id;
    if (!_id.empty()) GUISkinManager::addSkin(_id, this);
}

int GUISkin::getColor() const {
    // Cuts off rather than rounds: 0.5 becomes 127. The clamp keeps a value above 1 from spilling
    // into the next channel.
    auto channel = [](double value) { return int(std::clamp(value, 0.0, 1.0) * 255); };
    return channel(_red) << 16 | channel(_green) << 8 | channel(_blue);
}

void GUISkin::setColor(int rgb) {
    _red = (rgb >> 16 & 255) / 255.0;
    _green = (rgb >> 8 & 255) / 255.0;
    _blue = (rgb & 255) / 255.0;
}

void GUISkin::attach(GUIElement* element) { _element = element; }

void GUISkin::changed() {
    if (_element) _element->setDirty();
}

void GUISkin::copyTo(GUISkin& clone) const {
    clone._red = _red, clone._green = _green, clone._blue = _blue, clone._alpha = _alpha, clone._rotation = _rotation;
}

void GUISkin::bindPrototype(const GPrototype& prototype) {
    for (const GPrototype::Property& p : prototype.properties)
        if (p.state.empty() && p.name != "id")
            GPrototypeFactory::setAttribute(*this, prototype, p.name, p.value, p.line);
    setId(prototype.get("id")); // last: who asks for it gets it whole
}

void GUISkin::onDispose() {
    if (!_id.empty()) GUISkinManager::removeSkin(_id, this);
    // The element may wear another skin by now, which has to stay. _element is cleared first, so a
    // changed() during setSkin() reaches nobody.
    if (GUIElement* element = _element; element && element->getSkin() == this) {
        _element = nullptr;
        element->setSkin(nullptr);
    }
    Object::onDispose();
}

namespace {
std::unordered_map<std::string, Ref<GUISkin>>& skins() {
    // Never deleted, so skins that go late at program exit still find it.
    static auto* map = new std::unordered_map<std::string, Ref<GUISkin>>;
    return *map;
}
} // namespace

GCallback1<GUISkin*>& GUISkinManager::onSkinChanged() {
    static auto* list = new GCallback1<GUISkin*>;
    return *list;
}

GUISkin* GUISkinManager::getSkin(const std::string& id) {
    auto found = skins().find(id);
    return found != skins().end() ? found->second.get() : nullptr;
}

std::vector<GUISkin*> GUISkinManager::getAllSkins() {
    std::vector<GUISkin*> all;
    for (const auto& [id, skin] : skins()) all.push_back(skin);
    return all;
}

void GUISkinManager::addSkin(const std::string& id, GUISkin* skin) {
    // Asked before the entry is written, since afterwards it exists in any case. A first
    // registration is not announced.
    bool replaces = skins().contains(id);
    skins()[id] = skin;
    if (replaces) onSkinChanged().dispatch(skin);
}

void GUISkinManager::removeSkin(const std::string& id, GUISkin* skin) {
    auto found = skins().find(id);
    // A replaced skin still carries its id; without the comparison its disposal would remove its
    // successor.
    if (found != skins().end() && found->second == skin) skins().erase(found);
}

void GUISkinManager::disposeAll() {
    // Goes through a copy of the list, as disposing a skin erases its entry from the map.
    for (GUISkin* skin : getAllSkins()) skin->dispose();
}
