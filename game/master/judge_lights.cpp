/*
 * Runs three lights by timers: they come up in turn, turn green or red after a stroke, and go out
 * in turn. Each light remembers the colour it was lit in, because the animation that puts it out
 * is named after it. The timers are owned by the widget, and each holds its light by a shared
 * pointer.
 */
#include "game/master/judge_lights.h"

#include "game/frame/pictures.h"

namespace {
constexpr const char* captions[] = {"zhundu", "lidu", "ganfa"};
constexpr double lightsApart = 0.2;                       // seconds between lights that come up or go out
constexpr double firstVerdict = 0.4, verdictsApart = 0.3; // after the stroke has begun
} // namespace

Action_guideLight::Action_guideLight(gameui::UIBase& father, int index)
    : GameAction("act_masterLight", father) {
    // `index` counts from 1 and the captions from 0: light 1 takes "text_master_zhundu.png".
    showFrame(symbols()["cont_masterLight_img"], "res://ani/asset/game/act/act_master_01.plist",
              std::string("text_master_") + captions[index - 1] + ".png");
}

void Action_guideLight::lightOn(bool isRight) {
    colour_ = isRight ? "green" : "red";
    playAction(std::string("masterLight_") + colour_ + "_on");
}

void Action_guideLight::lightOff() {
    // Taking the colour out also clears it, so a second call in a row plays nothing.
    if (const char* colour = std::exchange(colour_, nullptr))
        playAction(std::string("masterLight_") + colour + "_off");
}

Widget_guideLightBg::Widget_guideLightBg(gameui::UIBase& father) : GameWidget("unit_titleBallBg", father) {
    for (size_t i = 0; i < lightGroups_.size(); ++i) {
        const int index = static_cast<int>(i) + 1;
        lightGroups_[i] =
            make<Action_guideLight>(get("cont_titleBallBg_masterLight_" + std::to_string(index)), index);
        own(rtAgent->after(lightsApart * index, [light = lightGroups_[i]] { light->ready(); }));
    }
}

void Widget_guideLightBg::judge(const std::array<bool, 3>& isRight) {
    // The verdicts come 0.4, 0.7 and 1.0 seconds after the call.
    for (size_t i = 0; i < lightGroups_.size(); ++i)
        own(rtAgent->after(firstVerdict + verdictsApart * static_cast<double>(i),
                           [light = lightGroups_[i], right = isRight[i]] { light->lightOn(right); }));
}

void Widget_guideLightBg::resetGuideLight() {
    for (size_t i = 0; i < lightGroups_.size(); ++i)
        own(rtAgent->after(lightsApart * static_cast<double>(i + 1),
                           [light = lightGroups_[i]] { light->lightOff(); }));
}
