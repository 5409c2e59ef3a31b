#pragma once
#include "base/Class.h"
#include "base/Object.h"
#include "engine/GCallback.h"
#include "engine/geom/GMatrix.h"
#include <string>
#include <vector>

class GComponent;
class GMouseInput;

/// One place in the scene: a position, a colour and the components that draw or act there. Children draw in their
/// order, the last on top, and inherit place, colour and visibility.
class GNode : public Object {
public:
    explicit GNode(std::string name = "");
    ~GNode() override;

    /// A new node with one component on it; the component gets its node, then `init`.
    template<class T> static T* createWithComponent(const std::string& name = "");
    static GComponent* createWithComponent(const Class& type, const std::string& name = "");

    const std::string& getName() const { return _name; }
    void setName(std::string value) { _name = std::move(value); }

    // Tree
    GNode* getParent() const;
    void addChild(GNode* child); // to the end, also if it is a child already or another's
    void addChildAt(GNode* child, int index);
    void removeChild(GNode* child); // lives on while somebody holds it
    void disposeChildren();
    GNode* getChildAt(int index) const; // null beyond the ends
    GNode* getChildByName(const std::string& name) const;
    int getChildIndex(const GNode* child) const; // -1: none of ours
    void setChildIndex(GNode* child, int index);
    int getChildCount() const;
    void putChildToFront(GNode* child);
    bool isOnStage() const; // hangs on the engine's root

    // Components
    template<class T> T* addComponent();
    GComponent* addComponent(const Class& type);
    template<class T> T* getComponent() const; // the first that is a T, or null
    const std::vector<Ref<GComponent>>& getComponents() const { return _components; }
    void removeComponent(GComponent* component); // disposes it

    // Place and colour, relative to the parent; factors are not clamped
    double getX() const { return _x; }
    double getY() const { return _y; }
    double getScaleX() const { return _scaleX; }
    double getScaleY() const { return _scaleY; }
    double getRotation() const { return _rotation; } // radians, clockwise on the screen
    double getRed() const { return _red; }
    double getGreen() const { return _green; }
    double getBlue() const { return _blue; }
    double getAlpha() const { return _alpha; }
    void setX(double value);
    void setY(double value);
    void setPosition(double x, double y);
    void setScaleX(double value);
    void setScaleY(double value);
    void setScale(double x, double y);
    void setRotation(double value);
    void setRed(double value);
    void setGreen(double value);
    void setBlue(double value);
    void setAlpha(double value);
    void setColor(int rgb); // 0xRRGGBB

    // The same in the world. Setting them fixes what an unparented node is drawn with.
    double getWorldX() const;
    double getWorldY() const;
    double getWorldScaleX() const;
    double getWorldScaleY() const;
    double getWorldRotation() const;
    double getWorldRed() const;
    double getWorldGreen() const;
    double getWorldBlue() const;
    double getWorldAlpha() const;
    void setWorldX(double value);
    void setWorldY(double value);
    void setWorldScaleX(double value);
    void setWorldScaleY(double value);
    void setWorldRotation(double value);
    void setWorldRed(double value);
    void setWorldGreen(double value);
    void setWorldBlue(double value);
    void setWorldAlpha(double value);
    GMatrix getWorldMatrix() const;
    /// A turned node below an unevenly scaled one: only the matrix shows it right.
    bool isSkewed() const;

    // Seen and updated: a node needs both to be seen
    bool isVisible() const { return _visible; }
    void setVisible(bool value);
    bool isActive() const { return _active; }
    void setActive(bool value);

    /// Bits of the cameras that draw this subtree; 0 takes the parent's.
    int getCameraGroup() const { return _cameraGroup; }
    void setCameraGroup(int bits);

    // Input
    bool isMouseEnabled() const { return _mouseEnabled; }
    void setMouseEnabled(bool value) { _mouseEnabled = value; }
    bool isMouseChildren() const { return _mouseChildren; }
    void setMouseChildren(bool value) { _mouseChildren = value; }
    GCallback1<const GMouseInput&>& onMouseDown();
    GCallback1<const GMouseInput&>& onMouseUp();
    GCallback1<const GMouseInput&>& onMouseClick();
    GCallback1<const GMouseInput&>& onMouseOver();
    GCallback1<const GMouseInput&>& onMouseOut();
    /// The list for a type of event if anybody ever asked for it, else null.
    GCallback1<const GMouseInput&>* getMouseListeners(const std::string& type) const;

protected:
    void onDispose() override;

private:
    struct Listeners;
    Listeners& listeners();
    void setWorldShape();
    void place(); // works out the world's values anew if something above changed
    void invalidate(); // them, and those of all below
    void detach(GNode* child);

    std::string _name;
    WeakRef<GNode> _parent;
    std::vector<Ref<GNode>> _children;
    std::vector<Ref<GComponent>> _components;
    double _x = 0, _y = 0, _scaleX = 1, _scaleY = 1, _rotation = 0;
    double _red = 1, _green = 1, _blue = 1, _alpha = 1;
    bool _visible = true, _active = true, _mouseEnabled = false, _mouseChildren = true;
    int _cameraGroup = 0;

    // The world's values: right while `_placed`
    double _worldX = 0, _worldY = 0, _worldScaleX = 1, _worldScaleY = 1, _worldRotation = 0;
    double _worldRed = 1, _worldGreen = 1, _worldBlue = 1, _worldAlpha = 1;
    GMatrix _worldMatrix;
    bool _placed = false, _skewed = false;
    Listeners* _listeners = nullptr; // made on first use
};

#include "engine/components/GComponent.h" // the templates below need it whole

template<class T> T* GNode::addComponent() { return static_cast<T*>(addComponent(Class::of<T>())); }

template<class T> T* GNode::createWithComponent(const std::string& name) {
    return static_cast<T*>(createWithComponent(Class::of<T>(), name));
}

template<class T> T* GNode::getComponent() const {
    for (const Ref<GComponent>& component : _components)
        if (T* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
}
