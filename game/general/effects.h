// Sheet animations and particles by their names in the lists, with their sounds.
#pragma once

#include "engine/core/value.h"
#include "engine/view/animation.h"
#include "engine/view/particle.h"
#include "framework/gameui/widget.h"
#include "game/frame/game_object.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// For the sheets of what looks into eight directions (Animation::WithDirections): those to the right mirror those to the
// left. All are equally long: a sprite takes the one that reaches farthest its own way.
inline const std::vector<SpriteDirection> eightDirections = {
    {0, 1, "down"},       {-0.7071, 0.7071, "leftdown"},
    {-1, 0, "left"},      {-0.7071, -0.7071, "leftup"},
    {0, -1, "up"},        {0.7071, 0.7071, "leftdown", true},
    {1, 0, "left", true}, {0.7071, -0.7071, "leftup", true},
};

// Loops a motion of a sheet of the list plistList, in a widget: make<FrameAction>(get("cont_x"), "ani_x",
// "open").
class FrameAction : public GameObject {
  public:
    FrameAction(gameui::UIBase& father, const std::string& name, const std::string& motion, double fps = 24);

    // Once; then it calls back. Another motion cuts it short, silently.
    void playAction(const std::string& motion, std::function<void()> callback = nullptr);
    // Over and over.
    void changeAction(const std::string& motion);

    // Adds its light to what lies below, if no other way is given.
    void setBlendMode(const Blend& blend = {BlendFactor::one, BlendFactor::one}) { sprite_->setBlend(blend); }
    // Place, scale and colour are the node's.
    Sprite& node() const { return *sprite_; }

  private:
    void playSound(const std::string& motion);
    void release() override;

    const Value sounds_;
    std::shared_ptr<Sprite> sprite_;
    Handle over_;
};

// An emitter of the list particleList, at the middle of a widget. It emits at once.
class Particle : public GameObject {
  public:
    // A silent one is heard from `start` on.
    Particle(gameui::UIBase& father, const std::string& name, bool isSilent = false);

    void start();
    // Live particles run out their lives; so they do when it is removed.
    void stop();
    void setDensity(double factor);
    double maxLife() const { return emitter_->maxLife(); } // seconds

  private:
    void playSound();
    void release() override;

    const Value sound_;
    ParticleEmitPtr emitter_;
};

// Chips that fly, as long as getCycle says.
class Logic_chipParticle : public GameObject {
  public:
    double getCycle() const { return 2 * particles_[0]->maxLife(); } // seconds
    void setDensity(double factor);
    void stop();

  protected:
    Logic_chipParticle(gameui::UIBase& father, const std::vector<std::string>& names);

  private:
    std::vector<std::shared_ptr<Particle>> particles_;
};

// Where a club match takes its stakes and pays them out.
class Logic_chipParticleFly : public Logic_chipParticle {
  public:
    Logic_chipParticleFly(gameui::UIBase& father)
        : Logic_chipParticle(father, {"chips_effect_01", "chips_light"}) {}
};
// On the slot machine.
class Logic_chipParticleSlot : public Logic_chipParticle {
  public:
    Logic_chipParticleSlot(gameui::UIBase& father) : Logic_chipParticle(father, {"chips_slot"}) {}
};
