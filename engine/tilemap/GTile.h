#pragma once
#include "base/Object.h"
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
    int mapX = -1, mapY = -1;       // its anchor, set by the map

    // Frames
    void setFrames(const std::vector<GTexture*>& frames);   // frame 0; plays from two frames on
    const std::vector<WeakRef<GTexture>>& getFrames() const { return _frames; }
    int getCurrentFrame() const { return _currentFrame; }
    void gotoFrame(int frame);
    void gotoAndPlay(int frame);
    void gotoAndStop(int frame);
    void playOnce(bool fromTheEnd = false);
    void update(double deltaMilliseconds);
    double g2d_speed = 1000.0 / 30;                         // milliseconds a frame
    bool playing = false, repeatable = true, yoyo = false, reversed = false;

private:
    std::vector<WeakRef<GTexture>> _frames;
    int _currentFrame = 0;
    double _time = 0;
};
