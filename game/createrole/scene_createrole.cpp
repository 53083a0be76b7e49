#include "game/createrole/scene_createrole.h"

#include "engine/core/app.h"
#include "engine/view/textkeys.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/motion/node_transition.h"
#include "game/base/text_view.h"
#include "game/frame/pictures.h"

#include <cstdlib>

namespace {
constexpr double fading = 0.15; // seconds
constexpr double dotGap = 24;
} // namespace

Scene_createrole::Scene_createrole() : GameScene("scene_createrole") {
    get("CSD_create").hide();
    action_ = make<GameAction>("layer_createName", symbols());
    listen({{"btn_createName_icon_evTapped", [this] { proposeName(); }},
            {"btn_createName_start_evTapped",
             [this] {
                 if (field_) evEnsureNickname(field_->getText());
             }},
            {"btn_create_arrow_cue_l_evTapped", [this] { evLastCue(); }},
            {"btn_create_arrow_cue_r_evTapped", [this] { evNextCue(); }},
            {"btn_create_cue_confirm_evTapped", [this] { evEnter(); }}});
}

void Scene_createrole::initCues(const Value& cue) {
    get("CSD_createName").hide();
    get("CSD_create").show();
    get("cont_create_act_cue_show").setScale(1.48);
    setCue(cue);
    dot_ = get("spi_create_page_point_2").getPosition().x;
    gameui::UIBase& strip = get("slide_create_slt_cue");
    strip.createTouchListener();
    strip.uiNode().catchTouch();
    on(strip.uiNode().evTouchDown, [this](ui::Node&, const ui::TouchEvent& touch) { strokeFrom_ = touch.x; });
    on(strip.uiNode().evTouchUp, [this](ui::Node&, const ui::TouchEvent& touch) {
        if (touch.x > strokeFrom_) evLastCue();
        if (touch.x < strokeFrom_) evNextCue();
    });
    make<GameAction>("layer_create", symbols())->playAction("create_1_to_2");
}

void Scene_createrole::setCue(const Value& cue) {
    const Value& basic = cue["basicData"];
    showPicture(get("cont_create_act_cue_show"), cue["textureData"]["show"]);
    get<gameui::Label>("txt_create_cue_property_name").setText(basic["name"].text());
    get<gameui::Label>("txt_create_cueSystem_cueCopyright").setText(basic["copyright"].text());
    get<gameui::Label>("txt_create_cue_desc").setText(basic["desc"].text());
}

void Scene_createrole::changeCue(const Value& cue) {
    const NodePtr shown = get("cont_create_act_cue_show").getNode();
    changing_.cancel();
    changing_ = transition::change(
        rtAgent, fading, shown->getAlpha(), 0, [shown](double alpha) { shown->setAlpha(alpha); },
        [this, shown, cue] {
            setCue(cue);
            changing_ = transition::fadeIn(rtAgent, shown, fading);
        });
}

void Scene_createrole::changeDotPos(int places) {
    const double from = dot_, way = places > 0 ? 1 : -1;
    dot_ += dotGap * places;
    const bool wraps = std::abs(places) > 1;
    dotMoving_.cancel();
    dotMoving_ = transition::timePeriod(rtAgent, 2 * fading, [this, from, way, wraps](double progress) {
        const double gone = progress < 0.5 || !wraps ? from + (wraps ? -way : way) * dotGap * progress
                                                     : dot_ + way * dotGap * (1 - progress);
        gameui::UIBase& dot = get("spi_create_page_point_2");
        dot.setPosition(gone, dot.getPosition().y);
    });
}

void Scene_createrole::showNaming(std::function<void()> asked) {
    action_->playAction("act_npcTalk_in", bound([this, asked = std::move(asked)](bool) {
                            // Where the panel has come to rest; the phone's own field doesn't move with it.
                            field_ = displayTextView(*get("nod_createName_name").getNode(), 360, 64, 28);
                            field_->setHint(textkeys::replace("${CREATE_RULE}"));
                            proposeName();
                            asked();
                        }));
}

void Scene_createrole::proposeName() {
    if (field_) field_->setText("guest" + std::to_string(app().random.whole(0, 9999999)));
}

void Scene_createrole::setTipsInfo(const std::string& text) {
    gameui::Label& tips = get<gameui::Label>("txt_createName_desc_1");
    tips.setText(text);
    tips.setVisible(!text.empty());
}

void Scene_createrole::release() {
    if (field_) field_->remove();
    GameScene::release();
}
