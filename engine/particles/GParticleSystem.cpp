/*
 * Emits particles, moves them and draws each with the texture. The engine's update event drives
 * `frame`, which calls `update` while the node is active in its tree; `update` moves the living,
 * emits new ones and then drops those whose energy is used up. `render` leaves that list as it is.
 * Whether a particle holds local or world values is settled at its birth, so `add` and `render`
 * have to agree on `useWorldSpace`.
 */
#include "engine/particles/GParticleSystem.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/node/ActiveNodes.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include <algorithm>
#include <cmath>

static const Register<GParticleSystem, GRenderable> registered("GParticleSystem", [](auto& c) {
    c.alias("particle_system");
    c.alias("GParticleSystemComponent");
    c.alias("GSimpleParticleSystemD");
    c.property("texture", &GParticleSystem::getTextureId, &GParticleSystem::setTextureId);
    c.property("blendMode", &GParticleSystem::blendMode);
    c.property("useWorldSpace", &GParticleSystem::useWorldSpace);
#define FIELD(name) c.property(#name, &GParticleSystem::name)
#define VARIED(name)                                                                                                   \
    FIELD(name);                                                                                                       \
    FIELD(name##Variance)
    FIELD(emit);
    FIELD(burst);
    VARIED(emission);
    FIELD(emissionTime);
    FIELD(emissionDelay);
    VARIED(energy);
    FIELD(dispersionXVariance);
    FIELD(dispersionYVariance);
    VARIED(dispersionAngle);
    VARIED(initialVelocity);
    VARIED(initialAcceleration);
    VARIED(initialAngularVelocity);
    VARIED(initialAngle);
    VARIED(initialScale);
    VARIED(endScale);
    VARIED(initialRed);
    VARIED(endRed);
    VARIED(initialGreen);
    VARIED(endGreen);
    VARIED(initialBlue);
    VARIED(endBlue);
    VARIED(initialAlpha);
    VARIED(endAlpha);
#undef VARIED
#undef FIELD
});

static const RegisterEnum<GBlendMode> blendModes{{"normal", GBlendMode::NORMAL},
                                                 {"add", GBlendMode::ADD},
                                                 {"multiply", GBlendMode::MULTIPLY},
                                                 {"screen", GBlendMode::SCREEN},
                                                 {"none", GBlendMode::NONE}};

void GParticleSystem::init() { Engine::instance().onUpdate.add(bind(this, &GParticleSystem::frame)); }

void GParticleSystem::frame(double deltaMilliseconds) {
    // Below an inactive node time stands still: nothing ages, and the emission goes on later where
    // it stopped.
    if (isActiveInTree(getNode())) update(deltaMilliseconds);
}

GTexture* GParticleSystem::getTexture() const {
    // Looked up on first need and again when the weak reference has emptied, so an id can be set
    // before its texture exists.
    if (!_texture && !_textureId.empty()) _texture = GTextureManager::getTexture(_textureId);
    return _texture;
}

void GParticleSystem::setTexture(GTexture* value) {
    _texture = value;
    _textureId = value ? value->getId() : "";
}

void GParticleSystem::setTextureId(const std::string& id) {
    _texture = nullptr;
    _textureId = id.starts_with('@') ? id.substr(1) : id;
}

void GParticleSystem::reset() {
    _particles.clear();
    _cycle = _due = 0;
}

void GParticleSystem::update(double deltaMilliseconds) {
    double seconds = deltaMilliseconds / 1000;
    // The living move before new ones are added, because `add` already moves a new one by its own
    // age.
    for (Particle& particle : _particles) move(particle, seconds);
    if (emit) emitFor(seconds);
    // Runs after the emission, so a particle born and used up within one long step goes too. What
    // stays has an age below its energy, which keeps `render` from dividing by an energy of 0.
    std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.energy; });
}

// Walks `_cycle` through emission time and rest until the step is used up. With 10 a second and a
// first step of 0.55 s, `_due` reaches 5.5: five are born at 0.1 to 0.5 s with ages 0.45 to 0.05,
// and the 0.5 waits for the next piece.
void GParticleSystem::emitFor(double seconds) {
    // In pieces that each lie within one emission time or one rest
    while (seconds > 0) {
        double end = _cycle < emissionTime ? emissionTime : emissionTime + emissionDelay;
        double piece = std::min(seconds, end - _cycle);
        // An empty piece means the cycle is over; it starts again at 0 with the seconds left.
        // Without an emission time the loop must end here: with no delay either, it would never
        // use up the step.
        if (emissionTime <= 0 || piece <= 0) {
            _cycle = 0;
            if (emissionTime <= 0) return;
            continue;
        }
        double rate = emission + emissionVariance * Random::next();
        if (burst && _cycle == 0) {
            // Only the first piece of a cycle starts at 0, so the burst comes once in it; 10 a
            // second over 1 s make 10 particles, all born at the start of the piece.
            for (int count = truncToInt(rate * emissionTime); count > 0; --count) add(seconds);
        } else if (!burst && _cycle < emissionTime) {
            // Born evenly over the piece, or a long step would throw them out in clumps.
            double before = _due;
            _due += rate * piece;
            for (int i = 1; _due >= 1; ++i, _due -= 1) add(seconds - std::clamp((i - before) / rate, 0.0, piece));
        }
        _cycle += piece;
        seconds -= piece;
    }
}

