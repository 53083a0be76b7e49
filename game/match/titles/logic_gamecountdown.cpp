/*
 * Runs the clock of a turn and shows it as a burning strip with a marker at its end. start() sets
 * the length of the turn and resetCD() the time left; from then on the timer in run_ calls step(),
 * which lowers left_ and has colour, strip and digit follow from it. Both shares are left_ over
 * time_, so resetCD() alone still measures against the turn set before. At nothing left the timer
 * stops and evTimeOver is told.
 */
#include "game/match/titles/logic_gamecountdown.h"

#include "engine/view/display.h"
#include "engine/view/presentations.h"
#include "framework/base/timer.h"
#include "framework/gameui/plain_widgets.h"
#include "game/frame/action.h"
#include "game/frame/audio.h"
#include "game/frame/director.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
// The strip is two quarter circles with a straight piece between them. In design pixels.
constexpr double arcRadius = 64, straight = 136, markerRadius = 53;
constexpr double arc = std::numbers::pi * arcRadius / 2;
constexpr double arcShare = arc / (2 * arc + straight), straightShare = 1 - 2 * arcShare;
constexpr double texels = 2; // for a design pixel

struct Phase {
    double until; // share of the turn that is left
    Color color;
};
constexpr Color green = Color::hex(0x3CFF00), orange = Color::hex(0xFFA200), red = Color::hex(0xFF1E00);
// With a turn of 30 seconds, orange begins at 15 seconds left and red at 7.5.
const Phase phases[] = {{0.5, green}, {0.25, orange}, {0, red}};
constexpr int lastPhase = 2;
constexpr double blendTime = 1, blinkTime = 0.5;
constexpr int countFrom = 5;

Color mix(const Color& a, const Color& b, double part) {
    const auto between = [part](double x, double y) { return x + (y - x) * part; };
    return {between(a.r, b.r), between(a.g, b.g), between(a.b, b.b), between(a.a, b.a)};
}

TexturePtr piece(const char* name) {
    const TexturePtr texture =
        display().textures.get(std::string("res://ani/asset/game/img/bar_ingame_time_") + name + ".png");
    texture->setScale(texels);
    return texture;
}
} // namespace

Logic_gameCountDown::Logic_gameCountDown(const gameui::Symbols& symbols, const std::string& places)
    : GameObject(GDirector().getRtAgent("time")),
      ball_(make<GameAction>("act_ingame_time_hint", symbols[places + "ptc"])) {
    const auto wheel = [&](const char* place, const char* name, double value) {
        const auto made =
            symbols[places + place].getNode()->create<WheelProgress>(piece(name), 2 * arcRadius, value);
        made->setScale(arcRadius);
        return made;
    };
    end_ = wheel("1", "r", 0.5);
    right_ = wheel("3", "l", 0.75);
    middle_ =
        symbols[places + "2"].getNode()->create<ProgressBar>(straight, straight, straight, 18, piece("m"));
    middle_->setAnchor(-0.5, 0);
    middle_->setPosition(-straight / 2, 0);
    left_ = time_;
    setColor(0);
    draw();
}

void Logic_gameCountDown::start(double turn) {
    time_ = turn;
    resetCD(turn);
}

// The timer is set before step(0), because with nothing left that step cancels it and tells
// evTimeOver at once, inside this call.
void Logic_gameCountDown::resetCD(double left) {
    left_ = std::max(0.0, left);
    counted_ = countFrom + 1;
    phase_ = -1;
    ball_->playAction("act_ingame_time_hint_stay_s");
    run_.cancel();
    run_ = countFromNow(rtAgent, [this](double seconds) { step(seconds); });
    step(0);
}

void Logic_gameCountDown::cancel() {
    run_.cancel();
}

void Logic_gameCountDown::continueCD() {
    cancel();
    phase_ = -1;
    setColor(0);
}

// The event comes last, so a handler may start a new turn without the cancel above undoing it.
void Logic_gameCountDown::step(double delta) {
    left_ = std::max(0.0, left_ - delta);
    setColor(delta);
    draw();
    count();
    if (left_ > 0) return;
    run_.cancel();
    ball_->playAction("act_ingame_time_hint_out");
    evTimeOver();
}

// Each change of phase sets phaseTime_ to 0 and blends from the colour before for a second. A
// phase_ of -1 skips the blend.
void Logic_gameCountDown::setColor(double delta) {
    const double share = left_ / time_;
    int phase = 0;
    while (phase < lastPhase && share <= phases[phase].until) ++phase;
    // A strip that begins anew has its colour at once.
    phaseTime_ = phase_ < 0 ? blendTime : phase == phase_ ? phaseTime_ + delta : 0;
    phase_ = phase;
    Color color =
        mix(phases[std::max(0, phase - 1)].color, phases[phase].color, std::min(1.0, phaseTime_ / blendTime));
    if (phase == lastPhase && phaseTime_ > blendTime) {
        // Runs from 0 to 2 in a second, there and back: 1.25 seconds into red gives 0.5, and so
        // does 1.75.
        const double blink = std::fmod((phaseTime_ - blendTime) / blinkTime, 2);
        color = mix(red, {}, blink < 1 ? blink : 2 - blink);
    }
    for (const NodePtr& node : {NodePtr(end_), NodePtr(middle_), NodePtr(right_)}) node->setMaskColor(color);
    ball_->symbols()["spi_ingame_time_hint_circle"].getNode()->setMaskColor(color);
}

void Logic_gameCountDown::draw() {
    const double share = std::clamp(left_ / time_, 0.0, 1.0);
    // How much of each piece is left, as the strip burns down from the right.
    const double right = std::clamp((share - arcShare - straightShare) / arcShare, 0.0, 1.0);
    // At a share of 0.5 the right arc is gone, the middle is half left and the end is whole, which
    // puts the marker at x 0, y 53.
    const double middle = std::clamp((share - arcShare) / straightShare, 0.0, 1.0);
    const double end = std::clamp(share / arcShare, 0.0, 1.0);
    right_->setValue(right > 0 ? 0.5 + 0.25 * right : 0.4);
    middle_->setValue(straight * middle);
    end_->setValue(end > 0 ? 0.25 + 0.25 * end : 0.2);
    // A quarter turn on the right arc, still along the straight, another quarter on the end.
    const double angle = std::numbers::pi / 2 * (middle > 0 ? 1 - right : 2 - end);
    const double corner = straight * (middle - 0.5);
    ball_->setPosition(corner + markerRadius * std::cos(angle), markerRadius * std::sin(angle));
}

void Logic_gameCountDown::count() {
    // Cut to whole seconds: 5 appears once less than 6 seconds are left, 0 in the last one.
    const int digit = static_cast<int>(left_);
    if (digit >= counted_) return;
    if (counted_ > countFrom) ball_->playAction("act_ingame_time_hint_amplification");
    counted_ = digit;
    ball_->symbols().get<gameui::Label>("fnt_ingame_time_hint_number").setText(digit);
    GameAudio::playOneSound("sound_game_Countdown.ogg");
}
