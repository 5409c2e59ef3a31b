#pragma once
#include "base/Object.h"
#include "engine/textures/GTexture.h"
#include <vector>

/// A row of pictures shown one after the other. A missing picture is a hole.
class GFrameAnimation : public Object {
public:
    void setFrames(const std::vector<GTexture*>& frames);   // back to frame 0; plays from two frames on
    int getFrameCount() const { return int(_frames.size()); }
    GTexture* getCurrentTexture() const;
    int getCurrentFrame() const { return _currentFrame; }
    double getSpeed() const { return _speed; }
    void setSpeed(double millisecondsPerFrame) { _speed = millisecondsPerFrame; }
    void setFrameRate(double framesPerSecond) { _speed = 1000 / framesPerSecond; }
    bool isPlaying() const { return _playing; }
    void play() { _playing = true; }
    void stop() { _playing = false; }
    void gotoFrame(int frame);
    void gotoAndPlay(int frame);
    void gotoAndStop(int frame);
    void update(double deltaMilliseconds);

    bool repeatable = true;
    bool yoyo = false;
    bool reversed = false;

private:
    std::vector<WeakRef<GTexture>> _frames;
    int _currentFrame = 0;
    double _speed = 1000.0 / 30, _time = 0;
    bool _playing = false;
};
