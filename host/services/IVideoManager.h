#pragma once
#include "engine/GCallback.h"
#include <functional>
#include <string>

/// Plays films over the whole screen. Every film that was begun ends exactly once, also one that can't be shown.
class IVideoManager : public Object {
public:
    /// `p_file` as the game names shipped files; `p_offset` in seconds. The callback comes when the film ends.
    virtual void playVideo(const std::string& p_file, bool p_mute, bool p_darkScreen = false, int p_offset = 0,
                           const Callback<>& p_callback = {}) = 0;
    virtual void stopVideo() = 0; // without telling anybody
    virtual void finishVideo() = 0; // as if its end had come; nothing plays: nothing
    virtual bool isVideoPlaying() const = 0;
    GCallback0& onVideoFinished() { return _onVideoFinished; }

protected:
    GCallback0 _onVideoFinished;
};

/// What a film wants of the game around it.
struct VideoSurroundings {
    std::function<void(bool)> lockInput; // the game's own
    std::function<void(const Callback<>&)> showDarkScreen; // calls back when it is dark
    std::function<void()> hideDarkScreen;
};

/// Makes the session's video manager: the host's, or one that only calls back.
class VideoManagerFactory {
public:
    using Maker = Ref<IVideoManager> (*)(const VideoSurroundings& surroundings);
    static Ref<IVideoManager> createVideoManager(const VideoSurroundings& surroundings);
    static void setVideoManagerClass(Maker maker);
};

class DummyVideoManager : public IVideoManager {
public:
    void playVideo(const std::string& p_file, bool p_mute, bool p_darkScreen, int p_offset,
                   const Callback<>& p_callback) override;
    void stopVideo() override {}
    void finishVideo() override {}
    bool isVideoPlaying() const override { return false; }

protected:
    void onDispose() override;

private:
    void finished();
};
