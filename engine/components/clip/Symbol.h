#pragma once
#include "base/Object.h"
#include "engine/components/clip/SymbolData.h"
#include "engine/components/clip/attachment/RegionAttachment.h"
#include "engine/context/GFilter.h"
#include <array>

class ClipStructure;

/// A symbol as one clip shows it now: the local pose, which animations and the game write, and the world pose that
/// follows from it.
class Symbol : public Object {
public:
    /// An `empty` one only knows its data and parent.
    Symbol(SymbolData* data, ClipStructure* structure, Symbol* parent, bool empty = false);

    void setup(); // back to the document's values
    void resetTimeline(); // the same, when the symbol shows again
    void resetTime() {}
    void updateWorldTransform(); // parents first

    SymbolData* getData() const { return data.get(); }
    Symbol* getParent() const { return _parent.get(); }
    ClipStructure* getStructure() const;
    double getM00() const { return _m00; }
    double getM01() const { return _m01; }
    double getM10() const { return _m10; }
    double getM11() const { return _m11; }
    double getWorldX() const { return _worldX; }
    double getWorldY() const { return _worldY; }
    double getWorldRotation() const { return _worldRotation; }
    double getWorldScaleX() const { return _worldScaleX; }
    double getWorldScaleY() const { return _worldScaleY; }
    bool getWorldFlipX() const { return _worldFlipX; }
    bool getWorldFlipY() const { return _worldFlipY; }
    void worldToLocal(std::array<double, 2>& point) const;
    void localToWorld(std::array<double, 2>& point) const;
    GFilter* getFilter() const { return _filter.get(); }
    void setFilter(GFilter* value) { _filter = value; }
    std::string toString() const;

    // By name, for tweens
    double getX() const { return x; }
    double getY() const { return y; }
    double getRotation() const { return rotation; }
    double getScaleX() const { return scaleX; }
    double getScaleY() const { return scaleY; }
    double getAlpha() const { return alpha; }
    void setX(double value) { x = value; }
    void setY(double value) { y = value; }
    void setRotation(double value) { rotation = value; }
    void setScaleX(double value) { scaleX = value; }
    void setScaleY(double value) { scaleY = value; }
    void setAlpha(double value) { alpha = value; }

    Ref<SymbolData> data;
    double x = 0, y = 0;
    double rotation = 0; // degrees
    double rotationIK = 0; // what the world pose is made from
    double scaleX = 0, scaleY = 0;
    bool flipX = false, flipY = false;
    bool hidden = false;
    bool hiddenCheck = true;
    bool ignoreParentVisibility = false;
    double alpha = 0;
    double world_alpha = 0; // with the parents' in it: what is drawn
    bool alphaAnimated = false;
    Ref<RegionAttachment> attachment;

protected:
    void onDispose() override;

private:
    WeakRef<ClipStructure> _structure;
    WeakRef<Symbol> _parent;
    double _m00 = 0, _m01 = 0, _m10 = 0, _m11 = 0;
    double _worldX = 0, _worldY = 0, _worldRotation = 0, _worldScaleX = 0, _worldScaleY = 0;
    bool _worldFlipX = false, _worldFlipY = false;
    Ref<GFilter> _filter;
};
