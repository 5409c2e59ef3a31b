#pragma once
#include "host/wrapper/LayoutElement.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/TextAnchor.h"

/// Lays out the children of its object, once in the frame after one of them changed. Inactive children and those that
/// ignore layouts are left alone.
class LayoutGroup : public UIBehaviour {
public:
    double getPaddingLeft() const { return _paddingLeft; }
    double getPaddingRight() const { return _paddingRight; }
    double getPaddingTop() const { return _paddingTop; }
    double getPaddingBottom() const { return _paddingBottom; }
    void setPaddingLeft(double value) { set(_paddingLeft, value); }
    void setPaddingRight(double value) { set(_paddingRight, value); }
    void setPaddingTop(double value) { set(_paddingTop, value); }
    void setPaddingBottom(double value) { set(_paddingBottom, value); }
    TextAnchor getChildAlignment() const { return _childAlignment; } // where the children lie, as one block
    void setChildAlignment(TextAnchor value) { set(_childAlignment, value); }
    bool isScaled() const { return _scaled; }
    /// What is too large for the element around it gets smaller as a whole.
    void setScaled(bool value);

    static bool IsLayoutIgnored(const UiObject& child);
    void SetEnabledContentSizeFitter(bool value);
    void ReceiveMessage(UiObjectMessages message, HostObject* data) override;
    std::vector<const char*> prototypeValues() const override;

protected:
    void Awake() override;
    template<class T> void set(T& field, T value) {
        field = value;
        SetDirty();
    }
    std::vector<RectTransform*> laidOutChildren() const;
    ContentSizeFitter* fitter() const; // null: none, or switched off
    /// Places a child by its middle, from the group's upper left corner; y is up. The group doesn't hear of it.
    void place(RectTransform& child, double x, double y);

    double _paddingLeft = 0, _paddingRight = 0, _paddingTop = 0, _paddingBottom = 0;
    TextAnchor _childAlignment = TextAnchor::UpperLeft;
    bool _supressChangedCallback = false;

private:
    bool _scaled = false;
    void onRectTransformChanged();
    void setController(RectTransform* child);
    void unsetController(RectTransform* child);
};

/// A row or a column.
class LinearLayoutGroup : public LayoutGroup {
public:
    double getSpacing() const { return _spacing; }
    void setSpacing(double value) { set(_spacing, value); }
    bool PositioningDisabled = false; // it fits its size but moves nobody
    /// Places one item of a scroll list that far from the content's start.
    virtual void SetElementPosition(Component* element, int anchor) = 0;
    std::vector<const char*> prototypeValues() const override;

protected:
    double _spacing = 0;
};

/// Stacks the children from top to bottom.
class VerticalLayoutGroup : public LinearLayoutGroup {
public:
    bool isChildControlHeight() const { return _childControlHeight; } // children share the height
    void setChildControlHeight(bool value) { set(_childControlHeight, value); }
    bool childControlWidth = false; // templates carry it
    void Invalidate() override;
    void SetElementPosition(Component* element, int anchor) override;
    std::vector<const char*> prototypeValues() const override;

private:
    double columnX(double width, double inner) const;
    bool _childControlHeight = false;
};

/// Puts the children side by side, from the left.
class HorizontalLayoutGroup : public LinearLayoutGroup {
public:
    void Invalidate() override;
    void SetElementPosition(Component* element, int anchor) override;

private:
    double rowY(double height, double inner) const;
};
