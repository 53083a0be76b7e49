#include "game/createrole/scene_createrole.h"

#include "engine/core/app.h"
#include "engine/view/textkeys.h"
#include "framework/gameui/plain_widgets.h"
#include "game/base/text_view.h"

Scene_createrole::Scene_createrole() : GameScene("scene_createrole") {
    get("CSD_create").hide();
    action_ = make<GameAction>("layer_createName", symbols());
    listen({{"btn_createName_icon_evTapped", [this] { proposeName(); }},
            {"btn_createName_start_evTapped",
             [this] {
                 if (field_) evEnsureNickname(field_->getText());
             }},
            {"btn_create_cue_confirm_evTapped", [this] { evEnter(); }}});
}

void Scene_createrole::showCue(const Value& cue) {
    get("CSD_createName").hide();
    get("CSD_create").show();
    const Value& basic = cue["basicData"];
    get<gameui::Label>("txt_create_cue_property_name").setText(basic["name"].text());
    get<gameui::Label>("txt_create_cueSystem_cueCopyright").setText(basic["copyright"].text());
    get<gameui::Label>("txt_create_cue_desc").setText(basic["desc"].text());
    make<GameAction>("layer_create", symbols())->play("create_1_to_2");
}

void Scene_createrole::showNaming(std::function<void()> asked) {
    action_->play("act_npcTalk_in", bound([this, asked = std::move(asked)](bool) {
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
