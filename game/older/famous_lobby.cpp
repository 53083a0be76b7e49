/*
 * Runs the campaign map over either of two models: the lobby asks its virtual methods for the
 * city, level and box, while the scene draws them and reports taps. start loads the progress,
 * builds the scene and wires its events; from then on a change of city, an opened box or a reset
 * ends in fill, which redraws the map from the model. After a win, fill draws the finished state
 * first, then grow takes the box back and lets the points flow in. lock_ keeps touches away while
 * a level is starting and while the box opens or closes.
 */
#include "game/older/famous_lobby.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "framework/motion/transition.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/general/citys.h"
#include "game/general/message_dialogs.h"
#include "game/general/treasure_box.h"
#include "game/match/titles/title_ballrow.h"
#include "game/older/box_lights.h"
#include "game/session/config_reward.h"
#include "game/session/net_friend.h"

#include <algorithm>
#include <cmath>

namespace older {
namespace {
constexpr const char* signsOfLevels = "res://ani/asset/main/spi/main_01.plist";
constexpr const char *passedTip = "103001", *openedTip = "103003", *noResetTip = "103005",
                     *undoneTip = "103006";
constexpr const char *buyToStart = "301004", *startOver = "301010";
constexpr int holes = 7, fullBox = 4;
constexpr double growTime = 2; // seconds

void toast(const char* text) {
    openDialog<Dialog_pushTips>(Tip{format(text, {}), 520, 64});
}

// The last level of a box has icon 5, and the others go round 1 to 4 without counting those last
// ones. With four levels to a box, levels 1 to 3 take 1 to 3, level 4 takes 5, and level 5 goes on
// with 4: before is 1, and (5 - 1 - 1) % 4 + 1 is 4.
std::string iconOf(int level) {
    const int before = (level - 1) / FamousBox::ofBox;
    const int icon = level % FamousBox::ofBox == 0 ? 5 : (level - 1 - before) % 4 + 1;
    return "img_famous_part_" + std::to_string(icon) + ".png";
}
} // namespace

Widget_famousLevel::Widget_famousLevel(gameui::UIBase& father, int level)
    : GameWidget("slt_famous", father), level_(level) {
    showFrame(get("cont_famous_icon"), signsOfLevels, iconOf(level));
    listen({{"btn_famous_normal_evTapped", [this] { evSelect(); }}});
}

void Widget_famousLevel::setState(State state) {
    // Also puts the number back where showScore has written points.
    get<gameui::Label>("fnt_famous_score_normal").setText(level_);
    get("area_famous_lock_background").setVisible(state == State::locked);
    // The light exists only in the selected state. If that fits already, nothing is made or
    // removed, and a running animation isn't started again.
    if ((state == State::selected) == (light_ != nullptr)) return;
    if (light_) return std::exchange(light_, nullptr)->remove();
    light_ = make<GameAction>("act_famousFX", get("cont_famous_act_famousFX"));
    for (const char* place : {"cont_famousFX_icon_1", "cont_famousFX_icon_2"})
        showFrame(light_->symbols()[place], signsOfLevels, iconOf(level_));
    // Plays the opening once, then repeats the other. The callback takes a plain pointer, since a
    // shared one held by the light's own action could keep the light alive.
    light_->playAction("act_famousFX_new",
                       [light = light_.get()] { light->repeatAction("act_famousFX_slt"); });
}

void Widget_famousLevel::showScore(double score) {
    get<gameui::Label>("fnt_famous_score_normal").setText(static_cast<int64_t>(score));
}

Scene_famousReady::Scene_famousReady()
    : ReadyScene("scene_olderFamous"), citysLogic(make<Logic_generalCitys>(symbols())),
      lifeGroups(make<BallRow>(get<gameui::ListViewPanel2>("hor_mainFamous_slt_titleBall"))),
      boxBarAction(make<Action_famousBoxBar>(get("cont_act_treasureBar"))),
      boxAction(make<Action_famousBox>(get("cont_act_treasure"), 0)) {
    lifeGroups->initTargetHoles(holes);
    for (int i = 1; i <= 3; ++i)
        boxLightGroups[static_cast<size_t>(i) - 1] =
            make<Action_famousBoxLight>(get("cont_act_treasure_light_0" + std::to_string(i)), i);
    get<gameui::ListViewPanel2>("hor_mainFamous_slt_famous")
        .fill(FamousBox::levels, [this](gameui::UIBase& father, int level) {
            const auto cell = make<Widget_famousLevel>(father, level);
            on(cell->evSelect, [this, level] { evLevel(level); });
            // showLevels and grow look for level n at index n - 1, so the cells must be kept in
            // order from level 1.
            return levelGroups.emplace_back(cell);
        });
    gameui::fitText(symbols(), "lpl_mainFamous_desc", "area_mainFamous_desc", "txt_mainFamous_desc");
    listen({{"btn_mainFamous_treasure_evTapped", [this] { evGetBox(); }},
            {"btn_mainFamous_reset_evTapped", [this] { evReset(); }},
            {"swh_mainFamous_info_evOff", [this] { levelOrInfoShow(true); }},
            {"swh_mainFamous_info_evOn", [this] { levelOrInfoShow(false); }}});
}

void Scene_famousReady::levelOrInfoShow(bool isInfo) {
    get("area_mainFamous_is").setVisible(isInfo);
    get("hor_mainFamous_slt_famous").setVisible(!isInfo);
}

void Scene_famousReady::setResetState(bool canReset) {
    // Calling this again with the same answer leaves the running effect alone.
    if (canReset == (resetFXAction_ != nullptr)) return;
    if (resetFXAction_) return std::exchange(resetFXAction_, nullptr)->remove();
    resetFXAction_ = make<GameAction>("act_famousResetFX", get("cont_mainFamous_reset_act"));
    resetFXAction_->repeatAction("act_famousResetFX");
}

// In the middle, as far as the ends allow.
void Scene_famousReady::setLevelPosition(int level) {
    auto& road = get<gameui::ListViewPanel2>("hor_mainFamous_slt_famous");
    const double cell = levelGroups.front()->getSize().width;
    // The middle of the cell minus half the road. With cells 100 wide and a road of 500, level 8
    // scrolls to 750 - 250 = 500, while level 1 would give -200 and is held at 0.
    road.scrollTo(std::clamp((level - 0.5) * cell - road.getSize().width / 2, 0.0, road.getScrollLength()));
}

void Scene_famousReady::initBoxLight(int count) {
    for (int i = 0; i < 3; ++i) {
        Action_famousBoxLight& light = *boxLightGroups[static_cast<size_t>(i)];
        i < count ? light.appear([] {}) : light.disappear([] {});
    }
}

// The lobby.

void FamousLobby::start(const Args& args) {
    campaign().getInfo(bound([this, hasWon = args[0].truth()](const Value& error, const Value&) {
        // Without progress there is nothing to draw, so scene_ is made only after a good reply.
        if (error.truth()) return void(leaveFor("main"));
        scene_ = make<Scene_famousReady>();
        for (Event<int>* turned : {&scene_->citysLogic->evLeft, &scene_->citysLogic->evRight})
            on(*turned, [this](int city) {
                // The model has to change first, because fill reads the city back from it.
                setCity(city);
                fill();
            });
        on(scene_->citysLogic->evLocked, [](int) { toast("${OLDER_FAMOUS_NEXT_CITY}"); });
        on(scene_->evLevel, [this](int level) { select(level); });
        on(scene_->evGetBox, [this] { openBox(); });
        on(scene_->evReset, [this] { askReset(); });
        scene_->citysLogic->initInfo(city());
        fill();
        net<Net_friend>().setMyFriendStatus(Value::of({{"type", "famousReady"}}));
        // Has to follow fill, which cancels a growth and draws the box with the new points already
        // in it.
        if (hasWon) grow();
    }));
}

void FamousLobby::fill() {
    // A running growth would go on drawing over the state that is set below.
    growth_.cancel();
    scene_->citysLogic->lockCityRange(campaign().getLastCity());
    scene_->lifeGroups->initLifeBalls(campaign().getLife());
    scene_->setResetState(campaign().checkIsReset());
    showLevels();
    const BoxLook look = box(0);
    scene_->boxAction->setBox(look.level);
    scene_->boxAction->repeatAction("act_treasure_box_stay");
    showBox(look);
    setBoxState();
}

void FamousLobby::showLevels() {
    using State = Widget_famousLevel::State;
    // While a box waits, level() stays at the level that completed it. At 4 with a waiting box,
    // levels 1 to 4 are passed, the rest locked and none selected; once the box is open, 5 is
    // selected.
    const int next = level();
    for (int i = 1; i <= FamousBox::levels; ++i)
        scene_->levelGroups[static_cast<size_t>(i) - 1]->setState(i < next || (i == next && isWaiting())
                                                                      ? State::passed
                                                                  : i == next ? State::selected
                                                                              : State::locked);
    // In Net_famousTest the level becomes 17 when the last box has been opened, and there is no
    // cell for that.
    scene_->setLevelPosition(std::min(next, FamousBox::levels));
}

// A box that is of that level already says so at once.
void FamousLobby::showBox(const BoxLook& look) {
    // At level 4 the part can exceed 1, as scores may go beyond the last goal, and a score taken
    // back could fall below 0.
    scene_->boxBarAction->setScore(std::clamp(look.part, 0.0, 1.0));
    scene_->boxAction->changeBox(look.level, [] {});
}

void FamousLobby::setBoxState() {
    // Counts the boxes before the current one, a light for each. With four levels to a box, levels
    // 1 to 4 give 0 and level 5 gives 1; a level of 17 is first brought down to 16 and gives 3.
    const int box = (std::min(level(), FamousBox::levels) - 1) / FamousBox::ofBox;
    scene_->initBoxLight(box);
    boxState() == BoxState::done ? scene_->boxBarAction->light() : scene_->boxBarAction->wait();
}

// The points of the level that was won flow from its sign into the box.
void FamousLobby::grow() {
    // With a box waiting, level() still names the level just won; otherwise it has already moved
    // on by one.
    const int won = isWaiting() ? level() : level() - 1;
    if (won < 1) return;
    const double score = FamousRequests::levelsOf(city())[won]["score"].number();
    const bool isInBox = won % FamousBox::ofBox != 0; // a puzzle brings none
    // Without points to move, a finished box goes straight to the lights. gather itself stops
    // unless the city's last level is reached.
    if (!isInBox || score <= 0) return boxState() == BoxState::done ? gather(0) : void();
    Widget_famousLevel& sign = *scene_->levelGroups[static_cast<size_t>(won) - 1];
    // The model counts the win already, so box(score) gives the box as it was before it.
    scene_->boxAction->setBox(box(score).level);
    growth_ = transition::timePeriod(
        rtAgent, growTime,
        [this, score, &sign](double part) {
            // What the sign loses, the box gains. With a score of 300 and a part of 0.5, the sign
            // reads 150 and the box is drawn 150 short of its present score.
            sign.showScore(std::floor(score * (1 - part)));
            showBox(box(score * (1 - part)));
        },
        [this] { showLevels(); });
}

// A city's last box also takes what the three before it have reached.
void FamousLobby::gather(size_t light) {
    if (level() != FamousBox::levels) return;
    // Held at 3 at most until the lights have flown in, so that a rise to level 4 is seen only at
    // the end, when showBox takes the real level.
    if (light == 0) scene_->boxAction->setBox(std::min(box(0).level, 3));
    if (light == scene_->boxLightGroups.size()) return showBox(box(0));
    Action_famousBoxLight& one = *scene_->boxLightGroups[light];
    one.disappear([] {});
    // One light after another: each flies to the box, the box twinkles, and only then does the
    // next call start, with light going 0, 1, 2 and ending at 3.
    one.fxAction->move(bound([this, light, &one] {
        one.fxAction->disappear([] {});
        scene_->boxAction->boxTwinkle(bound([this, light](bool) { gather(light + 1); }));
    }));
}

void FamousLobby::select(int tapped) {
    if (tapped < level() || (tapped == level() && isWaiting()))
        return void(openDialog("Dialog_pushTips", {passedTip}));
    // Only levels beyond the waiting box get here, and they stay shut until it is opened.
    if (isWaiting()) return toast("${OLDER_FAMOUS_BOX_FIRST}");
    needsLife() && campaign().getLife() == 0 ? moreLives() : enter();
}

void FamousLobby::enter() {
    const std::string id = records::idOf(109, city(), level());
    const char* stage = level() % FamousBox::ofBox == 0 ? "olderFamousPuzzle" : "olderFamousGame";
    // Held until the reply, so that a second tap can't start the level twice. It is given back on
    // an error too, or the map would stay dead.
    lock_ = ui::filter();
    campaign().startGame(id, bound([this, id, stage](const Value& error, const Value& data) {
                             lock_.cancel();
                             if (!error.truth()) leaveThroughLoading(stage, {id, data, key()});
                         }));
}

void FamousLobby::moreLives() {
    const auto offer = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(buyToStart));
    offer->widthTimes(campaign().getBuyLifeTimes());
    on(offer->evClose, [this](bool confirmed) {
        if (confirmed)
            campaign().buyLife(bound([this](const Value&, const Value&) {
                // The reply's error isn't looked at: the balls are drawn from getLife() either
                // way.
                scene_->lifeGroups->initLifeBalls(campaign().getLife());
            }));
    });
}

