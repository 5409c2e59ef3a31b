#pragma once
#include "base/Callback.h"
#include "host/video/VideoFile.h"
#include <array>
#include <deque>
#include <string>

class GCameraController;
class GMouseInput;
class GUI;
class GNode;
class IAudioSource;

/// Shows one film above everything else, with a button that ends it.
class VideoScreen : public Object {
public:
    /// The callback comes once, when it ends, is closed, or can't be shown.
    void play(const std::string& path, bool mute, double fromSecond, const Callback<>& callback);
    void stop(bool callback);
    bool isPlaying() const { return _playing; }
    bool wasSeenToItsEnd() const { return _seen; } // the last one

protected:
    void onDispose() override;

private:
    static constexpr int FRAMES_AHEAD = 8;
    struct Reading; // shared with the thread that decodes
    void opened();
    void readOn();
    void arrived();
    void update(double milliseconds);
    void build();
    void fit();
    void close_handler(const GMouseInput& input);
    double getTime() const;

    std::shared_ptr<Reading> _reading; // of the film that plays now
    std::deque<VideoFile::Frame> _frames;
    Ref<IAudioSource> _sound;
    Ref<GNode> _node;
    WeakRef<GCameraController> _camera;
    WeakRef<GUI> _controls;
    Callback<> _callback;
    std::array<double, 4> _fitted{}; // the screen and its safe area when it was last placed
    double _time = 0, _from = 0;
    bool _playing = false, _mute = false, _busy = false, _seen = false;
};
