#pragma once
#include "engine/components/GFrames.h"
#include "engine/textures/GTexture.h"
#include <vector>

/// A row of pictures shown one after the other. A missing picture is a hole.
class GFrameAnimation : public Object {
public:
    void setFrames(const std::vector<GTexture*>& frames); // back to frame 0; plays from two frames on
    int getFrameCount() const { return int(_frames.size()); }
    GTexture* getCurrentTexture() const;
    double getSpeed() const { return _course.speed; }
    void setSpeed(double millisecondsPerFrame) { _course.speed = millisecondsPerFrame; }
    void setFrameRate(double framesPerSecond) { _course.speed = 1000 / framesPerSecond; }
    bool isPlaying() const { return _course.playing; }
    void play() { _course.playing = true; }
    void stop() { _course.playing = false; }
    void gotoFrame(int frame);
    void gotoAndPlay(int frame) { gotoFrame(frame), play(); }
    void gotoAndStop(int frame) { gotoFrame(frame), stop(); }
    void setRepeatable(bool value) { _course.repeatable = value; }
    void setYoyo(bool value) { _course.yoyo = value; }
    void update(double deltaMilliseconds) { _course.advance(deltaMilliseconds, getFrameCount()); }

private:
    std::vector<WeakRef<GTexture>> _frames;
    GFrames _course;
};