void GParticleSystem::add(double age) {
    auto varied = [](double base, double variance) { return variance == 0 ? base : base + variance * Random::next(); };
    Particle p;
    p.x = dispersionXVariance * (Random::next() - 0.5);
    p.y = dispersionYVariance * (Random::next() - 0.5);
    double direction = varied(dispersionAngle, dispersionAngleVariance);
    p.velocity = varied(initialVelocity, initialVelocityVariance);
    p.acceleration = varied(initialAcceleration, initialAccelerationVariance);
    p.angle = varied(initialAngle, initialAngleVariance);
    p.spin = varied(initialAngularVelocity, initialAngularVelocityVariance) * 1000;
    p.energy = varied(energy, energyVariance);
    p.age = 0;
    p.scale = varied(initialScale, initialScaleVariance);
    p.endScale = varied(endScale, endScaleVariance);
    p.color = {varied(initialRed, initialRedVariance), varied(initialGreen, initialGreenVariance),
               varied(initialBlue, initialBlueVariance), varied(initialAlpha, initialAlphaVariance)};
    p.endColor = {varied(endRed, endRedVariance), varied(endGreen, endGreenVariance), varied(endBlue, endBlueVariance),
                  varied(endAlpha, endAlphaVariance)};
    if (const GNode* node = getNode(); node && useWorldSpace) {
        // From here on it goes its own way; the node may move on.
        GMatrix world = node->getWorldMatrix();
        double x = p.x, y = p.y, turn = node->getWorldRotation();
        p.x = world.a * x + world.c * y + world.tx;
        p.y = world.b * x + world.d * y + world.ty;
        // Speed and size follow the horizontal scale alone; its absolute value keeps a mirrored
        // node from reversing the velocity.
        double size = std::abs(node->getWorldScaleX());
        p.velocity *= size;
        p.acceleration *= size;
        p.scale *= size;
        p.endScale *= size;
        p.angle += turn;
        direction += turn;
    }
    p.directionX = std::cos(direction);
    p.directionY = std::sin(direction);
    move(p, age);
    _particles.push_back(p);
}

void GParticleSystem::move(Particle& p, double seconds) {
    // Uses the velocity from before the step, so the way is exact under constant acceleration: one
    // step of 0.4 s ends where two of 0.2 s do.
    double way = p.velocity * seconds + p.acceleration * seconds * seconds / 2;
    p.x += p.directionX * way;
    p.y += p.directionY * way;
    p.velocity += p.acceleration * seconds;
    p.angle += p.spin * seconds;
    p.age += seconds;
}

void GParticleSystem::render(GCamera&, bool) {
    const GNode* node = getNode();
    const GTexture* texture = getTexture();
    IGContext* context = Engine::instance().getContext();
    if (!node || !texture || !context) return;
    GColor tint{node->getWorldRed(), node->getWorldGreen(), node->getWorldBlue(), node->getWorldAlpha()};
    // World space particles took on the node's matrix, turn and scale at birth and must not get
    // them twice; the node's colour still applies to both kinds.
    GMatrix world = useWorldSpace ? GMatrix() : node->getWorldMatrix();
    double turn = useWorldSpace ? 0 : node->getWorldRotation();
    double scaleX = useWorldSpace ? 1 : node->getWorldScaleX(), scaleY = useWorldSpace ? 1 : node->getWorldScaleY();
    for (const Particle& p : _particles) {
        double t = p.age / p.energy;
        auto between = [t](double from, double to) { return from + (to - from) * t; };
        double scale = between(p.scale, p.endScale);
        GColor color{between(p.color.red, p.endColor.red), between(p.color.green, p.endColor.green),
                     between(p.color.blue, p.endColor.blue), between(p.color.alpha, p.endColor.alpha)};
        context->draw(*texture, world.a * p.x + world.c * p.y + world.tx, world.b * p.x + world.d * p.y + world.ty,
                      scale * scaleX, scale * scaleY, p.angle + turn, tint * color, blendMode);
    }
}

void GParticleSystem::onDispose() {
    // Made from the same object and method as in `init`, so that the engine stops calling a
    // disposed system.
    Engine::instance().onUpdate.remove(bind(this, &GParticleSystem::frame));
    _particles.clear();
    GRenderable::onDispose();
}
