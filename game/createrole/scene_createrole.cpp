/*
 * Shows either the naming panel or the first cues and turns taps and strokes into events for its
 * owner. initSurface decides which, and the cue methods need its second branch, since the first
 * returns before building their widgets. For the cues, initCues comes first because it stores
 * cue_, from which initEquipBtn, the info dialog and selectPart read. Moves are chains of clips
 * and callbacks: changeStep locks touches until its chain ends, while part_, chosen_, isMoving_
 * and arrived_ let taps and the way back wait for a part that is still moving.
 */
#include "game/createrole/scene_createrole.h"

#include "engine/core/app.h"
#include "engine/host/host.h"
#include "engine/view/display.h"
#include "engine/view/textkeys.h"
#include "framework/gameui/item_list.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/motion/node_transition.h"
#include "game/base/text_view.h"
#include "game/cueshow/dialog_cueinfo.h"
#include "game/cueshow/widget_newcuedesc.h"
#include "game/cueshow/widget_newcueequipbtn.h"
#include "game/cueshow/widget_newcueproperty.h"
#include "game/frame/define.h"
#include "game/frame/pictures.h"
#include "game/general/config_city.h"
#include "game/general/config_talk.h"
#include "game/general/guide_bubble.h"
#include "game/rules/first_cue.h"

#include <cstdlib>

namespace {
constexpr double dotGap = 24, dotTime = 0.5; // seconds
// The caller passes the same numbers to changeStep, and the clips are named after them, as in
// create_2_to_3_1.
constexpr int wholeCue = 2, itsParts = 3;    // steps

// One page of the city list, filled with the city's own picture.
class Citys : public GameWidget {
  public:
    Citys(gameui::UIBase& father, const Value& city) : GameWidget("slt_createCity", father) {
        showPicture(get("cont_slt_createCity_img"), city["textureData"]["show"]);
    }
};
} // namespace

Scene_createrole::Scene_createrole() : GameScene("scene_createrole") {
    listen({{"btn_createName_icon_evTapped", [this] { proposeName(); }},
            {"btn_createName_start_evTapped",
             [this] {
                 // As long as fieldComes_ is set the panel is still coming in and no name has been
                 // proposed, so the tap is dropped.
                 if (field_ && !fieldComes_) evEnsureNickname(typedIn(field_));
             }},
            {"btn_create_arrow_cue_l_evTapped", [this] { evLastCue(); }},
            {"btn_create_arrow_cue_r_evTapped", [this] { evNextCue(); }},
            {"btn_creat_cue_firm_desc_evTapped", [this] { openDialog<Dialog_cueInfo>(*cue_); }},
            {"swh_creat_cueProperty_evOn", [this] { showProperty(true); }},
            {"swh_creat_cueProperty_evOff", [this] { showProperty(false); }},
            {"btn_create_equip_detail_evTapped", [this] { evSeeEquip(); }},
            {"btn_create_last_evTapped", [this] { evLast(); }},
            {"btn_create_talk_evTapped", [this] { evTalk(); }},
            {"btn_create_cue_confirm_evTapped", [this] { evEnter(); }}});
}

