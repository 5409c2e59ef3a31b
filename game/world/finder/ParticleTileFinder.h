#pragma once
#include "game/media/particles/ParticleBase.h"

/// A stream of gold that runs along the way to the next tile.
class ParticleTileFinder : public ParticleBase {
public:
    void init() override;
    void stopAndDispose(); // when the last of it has gone out
};
