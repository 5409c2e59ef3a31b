#pragma once
#include "base/Dynamic.h"
#include "engine/GCallback.h"
#include "engine/context/IGContext.h"
#include "engine/gui/GPrototype.h"
#include "engine/gui/GUIAlignType.h"
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class GMouseInput;
class GUI;
class GUILayout;
class GUISkin;

/// A rectangle of the user interface with a skin, a model (its text) and children. Where it lies follows from its
/// anchors in the parent: equal anchors keep its preferred size, anchors apart stretch it between them.
class GUIElement : public Object, public IGPrototypable {
public:
    explicit GUIElement(GUISkin* skin = nullptr);
    ~GUIElement() override;

    const std::string& getName() const { return _name; }
    void setName(const std::string& value);

    // Tree
    GUIElement* getParent() const { return _parent; }
    GUIElement* getRoot() const;
    GUI* getGui() const; // null while it hangs on none
    void addChild(GUIElement* child); // to the end; moves it if it has a parent
    void addChildAt(GUIElement* child, int index);
    void removeChild(GUIElement* child); // lives on while somebody holds it
    void disposeChildren();
    GUIElement* getChildAt(int index) const;
    int getChildCount() const { return int(_children.size()); }
    int getChildIndex(const GUIElement* child) const;
    void setChildIndex(GUIElement* child, int index);
    /// The first match or null. "a->b" looks for b below a.
    GUIElement* getChildByName(std::string_view name, bool recursive = false) const;

    // Place: fractions of the parent, then pixels
    double getAnchorLeft() const { return _x.anchorStart; }
    double getAnchorRight() const { return _x.anchorEnd; }
    double getAnchorTop() const { return _y.anchorStart; }
    double getAnchorBottom() const { return _y.anchorEnd; }
    void setAnchorLeft(double value) { setAnchorStart(_x, value); }
    void setAnchorRight(double value) { setAnchorEnd(_x, value); }
    void setAnchorTop(double value) { setAnchorStart(_y, value); }
    void setAnchorBottom(double value) { setAnchorEnd(_y, value); }
    double getAnchorX() const { return _x.offset; }
    double getAnchorY() const { return _y.offset; }
    void setAnchorX(double value) { change(_x.offset, value); }
    void setAnchorY(double value) { change(_y.offset, value); }
    double getLeft() const { return _x.insetStart; }
    double getRight() const { return _x.insetEnd; }
    double getTop() const { return _y.insetStart; }
    double getBottom() const { return _y.insetEnd; }
    void setLeft(double value) { change(_x.insetStart, value); }
    void setRight(double value) { change(_x.insetEnd, value); }
    void setTop(double value) { change(_y.insetStart, value); }
    void setBottom(double value) { change(_y.insetEnd, value); }
    double getPivotX() const { return _x.pivot; }
    double getPivotY() const { return _y.pivot; }
    void setPivotX(double value) {
        if (_pivotAlign == GUIAlignType::NONE) change(_x.pivot, value);
    }
    void setPivotY(double value) {
        if (_pivotAlign == GUIAlignType::NONE) change(_y.pivot, value);
    }
    GUIAlignType getAnchorAlign() const { return _anchorAlign; }
    void setAnchorAlign(GUIAlignType value);
    GUIAlignType getPivotAlign() const { return _pivotAlign; }
    void setPivotAlign(GUIAlignType value);
    double getPreferredWidth() const { return _x.preferred; }
    double getPreferredHeight() const { return _y.preferred; }
    void setPreferredWidth(double value) { change(_x.preferred, value); }
    void setPreferredHeight(double value) { change(_y.preferred, value); }
    bool isExpand() const { return _expand; } // on at first: grows to its minimum size
    void setExpand(bool value);
    GUILayout* getLayout() const { return _layout.get(); }
    void setLayout(GUILayout* value);

    // Results; reading them lays out what is dirty
    double getMinWidth() const;
    double getMinHeight() const;
    double getFinalWidth() const;
    double getFinalHeight() const;
    double getWorldLeft() const; // not a number while it hangs on no GUI
    double getWorldTop() const;
    double getWorldRight() const;
    double getWorldBottom() const;
    // what one of its own units measures in those of the GUI: less than 1 where a layout had to make it smaller
    double getUnit() const { return _unit; }
    void setDirty();

    // Look; colours multiply down the tree
    GUISkin* getSkin() const { return _skin.get(); }
    void setSkin(GUISkin* value); // a registered skin gives its clone
    bool isVisible() const { return _visible; }
    void setVisible(bool value);
    double getRed() const { return _color.red; }
    double getGreen() const { return _color.green; }
    double getBlue() const { return _color.blue; }
    double getAlpha() const { return _color.alpha; }
    void setRed(double value) { _color.red = value; }
    void setGreen(double value) { _color.green = value; }
    void setBlue(double value) { _color.blue = value; }
    void setAlpha(double value) { _color.alpha = value; }
    int getColor() const; // 0xRRGGBB
    void setColor(int rgb);
    bool isUseMask() const { return _useMask; } // clips children and their input
    void setUseMask(bool value) { _useMask = value; }
    bool isFlushBatch() const { return _flushBatch; }
    void setFlushBatch(bool value) { _flushBatch = value; }

    // Model: the text shown
    Dynamic getModel() const { return _model; }
    void setModel(const Dynamic& value);
    GCallback1<GUIElement*>& onModelChanged() { return _onModelChanged; }
    static void setModelHook(std::function<Dynamic(const Dynamic&)> hook); // every model passes through it first

