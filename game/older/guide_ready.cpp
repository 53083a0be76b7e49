/*
 * Shows the way to the four guided shots and what they bring. The scene fills four places with
 * checkpoint widgets and passes a tap on the start button on as evStart; the logic answers it by
 * marking the welcome guide and loading the match. Meanwhile the coach's animation and her spoken
 * welcome run, and leaveOnly restricts the touches to the start button.
 */
#include "game/older/guide_ready.h"

#include "framework/gameui/widgets.h"
#include "game/base/analysismanager.h"
#include "game/frame/pictures.h"
#include "game/general/config_guide.h"
#include "game/general/guide_bubble.h"
#include "game/older/one_button.h"
#include "game/player/logic_generaltitle.h"
#include "game/rules/guides.h"
#include "game/session/net_guide.h"

namespace {
constexpr const char* welcome = "17102001";
constexpr const char* sheet = "res://ani/asset/system/guide/spi/guide_01.plist";

// A shot's ball, and what it brings.
class Widget_guideCheckPoint : public GameWidget {
  public:
    Widget_guideCheckPoint(gameui::UIBase& father, int place) : GameWidget("slt_guide_checkpoint", father) {
        showFrame(get("cont_guide_checkpoint_num"), sheet, "img_gudienmb_" + std::to_string(place) + ".png");
        get<gameui::Label>("txt_guide_checkpoint_num").setText(place);
        // The fourth shot has its own picture and no entry to look up: paidStrokes is read for
        // places 1 to 3 only, as indices 0 to 2.
        if (place > 3) {
            get("spi_guide_checkpoint_3+1").show();
            return;
        }
        const Value& brings = Config_guide::getGuideData(guides::paidStrokes[place - 1])["basicData"];
        get(brings["index"].text() == "gem" ? "icon_guide_checkpoint_gem" : "icon_guide_checkpoint_chip")
            .show();
        get<gameui::Label>("fnt_guide_checkpoint_desc_reward").setText(brings["desc"].text());
    }
};
} // namespace

Scene_guideMasterReady::Scene_guideMasterReady()
    : GameScene("scene_guideMasterReady"), titleLogic(make<Logic_generalTitle>(symbols())) {
    titleLogic->setLeftBtnType("back");
    for (int i = 1; i <= 4; ++i)
        make<Widget_guideCheckPoint>(get("cont_guideMaster_shot_" + std::to_string(i)), i);
    make<GameAction>("act_btnFX_2", get("cont_act_btnFX_2"))->repeatAction("act_btnFX_2");
    listen({{"btn_guideMaster_start_evTapped", [this] { evStart(); }}});
}

void Logic_guideMasterReady::start(const Args&) {
    scene_ = make<Scene_guideMasterReady>();
    on(scene_->evStart, [] {
        analysismanager::logEvent("_3plus1_btnClick");
        // The guide is marked on the tap, not on entering, so a player who goes away before it has
        // not finished the welcome.
        mark(welcome);
        leaveThroughLoading("guideMasterGame");
    });
    master_ = make<GameAction>("act_guide_marivel", scene_->symbols()["act_guide_marivel"]);
    // The repeated clip starts from the callback, when the turn has played to its end.
    master_->playAction("act_guide_turnUp", [this] { master_->repeatAction("act_guide_effect"); });
    guideTips_ = make<Action_guideGeneral>(scene_->symbols()["cont_mainGuide_unit_gameGuide"]);
    guideTips_->setDescAndSound(Config_guide::getGuideData(welcome));
    older::leaveOnly(scene_->symbols()["btn_guideMaster_start"], scene_->rootNode());
    analysismanager::logEvent("_3plus1_readyEnter");
}