void Scene_createrole::initSurface(bool naming, std::function<void()> asked) {
    get("CSD_createName").setVisible(naming);
    get("CSD_create").setVisible(!naming);
    // Here asked is called without a test, so naming needs a real callback. Without naming it
    // isn't used.
    if (naming) {
        // The phone's own field doesn't move with the panel: it lies where that will come to rest, and is
        // shown then. Whatever opens meanwhile lies over it.
        field_ = displayTextView(*get("nod_createName_name").getNode(), 360, 64, 28);
        field_->setHint(textkeys::replace("${CREATE_RULE}"));
        whileTyping(rtAgent, field_, [this](const std::string& name) { evTyped(name); });
        fieldComes_ = host().textEntry.cover();
        naming_ = make<GameAction>("layer_createName", symbols());
        // When the panel has arrived, the field is uncovered first, then gets its proposed name;
        // the host's waiting clip and asked follow.
        naming_->playAction("act_npcTalk_in", bound([this, asked = std::move(asked)](bool) {
                                fieldComes_.reset();
                                proposeName();
                                naming_->repeatAction("act_npcTalk_stay");
                                asked();
                            }));
        return;
    }
    ui::Node& strip = get("slide_create_slt_cue").uiNode();
    // The direction counts, not the distance: a finger lifted to the right of where it came down
    // asks for the cue before, to the left for the next. A tap that ends on the same x does
    // nothing.
    on(strip.evTouchDown, [this](ui::Node&, const ui::TouchEvent& touch) { strokeFrom_ = touch.x; });
    on(strip.evTouchUp, [this](ui::Node&, const ui::TouchEvent& touch) {
        if (touch.x > strokeFrom_) evLastCue();
        if (touch.x < strokeFrom_) evNextCue();
    });
    action_ = make<GameAction>("layer_create", symbols());
    action_->playAction("create_1_to_2");
    host_ = make<Action_guideGeneral>(get("cont_create_talk"));
    host_->setCurrentFrame(0);
    stepBtnShowOrHide(wholeCue);
}

void Scene_createrole::stepBtnShowOrHide(int step) {
    // Any step other than wholeCue counts as the parts.
    const bool whole = step == wholeCue;
    get("btn_create_last").setVisible(!whole);
    for (const char* name : {"btn_create_equip_detail", "btn_create_arrow_cue_l", "btn_create_arrow_cue_r",
                             "area_create_dots", "slide_create_slt_cue", "txt_create_cue_property_name",
                             "swh_creat_cueProperty", "cont_create_unit_cueDesc_1"})
        get(name).setVisible(whole);
    get("cont_create_unit_cueDesc_2").setVisible(!whole);
}

void Scene_createrole::initCues(const CuePtr& cue) {
    cueShow_ = make<Action_newCueShow>(get("cont_create_act_cue_show"));
    cueShow_->setScale(display().getContentSize().width / WIDTH); // as long as the screen is wide
    cueShow_->create(cue);
    rest();
    // This and desc_ lie in the same place, so showProperty lets one of them be seen at a time.
    // All three widgets must exist before setCue, which fills the hidden ones too.
    property_ = make<Widget_newCueProperty>(get("cont_create_unit_cueDesc_1"));
    desc_ = make<Widget_newCueDesc>(get("cont_create_unit_cueDesc_1"));
    descOfParts_ = make<Widget_newCueDesc>(get("cont_create_unit_cueDesc_2"));
    showProperty(true);
    setCue(cue);
    // The layout's place belongs to the first cue. From here on dot_ holds the dot's goal, not
    // where it is during a move.
    dot_ = get("spi_create_page_point_2").getPosition().x;
}

void Scene_createrole::initCitys() {
    get("area_create_maker").hide();
    get("area_create_city").show();
    const std::vector<Value> cities = Config_city::getAllCityDatas();
    // City and talk pack belong together by their position in the two lists, so the shorter list
    // sets the number of pages.
    const int count =
        std::min(Config_talk::getInitialTalkPackIDList().size(), static_cast<int>(cities.size()));
    gameui::UIBase &place = get("cont_create_slt_city"), &dots = get("area_create_city_dots");
    // Refers to locals of this function, so it can't be called after initCitys has returned.
    const auto city = [&](int i) {
        return make<Citys>(place, cities[static_cast<size_t>(i) - 1])->rootNode().getNode();
    };
    citys_ = make<TestCircleList>(place, get("slide_create_slt_city"), count, city,
                                  TestCircleList::Settings{400, TestCircleList::Axis::x, 0.4, 0.5});
    // Shifts the row left by half its length so that it stays centred: three cities make it 48
    // long and move it by 24.
    dots.setPosition(dots.getPosition().x - dotGap * (count - 1) / 2);
    // Hides the dots of cities without a talk pack. With five cities and three packs, 5 and 4 go.
    for (size_t i = cities.size(); i > static_cast<size_t>(count); --i)
        get("spi_create_city_" + std::to_string(i)).hide();
    on(citys_->evMoveEnd, [this](int) {
        changeCityDot();
        showTalkPack();
    });
    // No move has ended yet, so the first city's text and evTalkPack have to be started by hand.
    showTalkPack();
}

