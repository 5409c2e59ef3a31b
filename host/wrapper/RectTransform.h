#pragma once
#include "engine/GCallback.h"
#include "host/wrapper/TextAnchor.h"
#include "host/wrapper/Transform.h"

class LayoutElement;

/// The rectangle of a `UiObject` in its parent's. Its y axis points up; the GUI element that it owns, and that all
/// these values live in, has y down. An axis whose two anchors are equal is a point: `sizeDelta` is its length. Apart,
/// they stretch it, and the offsets are distances from the anchors.
class RectTransform : public Transform {
public:
    // Fractions of the parent
    double getAnchorMinX() const;
    double getAnchorMaxX() const;
    double getAnchorMinY() const;
    double getAnchorMaxY() const;
    void setAnchorMinX(double value);
    void setAnchorMaxX(double value);
    void setAnchorMinY(double value);
    void setAnchorMaxY(double value);
    void setAnchorAlignment(TextAnchor value); // both axes become points there

    // Edges as seen from the anchors
    double getOffsetMinX() const;
    double getOffsetMaxX() const;
    double getOffsetMinY() const;
    double getOffsetMaxY() const;
    void setOffsetMinX(double value);
    void setOffsetMaxX(double value);
    void setOffsetMinY(double value);
    void setOffsetMaxY(double value);

    // The pivot's place, and the size of a point axis
    double getAnchoredPositionX() const;
    double getAnchoredPositionY() const;
    void setAnchoredPositionX(double value);
    void setAnchoredPositionY(double value);
    double getSizeDeltaX() const;
    double getSizeDeltaY() const;
    void setSizeDeltaX(double value);
    void setSizeDeltaY(double value);
    double getPivotX() const; // of its own size; the rectangle stays when it changes
    double getPivotY() const;
    void setPivotX(double value);
    void setPivotY(double value);

    double getRectW() const; // as laid out now
    double getRectH() const;
    double getMinWidth() const; // what a layout gives it
    double getMinHeight() const;
    bool ignoreLayout() const;
    bool isMask() const; // clips what is below it
    void setMask(bool value);
    bool isFlushBatch() const;
    void setFlushBatch(bool value);
    GCallback0 onChangedX, onChangedY, onChangedWidth, onChangedHeight;

    GUIElement* GetGUIElement() const override { return _guiElement; }
    /// Shows a whole tree in an element of a screen or popup; from then on the tree takes part in the frames.
    void SetGUIElementParent(GUIElement* guiElement);
    void RebuildCanvas(); // lays out now

    void InvalidateEnabledStatus() override;
    void ReceiveMessage(UiObjectMessages message, HostObject* data) override;
    std::vector<const char*> prototypeValues() const override;

protected:
    void Init() override;
    void OnDestroy() override;

private:
    bool isPointX() const { return getAnchorMinX() == getAnchorMaxX(); }
    bool isPointY() const { return getAnchorMinY() == getAnchorMaxY(); }
    void TrySetAnchorX(double value);
    void TrySetAnchorY(double value); // of the element: down
    void TrySetPreferredWidth(double value);
    void TrySetPreferredHeight(double value);
    void changed(GCallback0& listeners);
    void resized(); // what draws in it fits itself again

    Ref<GUIElement> _guiElement;
    WeakRef<IRenderable> _renderable;
    WeakRef<LayoutElement> _layoutElement;
};
