/*
 * Plays named sheet animations and particle emitters together with their sounds. Both kinds look
 * up their sounds by the same name as their picture when they are built, and start them again with
 * each motion or start; a name without a sound row stays silent. Stopping a sound names only the
 * channel, animation or particle, and not the sound itself. Logic_chipParticle hands its calls on
 * to a group of Particle objects.
 */
#include "game/general/effects.h"

#include "framework/log/log_manager.h"
#include "game/frame/audio.h"
#include "game/frame/data.h"

namespace {
// The row of a list; one that is missing is reported and shows the engine's placeholder.
const Value& rowOf(const char* list, const std::string& name) {
    const Value& row = programData(list)[name];
    if (row.isNothing()) print(Category::RES, Level::ERROR, "no ", name, " in ", list);
    return row;
}
} // namespace

FrameAction::FrameAction(gameui::UIBase& father, const std::string& name, const std::string& motion,
                         double fps)
    : GameObject(father.getRtAgent()), sounds_(programData("audio.sound_ani_motion")[name]),
      sprite_(newSpriteWith(father.getNode(), rtAgent,
                            Animation::newWithPlist(rowOf("general.plistList", name).text(), {fps, {}}),
                            motion)) {
    playSound(motion);
}

void FrameAction::playSound(const std::string& motion) {
    // A motion's row holds the sound at 1 and a flag for the player at 2. A motion without a row
    // starts nothing and leaves the channel as it is.
    if (const Value& sound = sounds_[motion]; sound.isTable())
        GameAudio::play(GameAudio::Channel::animation, sound[1].text(), 100, sound[2].truth());
}

void FrameAction::playAction(const std::string& motion, std::function<void()> callback) {
    playSound(motion);
    // The callback of the motion that is cut short must go first, or it would be called at the end
    // of the new one.
    over_.cancel();
    sprite_->playOnce(motion);
    if (callback)
        over_ = own(sprite_->evAnimationOver.add([this, callback = std::move(callback)] {
            // Cancelled before the call, so that one end gives one callback, and a callback that
            // starts another playAction keeps the handle it has just set.
            over_.cancel();
            callback();
        }));
}

void FrameAction::changeAction(const std::string& motion) {
    playSound(motion);
    over_.cancel();
    sprite_->changeAction(motion);
}

void FrameAction::release() {
    // An animation without any sounds must not silence the channel, which others may be using.
    if (sounds_.isTable()) GameAudio::stop(GameAudio::Channel::animation);
    sprite_->remove();
}

Particle::Particle(gameui::UIBase& father, const std::string& name, bool isSilent)
    : GameObject(father.getRtAgent()), sound_(programData("audio.sound_ptc_life")[name]) {
    const Value& row = rowOf("general.particleList", name);
    // It outlives this object by the lives of its particles, so it hangs on the father's agent.
    emitter_ = newParticleEmitWithPlist(father.getNode(), row["uri"].text(), father.getRtAgent(),
                                        row["image"].text(), 0, true);
    if (!isSilent) playSound();
}

void Particle::playSound() {
    if (sound_.isTable())
        GameAudio::play(GameAudio::Channel::particle, sound_[1].text(), 100, sound_[2].truth());
}

void Particle::start() {
    playSound();
    emitter_->start();
}

void Particle::stop() {
    if (sound_.isTable()) GameAudio::stop(GameAudio::Channel::particle);
    emitter_->stop();
}

void Particle::setDensity(double factor) {
    // The emitter is restarted around the change, so the sound begins anew as well, even for a
    // particle that was built silent.
    stop();
    emitter_->setDensity(factor);
    start();
}

void Particle::release() {
    if (sound_.isTable()) GameAudio::stop(GameAudio::Channel::particle);
    emitter_->removeEmit();
}

Logic_chipParticle::Logic_chipParticle(gameui::UIBase& father, const std::vector<std::string>& names)
    : GameObject(father.getRtAgent()) {
    for (const std::string& name : names) particles_.push_back(make<Particle>(father, name));
}

void Logic_chipParticle::setDensity(double factor) {
    // Each restart stops the particle channel if that particle has a sound, so going from last to
    // first gives the first name the last word: with chips_effect_01 and chips_light, chips_light
    // restarts before chips_effect_01.
    for (auto one = particles_.rbegin(); one != particles_.rend(); ++one) (*one)->setDensity(factor);
}

void Logic_chipParticle::stop() {
    // Unlike Particle::stop this removes them. The list keeps its pointers, so getCycle can still
    // read the first one.
    for (const auto& one : particles_) one->remove();
}
