/*
 * Sets up particle effects as components that drive a GParticleSystem on their own node. Each init
 * first lets the base add that system and then writes its numbers into it, which also switches the
 * emission on. The base holds the system by a weak reference, and the subclasses' setters reach
 * through it, so they need init to have run.
 */
#include "game/media/particles/ParticleBase.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include <numbers>

// These objects exist for what their constructors do at static initialization: each ties a class
// to its direct base and to a text name.
static const Register<ParticleBase, GComponent> registered("ParticleBase");
static const Register<ParticleFirework, ParticleBase> firework("ParticleFirework");
static const Register<ParticleFireworkStar, ParticleBase> fireworkStar("ParticleFireworkStar");
static const Register<ParticleLootFlight, ParticleBase> lootFlight("ParticleLootFlight");
static const Register<ParticleLootImpact, ParticleBase> lootImpact("ParticleLootImpact");
static const Register<ParticleStaminaChange, ParticleBase> staminaChange("ParticleStaminaChange");

static constexpr double PI = std::numbers::pi;

void ParticleBase::init() { _particles = getNode()->addComponent<GParticleSystem>(); }

void ParticleBase::stop() {
    // The reference is empty before init, after disposal, and when the system itself is gone;
    // there is nothing to stop then.
    if (_particles) _particles->emit = false;
}

// The fraction is cut off: the 0.5 seconds of ParticleFirework give 0, the 2 seconds of
// ParticleLootImpact give 2.
int ParticleBase::getParticleEnergy() const { return _particles ? truncToInt(_particles->energy) : 0; }

void ParticleBase::onDispose() {
    _particles = nullptr;
    GComponent::onDispose();
}

void ParticleFirework::init() {
    ParticleBase::init();
    GParticleSystem& p = *getParticleSystem();
    p.blendMode = GBlendMode::ADD;
    p.setTextureId("particla2_mobily");
    p.emission = 10;
    p.energy = 0.5;
    p.initialVelocity = 40;
    p.initialVelocityVariance = 10;
    p.dispersionAngleVariance = PI * 2;
    p.endAlpha = 0;
    p.endScaleVariance = 0.5;
    p.useWorldSpace = true;
    p.emit = true;
}

void ParticleFireworkStar::init() {
    ParticleBase::init();
    GParticleSystem& p = *getParticleSystem();
    p.blendMode = GBlendMode::ADD;
    p.emission = 5;
    p.energy = 2;
    p.initialVelocity = 20;
    p.initialVelocityVariance = 20;
    // The other effects here spread over a full turn; this one starts from a quarter turn and
    // varies by a quarter turn.
    p.dispersionAngle = PI * 0.5;
    p.dispersionAngleVariance = PI * 0.5;
    p.endAlpha = 0;
    p.endScale = 0;
    p.endScaleVariance = 0.5;
    p.useWorldSpace = true;
    p.emit = true;
}

// Hands back the texture it was given, so that a caller can make one and pass it on in a single
// expression.
GTexture* ParticleFireworkStar::setTexture(GTexture* texture) {
    getParticleSystem()->setTexture(texture);
    return texture;
}

void ParticleLootFlight::init() {
    ParticleBase::init();
    GParticleSystem& p = *getParticleSystem();
    p.blendMode = GBlendMode::ADD;
    p.setTextureId("iskra_mobily");
    p.emission = 10;
    p.energy = 1;
    p.initialVelocity = 80;
    p.initialVelocityVariance = 10;
    p.dispersionAngleVariance = PI * 2;
    p.initialScaleVariance = 1;
    p.endAlpha = 0;
    p.endScale = 0;
    p.endScaleVariance = 0.5;
    p.useWorldSpace = true;
    p.emit = true;
}

/// What loot that arrives and energy that grows have in common.
static void driftSlowly(GParticleSystem& p) {
    // Blend mode, texture and emission rate are left out because the two callers differ in them.
    // They set their own values after this call, so a value added here must not be one that a
    // caller expects to have set before.
    p.energy = 2;
    p.initialVelocity = 25;
    p.initialVelocityVariance = 45;
    p.dispersionAngleVariance = PI * 2;
    p.initialAlphaVariance = 0.5;
    p.endAlpha = 0;
    p.initialScaleVariance = 1;
    p.initialAngularVelocity = -0.005;
    p.initialAngularVelocityVariance = 0.01;
    p.useWorldSpace = true;
    p.emit = true;
}

void ParticleLootImpact::init() {
    ParticleBase::init();
    GParticleSystem& p = *getParticleSystem();
    driftSlowly(p);
    p.blendMode = GBlendMode::ADD;
    p.setTextureId("particla_mobily");
    // At 4 a second and 2 seconds of life, about 8 particles are alive at a time.
    p.emission = 4;
}

void ParticleStaminaChange::init() {
    ParticleBase::init();
    GParticleSystem& p = *getParticleSystem();
    driftSlowly(p);
    // Ten times the rate of the loot impact, about 80 alive at a time, spread sideways by
    // dispersionXVariance. Texture and blend mode come from the setters below.
    p.emission = 40;
    p.dispersionXVariance = 500;
    p.initialScale = 0.5;
}

void ParticleStaminaChange::setTexture(const std::string& textureId) {
    // The id is looked up now, not when particles are drawn, so the texture has to be made before
    // this call.
    getParticleSystem()->setTexture(GTextureManager::getTexture(textureId));
}

void ParticleStaminaChange::setBlendMode(GBlendMode mode) { getParticleSystem()->blendMode = mode; }