void FamousLobby::openBox() {
    if (boxState() == BoxState::received) return void(openDialog("Dialog_pushTips", {openedTip}));
    if (boxState() == BoxState::undone) {
        // Rounds up to the level that completes the box. With four levels to a box, level 6 gives
        // (6 + 3) / 4 * 4 = 8.
        const int last = (level() + FamousBox::ofBox - 1) / FamousBox::ofBox * FamousBox::ofBox;
        return void(openDialog<Dialog_pushTips>(Config_dialog::getPushTipsData(undoneTip, {last})));
    }
    growth_.cancel();
    // Both must be read before the request, since the reply may move the last city, and box(0)
    // would then speak of the next box.
    const int before = campaign().getLastCity();
    const bool isFull = box(0).level == fullBox;
    campaign().openFamousBox(
        boxId(), bound([this, before, isFull](const Value& error, const Value& data) {
            if (error.truth()) return;
            // The last box of a city can open the next one, and the map then follows there.
            if (campaign().getLastCity() != before) setCity(campaign().getLastCity());
            const Value rewards = Config_reward::getRewardList(data["reward"]);
            // The boxes are loaded again before the rewards are shown, so that fill finds this one
            // opened. An error here doesn't hold back rewards that were already given.
            campaign().getBoxInfo(
                bound([this, rewards, isFull](const Value&, const Value&) { showRewards(rewards, isFull); }));
        }));
}

