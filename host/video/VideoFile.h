#pragma once
#include "engine/textures/GBitmap.h"
#include "host/sound/AudioClip.h"
#include <memory>

/// Decodes a film: its pictures one after the other, its sound at once. Used on other threads, by one at a time.
class VideoFile {
public:
    struct Frame {
        double time = 0; // seconds from the film's beginning
        GBitmap::Pixels picture;
    };
    explicit VideoFile(const std::string& path);
    ~VideoFile();
    VideoFile(const VideoFile&) = delete;

    const std::string& getError() const { return _error; } // "" while all is well
    int getWidth() const { return _width; }
    int getHeight() const { return _height; }
    double getLength() const { return _length; } // seconds
    void seek(double second);
    std::vector<Frame> read(int count); // fewer at the end
    static AudioClip::Data readSound(const std::string& path); // with an error when there is none

private:
    struct Decoder;
    std::unique_ptr<Decoder> _decoder;
    std::string _error;
    int _width = 0, _height = 0;
    double _length = 0, _from = 0;
};
