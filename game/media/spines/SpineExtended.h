#pragma once
#include "client/AbstractGameObject.h"
#include "engine/spine/GSpineComponent.h"
#include <string>

/// A node with a skeleton on it. It starts an animation only when another one plays, and logs what goes wrong.
class SpineExtended : public AbstractGameObject {
public:
    void init();
    void setId(const std::string& id) { _id = id; } // for messages
    struct Play {
        bool setToSetupPose = true, changeSkeleton = false, loop = true;
        bool force = false; // anew, if it plays already
    };
    void playAnimation(const std::string& animation, const Play& how);
    void playAnimation(const std::string& animation) { playAnimation(animation, {}); }
    GSpineComponent* getSpine() const { return _spine.get(); } // null before `init` and after the disposal
    GNode* getNode() const { return _node.get(); }

protected:
    void dispose_protected() override;

private:
    Ref<GSpineComponent> _spine;
    Ref<GNode> _node;
    std::string _id, _currentAnim;
};
