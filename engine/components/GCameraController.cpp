/*
 * Draws the node tree as seen from the camera's node and leads pointer input back through it.
 * render copies the node's place into the GCamera, then renderNode walks from the root, a node's
 * own components before its children. captureNode goes the other way round, last child first, so
 * what was drawn on top is asked first. The zoom is held in both _viewport and _contextCamera, and
 * setZoom writes the two together.
 */
#include "engine/components/GCameraController.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/GDebug.h"
#include "engine/components/GRenderable.h"
#include "engine/context/IGContext.h"
#include "engine/input/GMouseInput.h"
#include "engine/input/GPointer.h"
#include "engine/node/GNode.h"
#include <algorithm>
#include <exception>
#include <set>

static const Register<GCameraController, GComponent> registered("GCameraController");

void GCameraController::init() {
    Engine::instance()._cameras.push_back(this);
    stageResized();
}

void GCameraController::setViewport(double width, double height, bool resize) {
    _viewport.width = width;
    _viewport.height = height;
    // Switched on for this one call, so the box is fitted once even if `resize` is false.
    _renewsViewport = true;
    stageResized();
    _renewsViewport = resize;
    if (GNode* node = getNode()) node->setPosition(width / 2, height / 2);
}

void GCameraController::stageResized() {
    const GRectangle& stage = Engine::instance().getStageViewRect();
    if (_renewsViewport && _viewport.width > 0 && _viewport.height > 0)
        setZoom(std::min(stage.width / _viewport.width, stage.height / _viewport.height));
    double zoom = _viewport.zoom;
    // What the box leaves over is shared evenly by both sides. A box of 2100 x 1200 on 2048 x 1152
    // gets the zoom 0.96 and shows 2133.3 units in width, from -16.7 to 2116.7.
    _viewport.screenLeft = (_viewport.width - stage.width / zoom) / 2;
    _viewport.screenRight = _viewport.screenLeft + stage.width / zoom;
    _viewport.screenTop = (_viewport.height - stage.height / zoom) / 2;
    _viewport.screenBottom = _viewport.screenTop + stage.height / zoom;
}

void GCameraController::setZoom(double zoom) {
    // Refuses NaN as well as zero and less; the zoom is a divisor elsewhere.
    if (!(zoom > 0)) return;
    _viewport.zoom = zoom;
    _contextCamera.scaleX = _contextCamera.scaleY = zoom;
}

void GCameraController::render() {
    GNode* node = getNode();
    IGContext* context = Engine::instance().getContext();
    if (!node || !context || !node->isActive() || !node->isVisible()) return;
    _contextCamera.x = node->getWorldX();
    _contextCamera.y = node->getWorldY();
    _contextCamera.rotation = node->getWorldRotation();
    context->setCamera(_contextCamera);
    renderNode(*Engine::instance().root(), 0);
}

/// Sixty times a second it would soon drive its cause out of the trace.
static void reportOnce(const std::string& failure) {
    static std::set<std::string> told;
    if (told.insert(failure).second) GDebug::error(failure);
}

void GCameraController::renderNode(GNode& node, int group) {
    if (!node.isVisible() || !node.isActive()) return;
    if (node.getCameraGroup()) group = node.getCameraGroup();
    // A node without a group, its own or inherited, passes any mask. Group 2 under mask 1 gives 0
    // and is skipped, yet its children are still visited, as they may set another group.
    if (!group || group & _contextCamera.mask) {
        IGContext* context = Engine::instance().getContext();
        for (size_t i = 0; i < node.getComponents().size(); ++i) {
            auto* renderable = dynamic_cast<GRenderable*>(node.getComponents()[i].get());
            if (!renderable) continue;
            context->openComponent();
            // Stays false if render throws, so closeComponent learns that the drawing was broken
            // off. The walk then goes on with the next component.
            bool drawn = false;
            try {
                renderable->render(_contextCamera, node.isSkewed());
                drawn = true;
            } catch (const std::exception& error) {
                reportOnce(Class::of(*renderable).getName() + " did not draw: " + error.what());
            }
            context->closeComponent(drawn);
        }
    }
    for (int i = 0; i < node.getChildCount(); ++i) renderNode(*node.getChildAt(i), group);
}

void GCameraController::captureMouseInput(GMouseInput& input) {
    GPoint world = screenToWorld(input.contextX, input.contextY);
    input.worldX = world.x;
    input.worldY = world.y;
    captureNode(*Engine::instance().root(), 0, input);
}

void GCameraController::captureNode(GNode& node, int group, GMouseInput& input) {
    if (!node.isVisible() || !node.isActive() || input.captured) return;
    if (node.getCameraGroup()) group = node.getCameraGroup();
    if (node.isMouseChildren())
        for (int i = node.getChildCount() - 1; i >= 0 && !input.captured; --i)
            if (GNode* child = node.getChildAt(i)) captureNode(*child, group, input);
    // Such a node has still passed the input to its children, but is itself left out of the nodes
    // given to GPointer.
    if (!node.isMouseEnabled()) return;
    if (!input.captured && (!group || group & _contextCamera.mask)) {
        // A copy keeps the components alive and the walk valid even if handling the input changes
        // the node's list.
        const std::vector<Ref<GComponent>> components = node.getComponents();
        GPoint local = node.getWorldMatrix().undo(input.worldX, input.worldY);
        input.localX = local.x, input.localY = local.y;
        for (auto component = components.rbegin(); component != components.rend() && !input.captured; ++component)
            if (auto* renderable = dynamic_cast<GRenderable*>(component->get())) renderable->captureMouseInput(input);
    }
    // Also reached when a child has captured, so the nodes are added from the innermost outwards.
    if (input.captured) GPointer::addNode(node);
}

// The middle of the stage is the camera's place: with a width of 1000, zoom 2 and the camera at x
// = 100, pixel 700 is 200 / 2 + 100 = 200. worldToScreen turns this round.
GPoint GCameraController::screenToWorld(double x, double y) const {
    const GRectangle& stage = Engine::instance().getStageViewRect();
    GNode* node = getNode();
    return {(x - stage.width / 2) / _contextCamera.scaleX + (node ? node->getWorldX() : 0),
            (y - stage.height / 2) / _contextCamera.scaleY + (node ? node->getWorldY() : 0)};
}

GPoint GCameraController::worldToScreen(double x, double y) const {
    const GRectangle& stage = Engine::instance().getStageViewRect();
    GNode* node = getNode();
    return {(x - (node ? node->getWorldX() : 0)) * _contextCamera.scaleX + stage.width / 2,
            (y - (node ? node->getWorldY() : 0)) * _contextCamera.scaleY + stage.height / 2};
}

void GCameraController::onDispose() { GComponent::onDispose(); }
