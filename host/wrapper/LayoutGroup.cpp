#include "host/wrapper/LayoutGroup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUILayout.h"

static const RegisterEnum<TextAnchor> anchors{
    {"UpperLeft", TextAnchor::UpperLeft},       {"UpperCenter", TextAnchor::UpperCenter},
    {"UpperRight", TextAnchor::UpperRight},     {"MiddleLeft", TextAnchor::MiddleLeft},
    {"MiddleCenter", TextAnchor::MiddleCenter}, {"MiddleRight", TextAnchor::MiddleRight},
    {"LowerLeft", TextAnchor::LowerLeft},       {"LowerCenter", TextAnchor::LowerCenter},
    {"LowerRight", TextAnchor::LowerRight}};
static const Register<LayoutElement, UIBehaviour> element("LayoutElement", [](auto& c) {
    c.template members<&LayoutElement::ignoreLayout, &LayoutElement::minWidth, &LayoutElement::minHeight,
                       &LayoutElement::preferredWidth, &LayoutElement::preferredHeight, &LayoutElement::flexibleWidth,
                       &LayoutElement::flexibleHeight, &LayoutElement::layoutPriority>();
});
static const Register<ContentSizeFitter, UIBehaviour> fitterClass("ContentSizeFitter", [](auto& c) {
    c.property("horizontalFit", &ContentSizeFitter::horizontalFit);
    c.property("verticalFit", &ContentSizeFitter::verticalFit);
});
static const Register<LayoutGroup, UIBehaviour> group("LayoutGroup", [](auto& c) {
    c.property("paddingLeft", &LayoutGroup::getPaddingLeft, &LayoutGroup::setPaddingLeft);
    c.property("paddingRight", &LayoutGroup::getPaddingRight, &LayoutGroup::setPaddingRight);
    c.property("paddingTop", &LayoutGroup::getPaddingTop, &LayoutGroup::setPaddingTop);
    c.property("paddingBottom", &LayoutGroup::getPaddingBottom, &LayoutGroup::setPaddingBottom);
    c.property("childAlignment", &LayoutGroup::getChildAlignment, &LayoutGroup::setChildAlignment);
    c.property("scaled", &LayoutGroup::isScaled, &LayoutGroup::setScaled);
});
static const Register<LinearLayoutGroup, LayoutGroup> linear("LinearLayoutGroup", [](auto& c) {
    c.property("spacing", &LinearLayoutGroup::getSpacing, &LinearLayoutGroup::setSpacing);
});
static const Register<VerticalLayoutGroup, LinearLayoutGroup> vertical("VerticalLayoutGroup", [](auto& c) {
    c.property("childControlHeight", &VerticalLayoutGroup::isChildControlHeight,
               &VerticalLayoutGroup::setChildControlHeight);
    c.property("childControlWidth", &VerticalLayoutGroup::childControlWidth);
});
static const Register<HorizontalLayoutGroup, LinearLayoutGroup> horizontal("HorizontalLayoutGroup");

std::vector<const char*> LayoutElement::prototypeValues() const {
    return {"enabled",         "ignoreLayout",  "minWidth",       "minHeight",     "preferredWidth",
            "preferredHeight", "flexibleWidth", "flexibleHeight", "layoutPriority"};
}
std::vector<const char*> LayoutGroup::prototypeValues() const {
    return {"enabled", "paddingLeft", "paddingRight", "paddingTop", "paddingBottom", "childAlignment", "scaled"};
}
std::vector<const char*> LinearLayoutGroup::prototypeValues() const {
    return {"enabled",       "paddingLeft",    "paddingRight", "paddingTop",
            "paddingBottom", "childAlignment", "scaled",       "spacing"};
}
std::vector<const char*> VerticalLayoutGroup::prototypeValues() const {
    return {"enabled",        "paddingLeft", "paddingRight", "paddingTop",         "paddingBottom",
            "childAlignment", "scaled",      "spacing",      "childControlHeight", "childControlWidth"};
}

// Following the children

void LayoutGroup::Awake() {
    for (const Ref<UiObject>& child : getUiObject()->getChildren()) setController(child->getRectTransform());
}

void LayoutGroup::ReceiveMessage(UiObjectMessages message, HostObject* data) {
    if (message == UiObjectMessages::ChildAdded) setController(dynamic_cast<RectTransform*>(data));
    else if (message == UiObjectMessages::ChildRemoved) unsetController(dynamic_cast<RectTransform*>(data));
    else return;
    SetDirty();
}

void LayoutGroup::onRectTransformChanged() {
    if (!_supressChangedCallback) SetDirty();
}

void LayoutGroup::setController(RectTransform* child) {
    if (!child) return;
    Callback<> changed = bind(this, &LayoutGroup::onRectTransformChanged);
    for (GCallback0* list : {&child->onChangedX, &child->onChangedY, &child->onChangedWidth, &child->onChangedHeight})
        list->add(changed);
    if (UiObject* object = child->getUiObject()) object->onChangedActiveInHierarchy.add(changed);
}

void LayoutGroup::unsetController(RectTransform* child) {
    if (!child) return;
    Callback<> changed = bind(this, &LayoutGroup::onRectTransformChanged);
    for (GCallback0* list : {&child->onChangedX, &child->onChangedY, &child->onChangedWidth, &child->onChangedHeight})
        list->remove(changed);
    if (UiObject* object = child->getUiObject()) object->onChangedActiveInHierarchy.remove(changed);
}

