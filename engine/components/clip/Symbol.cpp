/*
 * Turns a symbol's local pose into its place, matrix and alpha in the clip. setup copies the
 * document's values, others may then change them, and updateWorldTransform combines them with the
 * parent's finished world pose. Parents must therefore be updated first, or a child follows the
 * pose of an earlier update.
 */
#include "engine/components/clip/Symbol.h"
#include "base/Register.h"
#include "engine/components/clip/ClipStructure.h"
#include "engine/components/clip/Exception.h"
#include "engine/components/clip/GClipConfig.h"
#include <cmath>
#include <numbers>

static const Register<Symbol, Object> registered("Symbol", [](auto& c) {
    c.property("x", &Symbol::getX, &Symbol::setX);
    c.property("y", &Symbol::getY, &Symbol::setY);
    c.property("rotation", &Symbol::getRotation, &Symbol::setRotation);
    c.property("scaleX", &Symbol::getScaleX, &Symbol::setScaleX);
    c.property("scaleY", &Symbol::getScaleY, &Symbol::setScaleY);
    c.property("alpha", &Symbol::getAlpha, &Symbol::setAlpha);
});

// An empty symbol skips the checks and setup, so its pose stays at zero. The parent may be null,
// which makes the symbol a root.
Symbol::Symbol(SymbolData* data, ClipStructure* structure, Symbol* parent, bool empty)
    : data(data), _structure(structure), _parent(parent) {
    if (empty) return;
    if (!data) throw Exception("data cannot be null.");
    if (!structure) throw Exception("structure cannot be null.");
    setup();
}

ClipStructure* Symbol::getStructure() const { return _structure.get(); }

std::string Symbol::toString() const { return data ? data->getName() : ""; }

void Symbol::setup() {
    if (!data) return;
    x = data->x;
    y = data->y;
    // The world pose reads only rotationIK; writing rotation alone turns nothing until it is
    // copied over.
    rotation = rotationIK = data->rotation;
    scaleX = data->scaleX;
    scaleY = data->scaleY;
    flipX = data->flipX;
    flipY = data->flipY;
    hidden = data->hidden;
    alpha = world_alpha = data->alpha;
    attachment = data->attachment;
    hiddenCheck = true;
}

void Symbol::resetTimeline() {
    setup();
    // Must follow setup, which sets the flag to true.
    hiddenCheck = false;
}

void Symbol::updateWorldTransform() {
    ClipStructure* structure = _structure.get();
    if (!data || !structure) return;
    if (const Symbol* parent = _parent.get()) {
        // The parent's matrix already holds its turn, scale and flips, so x and y need no further
        // correction.
        _worldX = parent->_worldX + x * parent->_m00 + y * parent->_m01;
        _worldY = parent->_worldY + x * parent->_m10 + y * parent->_m11;
        _worldScaleX = data->inheritScale ? parent->_worldScaleX * scaleX : scaleX;
        _worldScaleY = data->inheritScale ? parent->_worldScaleY * scaleY : scaleY;
        _worldRotation = data->inheritRotation ? parent->_worldRotation + rotationIK : rotationIK;
        // Two flips cancel out: a flipped child of a flipped parent shows unflipped.
        _worldFlipX = flipX != parent->_worldFlipX;
        _worldFlipY = flipY != parent->_worldFlipY;
        // Overwrites the symbol's own flag, so hiding a child lasts only if ignoreParentVisibility
        // is set.
        if (!ignoreParentVisibility) hidden = parent->hidden;
        world_alpha = alpha * parent->world_alpha;
    } else {
        _worldX = structure->flipX ? -x : x;
        // A root has no parent matrix to turn y over, so it is done here: with yDown and an
        // unflipped structure, y 20 becomes -20.
        _worldY = structure->flipY != GClipConfig::yDown ? -y : y;
        _worldScaleX = scaleX;
        _worldScaleY = scaleY;
        _worldRotation = rotationIK;
        _worldFlipX = structure->flipX != flipX;
        _worldFlipY = structure->flipY != flipY;
    }
    double angle = _worldRotation * (std::numbers::pi / 180);
    double c = std::cos(angle), s = std::sin(angle);
    double acrossX = _worldFlipX ? -1 : 1, acrossY = _worldFlipY == GClipConfig::yDown ? 1 : -1;
    // Built from the summed angle and the scales per axis, not by multiplying matrices, so a
    // parent's uneven scale never skews a child.
    _m00 = acrossX * c * _worldScaleX;
    _m01 = acrossX * -s * _worldScaleY;
    _m10 = acrossY * s * _worldScaleX;
    _m11 = acrossY * c * _worldScaleY;
}

// A symbol at world 10,-20, turned by 90 degrees, scaled by 1.2 and unflipped has _m00 = 0 and
// _m10 = -1.2, so the point 5,0 lands at 10,-26.
void Symbol::localToWorld(std::array<double, 2>& point) const {
    point = {_worldX + point[0] * _m00 + point[1] * _m01, _worldY + point[0] * _m10 + point[1] * _m11};
}

void Symbol::worldToLocal(std::array<double, 2>& point) const {
    double dx = point[0] - _worldX, dy = point[1] - _worldY;
    bool mirrored = (_worldFlipX != _worldFlipY) != GClipConfig::yDown;
    double a = mirrored ? -_m00 : _m00, d = mirrored ? -_m11 : _m11;
    double k = 1 / (a * d - _m01 * _m10);
    point = {dx * a * k - dy * _m01 * k, dy * d * k - dx * _m10 * k};
}

void Symbol::onDispose() {
    // The data and the picture are shared with other clips: only let go.
    data = nullptr;
    attachment = nullptr;
    _structure = nullptr;
    _parent = nullptr;
    Object::onDispose();
}
