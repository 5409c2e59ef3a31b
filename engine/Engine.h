#pragma once
#include "base/Object.h"
#include "engine/GCallback.h"
#include "engine/geom/GRectangle.h"

class GNode;
class IGContext;
class GProject;

/// The 2D engine: holds the tree of nodes and runs one frame after the other. A frame advances tweens and delays,
/// calls the update listeners in the order of their adding, then the pre-render callbacks, and draws.
class Engine : public Object {
public:
    /// Made on the first call.
    static Engine& instance();
    static bool exists();

    /// The node that everything hangs on.
    GNode* root();

    GCallback1<double> onUpdate;     // frame time in milliseconds
    GCallback0 onPreRender;          // one added while these run is called too, at the latest in the next frame
    GCallback0 onPostRender;
    GCallback0 onInitialized;
    GCallback1<const std::string&> onFailed;

    /// Takes a context that is ready to draw; null leaves the engine without pictures, as most tests do.
    void initialize(Ref<IGContext> context);
    bool isInitialized() const;
    IGContext* getContext() const;   // null before the start
    void resize(double x, double y, double width, double height);

    /// One whole frame. Does nothing while automatic update and render are off.
    void frame(double deltaMilliseconds);
    void setAutoUpdateAndRender(bool value);
    bool isAutoUpdateAndRender() const;

    /// Stays the same from the dispatch of a pointer event to the end of that frame.
    int getCurrentFrameId() const;
    double getCurrentFrameDeltaTime() const;   // milliseconds, at most 100
    int getDrawCalls() const;                  // of the last frame

    /// Whatever the host wants to reach from the engine.
    Object* getNativeStage() const;
    void setNativeStage(Object* stage);

    /// Disposes the whole tree, all tweens and all textures: the engine is as new afterwards.
    void disposeAll();
};