bool LayoutGroup::IsLayoutIgnored(const UiObject& child) {
    return !child.isActiveInHierarchy() || child.getRectTransform()->ignoreLayout();
}

std::vector<RectTransform*> LayoutGroup::laidOutChildren() const {
    std::vector<RectTransform*> children;
    for (const Ref<UiObject>& child : getUiObject()->getChildren())
        if (!IsLayoutIgnored(*child)) children.push_back(child->getRectTransform());
    return children;
}

ContentSizeFitter* LayoutGroup::fitter() const {
    auto* found = GetComponent<ContentSizeFitter>();
    return found && found->isEnabled() ? found : nullptr;
}

void LayoutGroup::setScaled(bool value) {
    _scaled = value;
    GetGUIElement()->setLayout(value ? make<GUIScaledLayout>().get() : nullptr);
}

void LayoutGroup::SetEnabledContentSizeFitter(bool value) {
    if (auto* found = GetComponent<ContentSizeFitter>()) found->setEnabled(value);
}

void LayoutGroup::place(RectTransform& child, double x, double y) {
    _supressChangedCallback = true;
    child.setAnchorAlignment(TextAnchor::UpperLeft);
    child.setPivotX(0.5);
    child.setPivotY(0.5);
    child.setAnchoredPositionX(x);
    child.setAnchoredPositionY(y);
    _supressChangedCallback = false;
}

// Columns

double VerticalLayoutGroup::columnX(double width, double inner) const {
    int column = columnOf(_childAlignment);
    return column == 0 ? width / 2 : column == 1 ? inner / 2 : inner - width / 2;
}

void VerticalLayoutGroup::Invalidate() {
    if (isDestroyed() || !getUiObject()) return;
    LinearLayoutGroup::Invalidate();
    std::vector<RectTransform*> children = laidOutChildren();
    double content = -_spacing;
    for (RectTransform* child : children) {
        if (auto* nested = child->GetComponent<VerticalLayoutGroup>()) nested->Invalidate();
        content += child->getMinHeight() + _spacing;
    }
    RectTransform& own = *getRectTransform();
    if (!PositioningDisabled && !children.empty()) {
        double width = own.getMinWidth() - _paddingLeft - _paddingRight, height = own.getMinHeight();
        double share = (height - _spacing * (children.size() - 1)) / children.size();
        double y = -(height - _paddingTop - _paddingBottom - content) * rowOf(_childAlignment) / 2;
        for (RectTransform* child : children) {
            if (_childControlHeight) child->setSizeDeltaY(share);
            double h = child->getMinHeight();
            place(*child, _paddingLeft + columnX(child->getMinWidth(), width), y - h / 2 - _paddingTop);
            y -= h + _spacing;
        }
    }
    ContentSizeFitter* fit = fitter();
    if (fit && fit->verticalFit) own.setSizeDeltaY(content + _paddingTop + _paddingBottom);
}

void VerticalLayoutGroup::SetElementPosition(Component* element, int anchor) {
    RectTransform* item = element && element->getUiObject() ? element->getUiObject()->getRectTransform() : nullptr;
    if (!item) return;
    double inner = getRectTransform()->getMinWidth() - _paddingLeft - _paddingRight;
    place(*item, _paddingLeft + columnX(item->getMinWidth(), inner), -(item->getSizeDeltaY() / 2 + anchor));
}

// Rows

double HorizontalLayoutGroup::rowY(double height, double inner) const {
    int row = rowOf(_childAlignment);
    return row == 0 ? -height / 2 : row == 1 ? -inner / 2 : -(inner - height / 2);
}

void HorizontalLayoutGroup::Invalidate() {
    if (isDestroyed() || !getUiObject()) return;
    LinearLayoutGroup::Invalidate();
    std::vector<RectTransform*> children = laidOutChildren();
    double content = -_spacing;
    for (RectTransform* child : children) {
        if (auto* nested = child->GetComponent<HorizontalLayoutGroup>()) nested->Invalidate();
        content += child->getMinWidth() + _spacing;
    }
    RectTransform& own = *getRectTransform();
    if (!PositioningDisabled && !children.empty()) {
        double width = own.getMinWidth() - _paddingLeft - _paddingRight,
               height = own.getMinHeight() - _paddingTop - _paddingBottom;
        double x = (width - content) * columnOf(_childAlignment) / 2;
        for (RectTransform* child : children) {
            double w = child->getMinWidth();
            place(*child, _paddingLeft + x + w / 2, rowY(child->getMinHeight(), height) - _paddingTop);
            x += w + _spacing;
        }
    }
    ContentSizeFitter* fit = fitter();
    if (fit && fit->horizontalFit) own.setSizeDeltaX(content + _paddingLeft + _paddingRight);
}

void HorizontalLayoutGroup::SetElementPosition(Component* element, int anchor) {
    RectTransform* item = element && element->getUiObject() ? element->getUiObject()->getRectTransform() : nullptr;
    if (!item) return;
    double inner = getRectTransform()->getMinHeight() - _paddingTop - _paddingBottom;
    place(*item, item->getSizeDeltaX() / 2 + anchor, rowY(item->getMinHeight(), inner) - _paddingTop);
}
