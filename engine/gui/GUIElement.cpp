#include "engine/gui/GUIElement.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/GDebug.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/gui/GUILayout.h"
#include "engine/gui/GUISkin.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/input/GMouseInput.h"
#include "engine/input/GPointer.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <optional>
#include <unordered_map>

static const RegisterEnum<GUIAlignType> alignTypes{{"NONE", GUIAlignType::NONE},
                                                   {"TOP_LEFT", GUIAlignType::TOP_LEFT},
                                                   {"TOP_CENTER", GUIAlignType::TOP_CENTER},
                                                   {"TOP_RIGHT", GUIAlignType::TOP_RIGHT},
                                                   {"MIDDLE_LEFT", GUIAlignType::MIDDLE_LEFT},
                                                   {"MIDDLE_CENTER", GUIAlignType::MIDDLE_CENTER},
                                                   {"MIDDLE_RIGHT", GUIAlignType::MIDDLE_RIGHT},
                                                   {"BOTTOM_LEFT", GUIAlignType::BOTTOM_LEFT},
                                                   {"BOTTOM_CENTER", GUIAlignType::BOTTOM_CENTER},
                                                   {"BOTTOM_RIGHT", GUIAlignType::BOTTOM_RIGHT}};

static const Register<GUIElement> registered("GUIElement", [](auto& c) {
    c.alias("element");
    c.property("name", &GUIElement::getName, &GUIElement::setName);
    c.property("anchorLeft", &GUIElement::getAnchorLeft, &GUIElement::setAnchorLeft);
    c.property("anchorRight", &GUIElement::getAnchorRight, &GUIElement::setAnchorRight);
    c.property("anchorTop", &GUIElement::getAnchorTop, &GUIElement::setAnchorTop);
    c.property("anchorBottom", &GUIElement::getAnchorBottom, &GUIElement::setAnchorBottom);
    c.property("anchorX", &GUIElement::getAnchorX, &GUIElement::setAnchorX);
    c.property("anchorY", &GUIElement::getAnchorY, &GUIElement::setAnchorY);
    c.property("left", &GUIElement::getLeft, &GUIElement::setLeft);
    c.property("right", &GUIElement::getRight, &GUIElement::setRight);
    c.property("top", &GUIElement::getTop, &GUIElement::setTop);
    c.property("bottom", &GUIElement::getBottom, &GUIElement::setBottom);
    c.property("pivotX", &GUIElement::getPivotX, &GUIElement::setPivotX);
    c.property("pivotY", &GUIElement::getPivotY, &GUIElement::setPivotY);
    c.property("anchorAlign", &GUIElement::getAnchorAlign, &GUIElement::setAnchorAlign);
    c.property("pivotAlign", &GUIElement::getPivotAlign, &GUIElement::setPivotAlign);
    c.property("preferredWidth", &GUIElement::getPreferredWidth, &GUIElement::setPreferredWidth);
    c.property("preferredHeight", &GUIElement::getPreferredHeight, &GUIElement::setPreferredHeight);
    c.property("expand", &GUIElement::isExpand, &GUIElement::setExpand);
    c.property("skin", &GUIElement::getSkin, &GUIElement::setSkin);
    c.property("visible", &GUIElement::isVisible, &GUIElement::setVisible);
    c.property("red", &GUIElement::getRed, &GUIElement::setRed);
    c.property("green", &GUIElement::getGreen, &GUIElement::setGreen);
    c.property("blue", &GUIElement::getBlue, &GUIElement::setBlue);
    c.property("alpha", &GUIElement::getAlpha, &GUIElement::setAlpha);
    c.property("color", &GUIElement::getColor, &GUIElement::setColor);
    c.property("useMask", &GUIElement::isUseMask, &GUIElement::setUseMask);
    c.property("flushBatch", &GUIElement::isFlushBatch, &GUIElement::setFlushBatch);
    c.property("model", &GUIElement::getModel, &GUIElement::setModel);
    c.property("mouseEnabled", &GUIElement::isMouseEnabled, &GUIElement::setMouseEnabled);
    c.property("mouseChildren", &GUIElement::isMouseChildren, &GUIElement::setMouseChildren);
    c.property("mouseDown", &GUIElement::getMouseDown, &GUIElement::setMouseDown);
    c.property("mouseUp", &GUIElement::getMouseUp, &GUIElement::setMouseUp);
    c.property("mouseClick", &GUIElement::getMouseClick, &GUIElement::setMouseClick);
    c.property("mouseOver", &GUIElement::getMouseOver, &GUIElement::setMouseOver);
    c.property("mouseOut", &GUIElement::getMouseOut, &GUIElement::setMouseOut);
});

