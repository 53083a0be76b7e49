/*
 * Births particles on the frames of an agent, moves them and draws them as one batch of quads. A
 * property list becomes a ParticleDefinition, shared by URI, from which each particle draws its
 * random values at birth. A step first emits, then drops the dead, then moves the rest, so drawing
 * finds particles whose age is below their life. Drawing starts from a Layer, a node under the
 * parent given to drawOn(), which points back to the emitter. Particles with a node of their own
 * have their state written to that node instead of adding a quad.
 */
#include "engine/view/particle.h"

#include "engine/core/number.h"
#include "engine/core/value.h"
#include "engine/io/plist.h"
#include "engine/view/canvas.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/read_files.h"
#include "engine/view/stage.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <unordered_map>

struct ParticleEmit::Particle {
    double birth, life;
    Point start, offset, velocity, gravity, moved;
    float startScale, finishScale, startRotation, endRotation;
    float angle, turn, startRadius, endRadius, radial, tangential;
    float startColor[4], finishColor[4];
    double age; // at the last step
    Point at;
    NodePtr node; // with a presentation of its own
};

// The emitter may sit elsewhere in the tree, so its visibility is passed on here to the particles'
// nodes. The pointer owns nothing: the emitter's destructor clears it, and a layer without an
// emitter hides its children.
struct ParticleEmit::Layer : DisplayNode {
    ParticleEmit* emitter = nullptr;
    void draw(Canvas& canvas) override {
        const bool isShown = emitter && emitter->isShown();
        for (const NodePtr& one : children()) one->setVisible(isShown);
        if (isShown) emitter->drawParticles(canvas);
    }
};

namespace {
constexpr double radians = std::numbers::pi / 180;

// A text that isn't empty is read in place of the number. Anything beyond a million either way
// gives the default, so the arithmetic on descriptions starts from finite values.
double numberOf(const Value& value, double otherwise) {
    double number = value.number(otherwise);
    const std::string& text = value.text();
    if (!text.empty() && readNumber(text, number) == 0) number = otherwise;
    return std::abs(number) <= 1e6 ? number : otherwise; // also what is not a number
}

struct Reader {
    const Value& dictionary;

    double one(const std::string& key, double otherwise = 0) const {
        return numberOf(dictionary[key], otherwise);
    }
    Spread both(const std::string& key, const std::string& variance, double unit = 1) const {
        return {one(key) * unit, one(variance) * unit};
    }
};

// Sizes in descriptions count against the next power of two above the picture's width.
double referenceWidth(double width) {
    // A width that is a power of two itself moves on to the next: 63 gives 64, but 64 gives 128.
    // From 4096 on the width stands as it is. A width of 0 gives 2, so emit() can divide by the
    // result.
    double power = 2;
    while (power <= width && power < 4096) power *= 2;
    return width >= 4096 ? width : power;
}

float mix(float from, float to, double progress) {
    return from + (to - from) * static_cast<float>(progress);
}

struct Definitions {
    std::unordered_map<std::string, ParticleEmit::Definition> byUri;
};
struct Emitters {
    uint64_t made = 0;
};

ParticleEmit::Definition definitionAt(const std::string& uri) {
    ParticleEmit::Definition& definition = readFiles<Definitions>().byUri[uri];
    if (!definition) {
        std::string error;
        const Value list = plist::parseUri(viewHooks().filter(uri).uri, error);
        // After an error a definition is stored all the same, so the next call for this URI finds
        // it and neither reads nor warns again.
        if (!error.empty()) viewHooks().warn(error);
        definition = std::make_shared<ParticleDefinition>(ParticleDefinition::of(list));
    }
    return definition;
}
} // namespace

