/*
 * Puts a skeleton on a node of its own and switches its animations; until init has run,
 * playAnimation does nothing.
 */
#include "game/media/spines/SpineExtended.h"
#include "client/log/MurroError.h"
#include "engine/node/GNode.h"
#include <stdexcept>

void SpineExtended::init() {
    _spine = GNode::createWithComponent<GSpineComponent>();
    _node = _spine->getNode();
}

void SpineExtended::playAnimation(const std::string& animation, const Play& how) {
    if (!_spine) return;
    try {
        GSpine* skeleton = _spine->getSpine();
        if (!skeleton) throw std::runtime_error("no skeleton");
        if (how.changeSkeleton) skeleton->setActiveSkeleton(animation);
        if (how.setToSetupPose) skeleton->setToSetupPose();
        // The skeleton change and the setup pose come before this check, so playing "walk" during
        // "walk" still resets the pose but doesn't restart the animation.
        if (!how.force && animation == _currentAnim) return;
        skeleton->setAnimation(0, animation, how.loop);
        // Set only after setAnimation has returned, so one that threw can be tried again without
        // force.
        _currentAnim = animation;
    } catch (const std::exception& error) {
        MurroError::warning("SpineExtended.playAnimation", "Failed playAnimation: " + animation + " id: " + _id);
    }
}

void SpineExtended::dispose_protected() {
    AbstractGameObject::dispose_protected();
    if (_spine) _spine->dispose();
    _spine = nullptr;
    _node = nullptr;
}