namespace {
constexpr double NOWHERE = std::numeric_limits<double>::quiet_NaN();
constexpr int VISITS_BEFORE_INDEX = 4000; // elements searched through without a change in between
std::function<Dynamic(const Dynamic&)> modelHook;

/// The fraction that an alignment stands for: column 0 to 2, row 0 to 2.
double columnOf(GUIAlignType align) { return (int(align) - 1) % 3 * 0.5; }
double rowOf(GUIAlignType align) { return (int(align) - 1) / 3 * 0.5; }
} // namespace

struct GUIElement::Mouse {
    std::array<GCallback1<const GMouseInput&>, MOUSE_EVENTS> lists;
    std::array<std::string, MOUSE_EVENTS> handlers;
    double eyesX = 0, eyesY = 0; // where the player looks for its middle
    double seenTime = 0;
    int frame = 0; // in which it was drawn last
    bool isElsewhere(const Axis& x, const Axis& y) const; // than where he looks
    void drawn(const Axis& x, const Axis& y);
};

struct GUIElement::NameIndex {
    int visited = 0;
    bool built = false;
    std::unordered_map<std::string_view, GUIElement*> first;
};

GUIElement::GUIElement(GUISkin* skin) {
    if (skin) setSkin(skin);
}

GUIElement::~GUIElement() = default;

void GUIElement::onDispose() {
    if (_parent) {
        GUIElement* parent = std::exchange(_parent, nullptr);
        parent->detach(this);
    }
    disposeChildren();
    setSkin(nullptr);
    _layout = nullptr;
    userData = {}; // it may hold this very element
    _index = nullptr;
    Object::onDispose();
}

// Tree

void GUIElement::setName(const std::string& value) {
    if (_name == value) return;
    _name = value;
    treeChanged();
}

GUIElement* GUIElement::getRoot() const {
    auto* top = const_cast<GUIElement*>(this);
    while (top->_parent) top = top->_parent;
    return top;
}

GUI* GUIElement::getGui() const { return getRoot()->_gui; }

void GUIElement::treeChanged() {
    for (GUIElement* above = this; above; above = above->_parent) above->_index = nullptr;
}

void GUIElement::addChild(GUIElement* child) { addChildAt(child, getChildCount()); }

void GUIElement::addChildAt(GUIElement* child, int index) {
    if (!child || child->isDisposed() || isDisposed()) return;
    for (GUIElement* above = this; above; above = above->_parent)
        if (above == child) return; // an element can't hang below itself
    Ref<GUIElement> held = child;
    if (child->_parent) child->_parent->detach(child);
    child->_parent = this;
    _children.insert(_children.begin() + std::clamp(index, 0, getChildCount()), held);
    child->_dirty = false; // so that the mark travels up again
    child->setDirty();
    treeChanged();
}

void GUIElement::detach(GUIElement* child) {
    auto found = std::find(_children.begin(), _children.end(), child);
    if (found == _children.end()) return;
    _children.erase(found);
    setDirty();
    treeChanged();
}

void GUIElement::removeChild(GUIElement* child) {
    if (!child || child->_parent != this) return;
    Ref<GUIElement> held = child;
    child->_parent = nullptr;
    child->_dirty = true;
    detach(child);
}

void GUIElement::disposeChildren() {
    while (!_children.empty()) {
        Ref<GUIElement> last = _children.back();
        last->dispose();
        detach(last);
    }
}

GUIElement* GUIElement::getChildAt(int index) const {
    return index >= 0 && index < getChildCount() ? _children[size_t(index)].get() : nullptr;
}

