#pragma once
#include "engine/components/GFrames.h"
#include "engine/textures/GTexture.h"
#include <vector>

/// What a cell of a tile map shows. Its owner keeps and changes it; the map reads it at each draw. A tile of several
/// cells fills those right and down of its anchor.
class GTile : public Object {
public:
    GTile() = default;
    explicit GTile(GTexture* texture) : texture(texture) {}

    WeakRef<GTexture> texture;
    double rotation = 0, alpha = 1, scaleX = 1, scaleY = 1, red = 1, green = 1, blue = 1;
    bool visible = true;
    int sizeX = 1, sizeY = 1;
    int mapX = -1, mapY = -1; // its anchor, set by the map

    // Frames
    void setFrames(const std::vector<GTexture*>& frames); // frame 0; plays from two frames on
    const std::vector<WeakRef<GTexture>>& getFrames() const { return _frames; }
    double getSpeed() const { return _course.speed; }
    void setSpeed(double millisecondsPerFrame) { _course.speed = millisecondsPerFrame; }
    bool isPlaying() const { return _course.playing; }
    void setRepeatable(bool value) { _course.repeatable = value; }
    void setYoyo(bool value) { _course.yoyo = value; }
    void gotoFrame(int frame);
    void gotoAndPlay(int frame) { gotoFrame(frame), _course.playing = true; }
    void gotoAndStop(int frame) { gotoFrame(frame), _course.playing = false; }
    void playOnce(bool fromTheEnd = false);
    void update(double deltaMilliseconds);

private:
    friend class GTileMap;
    std::vector<WeakRef<GTexture>> _frames;
    GFrames _course;
    int _advancedFrame = -1; // several cells and cameras show it; it advances once a frame
};
