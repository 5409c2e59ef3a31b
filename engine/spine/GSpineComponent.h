#pragma once
#include "engine/components/GRenderable.h"
#include "engine/spine/GSpine.h"

/// A skeleton in the scene; it advances with the frames.
class GSpineComponent : public GRenderable {
public:
    void init() override;
    void setup(std::string_view atlas, GTexture* texture, const std::string& defaultAnimation = "");
    void addSkeleton(const std::string& id, std::string_view json);
    void setActiveSkeleton(const std::string& id);
    GSpine* getSpine() const { return _spine.get(); } // null before the setup
    void render(GCamera& camera, bool useMatrix) override;
    bool getBounds(GRectangle& bounds) const override;

protected:
    void onDispose() override;

private:
    void update(double deltaMilliseconds);
    Ref<GSpine> _spine;
};