int GUIElement::getChildIndex(const GUIElement* child) const {
    auto found = std::find(_children.begin(), _children.end(), child);
    return found != _children.end() ? int(found - _children.begin()) : -1;
}

void GUIElement::setChildIndex(GUIElement* child, int index) {
    int from = getChildIndex(child);
    if (from < 0) return;
    Ref<GUIElement> held = child;
    _children.erase(_children.begin() + from);
    _children.insert(_children.begin() + std::clamp(index, 0, getChildCount()), held);
    setDirty();
    treeChanged();
}

GUIElement* GUIElement::getChildByName(std::string_view name, bool recursive) const {
    size_t arrow = name.find("->");
    if (arrow != std::string_view::npos) {
        GUIElement* first = getChildByName(name.substr(0, arrow), recursive);
        return first ? first->getChildByName(name.substr(arrow + 2), recursive) : nullptr;
    }
    int visited = 0;
    if (!recursive) return search(name, false, visited);
    if (!_index) _index = std::make_unique<NameIndex>();
    if (!_index->built) {
        GUIElement* found = search(name, true, visited);
        _index->visited += visited;
        if (_index->visited < VISITS_BEFORE_INDEX) return found;
        _index->built = true;
        std::vector<GUIElement*> open(1, const_cast<GUIElement*>(this));
        while (!open.empty()) { // in the order in which `search` goes
            GUIElement* element = open.back();
            open.pop_back();
            if (element != this) _index->first.emplace(element->_name, element);
            for (auto child = element->_children.rbegin(); child != element->_children.rend(); ++child)
                open.push_back(*child);
        }
        return found;
    }
    auto found = _index->first.find(name);
    return found != _index->first.end() ? found->second : nullptr;
}

GUIElement* GUIElement::search(std::string_view name, bool recursive, int& visited) const {
    for (const Ref<GUIElement>& child : _children) {
        ++visited;
        if (child->_name == name) return child;
        if (!recursive) continue;
        if (GUIElement* found = child->search(name, true, visited)) return found;
    }
    return nullptr;
}

// Place

void GUIElement::Axis::place(double parentStart, double parentSize, bool expand, double unit, bool fits) {
    if (anchorStart == anchorEnd) {
        size = ownSize(expand) * unit;
        double room = parentSize - (insetStart + insetEnd) * unit;
        if (fits && room > 0) size = std::min(size, room);
        start = parentStart + parentSize * anchorStart + offset * unit - size * pivot;
    } else {
        start = parentStart + parentSize * anchorStart + insetStart * unit;
        size = parentStart + parentSize * anchorEnd - insetEnd * unit - start;
    }
}

void GUIElement::setAnchorStart(Axis& axis, double value) {
    if (_anchorAlign != GUIAlignType::NONE) return;
    if (value > axis.anchorEnd) axis.anchorEnd = value;
    axis.anchorStart = value;
    setDirty();
}

void GUIElement::setAnchorEnd(Axis& axis, double value) {
    if (_anchorAlign != GUIAlignType::NONE) return;
    if (value < axis.anchorStart) axis.anchorStart = value;
    axis.anchorEnd = value;
    setDirty();
}

void GUIElement::setAnchorAlign(GUIAlignType value) {
    _anchorAlign = value;
    if (value == GUIAlignType::NONE) return;
    _x.anchorStart = _x.anchorEnd = columnOf(value);
    _y.anchorStart = _y.anchorEnd = rowOf(value);
    setDirty();
}

void GUIElement::setPivotAlign(GUIAlignType value) {
    _pivotAlign = value;
    if (value == GUIAlignType::NONE) return;
    _x.pivot = columnOf(value);
    _y.pivot = rowOf(value);
    setDirty();
}

void GUIElement::setExpand(bool value) {
    _expand = value;
    setDirty();
}

void GUIElement::setLayout(GUILayout* value) {
    _layout = value;
    if (value) value->_element = this;
    setDirty();
}

void GUIElement::setDirty() {
    for (GUIElement* above = this; above; above = above->_parent) {
        if (above != this && above->_dirty && !above->_measured) break;
        above->_dirty = true;
        above->_measured = false;
    }
}

