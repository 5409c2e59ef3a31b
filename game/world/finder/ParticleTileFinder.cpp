/*
 * Sets up an endless gold stream whose node others can move about, and ends it in two steps:
 * emission stops first, and the node goes once the last particles have faded.
 */
#include "game/world/finder/ParticleTileFinder.h"
#include "base/Register.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include <numbers>

static const Register<ParticleTileFinder, ParticleBase> registered("ParticleTileFinder");

void ParticleTileFinder::init() {
    ParticleBase::init();
    GParticleSystem& p = *getParticleSystem();
    p.blendMode = GBlendMode::SCREEN;
    p.setTextureId("museum_particle");
    p.emission = 180;
    p.energy = 2;
    p.energyVariance = 0.2;
    p.initialScale = 0.4;
    p.initialScaleVariance = 0.25;
    p.endScale = 0.1;
    p.initialVelocity = 5;
    p.initialVelocityVariance = 3;
    p.initialRed = p.endRed = 233 / 255.0;
    p.initialGreen = p.endGreen = 201 / 255.0;
    p.initialBlue = p.endBlue = 61 / 255.0;
    p.initialRedVariance = 1;
    p.initialBlueVariance = 0.24;
    p.endRedVariance = 0.8;
    p.initialAlphaVariance = 0.2;
    p.endAlpha = 0;
    p.dispersionXVariance = p.dispersionYVariance = 3;
    p.dispersionAngleVariance = std::numbers::pi * 2;
    // Particles stay where they were emitted while the node moves on, which is what draws a trail.
    p.useWorldSpace = true;
    p.emit = true;
}

void ParticleTileFinder::stopAndDispose() {
    stop();
    const GParticleSystem& p = *getParticleSystem();
    // A particle emitted just before the stop can live for 2 + 0.2 = 2.2 seconds; disposing of the
    // node sooner would cut it off.
    GTween::delay(p.energy + p.energyVariance, bind(this, [this] { getNode()->dispose(); }));
}
