#pragma once
#include "engine/components/GComponent.h"
#include "engine/particles/GParticleSystem.h"
#include <string>

/// An effect with a particle system on the same node, which it sets up when it starts.
class ParticleBase : public GComponent {
public:
    void init() override;
    void stop(); // what was thrown out lives on
    int getParticleEnergy() const; // whole seconds that a particle lives
    GParticleSystem* getParticleSystem() const { return _particles.get(); }

protected:
    void onDispose() override;

private:
    WeakRef<GParticleSystem> _particles;
};

/// Follows a reward that flies to its counter.
class ParticleFirework : public ParticleBase {
public:
    void init() override;
};

/// Bursts where the reward lands, in the shape of its picture.
class ParticleFireworkStar : public ParticleBase {
public:
    void init() override;
    GTexture* setTexture(GTexture* texture);
};

/// Follows loot.
class ParticleLootFlight : public ParticleBase {
public:
    void init() override;
};

/// Bursts where loot arrives.
class ParticleLootImpact : public ParticleBase {
public:
    void init() override;
};

/// Rises over a whole row of the camp when its energy grows.
class ParticleStaminaChange : public ParticleBase {
public:
    void init() override;
    void setTexture(const std::string& textureId);
    void setBlendMode(GBlendMode mode);
};
