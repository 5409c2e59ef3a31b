/*
 * Measures and places the children of an element. For a row or column, measure() adds up the sizes
 * of the visible children in their own units. Once the element has its place, arrange() asks
 * findRoom() for the rectangle, gap and unit to use and hands each child its place. Child sizes
 * and gaps are multiplied by the unit on the way, as places are in the GUI's units. A changed
 * setting marks the element dirty.
 */
#include "engine/gui/GUILayout.h"
#include "base/Register.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include <algorithm>

static const Register<GUILayout> layout("GUILayout", [](auto& c) {
    c.alias("layout");
    c.property("gap", &GUILayout::getGap, &GUILayout::setGap);
    c.property("noGapAfterLast", &GUILayout::isNoGapAfterLast, &GUILayout::setNoGapAfterLast);
    c.property("useChildrenHeight", &GUILayout::isUseChildrenHeight, &GUILayout::setUseChildrenHeight);
    c.property("fits", &GUILayout::isFits, &GUILayout::setFits);
});
static const Register<GUIHorizontalLayout, GUILayout> horizontal("GUIHorizontalLayout",
                                                                 [](auto& c) { c.alias("horizontal"); });
static const Register<GUIVerticalLayout, GUILayout> vertical("GUIVerticalLayout", [](auto& c) { c.alias("vertical"); });

static const Register<GUIScaledLayout, GUILayout> scaled("GUIScaledLayout", [](auto& c) { c.alias("scaled"); });

void GUILayout::setGap(double value) {
    _gap = value;
    changed();
}

void GUILayout::setNoGapAfterLast(bool value) {
    _noGapAfterLast = value;
    changed();
}

void GUILayout::setUseChildrenHeight(bool value) {
    _useChildrenHeight = value;
    changed();
}

void GUILayout::setFits(bool value) {
    _fits = value;
    changed();
}

/// The gaps go first. What gets smaller stays in the middle.
GUILayout::Room GUILayout::findRoom(const GUIElement& element) const {
    const GUIElement::Axis &x = element._x, &y = element._y;
    Room room{{x.start, y.start, x.size, y.size}, _gap, element._unit};
    if (!_fits) return room;
    if (!isRow() && !isColumn()) {
        double width = x.preferred * room.unit, height = y.preferred * room.unit;
        // The smaller ratio keeps the proportions, and the 1 stops the content from growing. A
        // preferred 400 x 300 at unit 1 in a place of 200 x 300 gives 0.5: 200 x 150, moved down
        // by 75. The inner max() prevents a division by zero.
        double smaller = std::min({1.0, x.size / std::max(1.0, width), y.size / std::max(1.0, height)});
        width *= smaller, height *= smaller;
        return {
            {x.start + (x.size - width) / 2, y.start + (y.size - height) / 2, width, height}, 0, room.unit * smaller};
    }
    auto count = std::ranges::count_if(element._children, &GUIElement::isVisible);
    if (!count) return room;
    // Both are in the children's units. Starting at minus one gap makes up for the one too many
    // that the loop adds: three children of 100 with a gap of 20 come to 340.
    double length = (isRow() ? x : y).size / room.unit, content = -_gap;
    for (const Ref<GUIElement>& child : element._children)
        if (child->_visible) content += (isRow() ? child->_x : child->_y).ownSize(child->_expand) + _gap;
    double tooMuch = content - length;
    if (tooMuch <= 0 || length <= 0) return room;
    if (count > 1 && _gap > 0) {
        // With 320 for those 340, the two gaps give up 10 each and nothing shrinks. With 270 they
        // drop to 0, and the remaining 300 is scaled by 0.9. A negative gap is left as it is.
        room.gap = std::max(0.0, _gap - tooMuch / double(count - 1));
        content -= (_gap - room.gap) * double(count - 1);
    }
    double smaller = std::min(1.0, length / content);
    room.unit *= smaller;
    // Along the row or column the place keeps its length, as the children follow one another from
    // its start; across, it shrinks with the unit and stays centred.
    room.place = isRow() ? GRectangle{x.start, y.start + y.size * (1 - smaller) / 2, x.size, y.size * smaller}
                         : GRectangle{x.start + x.size * (1 - smaller) / 2, y.start, x.size * smaller, y.size};
    return room;
}

void GUILayout::place(GUIElement& child, const GRectangle& parent, double unit) {
    child.arrange(child.findPlace(parent, unit), unit);
}

void GUILayout::changed() {
    if (_element) _element->setDirty();
}

void GUILayout::bindPrototype(const GPrototype& prototype) {
    for (const GPrototype::Property& p : prototype.properties)
        if (p.state.empty()) GPrototypeFactory::setAttribute(*this, prototype, p.name, p.value, p.line);
}

void GUIHorizontalLayout::measure(const GUIElement& element, double& width, double& height) const {
    int count = 0;
    for (const Ref<GUIElement>& child : element._children) {
        if (!child->_visible) continue;
        ++count;
        // Adds to what the caller passes in. Two children of 50 with a gap of 10 make 120, or 110
        // with _noGapAfterLast.
        width += child->_x.ownSize(child->_expand) + _gap;
        if (_useChildrenHeight) height = std::max(height, child->_y.ownSize(child->_expand));
    }
    if (count && _noGapAfterLast) width -= _gap;
}

void GUIHorizontalLayout::arrange(GUIElement& element) const {
    const Room room = findRoom(element);
    double x = room.place.x;
    for (size_t i = 0; i < element._children.size(); ++i) {
        GUIElement& child = *element._children[i];
        if (!child._visible) continue;
        // Across the row the child's own anchors decide. The x and width found here are dropped
        // for the running position and the child's own size.
        const GRectangle across = child.findPlace(room.place, room.unit);
        double width = child._x.ownSize(child._expand) * room.unit;
        child.arrange({x, across.y, width, across.height}, room.unit);
        x += width + room.gap * room.unit;
    }
}

void GUIVerticalLayout::measure(const GUIElement& element, double& width, double& height) const {
    int count = 0;
    for (const Ref<GUIElement>& child : element._children) {
        if (!child->_visible) continue;
        ++count;
        height += child->_y.ownSize(child->_expand) + _gap;
    }
    if (count && _noGapAfterLast) height -= _gap;
}

void GUIVerticalLayout::arrange(GUIElement& element) const {
    const Room room = findRoom(element);
    double y = room.place.y;
    for (size_t i = 0; i < element._children.size(); ++i) {
        GUIElement& child = *element._children[i];
        if (!child._visible) continue;
        const GRectangle across = child.findPlace(room.place, room.unit);
        double height = child._y.ownSize(child._expand) * room.unit;
        child.arrange({across.x, y, across.width, height}, room.unit);
        y += height + room.gap * room.unit;
    }
}

void GUIScaledLayout::arrange(GUIElement& element) const {
    const Room room = findRoom(element);
    // Hidden children are placed too, unlike in a row or column. Place and unit are reduced by the
    // same factor, so positions and sizes shrink together.
    for (int i = 0; i < element.getChildCount(); ++i) place(*element.getChildAt(i), room.place, room.unit);
}