// One that has paid before is empty.
void FamousLobby::showRewards(const Value& rewards, bool isFull) {
    lock_ = ui::filter();
    // The end of both ways out: touches come back, the city's frame is set up again if the city
    // has changed, and the map is redrawn.
    const auto closed = bound([this](bool) {
        lock_.cancel();
        if (scene_->citysLogic->getCurCityIndex() != city()) scene_->citysLogic->initInfo(city());
        fill();
    });
    // Whether the box stays is settled now from isFull, as the model has already moved past the
    // opened box.
    const auto close = [this, closed, stays = isFull && keepsFullBox()] {
        lock_ = ui::filter();
        scene_->boxAction->closeBox(bound([this, closed, stays](bool) {
            stays ? scene_->boxAction->wait(closed) : scene_->boxAction->exchangeBox(closed);
        }));
    };
    scene_->boxBarAction->disappear([] {});
    scene_->boxAction->openBox(bound([this, rewards, close](bool) {
        lock_.cancel();
        // Touches are free again for the dialog, whose closing runs close. Without rewards there
        // is no dialog, so close is called directly and takes the lock again.
        rewards.size() > 0 ? void(openDialog("Dialog_famousReward", {rewards}, bound(close))) : close();
    }));
}

void FamousLobby::askReset() {
    if (!campaign().checkIsReset()) return void(openDialog("Dialog_pushTips", {noResetTip}));
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(startOver));
    on(question->evClose, [this](bool confirmed) {
        if (!confirmed) return;
        campaign().reset(bound([this](const Value& error, const Value&) {
            if (error.truth()) return;
            // The reset may have changed the last city, so the city is set before the frame and
            // the map are drawn from it.
            setCity(campaign().getLastCity());
            scene_->citysLogic->initInfo(city());
            fill();
        }));
    });
}

// What either model says of a box.

BoxLook Logic_famousReady::box(double missing) {
    // The part is measured within the level. With goals[1] at 100 and goals[2] at 300, a score of
    // 200 at level 2 gives (200 - 100) / (300 - 100) = 0.5.
    const FamousBox& goals = record<FamousBox>(boxId());
    const double score = net<Net_famous>().getBoxScore() - missing;
    const int level = Net_famous::boxLevel(goals, score);
    return {level, (score - Net_famous::getBoxLastLvScore(goals, level)) /
                       Net_famous::getBoxBaseScore(goals, level)};
}

const std::string& Logic_famousReadyTest::boxId() {
    return net<Net_famousTest>().getLevelData().curBoxID();
}

BoxLook Logic_famousReadyTest::box(double missing) {
    // getBoxData gives a box built for this call, so taking points off it leaves the progress as
    // it is.
    Config_box now = net<Net_famousTest>().getBoxData();
    now.updateExp(-missing);
    // From level 3 on the bar is empty here, whereas Logic_famousReady goes on measuring towards
    // level 4.
    return {now.lv(), now.lv() >= 3 ? 0 : now.curLvExp() / now.maxExp()};
}
} // namespace older
