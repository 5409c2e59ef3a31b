#include "engine/node/GNode.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/input/GMouseInput.h"
#include <algorithm>
#include <cmath>

static const Register<GNode> registered("GNode", [](auto& c) {
    c.alias("node");
    c.property("name", &GNode::getName, &GNode::setName);
    c.property("x", &GNode::getX, &GNode::setX);
    c.property("y", &GNode::getY, &GNode::setY);
    c.property("scaleX", &GNode::getScaleX, &GNode::setScaleX);
    c.property("scaleY", &GNode::getScaleY, &GNode::setScaleY);
    c.property("rotation", &GNode::getRotation, &GNode::setRotation);
    c.property("red", &GNode::getRed, &GNode::setRed);
    c.property("green", &GNode::getGreen, &GNode::setGreen);
    c.property("blue", &GNode::getBlue, &GNode::setBlue);
    c.property("alpha", &GNode::getAlpha, &GNode::setAlpha);
    c.property("visible", &GNode::isVisible, &GNode::setVisible);
    c.property("active", &GNode::isActive, &GNode::setActive);
    c.property("cameraGroup", &GNode::getCameraGroup, &GNode::setCameraGroup);
    c.property("mouseEnabled", &GNode::isMouseEnabled, &GNode::setMouseEnabled);
    c.property("mouseChildren", &GNode::isMouseChildren, &GNode::setMouseChildren);
});

struct GNode::Listeners {
    GCallback1<const GMouseInput&> down, up, click, over, out;
};

GNode::GNode(std::string name) : _name(std::move(name)) {}

GNode::~GNode() { delete _listeners; }

void GNode::onDispose() {
    if (GNode* parent = _parent) parent->detach(this);
    _parent = nullptr;
    while (!_components.empty()) removeComponent(_components.back());
    disposeChildren();
    Object::onDispose();
}

GComponent* GNode::createWithComponent(const Class& type, const std::string& name) {
    return make<GNode>(name)->addComponent(type);
}

// Tree

GNode* GNode::getParent() const { return _parent; }

void GNode::addChild(GNode* child) { addChildAt(child, getChildCount()); }

void GNode::addChildAt(GNode* child, int index) {
    if (!child || child == this || child->isDisposed() || isDisposed()) return;
    for (GNode* above = _parent; above; above = above->_parent)
        if (above == child) return; // a node can't hang below itself
    Ref<GNode> held = child;
    if (GNode* old = child->_parent) old->detach(child);
    child->_parent = this;
    child->invalidate();
    _children.insert(_children.begin() + std::clamp(index, 0, getChildCount()), held);
}

void GNode::detach(GNode* child) {
    auto found = std::find(_children.begin(), _children.end(), child);
    if (found != _children.end()) _children.erase(found);
}

void GNode::removeChild(GNode* child) {
    if (!child || child->_parent != this) return;
    child->_parent = nullptr;
    child->invalidate();
    detach(child);
}

void GNode::disposeChildren() {
    while (!_children.empty()) {
        Ref<GNode> last = _children.back();
        last->dispose();
        detach(last); // one that refused, since it is being disposed further up
    }
}

GNode* GNode::getChildAt(int index) const {
    return index >= 0 && index < getChildCount() ? _children[size_t(index)].get() : nullptr;
}

GNode* GNode::getChildByName(const std::string& name) const {
    for (const Ref<GNode>& child : _children)
        if (child->_name == name) return child;
    return nullptr;
}

int GNode::getChildIndex(const GNode* child) const {
    auto found = std::find(_children.begin(), _children.end(), child);
    return found != _children.end() ? int(found - _children.begin()) : -1;
}

void GNode::setChildIndex(GNode* child, int index) {
    int from = getChildIndex(child);
    if (from < 0) return;
    Ref<GNode> held = child;
    _children.erase(_children.begin() + from);
    _children.insert(_children.begin() + std::clamp(index, 0, getChildCount()), held);
}

int GNode::getChildCount() const { return int(_children.size()); }
void GNode::putChildToFront(GNode* child) { setChildIndex(child, getChildCount()); }

bool GNode::isOnStage() const {
    if (!Engine::exists()) return false;
    const GNode* top = this;
    while (top->_parent) top = top->_parent;
    return top == Engine::instance().root();
}

// Components

GComponent* GNode::addComponent(const Class& type) {
    if (isDisposed()) return nullptr;
    Ref<Object> made = type.create();
    auto* component = dynamic_cast<GComponent*>(made.get());
    if (!component) return nullptr;
    _components.push_back(component);
    component->_node = this;
    component->init();
    return component;
}

void GNode::removeComponent(GComponent* component) {
    auto found = std::find(_components.begin(), _components.end(), component);
    if (found == _components.end()) return;
    Ref<GComponent> held = *found;
    _components.erase(found);
    held->dispose();
    held->_node = nullptr;
}

// Place and colour

void GNode::invalidate() {
    if (!_placed) return; // then nothing below is placed either
    _placed = false;
    for (const Ref<GNode>& child : _children) child->invalidate();
}