ParticleDefinition ParticleDefinition::of(const Value& dictionary) {
    const Reader read{dictionary};
    ParticleDefinition d;
    d.maxParticles = std::clamp(read.one("maxParticles", 120), 0.0, 5000.0);
    d.life = read.both("particleLifespan", "particleLifespanVariance");
    d.angle = read.both("angle", "angleVariance", radians);
    d.speed = read.both("speed", "speedVariance");
    d.x = read.both("sourcePositionx", "sourcePositionVariancex");
    d.y = read.both("sourcePositiony", "sourcePositionVariancey");
    constexpr const char* channels[] = {"Red", "Green", "Blue", "Alpha"};
    for (int i = 0; i < 4; ++i) {
        const std::string channel = channels[i];
        d.startColor[i] = {read.one("startColor" + channel, 1), read.one("startColorVariance" + channel)};
        d.finishColor[i] = {read.one("finishColor" + channel), read.one("finishColorVariance" + channel)};
    }
    d.startSize = {read.one("startParticleSize"), read.one("startParticleSizeVariance", 1)};
    d.finishSize = {read.one("finishParticleSize", 1), read.one("finishParticleSizeVariance")};
    d.radial = read.both("radialAcceleration", "radialAccelVariance");
    d.tangential = read.both("tangentialAcceleration", "tangentialAccelVariance");
    d.startRotation = read.both("rotationStart", "rotationStartVariance", radians);
    d.endRotation = read.both("rotationEnd", "rotationEndVariance", radians);
    d.minRadius = read.both("minRadius", "minRadiusVariance");
    d.maxRadius = read.both("maxRadius", "maxRadiusVariance");
    d.turn = read.both("rotatePerSecond", "rotatePerSecondVariance", radians);
    d.gravityx = read.one("gravityx");
    d.gravityy = read.one("gravityy");
    d.duration = read.one("duration", -1);
    d.blend = Blend::numbered(dictionary["blendFuncSource"].whole(-1),
                              dictionary["blendFuncDestination"].whole(-1));
    d.texture = dictionary["textureFileName"].text();

    const double type = read.one("emitterType");
    // These pulls change direction with the particle's place, so it has to be moved in steps, not
    // by one formula. They count for type 0 alone: a type 2 with such values still follows the
    // parabola.
    const bool pulled = d.radial.value != 0 || d.radial.variance != 0 || d.tangential.value != 0 ||
                        d.tangential.variance != 0;
    d.motion = type == 1 ? Motion::radius : type == 0 && pulled ? Motion::accelerated : Motion::gravity;
    if (d.motion == Motion::radius) d.x.variance = d.y.variance = 0;
    return d;
}

// gravity_ and source_ read the member definition_, which is declared and so initialised before
// them; the parameter has been moved from by then. The seed is a running count kept by the
// display, so emitters made one after another start from different seeds.
ParticleEmit::ParticleEmit(const Agent& agent, Definition definition, TexturePtr texture, double preHeat)
    : agent_(agent->createAgent()), definition_(std::move(definition)), texture_(std::move(texture)),
      random_(++display().shared<Emitters>().made), gravity_{definition_->gravityx,
                                                                    definition_->gravityy},
      source_{definition_->x.value, definition_->y.value}, preHeat_(preHeat) {
    if (texture_ && !texture_->load()) texture_ = nullptr;
    if (definition_->life.value < preHeat_) preHeat_ = std::max(definition_->life.value - 0.05, 0.0);
    const double life = averageLife();
    // A life of no length would need endless particles: it emits none.
    period_ = definition_->maxParticles > 0 && life > 0 ? life / definition_->maxParticles : 0;
    agent_->onFrame([this](double time, double delta) { step(time, delta); });
    evRemoved.add([this] {
        agent_->remove();
        if (layer_) layer_->remove();
    });
}

ParticleEmit::~ParticleEmit() {
    agent_->remove();
    if (!layer_) return;
    // Others may still hold the layer after this, so its pointer is cleared before it could draw
    // for an emitter that is gone.
    static_cast<Layer&>(*layer_).emitter = nullptr;
    layer_->remove();
}

