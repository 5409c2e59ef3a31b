#pragma once
#include "engine/components/GRenderable.h"
#include "engine/context/GBlendMode.h"
#include "engine/textures/GTexture.h"
#include <string>

/// Throws out particles. Values are base + variance x chance; scales, colours and alphas start at 1, the rest at 0.
class GParticleSystem : public GRenderable {
public:
    void init() override;
    bool emit = true;                  // off: living particles finish
    bool burst = false;                // all of one emission time at once
    double emission = 1;               // particles a second
    double emissionVariance = 0;
    double emissionTime = 1;           // seconds
    double emissionDelay = 0;
    double energy = 0, energyVariance = 0;                 // life in seconds
    double dispersionXVariance = 0, dispersionYVariance = 0;
    double dispersionAngle = 0, dispersionAngleVariance = 0;
    double initialVelocity = 0, initialVelocityVariance = 0;                 // pixels a second
    double initialAcceleration = 0, initialAccelerationVariance = 0;
    double initialAngularVelocity = 0, initialAngularVelocityVariance = 0;   // radians a millisecond
    double initialAngle = 0, initialAngleVariance = 0;
    double initialScale = 1, initialScaleVariance = 0, endScale = 1, endScaleVariance = 0;
    double initialRed = 1, initialRedVariance = 0, endRed = 1, endRedVariance = 0;
    double initialGreen = 1, initialGreenVariance = 0, endGreen = 1, endGreenVariance = 0;
    double initialBlue = 1, initialBlueVariance = 0, endBlue = 1, endBlueVariance = 0;
    double initialAlpha = 1, initialAlphaVariance = 0, endAlpha = 1, endAlphaVariance = 0;
    bool useWorldSpace = false;        // particles stay where they are while the node moves
    GBlendMode blendMode = GBlendMode::NORMAL;

    GTexture* getTexture() const;
    void setTexture(GTexture* value);
    void setTextureId(const std::string& id);

    void update(double deltaMilliseconds);      // by hand, to start in the middle
    void reset();
    int getParticleCount() const;
    void bindPrototype(const GPrototype& prototype) override;
    void render(GCamera& camera, bool useMatrix) override;

protected:
    void onDispose() override;

private:
    WeakRef<GTexture> _texture;
    std::string _textureId;
};