void GUIElement::measure() const {
    if (_measured) return;
    _measured = true;
    double width = 0, height = 0;
    if (_layout) {
        for (const Ref<GUIElement>& child : _children) child->measure();
        _layout->measure(*this, width, height);
    }
    if (_skin) {
        // A mirrored picture reports a size below zero.
        width = std::max(width, std::abs(_skin->getMinWidth()));
        height = std::max(height, std::abs(_skin->getMinHeight()));
    }
    const_cast<GUIElement*>(this)->_x.minimum = width;
    const_cast<GUIElement*>(this)->_y.minimum = height;
}

GRectangle GUIElement::findPlace(const GRectangle& parent, double unit) const {
    Axis x = _x, y = _y; // `arrange` compares with its own
    bool fits = _layout && _layout->isFits();
    x.place(parent.x, parent.width, _expand, unit, fits && !_layout->isColumn());
    y.place(parent.y, parent.height, _expand, unit, fits && !_layout->isRow());
    return {x.start, y.start, x.size, y.size};
}

void GUIElement::arrange(const GRectangle& r, double unit) {
    bool same = _x.start == r.x && _y.start == r.y && _x.size == r.width && _y.size == r.height && _unit == unit;
    if (same && !_dirty) return;
    _dirty = false;
    _x.start = r.x, _y.start = r.y, _x.size = r.width, _y.size = r.height;
    _unit = unit;
    if (_skin) _skin->elementPlaced(r.width / unit, r.height / unit);
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->measure();
    if (_layout) return _layout->arrange(*this);
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->arrange(_children[i]->findPlace(r, unit), unit);
}

void GUIElement::layOut() const {
    GUIElement* root = getRoot();
    if (!root->_dirty) return;
    root->measure();
    root->arrange(root->findPlace(root->_gui ? root->_gui->getPlacedBounds() : GRectangle{}, 1), 1);
}

double GUIElement::getMinWidth() const {
    measure();
    return _x.minimum;
}

double GUIElement::getMinHeight() const {
    measure();
    return _y.minimum;
}

double GUIElement::getFinalWidth() const {
    layOut();
    return _x.size;
}

double GUIElement::getFinalHeight() const {
    layOut();
    return _y.size;
}

double GUIElement::getWorldLeft() const {
    layOut();
    return getGui() ? _x.start : NOWHERE;
}

double GUIElement::getWorldTop() const {
    layOut();
    return getGui() ? _y.start : NOWHERE;
}

double GUIElement::getWorldRight() const { return getWorldLeft() + _x.size; }
double GUIElement::getWorldBottom() const { return getWorldTop() + _y.size; }

// Look

void GUIElement::setSkin(GUISkin* value) {
    if (value == _skin.get() || (value && _skin && _skin->getOrigin() == value)) return;
    Ref<GUISkin> next = value;
    bool shared = value && ((!value->getId().empty() && !value->getOrigin()) ||
                            (value->getElement() && value->getElement() != this));
    if (shared) next = value->clone();
    Ref<GUISkin> last = std::exchange(_skin, next);
    if (last) {
        last->attach(nullptr);
        if (last->getOrigin()) last->dispose(); // a clone ends with its element's interest
    }
    if (_skin) {
        _skin->attach(this);
        if (!_model.isNull()) _skin->elementModelChanged(this);
    }
    setDirty();
}

void GUIElement::setVisible(bool value) {
    if (_visible == value) return;
    _visible = value;
    if (_parent) _parent->setDirty();
}

int GUIElement::getColor() const {
    auto channel = [](double value) { return int(std::clamp(value, 0.0, 1.0) * 255); };
    return channel(_color.red) << 16 | channel(_color.green) << 8 | channel(_color.blue);
}

void GUIElement::setColor(int rgb) {
    _color.red = (rgb >> 16 & 255) / 255.0;
    _color.green = (rgb >> 8 & 255) / 255.0;
    _color.blue = (rgb & 255) / 255.0;
}