void ParticleEmit::drawOn(const NodePtr& parent) {
    auto layer = parent->create<Layer>();
    layer->emitter = this;
    layer->setBlend(definition_->blend);
    layer_ = layer;
}

double ParticleEmit::averageLife() const {
    const Spread& life = definition_->life;
    // The shortest life counts as zero when the variance exceeds the value: 1 with a variance of 3
    // gives (0 + 4) / 2 = 2 seconds.
    return (std::max(0.0, life.value - life.variance) + life.value + life.variance) / 2;
}

// The factor applies to the description's count, so repeated calls don't build up. Births spaced
// by the average life keep about the wanted number alive: 2 seconds and 100 particles make one
// every 0.02 seconds. A factor of NaN is refused too.
bool ParticleEmit::setDensity(double factor) {
    const double wanted = definition_->maxParticles * factor;
    if (!(wanted >= 10 && wanted <= 5000)) return false;
    if (averageLife() > 0) period_ = averageLife() / wanted;
    return true;
}

void ParticleEmit::removeEmit() {
    stop();
    agent_->after(maxLife(), [this] { remove(); });
}

size_t ParticleEmit::count() const {
    return particles_.size();
}

void ParticleEmit::step(double time, double delta) {
    // The first frame sets the clock back by the pre-heat and takes that time as its delta: a
    // pre-heat of 1.5 gives now_ = 1.5, with births spread over the time before it.
    if (!begun_) {
        begun_ = true;
        origin_ = time - preHeat_;
        delta = preHeat_;
    }
    now_ = time - origin_;
    // now_ includes the pre-heat, which therefore uses up part of the duration. The check runs on
    // each step, so start() after the end has no lasting effect.
    if (definition_->duration != -1 && now_ >= definition_->duration) emitting_ = false;
    if (emitting_ && period_ > 0) {
        // After a stall, those that would be dead by now are not born at all.
        owed_ = std::min(owed_ + delta, maxLife() + period_);
        // Births are spaced evenly within the frame instead of all falling on its end. With a
        // period of 0.1, 0.25 owed and now_ at 1.0, two are born, at 0.85 and 0.95, and 0.05 stays
        // owed for the next frame.
        for (; owed_ > period_; owed_ -= period_) emit(now_ - (owed_ - period_));
    }
    // This must come before moving and drawing, as both divide by the life. A particle born with a
    // life of zero or less is dropped here, since its birth lies before now_.
    std::erase_if(particles_, [this](const Particle& p) {
        const bool isOver = now_ - p.birth >= p.life;
        if (isOver && p.node) p.node->remove();
        return isOver;
    });
    for (Particle& particle : particles_) move(particle, now_ - particle.birth);
}

void ParticleEmit::emit(double birth) {
    const ParticleDefinition& d = *definition_;
    // In its own frame it stands upright on the origin, wherever its parents go.
    const bool own = layer_ && layer_->parent() == this;
    const Point world = own ? Point{} : localToWorld({0, 0});
    // Sizes become scales against this width: for a picture 50 wide it is 64, so a start size of
    // 32 gives a scale of 0.5. With a presentation, the size given along with it counts.
    const double width = make_      ? referenceWidth(size_)
                         : texture_ ? referenceWidth(texture_->getSize().width)
                                    : 40;
    const auto draw = [this](const Spread& s) { return static_cast<float>(spread(s)); };

    Particle p{};
    p.birth = birth;
    p.start = {world.x + source_.x, world.y + source_.y};
    // Kept apart from the start because its y points up, and because the pulls of the accelerated
    // motion are measured from the start point without it.
    p.offset = {spread({0, d.x.variance}), spread({0, d.y.variance})};
    p.angle = draw(d.angle) + static_cast<float>(own ? 0 : getRotation());
    const double speed = spread(d.speed);
    p.velocity = {speed * std::cos(p.angle), speed * std::sin(p.angle)};
    p.life = spread(d.life);
    p.startScale = draw(d.startSize) / static_cast<float>(width);
    p.finishScale = d.finishSize.value == -1 ? p.startScale : draw(d.finishSize) / static_cast<float>(width);
    for (int i = 0; i < 4; ++i) {
        p.startColor[i] = draw(d.startColor[i]);
        p.finishColor[i] = draw(d.finishColor[i]);
    }
    p.gravity = gravity_;
    p.radial = draw(d.radial), p.tangential = draw(d.tangential);
    p.startRotation = draw(d.startRotation), p.endRotation = draw(d.endRotation);
    p.turn = draw(d.turn);
    p.startRadius = draw(d.maxRadius), p.endRadius = draw(d.minRadius);
    if (make_ && layer_) {
        p.node = make_();
        // Without a node the particle would be drawn as a square, so it gets an empty one.
        if (!p.node) p.node = std::make_shared<DisplayNode>(); // this one isn't seen
        layer_->add(p.node);
    }
    particles_.push_back(std::move(p));
}

