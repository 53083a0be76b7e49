// Particle emitters, described by the property lists of particle designers.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/random.h"
#include "engine/core/value.h"
#include "engine/view/node.h"
#include "engine/view/texture.h"

#include <memory>
#include <string>
#include <vector>

// A value and how far it strays to both sides.
struct Spread {
    double value = 0, variance = 0;
};

// Angles in radians, colours as the file gives them.
struct ParticleDefinition {
    enum class Motion { accelerated, radius, gravity };

    double maxParticles = 120;
    Spread life, angle, speed, x, y;
    Spread startColor[4], finishColor[4];
    Spread startSize{0, 1}, finishSize{1, 0}; // a finish of -1 keeps the start
    Spread radial, tangential, startRotation, endRotation, minRadius, maxRadius, turn;
    double gravityx = 0, gravityy = 0; // y upwards
    double duration = -1;              // seconds of emission; -1 has no end
    Motion motion = Motion::gravity;
    Blend blend;
    std::string texture; // absolute; empty: none

    static ParticleDefinition of(const Value& dictionary);
};

// Emits on an agent's frames. It takes its particles with it when it is removed.
class ParticleEmit : public DisplayNode {
  public:
    // Where particles live: in the world, so that they stay behind when the emitter moves, or in another
    // node.
    ParticleEmit(const Agent& agent, std::shared_ptr<const ParticleDefinition> definition, TexturePtr texture,
                 double preHeat = 0, std::weak_ptr<DisplayNode> frame = {});
    ~ParticleEmit() override;

    // The longest life in seconds.
    double maxLife() const;

    void stop() { emitting_ = false; }
    void start() { emitting_ = true; }
    void pause();
    void resume();
    // For particles born from now on.
    void setGravity(double x, double y) { gravity_ = {x, y}; }
    void setParticlePosition(double x, double y) { source_ = {x, y}; }
    // Factor on the number of particles. False, and nothing changes, when that would give fewer than 10 or
    // more than 5000.
    bool setDensity(double factor);
    // Seconds that have already passed at the first frame.
    void preHeat(double seconds) { preHeat_ = seconds; }
    // No new particles; gone with the last one.
    void removeEmit();

    size_t count() const;

  protected:
    void draw(Canvas& canvas) override;

  private:
    struct Particle;

    void step(double time, double delta);
    void emit(double birth);
    void move(Particle& particle, double time);

    Agent agent_;
    std::shared_ptr<const ParticleDefinition> definition_;
    TexturePtr texture_;
    std::weak_ptr<DisplayNode> frame_;
    std::vector<Particle> particles_;
    Random random_;
    Point gravity_, source_;
    double preHeat_, period_ = 0, origin_ = 0, owed_ = 0, now_ = 0;
    bool emitting_ = true, begun_ = false;
};

// Particles live in the world of the stage; `inNode` keeps them in the emitter's frame.
std::shared_ptr<ParticleEmit> newParticleEmitWithPlist(const NodePtr& node, const std::string& uri,
                                                       const Agent& agent, const std::string& texture = {},
                                                       double preHeat = 0, bool inNode = false);
// Reads a description ahead of its use.
void cacheParticle(const std::string& uri);