namespace {
std::vector<GRectangle> masks; // of the lists that are being drawn, the innermost last

/// Ends also when a skin fails while it draws: the frame goes on without that GUI.
struct Mask {
    explicit Mask(const GRectangle& area) { masks.push_back(area); }
    ~Mask() { masks.pop_back(); }
};

/// Pictures and texts may be somewhat larger than their element. Figures aren't left out: they learn here where they are.
bool isCutOff(const GRectangle& place, const GUISkin* skin) {
    if (masks.empty()) return false;
    const GRectangle& mask = masks.back();
    double around = place.width + place.height + 400;
    bool isNear = place.right() + around > mask.x && place.x - around < mask.right() &&
                  place.bottom() + around > mask.y && place.y - around < mask.bottom();
    return !isNear && (dynamic_cast<const GUITextureSkin*>(skin) || dynamic_cast<const GUIFontSkin*>(skin));
}
} // namespace

void GUIElement::render(IGContext& context, const GColor& above) {
    if (!_visible) return;
    if (_mouse) _mouse->drawn(_x, _y);
    GColor color = above * _color;
    if (_skin && !isCutOff({_x.start, _y.start, _x.size, _y.size}, _skin)) {
        GColor own = color * GColor{_skin->getRed(), _skin->getGreen(), _skin->getBlue(), _skin->getAlpha()};
        _skin->render(context, _x.start, _y.start, _x.start + _x.size, _y.start + _y.size, own.red, own.green, own.blue,
                      own.alpha);
    }
    if (_children.empty()) return;
    std::optional<Mask> mask;
    if (_useMask) mask.emplace(GRectangle{_x.start, _y.start, _x.size, _y.size}), context.pushMask(masks.back());
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->render(context, color);
    if (_useMask) context.popMask();
}

// Model

void GUIElement::setModelHook(std::function<Dynamic(const Dynamic&)> hook) { modelHook = std::move(hook); }

void GUIElement::setModel(const Dynamic& value) {
    _model = modelHook ? modelHook(value) : value;
    if (_skin) _skin->elementModelChanged(this);
    setDirty();
    _onModelChanged.dispatch(this);
}

// Prototypes and states

Ref<GPrototype> GUIElement::getPrototype() { return _prototype; }

void GUIElement::bindPrototype(const GPrototype& prototype) {
    _prototype = const_cast<GPrototype*>(&prototype);
    for (const GPrototype::Property& p : prototype.properties)
        if (!p.state.empty() && !prototype.find(p.name)) _plainValues.emplace_back(p.name, getProperty(*this, p.name));
    for (const GPrototype::Property& p : prototype.properties)
        if (p.state.empty()) applyAttribute(p.name, p.value, p.line);
    for (const Ref<GPrototype>& part : prototype.children) {
        Ref<Object> made = GPrototypeFactory::createInstance(*part);
        if (auto* child = dynamic_cast<GUIElement*>(made.get())) addChild(child);
        else if (auto* layout = dynamic_cast<GUILayout*>(made.get())) setLayout(layout);
        else if (auto* skin = dynamic_cast<GUISkin*>(made.get())) setSkin(skin);
        else if (made) GDebug::warning(part->place() + ": <" + part->name + "> does not belong into an element");
    }
}

void GUIElement::applyAttribute(const std::string& name, const std::string& value, int line) {
    if (name != "skin") {
        if (name == "model") setModel(value);
        else GPrototypeFactory::setAttribute(*this, *_prototype, name, value, line);
        return;
    }
    if (value.empty() || value == "null") return setSkin(nullptr);
    std::string id = value[0] == '@' ? value.substr(1) : value;
    GUISkin* skin = GUISkinManager::getSkin(id);
    if (!skin) GDebug::warning(_prototype->place(line) + ": there is no skin " + id);
    setSkin(skin);
}

bool GUIElement::hasState(const std::string& name) const { return _prototype && _prototype->hasState(name); }

void GUIElement::setState(const std::string& name) {
    if (_prototype) {
        Ref<GPrototype> prototype = _prototype;
        if (name.empty() || name == "default") {
            _state = name;
            for (const auto& [attribute, value] : _plainValues)
                if (attribute == "skin") setSkin(value.to<GUISkin>());
                else setProperty(*this, attribute, value);
            for (const GPrototype::Property& p : prototype->properties) {
                if (!p.state.empty()) continue;
                bool changes =
                    std::any_of(prototype->properties.begin(), prototype->properties.end(),
                                [&](const GPrototype::Property& o) { return !o.state.empty() && o.name == p.name; });
                if (changes) applyAttribute(p.name, p.value, p.line);
            }
        }
        for (const GPrototype::Property& p : prototype->properties) {
            if (p.state.empty() || p.state != name) continue;
            _state = name;
            applyAttribute(p.name, p.value, p.line);
        }
    }
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->setState(name);
}