void Scene_createrole::showTalkPack() {
    const std::string& id = Config_talk::getInitialTalkPackIDList()[getCurCity()][1].text();
    get<gameui::Label>("txt_create_talkPack_desc")
        .setText(Config_talk::getTalkPackData(id)["basicData"]["desc"].text());
    evTalkPack(id);
}

void Scene_createrole::changeCityDot() {
    gameui::UIBase& dot = get("spi_create_page_point_1");
    // The old move is stopped first, or two would set the position at once; the new one starts
    // from where the dot is now.
    cityDotMoving_.cancel();
    // Places count from the first dot at 0: city 3 lies at 24 * 2 = 48.
    cityDotMoving_ = transition::change(rtAgent, dotTime, dot.getPosition().x, dotGap * (getCurCity() - 1),
                                        [&dot](double x) { dot.setPosition(x); });
}

// It breathes under the lamp until something else happens to it.
void Scene_createrole::rest() {
    cueShow_->cueWait([this] { rest(); });
}

void Scene_createrole::showProperty(bool property) {
    property_->rootNode().setVisible(property);
    desc_->rootNode().setVisible(!property);
}

void Scene_createrole::setCue(const CuePtr& cue) {
    // Kept for what is opened later: the info dialog, the part buttons and the texts of the parts.
    cue_ = cue;
    property_->setCue(cue);
    desc_->setCue(*cue);
    descOfParts_->setCue(*cue);
    for (const char* name : {"cont_create_act_cue_logo", "cont_create_cue_logo"}) cue->createLogo(get(name));
    for (const char* name : {"cont_create_act_cue_logoName", "cont_create_cue_type"})
        cue->createLogoText(get(name));
    for (const char* name : {"cont_create_act_cue_logo", "cont_create_act_cue_logoName"}) {
        gameui::UIBase& logo = get(name);
        // Fast browsing can bring the next cue before the last fade has ended, so that one is
        // stopped.
        logo.fade.cancel();
        logo.fade = transition::fadeIn(rtAgent, logo.getNode(), 1);
    }
    get<gameui::Label>("txt_create_title")
        .setText(cue->id == firstCue ? "${CREATE_CUE}" : "${CREATE_CUE_LATER}");
    get<gameui::Label>("txt_create_cue_property_name").setText(cue->name());
    cue->createCopyRight(get<gameui::Label>("txt_create_cueSystem_cueCopyright"));
}

void Scene_createrole::changeCue(const CuePtr& cue) {
    cueShow_->changeCue(cue, [this] { rest(); });
    setCue(cue);
}

void Scene_createrole::changeDotPos(int places) {
    // from is the old goal, and dot_ becomes the new one before the move starts, so the next call
    // counts from the right place.
    const double from = dot_, way = places > 0 ? 1 : -1;
    dot_ += dotGap * places;
    // Neighbours differ by one place; a larger difference means that the dot has run off one end.
    const bool wraps = std::abs(places) > 1;
    // Holds back touches until the dot has arrived.
    dotLock_ = ui::filter();
    dotMoving_.cancel();
    dotMoving_ = transition::timePeriod(
        rtAgent, dotTime,
        [this, from, way, wraps](double progress) {
            // Past an end the dot leaves outwards for half the time and comes in from outside at
            // the other end. From the third place to the first, places is -2 and way -1: it moves
            // right by up to 12, jumps to 12 left of its goal and ends on it. A plain step just
            // covers one gap.
            const double gone = progress < 0.5 || !wraps ? from + (wraps ? -way : way) * dotGap * progress
                                                         : dot_ + way * dotGap * (1 - progress);
            get("spi_create_page_point_2").setPosition(gone);
        },
        [this] { dotLock_.cancel(); });
}