void GNode::place() {
    if (_placed) return;
    _placed = true;
    double sine = std::sin(_rotation), cosine = std::cos(_rotation);
    GMatrix local{cosine * _scaleX, sine * _scaleX, -sine * _scaleY, cosine * _scaleY, _x, _y};
    GNode* parent = _parent;
    if (!parent) {
        _worldX = _x, _worldY = _y, _worldScaleX = _scaleX, _worldScaleY = _scaleY, _worldRotation = _rotation;
        _worldRed = _red, _worldGreen = _green, _worldBlue = _blue, _worldAlpha = _alpha;
        _worldMatrix = local;
        _skewed = false;
        return;
    }
    parent->place();
    _worldMatrix = parent->_worldMatrix * local;
    _worldX = _worldMatrix.tx, _worldY = _worldMatrix.ty;
    _worldScaleX = parent->_worldScaleX * _scaleX;
    _worldScaleY = parent->_worldScaleY * _scaleY;
    bool mirrored = parent->_worldScaleX * parent->_worldScaleY < 0;
    _worldRotation = parent->_worldRotation + (mirrored ? -_rotation : _rotation);
    _skewed = parent->_skewed || (_rotation != 0 && std::abs(parent->_worldScaleX) != std::abs(parent->_worldScaleY));
    _worldRed = parent->_worldRed * _red;
    _worldGreen = parent->_worldGreen * _green;
    _worldBlue = parent->_worldBlue * _blue;
    _worldAlpha = parent->_worldAlpha * _alpha;
}

#define LOCAL(name, field)                                                                                             \
    void GNode::set##name(double value) {                                                                              \
        if (field == value) return;                                                                                    \
        field = value;                                                                                                 \
        invalidate();                                                                                                  \
    }
LOCAL(X, _x)
LOCAL(Y, _y)
LOCAL(ScaleX, _scaleX)
LOCAL(ScaleY, _scaleY)
LOCAL(Rotation, _rotation)
LOCAL(Red, _red)
LOCAL(Green, _green)
LOCAL(Blue, _blue)
LOCAL(Alpha, _alpha)
#undef LOCAL

void GNode::setPosition(double x, double y) {
    setX(x);
    setY(y);
}

void GNode::setScale(double x, double y) {
    setScaleX(x);
    setScaleY(y);
}

void GNode::setColor(int rgb) {
    setRed((rgb >> 16 & 255) / 255.0);
    setGreen((rgb >> 8 & 255) / 255.0);
    setBlue((rgb & 255) / 255.0);
}

// Reading works the values out; writing one holds until something local or above changes.
#define WORLD(name, field, matrix)                                                                                     \
    double GNode::getWorld##name() const {                                                                             \
        const_cast<GNode*>(this)->place();                                                                             \
        return field;                                                                                                  \
    }                                                                                                                  \
    void GNode::setWorld##name(double value) {                                                                         \
        place();                                                                                                       \
        field = value;                                                                                                 \
        matrix;                                                                                                        \
        for (const Ref<GNode>& child : _children) child->invalidate();                                                 \
    }
WORLD(X, _worldX, _worldMatrix.tx = value)
WORLD(Y, _worldY, _worldMatrix.ty = value)
WORLD(ScaleX, _worldScaleX, setWorldShape())
WORLD(ScaleY, _worldScaleY, setWorldShape())
WORLD(Rotation, _worldRotation, setWorldShape())
WORLD(Red, _worldRed, )
WORLD(Green, _worldGreen, )
WORLD(Blue, _worldBlue, )
WORLD(Alpha, _worldAlpha, )
#undef WORLD

void GNode::setWorldShape() {
    double sine = std::sin(_worldRotation), cosine = std::cos(_worldRotation);
    _worldMatrix = {
        cosine * _worldScaleX, sine * _worldScaleX, -sine * _worldScaleY, cosine * _worldScaleY, _worldX, _worldY};
    _skewed = false;
}

GMatrix GNode::getWorldMatrix() const {
    const_cast<GNode*>(this)->place();
    return _worldMatrix;
}

bool GNode::isSkewed() const {
    const_cast<GNode*>(this)->place();
    return _skewed;
}

void GNode::setVisible(bool value) { _visible = value; }
void GNode::setActive(bool value) { _active = value; }
void GNode::setCameraGroup(int bits) { _cameraGroup = bits; }

// Input

GCallback1<const GMouseInput&>& GNode::onMouseDown() { return listeners().down; }
GCallback1<const GMouseInput&>& GNode::onMouseUp() { return listeners().up; }
GCallback1<const GMouseInput&>& GNode::onMouseClick() { return listeners().click; }
GCallback1<const GMouseInput&>& GNode::onMouseOver() { return listeners().over; }
GCallback1<const GMouseInput&>& GNode::onMouseOut() { return listeners().out; }

GNode::Listeners& GNode::listeners() {
    if (!_listeners) _listeners = new Listeners;
    return *_listeners;
}

GCallback1<const GMouseInput&>* GNode::getMouseListeners(const std::string& type) const {
    if (!_listeners) return nullptr;
    if (type == GMouseInput::DOWN) return &_listeners->down;
    if (type == GMouseInput::UP) return &_listeners->up;
    if (type == GMouseInput::CLICK) return &_listeners->click;
    if (type == GMouseInput::OVER) return &_listeners->over;
    if (type == GMouseInput::OUT) return &_listeners->out;
    return nullptr;
}