// Input

GCallback1<const GMouseInput&>& GUIElement::listeners(MouseEvent event) {
    if (!_mouse) _mouse = std::make_unique<Mouse>();
    return _mouse->lists[event];
}

bool GUIElement::hasMouseListeners() const {
    return _mouse && std::any_of(_mouse->lists.begin(), _mouse->lists.end(),
                                 [](const auto& list) { return list.hasListeners(); });
}

template<GUIElement::MouseEvent E> void GUIElement::named(const GMouseInput& input) {
    Object* controller = getController();
    if (!controller) return;
    std::string name = _mouse->handlers[E];
    auto handler = bindNamed<const GMouseInput&>(controller, name);
    if (handler) handler(input);
    else GDebug::warning(Class::of(*controller).getName() + " has no handler " + name + " for " + _name);
}

void GUIElement::setHandler(MouseEvent event, const std::string& name) {
    if (name.empty() && !_mouse) return;
    static constexpr void (GUIElement::*callers[])(const GMouseInput&) = {
        &GUIElement::named<DOWN>, &GUIElement::named<UP>, &GUIElement::named<CLICK>, &GUIElement::named<OVER>,
        &GUIElement::named<OUT>};
    GCallback1<const GMouseInput&>& list = listeners(event);
    _mouse->handlers[event] = name;
    if (name.empty()) list.remove(bind(this, callers[event]));
    else list.add(bind(this, callers[event])); // once, also when its list was emptied in between
}

bool GUIElement::Mouse::isElsewhere(const Axis& x, const Axis& y) const {
    constexpr double SMALLEST = 64; // a button that pulses or sinks under the finger stays where it is
    return std::abs(x.start + x.size / 2 - eyesX) * 2 > std::max(SMALLEST, x.size) ||
           std::abs(y.start + y.size / 2 - eyesY) * 2 > std::max(SMALLEST, y.size);
}

void GUIElement::Mouse::drawn(const Axis& x, const Axis& y) {
    constexpr double BEHIND = 100; // milliseconds that the eyes are late when they follow it
    int now = Engine::instance().getCurrentFrameId(), last = std::exchange(frame, now);
    if (last == now) return; // another camera shows it, too
    bool isNew = last + 1 < now || isElsewhere(x, y);
    double follows = isNew ? 1 : GPointer::getLook() / BEHIND;
    eyesX += (x.start + x.size / 2 - eyesX) * follows;
    eyesY += (y.start + y.size / 2 - eyesY) * follows;
    seenTime = isNew ? 0 : seenTime + GPointer::getLook();
}

double GUIElement::getSeenTime() const {
    bool isShown = _mouse && _mouse->frame + 1 >= Engine::instance().getCurrentFrameId();
    return isShown && !_mouse->isElsewhere(_x, _y) ? _mouse->seenTime : 0;
}

void GUIElement::renew() {
    if (_mouse) _mouse->seenTime = 0;
    for (const Ref<GUIElement>& child : _children) child->renew();
}

std::string GUIElement::getHandler(MouseEvent event) const { return _mouse ? _mouse->handlers[event] : ""; }

Object* GUIElement::getController() const {
    for (const GUIElement* above = this; above; above = above->_parent)
        if (Object* controller = above->_controller) return controller;
    return nullptr;
}

void GUIElement::dispatchMouse(const GMouseInput& input) {
    if (!_mouse) return;
    static const char* const types[] = {GMouseInput::DOWN, GMouseInput::UP,  GMouseInput::CLICK,
                                        GMouseInput::OVER, GMouseInput::OUT, GMouseInput::MOVE};
    for (int event = 0; event < MOUSE_EVENTS; ++event)
        if (input.type == types[event]) return _mouse->lists[size_t(event)].dispatch(input);
}
