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
});
static const Register<GUIHorizontalLayout, GUILayout> horizontal("GUIHorizontalLayout",
                                                                 [](auto& c) { c.alias("horizontal"); });
static const Register<GUIVerticalLayout, GUILayout> vertical("GUIVerticalLayout", [](auto& c) { c.alias("vertical"); });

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
        width += child->_x.ownSize(child->_expand) + _gap;
        if (_useChildrenHeight) height = std::max(height, child->_y.ownSize(child->_expand));
    }
    if (count && _noGapAfterLast) width -= _gap;
}

void GUIHorizontalLayout::arrange(GUIElement& element) const {
    double x = element._x.start;
    for (size_t i = 0; i < element._children.size(); ++i) {
        GUIElement& child = *element._children[i];
        if (!child._visible) continue;
        double width = child._x.ownSize(child._expand);
        auto y = child._y; // the child compares with its own
        y.place(element._y.start, element._y.size, child._expand);
        child.arrange({x, y.start, width, y.size});
        x += width + _gap;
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
    double y = element._y.start;
    for (size_t i = 0; i < element._children.size(); ++i) {
        GUIElement& child = *element._children[i];
        if (!child._visible) continue;
        double height = child._y.ownSize(child._expand);
        auto x = child._x;
        x.place(element._x.start, element._x.size, child._expand);
        child.arrange({x.start, y, x.size, height});
        y += height + _gap;
    }
}
