#pragma once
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

    void bindPrototype(const GPrototype& prototype) override;
    /// The content's size, asked for after the children were measured.
    virtual void measure(const GUIElement& element, double& width, double& height) const = 0;
    /// Places the children of an element whose own place is known.
    virtual void arrange(GUIElement& element) const = 0;

protected:
    void changed();
    double _gap = 0;
    bool _noGapAfterLast = false, _useChildrenHeight = false;

private:
    friend class GUIElement;
    WeakRef<GUIElement> _element;
};

class GUIHorizontalLayout : public GUILayout {
public:
    void measure(const GUIElement& element, double& width, double& height) const override;
    void arrange(GUIElement& element) const override;
};

class GUIVerticalLayout : public GUILayout {
public:
    void measure(const GUIElement& element, double& width, double& height) const override;
    void arrange(GUIElement& element) const override;
};
