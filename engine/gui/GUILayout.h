#pragma once
#include "base/Object.h"

class GUIElement;
class GPrototype;

/// Places the visible children of an element in their order. A layout belongs to one element.
class GUILayout : public Object {
public:
    double gap = 0;                         // may be negative
    bool noGapAfterLast = false;
    bool sizeFromChildren = false;          // the element becomes as long as its children together
    virtual void bindPrototype(const GPrototype& prototype);
    virtual void calculateWidth(GUIElement& element) = 0;
    virtual void calculateHeight(GUIElement& element) = 0;
};

class GUIHorizontalLayout : public GUILayout {
public:
    void calculateWidth(GUIElement& element) override;
    void calculateHeight(GUIElement& element) override;
};

class GUIVerticalLayout : public GUILayout {
public:
    void calculateWidth(GUIElement& element) override;
    void calculateHeight(GUIElement& element) override;
};
