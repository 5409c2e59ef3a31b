#pragma once
#include "engine/components/GRenderable.h"
#include "engine/context/IGContext.h"
#include "engine/textures/GTexture.h"
#include <string>
#include <vector>

/// Throws out particles. Values are base + variance x chance; scales, colours and alphas start at 1, the rest at 0.
/// Each particle goes its way from the initial to the end values within its energy.
class GParticleSystem : public GRenderable {
public:
    void init() override;
    bool emit = false; // off: living particles finish
    bool burst = false; // all of an emission time's particles come at its start
    double emission = 1; // particles a second
    double emissionVariance = 0;
    double emissionTime = 1; // seconds of emission, again and again
    double emissionDelay = 0; // seconds of rest in between
    double energy = 0, energyVariance = 0; // life in seconds
    double dispersionXVariance = 0, dispersionYVariance = 0;
    double dispersionAngle = 0, dispersionAngleVariance = 0;
    double initialVelocity = 0, initialVelocityVariance = 0; // pixels a second
    double initialAcceleration = 0, initialAccelerationVariance = 0;
    double initialAngularVelocity = 0, initialAngularVelocityVariance = 0; // radians a millisecond
    double initialAngle = 0, initialAngleVariance = 0;
    double initialScale = 1, initialScaleVariance = 0, endScale = 1, endScaleVariance = 0;
    double initialRed = 1, initialRedVariance = 0, endRed = 1, endRedVariance = 0;
    double initialGreen = 1, initialGreenVariance = 0, endGreen = 1, endGreenVariance = 0;
    double initialBlue = 1, initialBlueVariance = 0, endBlue = 1, endBlueVariance = 0;
    double initialAlpha = 1, initialAlphaVariance = 0, endAlpha = 1, endAlphaVariance = 0;
    bool useWorldSpace = false; // particles stay where they are while the node moves
    GBlendMode blendMode = GBlendMode::NORMAL;

    GTexture* getTexture() const;
    void setTexture(GTexture* value);
    const std::string& getTextureId() const { return _textureId; }
    void setTextureId(const std::string& id); // found again when a new texture takes the id

    void update(double deltaMilliseconds); // by hand, to start in the middle
    void reset();
    int getParticleCount() const { return int(_particles.size()); }
    void render(GCamera& camera, bool useMatrix) override;

protected:
    void onDispose() override;

private:
    struct Particle {
        double x, y, directionX, directionY, velocity, acceleration;
        double angle, spin; // radians, radians a second
        double age, energy; // seconds
        double scale, endScale;
        GColor color, endColor;
    };
    void frame(double deltaMilliseconds);
    void emitFor(double seconds);
    void add(double age);
    static void move(Particle& particle, double seconds);

    std::vector<Particle> _particles; // the oldest first
    double _cycle = 0; // seconds since the emission time began
    double _due = 0; // particles that are due; the fraction waits
    mutable WeakRef<GTexture> _texture;
    std::string _textureId;
};
