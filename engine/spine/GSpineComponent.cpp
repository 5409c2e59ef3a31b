/*
 * Ties a skeleton to a scene node: `init` listens to the engine's frames, `setup` makes the spine,
 * and from then on frames advance it and drawing uses the node's world place, scale, turn and
 * colour. Before `setup`, frames, drawing and bounds pass quietly, but adding or choosing a
 * skeleton throws.
 */
#include "engine/spine/GSpineComponent.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/node/ActiveNodes.h"
#include "engine/node/GNode.h"
#include <stdexcept>

static const Register<GSpineComponent, GRenderable> registered("GSpineComponent");

void GSpineComponent::init() { Engine::instance().onUpdate.add(bind(this, &GSpineComponent::update)); }

// A second call starts with a new spine, so skeletons added to the earlier one are not in it.
void GSpineComponent::setup(std::string_view atlas, GTexture* texture, const std::string& defaultAnimation) {
    _spine = make<GSpine>(atlas, texture, defaultAnimation);
}

static GSpine& required(GSpine* spine) {
    if (!spine) throw std::runtime_error("The skeleton component is not set up");
    return *spine;
}

void GSpineComponent::addSkeleton(const std::string& id, std::string_view json) {
    required(_spine).addSkeleton(id, json);
}
void GSpineComponent::setActiveSkeleton(const std::string& id) { required(_spine).setActiveSkeleton(id); }

void GSpineComponent::update(double deltaMilliseconds) {
    if (_spine && isActiveInTree(getNode())) _spine->updateInFrame(deltaMilliseconds);
}

void GSpineComponent::render(GCamera&, bool) {
    const GNode* node = getNode();
    IGContext* context = Engine::instance().getContext();
    if (!_spine || !node || !context) return;
    _spine->render(*context, node->getWorldX(), node->getWorldY(), node->getWorldScaleX(), node->getWorldScaleY(),
                   node->getWorldRotation(),
                   {node->getWorldRed(), node->getWorldGreen(), node->getWorldBlue(), node->getWorldAlpha()});
}

// These are the skeleton's own bounds, without the node's place, turn or scale. On false, `bounds`
// stays untouched.
bool GSpineComponent::getBounds(GRectangle& bounds) const {
    if (!_spine) return false;
    bounds = _spine->getBounds();
    return true;
}

void GSpineComponent::onDispose() {
    // Must name the same object and method as the `add` in `init`.
    Engine::instance().onUpdate.remove(bind(this, &GSpineComponent::update));
    _spine = nullptr;
    GRenderable::onDispose();
}
