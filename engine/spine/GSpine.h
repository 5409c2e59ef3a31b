#pragma once
#include "base/Object.h"
#include "engine/GCallback.h"
#include "engine/context/GBlendMode.h"
#include "engine/context/IGContext.h"
#include <string>
#include <string_view>
#include <vector>

class GTexture;

/// One skeleton that can be shown: its pose, its skin and what it plays. Its owner advances it once a frame.
class GSpine : public Object {
public:
    /// Reads a text atlas and skeletons in JSON; throws std::runtime_error that names file and place when broken.
    GSpine(std::string_view atlas, GTexture* texture, const std::string& defaultAnimation = "");
    void addSkeleton(const std::string& id, std::string_view json);
    void setActiveSkeleton(const std::string& id);
    std::string getActiveSkeleton() const;

    void setSkin(const std::string& name);                                   // unknown: throws, nothing changes
    void setAnimation(int track, const std::string& name, bool loop = true); // unknown: throws, what played goes on
    void addAnimation(int track, const std::string& name, bool loop, double delaySeconds = 0);
    void clearTrack(int track);
    void setToSetupPose();
    std::string getAnimation(int track = 0) const;                           // "" for none
    double getAnimationDuration(const std::string& name) const;              // seconds; 0: none
    std::vector<std::string> getAnimationNames() const;
    std::vector<std::string> getSkinNames() const;
    bool hasAnimation(const std::string& name) const;
    void setAttachment(const std::string& slot, const std::string& attachment);

    /// At the end of each loop, with the track. An animation that is replaced reports none.
    GCallback1<int> onAnimationComplete;
    GCallback2<int, const std::string&> onEvent;

    void update(double deltaMilliseconds);
    void render(IGContext& context, double x, double y, double scaleX, double scaleY, double rotation,
                const GColor& color = {}, GBlendMode blend = GBlendMode::NORMAL);
    GRectangle getBounds() const;                                            // of the current pose
};
