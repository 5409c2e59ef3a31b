#pragma once
#include "engine/geom/GRectangle.h"
#include "engine/gui/GPrototype.h"

class GUIElement;

/// Places the visible children of an element one behind the other, in their order; across, each child keeps its own
/// place. A layout belongs to one element.
class GUILayout : public Object, public IGPrototypable {
public:
    double getGap() const { return _gap; }
    void setGap(double value); // may be negative
    bool isNoGapAfterLast() const { return _noGapAfterLast; }
    void setNoGapAfterLast(bool value);
    bool isUseChildrenHeight() const { return _useChildrenHeight; }
    void setUseChildrenHeight(bool value); // the element is as high as its highest child
    bool isFits() const { return _fits; }
    /// The element is never larger than its parent without the insets `left`, `right` ..: what is too much for it moves
    /// together, then gets smaller as a whole.
    void setFits(bool value);

    virtual bool isRow() const { return false; } // its children lie side by side
    virtual bool isColumn() const { return false; } // one below the other
    void bindPrototype(const GPrototype& prototype) override;
    /// The content's size, asked for after the children were measured.
    virtual void measure(const GUIElement& element, double& width, double& height) const = 0;
    /// Places the children of an element whose own place is known.
    virtual void arrange(GUIElement& element) const = 0;

protected:
    static void place(GUIElement& child, const GRectangle& parent, double unit); // by its own anchors
    /// Where the children go, in the GUI's units, and what one of theirs measures there.
    struct Room {
        GRectangle place;
        double gap, unit;
    };
    Room findRoom(const GUIElement& element) const;
    void changed();
    double _gap = 0;
    bool _noGapAfterLast = false, _useChildrenHeight = false, _fits = false;

private:
    friend class GUIElement;
    WeakRef<GUIElement> _element;
};

class GUIHorizontalLayout : public GUILayout {
public:
    bool isRow() const override { return true; }
    void measure(const GUIElement& element, double& width, double& height) const override;
    void arrange(GUIElement& element) const override;
};

class GUIVerticalLayout : public GUILayout {
public:
    bool isColumn() const override { return true; }
    void measure(const GUIElement& element, double& width, double& height) const override;
    void arrange(GUIElement& element) const override;
};

/// Its children keep their own places in the element's preferred size. Where the parent has less room than that, the
/// element is smaller as a whole.
class GUIScaledLayout : public GUILayout {
public:
    GUIScaledLayout() { _fits = true; }
    void measure(const GUIElement&, double&, double&) const override {}
    void arrange(GUIElement& element) const override;
};
