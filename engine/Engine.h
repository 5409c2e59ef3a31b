#pragma once
#include "base/Callback.h"
#include "base/Object.h"
#include "engine/GCallback.h"
#include "engine/geom/GRectangle.h"
#include <string>
#include <vector>

class GCameraController;
class GNode;
class IGContext;

/// The 2D engine: holds the tree of nodes and runs one frame after the other. A frame advances tweens and delays,
/// calls the update listeners in the order of their adding, then the pre-render callbacks, and draws.
class Engine : public Object {
public:
    /// Made on the first call.
    static Engine& instance();
    static bool exists();

    /// The node that everything hangs on.
    GNode* root();

    GCallback1<double> onUpdate; // frame time in milliseconds
    GCallback0 onPreRender; // one added while these run is called too, at the latest in the next frame
    GCallback0 onPostRender;
    GCallback0 onInitialized;
    GCallback1<const std::string&> onFailed;

    /// Takes a context that is ready to draw; null leaves the engine without pictures, as most tests do.
    void initialize(Ref<IGContext> context);
    bool isInitialized() const;
    IGContext* getContext() const; // null before the start
    void resize(double x, double y, double width, double height);
    const GRectangle& getStageViewRect() const { return _stage; } // of the picture, in pixels

    /// One whole frame. Does nothing while automatic update and render are off.
    void frame(double deltaMilliseconds);
    /// A frame in which the game stands still: only `update` runs, and what the cameras show is drawn. For a scene that
    /// is played in the game's place.
    void frameApart(double deltaMilliseconds, const Callback<>& update);
    void setAutoUpdateAndRender(bool value);
    bool isAutoUpdateAndRender() const;

    /// Stays the same from the dispatch of a pointer event to the end of that frame.
    int getCurrentFrameId() const;
    double getCurrentFrameDeltaTime() const; // milliseconds, at most 100
    int getDrawCalls() const; // of the last frame

    /// Whatever the host wants to reach from the engine.
    Object* getNativeStage() const;
    void setNativeStage(Object* stage);

    /// The cameras in the order of their making, which is that of their drawing.
    std::vector<GCameraController*> getCameras() const;

    /// Disposes the whole tree and all tweens, and forgets all listeners: the engine is as new afterwards.
    void disposeAll();

protected:
    void onDispose() override;

private:
    friend class GCameraController;
    Engine();
    template<class T, class... A> friend Ref<T> make(A&&...);
    template<class F> void wholeFrame(double deltaMilliseconds, F run);
    void runFrame();
    void render();

    Ref<GNode> _root;
    Ref<IGContext> _context;
    WeakRef<Object> _nativeStage;
    std::vector<WeakRef<GCameraController>> _cameras;
    GRectangle _stage{0, 0, 1920, 1080};
    bool _initialized = false, _auto = true;
    int _frameId = 1;
    double _delta = 0;
};
