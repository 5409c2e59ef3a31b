/*
 * Covers the screen with a GUI of its own on the top UI camera: four dark fields that swallow taps
 * and a hole between them that lets taps through to the control. show() builds it for one control
 * and hands out the hole, and update() lays the fields around that control anew. Once the control
 * is gone or can't be tapped, update() takes the shade down. While no shade stands, _gui is null,
 * and update() and thin() do nothing.
 */
#include "game/story/tutorial/TutorialShade.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/records/CameraType.h"
#include "gui/cameras/IMurroCameraController.h"
#include <cmath>

static constexpr const char* FIELDS[] = {"shade_left", "shade_right", "shade_top", "shade_bottom", "shade_corners"};

/// A control that nobody could hit would lock the player in.
static bool canBeTapped(const GUIElement& control) {
    if (!control.getGui()) return false;
    const GUIElement& screen = *control.getRoot();
    // The centre decides, so a control that is partly cut off still counts. On a screen from 0 to
    // 800, one from -30 to 50 has its centre at 10 and passes; one from -50 to 30 has it at -10
    // and doesn't.
    double x = (control.getWorldLeft() + control.getWorldRight()) / 2,
           y = (control.getWorldTop() + control.getWorldBottom()) / 2;
    bool hasSize = control.getWorldRight() > control.getWorldLeft() && control.getWorldBottom() > control.getWorldTop();
    return hasSize && x > screen.getWorldLeft() && x < screen.getWorldRight() && y > screen.getWorldTop() &&
           y < screen.getWorldBottom();
}

GUIElement* TutorialShade::show(GUIElement* control) {
    if (!control || !canBeTapped(*control)) {
        hide();
        return nullptr;
    }
    // Asking again for the same control keeps the standing shade, also one that was thinned;
    // another control gets a new one.
    if (_gui && _control.get() == control) return _hole;
    hide();
    static const Ref<GPrototype> prototype =
        GXmlPrototypeParser::fromXml(R"(<element name="shade" anchorRight="1" anchorBottom="1">
        <element name="shade_left" skin="@shade_black"/><element name="shade_right" skin="@shade_black"/><element name="shade_top" skin="@shade_black"/><element name="shade_bottom" skin="@shade_black"/>
        <element name="shade_corners" skin="@shade_hole" mouseEnabled="false"/><element name="hole" mouseEnabled="false" mouseChildren="false"/></element>)");
    const GViewport& view = _core->getUiCameraTop()->getViewport();
    _gui = GNode::createWithComponent<GUI>("tutorialShade");
    _gui->getNode()->setCameraGroup(CameraType::UI_CAMERA_TOP);
    _gui->getNode()->setMouseEnabled(true);
    _gui->setBounds(view.getVisibleBounds());
    Ref<GUIElement> shade = GPrototypeFactory::create<GUIElement>(*prototype);
    // it takes the tap
    for (const char* field : {"shade_left", "shade_right", "shade_top", "shade_bottom"})
        shade->getChildByName(field)->onMouseDown().add(bind(_gui.get(), [](const GMouseInput&) {}));
    _gui->getRoot()->addChild(shade);
    _core->getCointainer()->addChild(_gui->getNode());
    _hole = shade->getChildByName("hole");
    _control = control;
    // Lays the fields out at once instead of a frame later. _control has to be set by now, or
    // update() would hide the new shade.
    update();
    return _hole;
}

/// The control may belong to a layer with other units; both fill the screen.
void TutorialShade::update() {
    constexpr double ROOM = 3;
    if (!_gui) return;
    if (!_control || !canBeTapped(*_control)) return hide(); // it may have been scrolled away
    // The two layers may differ in units, so the ratio of their widths converts. With 1500 here
    // and 1000 there the scale is 1.5, and a control from 200 to 300 gets a hole from 297 to 453,
    // ROOM included.
    double width = _gui->getRoot()->getFinalWidth(), height = _gui->getRoot()->getFinalHeight(),
           scale = width / _control->getGui()->getRoot()->getFinalWidth();
    double left = _control->getWorldLeft() * scale - ROOM, top = _control->getWorldTop() * scale - ROOM,
           right = _control->getWorldRight() * scale + ROOM, bottom = _control->getWorldBottom() * scale + ROOM;
    auto place = [this](const char* name, double x, double y, double w, double h) {
        GUIElement* field = _gui->getRoot()->getChildByName(name, true);
        field->setAnchorX(x);
        field->setAnchorY(y);
        // At the screen's edge ROOM can push a side outside: a control that starts at 0 gives a
        // left of -3, and that field shrinks to nothing.
        field->setPreferredWidth(std::max(0.0, w));
        field->setPreferredHeight(std::max(0.0, h));
    };
    // Left and right take the full height, top and bottom only the width of the hole, so that no
    // dark fields overlap.
    place("shade_left", 0, 0, left, height);
    place("shade_right", right, 0, width - right, height);
    place("shade_top", left, 0, right - left, top);
    place("shade_bottom", left, bottom, right - left, height - bottom);
    for (const char* name : {"shade_corners", "hole"}) place(name, left, top, right - left, bottom - top);
}

void TutorialShade::thin() {
    if (!_gui) return;
    for (const char* field : FIELDS) _gui->getRoot()->getChildByName(field, true)->setAlpha(0.4);
}

void TutorialShade::hide() {
    if (_gui) _gui->getNode()->dispose();
    _gui = nullptr;
    _control = nullptr;
}

// The GUI hangs in the core's container and is held here only weakly, so it has to be taken down
// explicitly.
void TutorialShade::onDispose() {
    hide();
    Object::onDispose();
}
