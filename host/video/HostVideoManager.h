#pragma once
#include "host/services/IVideoManager.h"
#include "host/video/VideoScreen.h"

/// Plays shipped films for the game, and keeps its input locked as long as one runs.
class HostVideoManager : public IVideoManager {
public:
    explicit HostVideoManager(VideoSurroundings surroundings);
    void playVideo(const std::string& p_file, bool p_mute, bool p_darkScreen, int p_offset,
                   const Callback<>& p_callback) override;
    void stopVideo() override;
    void finishVideo() override;
    bool isVideoPlaying() const override { return _screen->isPlaying(); }
    static std::string resolve(const std::string& p_file); // as it lies among the shipped files

protected:
    void onDispose() override;

private:
    void playVideoScript();
    void onVideoFinishedCallback();
    void unlockInput();

    VideoSurroundings _surroundings;
    Ref<VideoScreen> _screen;
    std::string _file;
    bool _mute = false, _dark_screen = false, _locked = false;
    int _offset = 0, _request = 0;
};
