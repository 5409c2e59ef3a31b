#pragma once
#include "base/Dynamic.h"
#include "base/Object.h"
#include "engine/GCallback.h"
#include "engine/gui/GUIAlignType.h"
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class GMouseInput;
class GPrototype;
class GUI;
class GUILayout;
class GUISkin;
class IGContext;

/// A rectangle of the user interface with a skin, a model (its text) and children. Where it lies follows from its
/// anchors in the parent: equal anchors keep its preferred size, anchors apart stretch it between them.
class GUIElement : public Object {
public:
    explicit GUIElement(GUISkin* skin = nullptr);
    ~GUIElement() override;

    const std::string& getName() const;
    void setName(const std::string& value);

    // Tree
    GUIElement* getParent() const;
    GUIElement* getRoot() const;
    GUI* getGui() const;                                     // null while it hangs on none
    void addChild(GUIElement* child);                        // to the end; moves it if it has a parent
    void addChildAt(GUIElement* child, int index);
    void removeChild(GUIElement* child);                     // lives on while somebody holds it
    void disposeChildren();
    GUIElement* getChildAt(int index) const;
    int getChildCount() const;
    int getChildIndex(const GUIElement* child) const;
    void setChildIndex(GUIElement* child, int index);
    void reverseChildren();
    /// The first match or null. "a->b" looks for b below a.
    GUIElement* getChildByName(std::string_view name, bool recursive = false) const;

    // Place: fractions of the parent, then pixels
    double getAnchorLeft() const;
    double getAnchorRight() const;
    double getAnchorTop() const;
    double getAnchorBottom() const;
    void setAnchorLeft(double value);
    void setAnchorRight(double value);
    void setAnchorTop(double value);
    void setAnchorBottom(double value);
    double getAnchorX() const;
    double getAnchorY() const;
    void setAnchorX(double value);
    void setAnchorY(double value);
    double getLeft() const;
    double getRight() const;
    double getTop() const;
    double getBottom() const;
    void setLeft(double value);
    void setRight(double value);
    void setTop(double value);
    void setBottom(double value);
    double getPivotX() const;
    double getPivotY() const;
    void setPivotX(double value);
    void setPivotY(double value);
    GUIAlignType getAnchorAlign() const;
    void setAnchorAlign(GUIAlignType value);
    GUIAlignType getPivotAlign() const;
    void setPivotAlign(GUIAlignType value);
    double getPreferredWidth() const;
    double getPreferredHeight() const;
    void setPreferredWidth(double value);
    void setPreferredHeight(double value);
    bool isExpand() const;                                   // on at first: grows to its minimum size
    void setExpand(bool value);
    GUILayout* getLayout() const;
    void setLayout(GUILayout* value);

    // Results; reading them lays out what is dirty
    double getMinWidth() const;
    double getMinHeight() const;
    double getFinalWidth() const;
    double getFinalHeight() const;
    double getWorldLeft() const;                             // not a number while it hangs on no GUI
    double getWorldTop() const;
    double getWorldRight() const;
    double getWorldBottom() const;
    void setDirty();

    // Look; colours multiply down the tree
    GUISkin* getSkin() const;
    void setSkin(GUISkin* value);                            // a registered skin gives its clone
    bool isVisible() const;
    void setVisible(bool value);
    double getRed() const;
    double getGreen() const;
    double getBlue() const;
    double getAlpha() const;
    void setRed(double value);
    void setGreen(double value);
    void setBlue(double value);
    void setAlpha(double value);
    void setColor(int rgb);                                  // 0xRRGGBB
    bool isUseMask() const;                                  // clips children and their input
    void setUseMask(bool value);
    bool isFlushBatch() const;
    void setFlushBatch(bool value);

    // Model: the text shown
    Dynamic getModel() const;
    void setModel(const Dynamic& value);
    GCallback1<GUIElement*>& onModelChanged();
    static void setModelHook(std::function<Dynamic(const Dynamic&)> hook);   // every model passes through it first

    // States
    void setState(const std::string& name);                  // for it and all that is below it now
    const std::string& getState() const;                     // the last one that it has values for
    bool hasState(const std::string& name) const;

    Dynamic userData;
    GPrototype* getPrototypeSource() const;                  // what it was made from, or null

    // Input
    bool isMouseEnabled() const;
    void setMouseEnabled(bool value);
    bool isMouseChildren() const;
    void setMouseChildren(bool value);
    GCallback1<const GMouseInput&>& onMouseDown();
    GCallback1<const GMouseInput&>& onMouseUp();
    GCallback1<const GMouseInput&>& onMouseClick();
    GCallback1<const GMouseInput&>& onMouseOver();
    GCallback1<const GMouseInput&>& onMouseOut();
    GCallback1<const GMouseInput&>& onMouseMove();
    /// Names of methods of the nearest controller above, looked up when the event comes; "" for none.
    void setMouseDown(const std::string& handler);
    void setMouseUp(const std::string& handler);
    void setMouseClick(const std::string& handler);
    void setMouseOver(const std::string& handler);
    void setMouseOut(const std::string& handler);
    std::string getMouseDown() const;
    std::string getMouseUp() const;
    std::string getMouseClick() const;
    std::string getMouseOver() const;
    std::string getMouseOut() const;
    Object* getController() const;                           // its own or the nearest above
    void setController(Object* value);

    virtual Ref<GPrototype> getPrototype(Ref<GPrototype> prototype = nullptr);
    virtual void bindPrototype(const GPrototype& prototype);

protected:
    void onDispose() override;

private:
    struct Data;
    Data* _data = nullptr;
};
