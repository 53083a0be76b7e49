/*
 * Shows one fraction in several ways at once: as a number, as bars and as the turn of a ball.
 */
#include "game/loading/scene_loading.h"

#include "framework/gameui/plain_widgets.h"
#include "game/general/widgets.h"

#include <numbers>

using gameui::Label;
using gameui::LoadingBar;

Scene_loading::Scene_loading() : GameScene("scene_loading") {
    setProgress(0);
    make<NoticeTips>(get<Label>("txt_loading_tips"), GameConfig::readData("global.loadingTips.loadingTips"));
}

void Scene_loading::setProgress(double fraction) {
    // The cast cuts off: 0.29 * 100 is a little under 29 in binary and would show 28 without the
    // small addition.
    get<Label>("txt_loading_num").setText(std::to_string(static_cast<int>(fraction * 100 + 1e-9)) + "%");
    get<LoadingBar>("nbar_loading").setPercent(0.15 + 0.8 * fraction);
    get("sbar_loading").setSize(60 + 224 * fraction);
    get("cont_loading_ball").setRotation(4 * std::numbers::pi * fraction);
}
