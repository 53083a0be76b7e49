#include "game/loading/scene_loading.h"

#include "engine/core/app.h"
#include "framework/gameui/plain_widgets.h"
#include "game/frame/data.h"

using gameui::Label;
using gameui::LoadingBar;

Scene_loading::Scene_loading() : GameScene("scene_loading") {
    setProgress(0);
    nextTip();
    rtAgent->onTimer(GameConfig::readData("global.loadingTips.loadingTips")["delayTime"].number(4),
                     [this] { nextTip(); });
}

void Scene_loading::setProgress(double fraction) {
    get<Label>("txt_loading_num").setText(std::to_string(static_cast<int>(fraction * 100 + 1e-9)) + "%");
    get<LoadingBar>("nbar_loading").setPercent(0.15 + 0.8 * fraction);
    get("sbar_loading").setSize(60 + 224 * fraction);
}

void Scene_loading::nextTip() {
    const Value& tips = GameConfig::readData("global.loadingTips.loadingTips")["desc"];
    if (tips.size() > 0)
        get<Label>("txt_loading_tips")
            .setText(tips[static_cast<int>(app().random.whole(1, tips.size()))].text());
}