    // States
    void setState(const std::string& name); // for it and all that is below it now
    const std::string& getState() const { return _state; } // the last one that it has values for
    bool hasState(const std::string& name) const;

    Dynamic userData;

    // Input
    bool isMouseEnabled() const { return _mouseEnabled; }
    void setMouseEnabled(bool value) { _mouseEnabled = value; }
    bool isMouseChildren() const { return _mouseChildren; }
    void setMouseChildren(bool value) { _mouseChildren = value; }
    GCallback1<const GMouseInput&>& onMouseDown() { return listeners(DOWN); }
    GCallback1<const GMouseInput&>& onMouseUp() { return listeners(UP); }
    GCallback1<const GMouseInput&>& onMouseClick() { return listeners(CLICK); }
    GCallback1<const GMouseInput&>& onMouseOver() { return listeners(OVER); }
    GCallback1<const GMouseInput&>& onMouseOut() { return listeners(OUT); }
    GCallback1<const GMouseInput&>& onMouseMove() { return listeners(MOVE); }
    bool hasMouseListeners() const;
    /// Names of methods of the nearest controller above, looked up when the event comes; "" for none.
    void setMouseDown(const std::string& handler) { setHandler(DOWN, handler); }
    void setMouseUp(const std::string& handler) { setHandler(UP, handler); }
    void setMouseClick(const std::string& handler) { setHandler(CLICK, handler); }
    void setMouseOver(const std::string& handler) { setHandler(OVER, handler); }
    void setMouseOut(const std::string& handler) { setHandler(OUT, handler); }
    std::string getMouseDown() const { return getHandler(DOWN); }
    std::string getMouseUp() const { return getHandler(UP); }
    std::string getMouseClick() const { return getHandler(CLICK); }
    std::string getMouseOver() const { return getHandler(OVER); }
    std::string getMouseOut() const { return getHandler(OUT); }
    Object* getController() const; // its own or the nearest above
    void setController(Object* value) { _controller = value; }
    /// For how many milliseconds it has lain there before the player's eyes. It begins anew when it appears, or moves by
    /// more than half its size at once; what drifts is followed. Counted for what has listeners.
    double getSeenTime() const;
    void renew(); // it and all below stand for something else now, which nobody has seen yet
    /// Tells its listeners of an event; the pointer does that.
    void dispatchMouse(const GMouseInput& input);

    virtual Ref<GPrototype> getPrototype();
    void bindPrototype(const GPrototype& prototype) override;

protected:
    void onDispose() override;

private:
    friend class GUI;
    friend class GUILayout;
    friend class GUIHorizontalLayout;
    friend class GUIVerticalLayout;
    friend class GPointer;

    /// Everything that holds for one direction.
    struct Axis {
        double anchorStart = 0, anchorEnd = 0, offset = 0, insetStart = 0, insetEnd = 0, pivot = 0, preferred = 0;
        double minimum = 0, start = 0, size = 0; // worked out
        double ownSize(bool expand) const { return expand && minimum > preferred ? minimum : preferred; }
        void place(double parentStart, double parentSize, bool expand, double unit, bool fits);
    };
    enum MouseEvent { DOWN, UP, CLICK, OVER, OUT, MOVE, MOUSE_EVENTS };
    struct Mouse;
    struct NameIndex;

    void setAnchorStart(Axis& axis, double value);
    void setAnchorEnd(Axis& axis, double value);
    void change(double& field, double value) {
        if (field != value) field = value, setDirty();
    }
    void measure() const; // minimum sizes of it and all below
    GRectangle findPlace(const GRectangle& parent, double unit) const;
    void arrange(const GRectangle& rectangle, double unit); // its own place is known; places all below
    void layOut() const; // the whole tree, if anything in it is dirty
    void treeChanged();
    void detach(GUIElement* child);
    GUIElement* search(std::string_view name, bool recursive, int& visited) const;
    void render(IGContext& context, const GColor& above);
    void applyAttribute(const std::string& name, const std::string& value, int line);
    GCallback1<const GMouseInput&>& listeners(MouseEvent event);
    void setHandler(MouseEvent event, const std::string& name);
    std::string getHandler(MouseEvent event) const;
    template<MouseEvent E> void named(const GMouseInput& input);

    std::string _name;
    GUIElement* _parent = nullptr; // it holds us, so it outlives us
    WeakRef<GUI> _gui; // of a root only
    std::vector<Ref<GUIElement>> _children;
    Axis _x, _y;
    double _unit = 1;
    GUIAlignType _anchorAlign = GUIAlignType::NONE, _pivotAlign = GUIAlignType::NONE;
    bool _expand = true, _visible = true, _useMask = false, _flushBatch = false, _mouseEnabled = true,
         _mouseChildren = true;
    mutable bool _dirty = true, _measured = false;
    GColor _color;
    Ref<GUILayout> _layout;
    Ref<GUISkin> _skin;
    Dynamic _model;
    GCallback1<GUIElement*> _onModelChanged;
    std::string _state;
    Ref<GPrototype> _prototype;
    std::vector<std::pair<std::string, Dynamic>> _plainValues; // of attributes that only states name
    WeakRef<Object> _controller;
    std::unique_ptr<Mouse> _mouse; // made on first use
    mutable std::unique_ptr<NameIndex> _index; // made when names are looked up often
};
