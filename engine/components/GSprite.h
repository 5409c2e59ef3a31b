#pragma once
#include "engine/components/GFrameAnimation.h"
#include "engine/components/GTexturedQuad.h"

/// A picture or a frame animation in the scene.
class GSprite : public GTexturedQuad {
public:
    GFrameAnimation* getFrameAnimation() const { return _frameAnimation.get(); }
    void setFrameAnimation(GFrameAnimation* value); // advances with the frames, on an active node
    void render(GCamera& camera, bool useMatrix) override;

protected:
    void onDispose() override;

private:
    Ref<GFrameAnimation> _frameAnimation;
    int _advancedFrame = -1;
};
