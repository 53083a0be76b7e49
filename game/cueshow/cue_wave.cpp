#include "game/cueshow/cue_wave.h"

#include "framework/gameui/widget.h"
#include "framework/motion/transition.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
// Each is a crest across the screen, with light below it, or above it when it is turned over. Lengths are
// parts of the height.
struct Wave {
    double period, averageAmplitude, amplitudeFloat, referenceLine;
    double waveVelocity, phaseFix; // radians a second, radians
    bool revert;
};
constexpr Wave waves[] = {{28, 0.05, 0.001, 0.3, -0.34, 0, false},
                          {24, 0.07, 0.02, 0.35, -0.5, 0, false},
                          {28, 0.06, 0.005, 0.5, -0.3, 4, true},
                          {23, 0.08, 0.03, 0.48, -0.47, 3, true}};

// Above 1 they make the light stronger.
constexpr Color waveColors[] = {{1, 1, 1}, {0, 2, 0}, {0, 1, 2}, {1, 0, 2}, {2, 1, 0}};

const Color& colorOf(int quality) {
    return waveColors[std::clamp(quality, 1, 5) - 1];
}

// All waves in one drawing: each costs a look into the picture of how the light falls off.
constexpr char lights[] = R"(
uniform vec4 u_waves[4]; // density, height, middle, phase
uniform vec4 u_turned;   // 1 for a wave that is turned over
uniform vec4 u_light;
float lightOf(vec4 wave, float turned) {
    float below = 8.0 * (v_texcoord.y - wave.z - wave.y * sin(wave.x * v_texcoord.x + wave.w));
    float inside = step(0.0, below) * step(below, 1.0);
    return inside * texture2D(u_texture0, vec2(0.5, mix(below, 1.0 - below, turned))).a;
}
void main() {
    float sum = lightOf(u_waves[0], u_turned.x) + lightOf(u_waves[1], u_turned.y) +
                lightOf(u_waves[2], u_turned.z) + lightOf(u_waves[3], u_turned.w);
    gl_FragColor = vec4(u_light.rgb * sum * v_color.a, 0.0);
}
)";

std::array<float, 4> floats(double a, double b, double c, double d) {
    return {static_cast<float>(a), static_cast<float>(b), static_cast<float>(c), static_cast<float>(d)};
}
} // namespace

CueWave::CueWave(gameui::UIBase& in, int quality)
    : GameObject(in.getRtAgent()),
      picture_(newImage(in.getNode(), "res://ani/asset/system/cue/img/line.png")), color_(colorOf(quality)) {
    static const auto technique =
        std::make_shared<Technique>(lights, Blend{BlendFactor::one, BlendFactor::one});
    const auto fit = [this, &in](Size size) {
        const Box box = in.getLocalRect();
        picture_->setSize(size);
        picture_->setPosition((box.left + box.right) / 2, (box.top + box.bottom) / 2);
    };
    fit(in.getSize());
    on(in.evResized, fit);
    picture_->setTechnique(technique);
    picture_->setParameter("u_turned",
                           floats(waves[0].revert, waves[1].revert, waves[2].revert, waves[3].revert));
    move(0);
    rtAgent->onFrame([this](double time, double) { move(time); });
}

// Phases stay small, however long the screen is open: floats are coarse for large numbers.
void CueWave::move(double time) {
    constexpr double turn = 2 * std::numbers::pi;
    std::vector<std::array<float, 4>> now;
    for (const Wave& wave : waves)
        now.push_back(floats(wave.period / turn, wave.averageAmplitude + wave.amplitudeFloat * std::sin(time),
                             wave.referenceLine, std::fmod(time * wave.waveVelocity + wave.phaseFix, turn)));
    picture_->setParameter("u_waves", std::move(now));
    picture_->setParameter("u_light", floats(color_.r, color_.g, color_.b, 1));
}

void CueWave::changeBgColor(int quality, std::function<void()> changed) {
    const Color from = color_, to = colorOf(quality);
    changing_.cancel();
    changing_ = transition::interpolationTransition(
        rtAgent, 1,
        [this, from, to](const transition::Mix& mix) {
            color_ = {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b)};
        },
        [changed = std::move(changed)] {
            if (changed) changed();
        });
}
