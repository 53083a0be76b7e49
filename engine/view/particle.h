// Particle emitters, described by the property lists of particle designers.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/random.h"
#include "engine/view/node.h"
#include "engine/view/painter.h"
#include "engine/view/texture.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class Value;

// A value and how far it strays to both sides.
struct Spread {
    double value = 0, variance = 0;
};

// Angles in radians. Colours are the description's own: red, green, blue, alpha.
struct ParticleDefinition {
    // `accelerated` is moved in steps, `gravity` along its parabola, `radius` on a spiral.
    enum class Motion { accelerated, radius, gravity };

    double maxParticles = 120;
    Spread life, angle, speed, x, y;
    Spread startColor[4], finishColor[4];
    Spread startSize, finishSize; // a finish of -1 keeps the start
    Spread radial, tangential, startRotation, endRotation, minRadius, maxRadius, turn;
    double gravityx = 0, gravityy = 0; // y upwards
    double duration = -1;              // seconds of emission; -1 has no end
    Motion motion = Motion::gravity;
    Blend blend;
    std::string texture; // by its name in the file; empty: none

    static ParticleDefinition of(const Value& dictionary);
};

// Emits on the frames of a child of its agent. Its particles are drawn by a node that it makes among the
// children of `parent`, and go with the emitter; while it is hidden they are, too, and they fade with it.
class ParticleEmit : public DisplayNode {
  public:
    using Definition = std::shared_ptr<const ParticleDefinition>;
    struct Particle;

    // Without a texture, or with a missing one, each particle is a square of 40.
    ParticleEmit(const Agent& agent, Definition definition, TexturePtr texture, double preHeat);
    ~ParticleEmit() override;
    void drawOn(const NodePtr& parent);

    // The longest life in seconds.
    double maxLife() const { return definition_->life.value + definition_->life.variance; }

    // Live particles run out their lives either way.
    void stop() { emitting_ = false; }
    void start() { emitting_ = true; }
    // Emission and particles stand still.
    void pause() { agent_->pause(); }
    void resume() { agent_->resume(); }

    // For particles born from now on. They are born at the emitter's place in the world, plus the position,
    // in the frame of the parent that draws them.
    void setGravity(double gx, double gy) { gravity_ = {gx, gy}; }
    void setParticlePosition(double x, double y) { source_ = {x, y}; }
    // Factor on the number of particles. False, and nothing changes, when that gives fewer than 10 or more
    // than 5000.
    bool setDensity(double factor);
    // In place of the texture, a node of its own for each particle, made by the function, and how wide that is.
    void setPresentation(std::function<NodePtr()> make, double size) {
        make_ = std::move(make), size_ = size;
    }
    // Seconds that have passed already at the first frame.
    void preHeat(double seconds) { preHeat_ = seconds; }

    // No new particles; the emitter is removed when the longest life has passed.
    void removeEmit();

    size_t count() const;

  private:
    struct Layer;

    double averageLife() const;
    double spread(const Spread& spread) {
        return spread.value + (random_.unit() - 0.5) * 2 * spread.variance;
    }
    void step(double time, double delta);
    void emit(double birth);
    void move(Particle& particle, double age) const;
    void drawParticles(Canvas& canvas);
    void dress(const Particle& particle, double fade) const;

    Agent agent_;
    Definition definition_;
    TexturePtr texture_;
    std::function<NodePtr()> make_;
    double size_ = 0;
    std::shared_ptr<DisplayNode> layer_;
    std::vector<Particle> particles_;
    std::vector<Vertex> vertices_;
    Random random_;
    Point gravity_, source_;
    double preHeat_, period_ = 0, origin_ = 0, owed_ = 0, now_ = 0;
    bool emitting_ = true, begun_ = false;
};
using ParticleEmitPtr = std::shared_ptr<ParticleEmit>;

// Particles are drawn on the stage of the node, or by the node given as parent.
ParticleEmitPtr newParticleEmit(const NodePtr& node, ParticleEmit::Definition definition, const Agent& agent,
                                TexturePtr texture = {}, double preHeat = 0, const NodePtr& parent = {});
// By the URI of a description, which is read once; without a texture it is the one that the description
// names, from the package's root. `own` draws the particles in the emitter's own frame.
ParticleEmitPtr newParticleEmitWithPlist(const NodePtr& node, const std::string& uri, const Agent& agent,
                                         const std::string& texture = {}, double preHeat = 0,
                                         bool own = false);
inline void removeEmit(const ParticleEmitPtr& emitter) {
    emitter->removeEmit();
}
// Reads a description ahead of its use.
void cacheParticle(const std::string& uri);