// The motion's y points up, the node's down.
void ParticleEmit::move(Particle& p, double age) const {
    const Point from{p.start.x + p.offset.x, p.start.y - p.offset.y};
    // Computed from the age alone, so the frame rate doesn't matter: an upward speed of 100 and a
    // gravity of -50 put it after 2 seconds at 200 - 100 = 100 above its start.
    if (definition_->motion == ParticleDefinition::Motion::gravity) {
        p.at = {from.x + p.velocity.x * age + p.gravity.x * age * age / 2,
                from.y - (p.velocity.y * age + p.gravity.y * age * age / 2)};
    } else if (definition_->motion == ParticleDefinition::Motion::radius) {
        const double angle = p.angle + std::numbers::pi + p.turn * age;
        const double radius = mix(p.startRadius, p.endRadius, age / p.life);
        p.at = {from.x + std::cos(angle) * radius, from.y - std::sin(angle) * radius};
    } else {
        const double step = age - p.age;
        // A long frame is split to follow the curve more closely: 0.05 seconds make 2 parts. From
        // 1 second on there are 30, and the parts grow longer instead.
        const int parts = std::min(static_cast<int>(step * 30) + 1, 30);
        const double part = step / parts;
        for (int i = 0; i < parts; ++i) {
            const double x = p.moved.x + p.offset.x, y = p.moved.y + p.offset.y, length = std::hypot(x, y);
            const double cosine = length > 0 ? x / length : 1, sine = length > 0 ? y / length : 0;
            p.velocity.x += (cosine * p.radial - sine * p.tangential + p.gravity.x) * part;
            p.velocity.y += (sine * p.radial + cosine * p.tangential + p.gravity.y) * part;
            p.moved = {p.moved.x + p.velocity.x * part, p.moved.y + p.velocity.y * part};
        }
        p.at = {from.x + p.moved.x, from.y - p.moved.y};
    }
    p.age = age;
}

void ParticleEmit::dress(const Particle& p, double fade) const {
    const double progress = p.age / p.life;
    const double alpha = std::clamp(mix(p.startColor[3], p.finishColor[3], progress), 0.0f, 1.0f);
    const bool straight = definition_->blend.src == BlendFactor::srcAlpha;
    // The division undoes in advance what the node will do: a colour of 0.2 at alpha 0.5 is passed
    // as 0.4, and 0.4 * 0.5 gives 0.2 again.
    const auto channel = [&](int i) {
        const double value = mix(p.startColor[i], p.finishColor[i], progress);
        return straight ? value : alpha > 0 ? value / alpha : 0; // a node multiplies by its alpha
    };
    p.node->setPosition(p.at.x, p.at.y);
    p.node->setScale(mix(p.startScale, p.finishScale, progress));
    p.node->setRotation(mix(p.startRotation, p.endRotation, progress));
    p.node->setMaskColor({channel(0), channel(1), channel(2), alpha * fade});
}