void Scene_createrole::changeStep(int from, int to) {
    stepLock_ = ui::filter();
    const auto arrived = [this, to] {
        stepBtnShowOrHide(to);
        stepLock_.cancel();
    };
    // In both directions the arrows and dots are hidden while the cue moves. On the way back
    // arrived brings them in again.
    stepBtnShowOrHide(itsParts);
    if (from < to)
        seeParts(arrived);
    else
        leaveParts(arrived);
}

void Scene_createrole::initEquipBtn() {
    std::vector<gameui::Switch*> boxes;
    const auto button = [this, &boxes](gameui::UIBase& father, int position) {
        // Takes the part from cue_ as it is now, so a cue must have been set.
        const auto made = make<Widget_newCueEquipBtn>(father, position);
        made->setEquip(cue_->getBackUpEquipByPos(position));
        boxes.push_back(&made->getCkbBtn());
        return made;
    };
    get<gameui::ListViewPanel2>("hor_create_slt_equip_btn").fill(6, button);
    // The group needs the switches that fill has just collected in boxes.
    equipBtns_.emplace(boxes);
    on(equipBtns_->evSelected, [this](int position) { selectPart(position); });
}

void Scene_createrole::seeParts(std::function<void()> seen) {
    // Without an open part, the selection that follows only notes part 1 as open and moves
    // nothing; openCuePart does that at the end of the chain.
    part_ = 0;
    equipBtns_->select(1);
    action_->playAction("create_2_to_3_1", [this, seen = std::move(seen)] {
        cueShow_->cueROut([this, seen] {
            action_->playAction("create_2_to_3_2");
            cueShow_->openCuePart(1, seen);
        });
    });
}

void Scene_createrole::leaveParts(std::function<void()> left) {
    // Packing up starts from part_, which is right only once the move has ended. Until then the
    // whole call waits in arrived_, and movePart makes it.
    if (isMoving_) {
        arrived_ = [this, left = std::move(left)] { leaveParts(left); };
        return;
    }
    cueShow_->packupCue(part_, [this, left = std::move(left)] {
        action_->playAction("create_3_to_2_1", [this, left] {
            action_->playAction("create_3_to_2_2");
            cueShow_->cueRIn([this, left] {
                left();
                rest();
            });
        });
    });
}

void Scene_createrole::selectPart(int position) {
    const EquipPtr piece = cue_->getBackUpEquipByPos(position);
    get<gameui::Label>("txt_create_equip_name").setText(piece->name());
    get<gameui::Label>("txt_create_equip_desc").setText(piece->desc());
    // Noted even during a move, so the last tap wins; the texts have already changed by then.
    chosen_ = position;
    if (!part_)
        part_ = position;
    else if (!isMoving_)
        movePart();
}

// Who taps faster than the cue moves sees it arrive before it goes on.
void Scene_createrole::movePart() {
    isMoving_ = true;
    // The goal is copied, since taps can change chosen_ on the way. With part 1 open and taps on
    // 2, 4 and 5, the cue goes to 2 and then straight to 5.
    cueShow_->selectCuePart(part_, chosen_, [this, to = chosen_] {
        // Must be false before arrived_ runs, or leaveParts would put itself off again.
        isMoving_ = false;
        part_ = to;
        if (arrived_)
            std::exchange(arrived_, nullptr)();
        else if (chosen_ != part_)
            movePart();
    });
}

void Scene_createrole::talk(const Value& phrase) {
    host_->setDescAndSound(phrase, 0, [this] { host_->hideWords(); });
}

void Scene_createrole::proposeName() {
    // Without a field, as when the cues are shown, there is nothing to fill.
    if (field_) field_->setText(format("${CREATE_NAME_GUEST}", {app().random.whole(0, 9999999)}));
    setTipsInfo(""); // what was wrong with the one before
}

void Scene_createrole::setTipsInfo(const std::string& text) {
    gameui::Label& tips = get<gameui::Label>("txt_createName_desc_1");
    tips.setText(text);
    tips.setVisible(!text.empty());
}

void Scene_createrole::release() {
    // The field belongs to the phone and not to the scene's nodes, so it is taken away by itself.
    if (field_) field_->remove();
    GameScene::release();
}
