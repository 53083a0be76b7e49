/*
 * Builds the reward cards of the result screen: a heading with a picture, and a row of icons with
 * amounts. initBaseInfo sets the heading, for a cue or for a ball; rewardShow then makes one
 * widget per reward, places it, shrinks the row if it is too wide, and starts the clip.
 */
#include "game/match/results/result_rewards.h"

#include "engine/view/textkeys.h"
#include "game/frame/functions.h"
#include "game/frame/pictures.h"
#include "game/general/effects.h"

using gameui::Label;

namespace {
constexpr double pieceScale = 0.8;
constexpr double cardWidth = 240; // of the cue's rewards, without its rim
constexpr double targetScale = 2; // of a ball of the title bar's rows

Value pictureFile(const std::string& folder, const std::string& file) {
    return Value::of({{"path", "res://ani/asset/dynamic/img/" + folder + "/"},
                      {"image", ""},
                      {"sprite", Value::list({file})}});
}
} // namespace

Widget_cueReward::Widget_cueReward(gameui::UIBase& father, const std::string& type, int amount)
    : GameWidget("slt_rewardResult", father) {
    // Chips and gems have icons of their own; every other type shares the piece picture, drawn at
    // 0.8 of the icon's present scale.
    const bool isPlain = type == "chip" || type == "gem";
    gameui::UIBase& icon = get("cont_rewardResult_icon");
    showPicture(icon,
                pictureFile("icon_reward", isPlain ? "icon_" + type + "_01.png" : "icon_reward_piece.png"));
    if (!isPlain) icon.setScale(icon.getScale().x * pieceScale);
    get<Label>("fnt_rewardResult_num").setText(format("%'d", {amount}));
}

Widget_cueReward::Widget_cueReward(gameui::UIBase& father, const Value& record, int amount)
    : GameWidget("slt_rewardResult", father) {
    showPicture(get("cont_rewardResult_icon"), record["textureData"]["icon"]);
    get<Label>("fnt_rewardResult_num").setText(format("%'d", {amount}));
}

void Action_cueReward::initBaseInfo(const char* title, const std::string& cueId) {
    symbols().get<Label>("txt_gameTarget_name").setText(title);
    // The last two characters pick the picture: "1203" gives "03". The min keeps the start from
    // going below 0 when the id is shorter.
    const std::string number = cueId.substr(cueId.size() - std::min<size_t>(2, cueId.size()));
    showPicture(symbols()["cont_gameTarget_task_ball"],
                pictureFile("task_ball", "task_cue_" + number + ".png"));
}

void Action_resultTarget::initBaseInfo(const char* title, int ball) {
    symbols().get<Label>("txt_gameTarget_name").setText(title);
    // Single digits get a leading zero: 7 becomes ball07_wait, 12 becomes ball12_wait.
    make<FrameAction>(symbols()["cont_gameTarget_task_ball"], "ani_club_object_ball",
                      (ball < 10 ? "ball0" : "ball") + std::to_string(ball) + "_wait")
        ->node()
        .setScale(targetScale);
}

void Action_cueReward::rewardShow(const Value& rewards) {
    const auto place = publicFuncs::itemPosFactory(rewards.size());
    double width = 0;
    for (int i = 1; i <= rewards.size(); ++i) {
        const auto one = make<Widget_cueReward>(symbols()["cont_gameTarget_slt_rewardResult"],
                                                rewards[i]["type"].text(), rewards[i]["num"].whole());
        const Size size = one->getSize();
        const Point at = place(i, size.width, size.height);
        one->setPosition(at.x, at.y);
        width += size.width;
    }
    // Three widgets 100 wide make 300, so the row shrinks to 240 / 300 = 0.8; two make 200 and
    // keep a scale of 1. The inner max avoids dividing by 0 when there are no rewards.
    symbols()["cont_gameTarget_slt_rewardResult"].setScale(std::min(1.0, cardWidth / std::max(width, 1.0)));
    symbols()["area_gameTarget_icon"].show();
    playAction("game_Target");
}
