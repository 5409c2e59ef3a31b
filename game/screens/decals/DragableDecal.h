#pragma once
#include "engine/GCallback.h"
#include "engine/components/GComponent.h"

class GSprite;
class GTexture;

/// The picture of a thing that slides from tile to tile while the hero pushes it.
class DragableDecal : public GComponent {
public:
    void init() override;
    GTexture* getTexture() const;
    void setTexture(GTexture* value);
    void setMinePosition(int x, int y); // of its tile
    /// Slides there; `rotate` rolls it. The time for a tile is the hero's, `Character::getSpeed(core, true)`.
    void go(double secondsPerTile, int x, int y, bool rotate);
    GCallback0 onMoved; // a slide has ended

protected:
    void onDispose() override;

private:
    WeakRef<GSprite> sprite;
    int mineX = 0, mineY = 0;
};
