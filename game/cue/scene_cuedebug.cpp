#include "game/cue/scene_cuedebug.h"

#include "framework/gameui/widgets.h"
#include "game/cue/widget_cuedebugslider.h"
#include "game/cueshow/widget_cuepropertytec.h"
#include "game/general/config_guide.h"
#include "game/general/guide_npc.h"

namespace {
struct TuningTab {
    const char* box;
    CueProperty key;
    int (Cue::*percent)() const; // by how much it raises what the match makes of it
};
constexpr TuningTab tuningTabs[] = {{"ckb_cueDebug_tag_power", CueProperty::nPow, &Cue::percentPow},
                                    {"ckb_cueDebug_tag_sight", CueProperty::nAccu, &Cue::percentAccu},
                                    {"ckb_cueDebug_tag_rotation", CueProperty::nRot, &Cue::percentRot}};
} // namespace

Scene_cueDebug::Scene_cueDebug(CuePtr cue)
    : Scene_cue({"CSD_cueList", "CSD_cueSystem", "CSD_cueProperty"}), cue_(std::move(cue)),
      slider_(make<Widget_cueDebugSlider>(get("cont_cueDebug_unit_cueDebug_Slide"))),
      tec_(make<Widget_cuePropertyTec>(get("cont_cueDebug_title_bg_tec"))) {
    std::vector<gameui::Switch*> boxes;
    for (const TuningTab& tab : tuningTabs) boxes.push_back(&get<gameui::Switch>(tab.box));
    tabs_.emplace(std::move(boxes));
    on(tabs_->evSelected, [this](int tab) { select(tab); });
    on(slider_->evUpdate, [this](int points) {
        cue_->tecPortion[tuningTabs[tab_ - 1].key] = points;
        trial_->update(*cue_);
        showNumbers();
    });
}

void Scene_cueDebug::enterCueDebug(std::function<void()> entered) {
    tabs_->select(1);
    openDoors([entered = std::move(entered)](bool) {
        if (entered) entered();
    });
}

void Scene_cueDebug::select(int tab) {
    if (std::exchange(tab_, tab) == tab) return;
    if (trial_) trial_->remove();
    gameui::UIBase& place = get("cont_cueDebug_unit_cueDebugPower");
    if (tab == 1) trial_ = make<Widget_cueDebugPower>(place, *cue_);
    if (tab == 2) trial_ = make<Widget_cueDebugSight>(place, *cue_);
    if (tab == 3) trial_ = make<Widget_cueDebugSpin>(place, *cue_);

    const CueProperty key = tuningTabs[tab - 1].key;
    const Config_newCue::DebugTitle titles = Config_newCue::getDebugTitleNames(tab);
    get<gameui::Label>("txt_cueDebug_title_power").setText(titles.title);
    get<gameui::Label>("txt_cueDebug_title_percent").setText(titles.caption);
    const int points = static_cast<int>(cue_->tecPortion[key]);
    slider_->create(key, points, points + cue_->lostTec(), cue_->totalPropertyCount(CueProperty::eTec));
    showNumbers();
    evSelect(tab);
}

void Scene_cueDebug::showNumbers() {
    const TuningTab& tab = tuningTabs[tab_ - 1];
    get<gameui::Label>("fnt_cueDebug_title_power_num")
        .setText(std::to_string(cue_->totalPropertyCount(tab.key)));
    get<gameui::Label>("fnt_cueDebug_title_percent_num")
        .setText("+" + std::to_string(((*cue_).*tab.percent)()) + "%");
    tec_->setInfo(*cue_);
}

void Scene_cueDebug::NPCTalk(const std::string& guideId, std::function<void()> over) {
    clearNPCTalk();
    NPCWidget_ = make<Widget_guideNPC>(get("cont_cueDebug_npcTalk"), true);
    NPCWidget_->talkShow(Config_guide::getGuideData(guideId), bound([this, over = std::move(over)] {
                             clearNPCTalk();
                             if (over) over();
                         }));
}

void Scene_cueDebug::clearNPCTalk() {
    if (const auto host = std::exchange(NPCWidget_, nullptr)) host->remove();
}
