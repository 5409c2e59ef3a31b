#pragma once
#include "engine/context/GFilter.h"
#include "engine/gui/GPrototype.h"
#include <string>

class GUIElement;
class IGContext;

/// The look of an element. A skin with an id and no origin registers itself; elements get clones of it.
class GUISkin : public Object, public IGPrototypable {
public:
    explicit GUISkin(const std::string& id = "", GUISkin* origin = nullptr);
    const std::string& getId() const { return _id; }
    void setId(const std::string& id); // registers it
    GUISkin* getOrigin() const { return _origin.get(); } // the first skin that this is a clone of
    GUIElement* getElement() const { return _element.get(); } // null on a registered one
    virtual Ref<GUISkin> clone() = 0;

    virtual double getMinWidth() const { return 0; }
    virtual double getMinHeight() const { return 0; }
    /// Draws into the rectangle, in the GUI's units; the colour has the skin's own already in it.
    virtual bool render(IGContext& context, double left, double top, double right, double bottom, double red,
                        double green, double blue, double alpha) = 0;

    double getRed() const { return _red; }
    double getGreen() const { return _green; }
    double getBlue() const { return _blue; }
    double getAlpha() const { return _alpha; }
    void setRed(double value) { _red = value; }
    void setGreen(double value) { _green = value; }
    void setBlue(double value) { _blue = value; }
    void setAlpha(double value) { _alpha = value; }
    int getColor() const; // 0xRRGGBB
    void setColor(int rgb);
    double getRotation() const { return _rotation; }
    void setRotation(double value) { _rotation = value; }

    void bindPrototype(const GPrototype& prototype) override;

protected:
    friend class GUIElement;
    virtual void attach(GUIElement* element); // to its element, or null when that lets it go
    virtual void elementModelChanged(GUIElement* element) {}
    virtual void elementPlaced(double width, double height) {} // after layout, before drawing
    void changed(); // its minimum size may differ now
    void copyTo(GUISkin& clone) const;
    void onDispose() override;

private:
    std::string _id;
    WeakRef<GUISkin> _origin;
    WeakRef<GUIElement> _element;
    double _red = 1, _green = 1, _blue = 1, _alpha = 1, _rotation = 0;
};
