#pragma once
#include "base/Object.h"
#include "engine/GCallback.h"
#include "engine/context/IGContext.h"
#include "engine/spine/SpineAtlas.h"
#include <deque>
#include <string>
#include <string_view>
#include <vector>

class GTexture;
class SpineData;
class SpinePose;

/// One skeleton that can be shown: its pose, its skin and what it plays. Several skeletons can share the
/// atlas; one of them is active.
class GSpine : public Object {
public:
    /// Reads a text atlas. The default animation plays as soon as a skeleton that has it becomes active.
    GSpine(std::string_view atlas, GTexture* texture, const std::string& defaultAnimation = "");
    ~GSpine() override;
    void addSkeleton(const std::string& id, std::string_view json); // broken: throws std::runtime_error
    void setActiveSkeleton(const std::string& id); // unknown: the one that shows stays

    void setSkin(const std::string& name); // unknown: throws, nothing changes
    void setAnimation(int track, const std::string& name, bool loop = true); // unknown: throws, what played goes on
    /// Plays it after what plays now: after so many seconds of that, or with 0 at its next end.
    void addAnimation(int track, const std::string& name, bool loop, double delaySeconds = 0);
    void clearTrack(int track);
    void setToSetupPose();
    std::string getAnimation(int track = 0) const; // "" for none
    double getAnimationDuration(const std::string& name) const; // seconds; 0: none
    bool hasAnimation(const std::string& name) const;
    void setAttachment(const std::string& slot, const std::string& attachment);

    /// At the end of each loop, with the track. An animation that is replaced reports none.
    GCallback1<int> onAnimationComplete;
    GCallback2<int, const std::string&> onEvent;
    double mixDuration = 0; // seconds from one animation into the next
    double timeScale = 1;

    void update(double deltaMilliseconds);
    /// The same, but only once in an engine frame, however many skins and components show it.
    void updateInFrame(double deltaMilliseconds);
    void render(IGContext& context, double x, double y, double scaleX, double scaleY, double rotation,
                const GColor& color = {}, GBlendMode blend = GBlendMode::NORMAL);
    GRectangle getBounds() const; // of the current pose, y downwards

protected:
    void onDispose() override;

private:
    struct Entry;
    struct Track;
    struct Skeleton;
    Skeleton& active() const; // throws when there is none
    void advance(size_t track, double seconds);
    void pose();

    SpineAtlas _atlas;
    mutable WeakRef<GTexture> _texture;
    std::string _textureId, _defaultAnimation, _activeId;
    std::vector<Ref<Skeleton>> _skeletons;
    Ref<Skeleton> _active;
    int _lastFrame = -1;
    std::vector<GPoint> _corners; // kept, so that drawing allocates nothing
    std::vector<GVertex> _vertices;
};