void ParticleEmit::drawParticles(Canvas& canvas) {
    const Transform& way = canvas.transform();
    Color shade = canvas.color();
    // They fade with what the emitter is part of, also where they are drawn elsewhere.
    double fade = 1;
    // The layer's parent and the nodes above it are left out. With the layer under the emitter
    // itself the loop doesn't run, and fade stays 1.
    for (const DisplayNode* node = this; node && node != layer_->parent(); node = node->parent())
        fade *= node->getAlpha();
    shade.a *= fade;
    const Size size = texture_ ? texture_->getSize() : Size{40, 40};
    // As the numbers say: a source factor of srcAlpha multiplies the colours by their alpha, `one` leaves
    // them.
    const bool straight = definition_->blend.src == BlendFactor::srcAlpha;
    vertices_.clear();
    for (const Particle& p : particles_) {
        if (p.node) {
            dress(p, fade);
            continue;
        }
        const double progress = p.age / p.life;
        const float alpha = std::clamp(mix(p.startColor[3], p.finishColor[3], progress), 0.0f, 1.0f);
        const auto channel = [&](int i, double by) {
            const float value = mix(p.startColor[i], p.finishColor[i], progress) * (straight ? alpha : 1);
            return static_cast<uint32_t>(
                std::clamp(value * static_cast<float>(by * shade.a), 0.0f, 1.0f) * 255 + 0.5f);
        };
        // Red goes into the lowest byte, alpha into the highest. With a shade of 1, a colour of
        // 0.5 at alpha 0.5 gives 0.25 * 255 + 0.5, cut to 64, when `straight`, and 128 otherwise;
        // the alpha byte is 128 both times.
        const uint32_t color = channel(0, shade.r) | channel(1, shade.g) << 8 | channel(2, shade.b) << 16 |
                               static_cast<uint32_t>(alpha * static_cast<float>(shade.a) * 255 + 0.5f) << 24;

        const double scale = mix(p.startScale, p.finishScale, progress);
        const double rotation = mix(p.startRotation, p.endRotation, progress);
        const Transform to = way * Transform::of(p.at, {scale, scale}, rotation);
        const double x = size.width / 2, y = size.height / 2;
        const auto at = [&](double px, double py, float u, float v) {
            const Point corner = to * Point{px, py};
            return Vertex{static_cast<float>(corner.x), static_cast<float>(corner.y), u, v, color};
        };
        vertices_.insert(vertices_.end(),
                         {at(-x, -y, 0, 0), at(x, -y, 1, 0), at(x, y, 1, 1), at(-x, y, 0, 1)});
    }
    canvas.quads(texture_ ? *texture_ : canvas.white(), vertices_);
}

// Without a parent or a stage there is no layer: the emitter steps and counts its particles, but
// they aren't drawn until drawOn() is called.
ParticleEmitPtr newParticleEmit(const NodePtr& node, ParticleEmit::Definition definition, const Agent& agent,
                                TexturePtr texture, double preHeat, const NodePtr& parent) {
    auto emitter = node->create<ParticleEmit>(agent, std::move(definition), std::move(texture), preHeat);
    if (parent)
        emitter->drawOn(parent);
    else if (Stage2D* stage = node->stage())
        emitter->drawOn(stage->shared_from_this());
    return emitter;
}

ParticleEmitPtr newParticleEmitWithPlist(const NodePtr& node, const std::string& uri, const Agent& agent,
                                         const std::string& texture, double preHeat, bool own) {
    const ParticleEmit::Definition definition = definitionAt(uri);
    std::string picture = texture;
    if (picture.empty() && !definition->texture.empty()) picture = "res://" + definition->texture;
    auto emitter = node->create<ParticleEmit>(
        agent, definition, picture.empty() ? nullptr : display().textures.get(picture), preHeat);
    if (own)
        emitter->drawOn(emitter);
    else if (Stage2D* stage = node->stage())
        emitter->drawOn(stage->shared_from_this());
    return emitter;
}

void cacheParticle(const std::string& uri) {
    definitionAt(uri);
}
