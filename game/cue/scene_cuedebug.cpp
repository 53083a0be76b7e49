/*
 * Lets the player share a cue's technique among three properties and shows at once what each
 * change does. Opening a tab sets up that property's trial, captions and slider. From then on the
 * slider's updates go into the cue first, and the trial and the numbers are read back from it. The
 * cue itself therefore holds the state, and tab_ says which property is being changed.
 */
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
// Row n - 1 belongs to tab n, and select() makes its trials by the same numbers, so the order here
// must match.
constexpr TuningTab tuningTabs[] = {{"ckb_cueDebug_tag_power", CueProperty::nPow, &Cue::percentPow},
                                    {"ckb_cueDebug_tag_sight", CueProperty::nAccu, &Cue::percentAccu},
                                    {"ckb_cueDebug_tag_rotation", CueProperty::nRot, &Cue::percentRot}};
} // namespace

Layer_cueDebug::Layer_cueDebug(const gameui::Symbols& symbols, CuePtr cue)
    : GameObject(symbols["CSD_cueDebug"].getRtAgent()), symbols_(symbols), cue_(std::move(cue)),
      slider_(make<Widget_cueDebugSlider>(symbols["cont_cueDebug_unit_cueDebug_Slide"])),
      tec_(make<Widget_cuePropertyTec>(symbols["cont_cueDebug_title_bg_tec"])) {
    std::vector<gameui::Switch*> boxes;
    for (const TuningTab& tab : tuningTabs) boxes.push_back(&symbols_.get<gameui::Switch>(tab.box));
    tabs_.emplace(std::move(boxes));
    on(tabs_->evSelected, [this](int tab) { select(tab); });
    // Cannot fire before a tab is open: until create() the slider's highest value is 0, so a move
    // is clamped to the 0 it already has.
    on(slider_->evUpdate, [this](int points) {
        cue_->tecPortion[tuningTabs[tab_ - 1].key] = points;
        trial_->update(*cue_);
        showNumbers();
    });
}

void Layer_cueDebug::select(int tab) {
    // tab_ starts at 0, which is no tab, so the first select(1) gets through; choosing the open
    // tab again keeps its trial running.
    if (std::exchange(tab_, tab) == tab) return;
    if (trial_) trial_->remove();
    gameui::UIBase& place = symbols_["cont_cueDebug_unit_cueDebugPower"];
    if (tab == 1) trial_ = make<Widget_cueDebugPower>(place, *cue_);
    if (tab == 2) trial_ = make<Widget_cueDebugSight>(place, *cue_);
    if (tab == 3) trial_ = make<Widget_cueDebugSpin>(place, *cue_);

    const CueProperty key = tuningTabs[tab - 1].key;
    const Config_newCue::DebugTitle titles = Config_newCue::getDebugTitleNames(tab);
    symbols_.get<gameui::Label>("txt_cueDebug_title_power").setText(titles.title);
    symbols_.get<gameui::Label>("txt_cueDebug_title_percent").setText(titles.caption);
    const int points = static_cast<int>(cue_->tecPortion[key]);
    // With 30 points here, lostTec() at 20 and 100 in all, the slider stops at 50 on a scale of
    // 100.
    slider_->create(key, points, points + cue_->lostTec(), cue_->totalPropertyCount(CueProperty::eTec));
    showNumbers();
    evSelect(tab);
}

void Layer_cueDebug::showNumbers() {
    const TuningTab& tab = tuningTabs[tab_ - 1];
    symbols_.get<gameui::Label>("fnt_cueDebug_title_power_num")
        .setText(std::to_string(cue_->totalPropertyCount(tab.key)));
    symbols_.get<gameui::Label>("fnt_cueDebug_title_percent_num")
        .setText("+" + std::to_string(((*cue_).*tab.percent)()) + "%");
    tec_->setInfo(*cue_);
}

void Layer_cueDebug::NPCTalk(const std::string& guideId, std::function<void()> over) {
    clearNPCTalk();
    NPCWidget_ = make<Widget_guideNPC>(symbols_["cont_cueDebug_npcTalk"], true);
    NPCWidget_->talkShow(Config_guide::getGuideData(guideId), bound([this, over = std::move(over)] {
                             // Cleared before over runs, so that over may start the next talk
                             // without losing it here.
                             clearNPCTalk();
                             if (over) over();
                         }));
}

void Layer_cueDebug::clearNPCTalk() {
    if (const auto host = std::exchange(NPCWidget_, nullptr)) host->remove();
}

void Layer_cueDebug::endNPCTalk() {
    if (NPCWidget_) NPCWidget_->leave();
}

Scene_cueDebug::Scene_cueDebug(const CuePtr& cue)
    : Scene_cue({"CSD_cueList", "CSD_cueSystem", "CSD_cueProperty"}),
      debugLayer(make<Layer_cueDebug>(symbols(), cue)) {}

void Scene_cueDebug::enterCueDebug(std::function<void()> entered) {
    // The first tab is filled before the doors begin to open. entered runs even if their clip was
    // cut short.
    debugLayer->start();
    openDoors([entered = std::move(entered)](bool) {
        if (entered) entered();
    });
}
