/*
 * Carries a level from its layout to its result. `build` loads the record and creates the table
 * and its displays, then `openPlay` shows the first target and asks the subclass for a stroke
 * through `nextShot`. From there the table's events drive it: `begin` works out the shot, the
 * balls score as they roll, and `end` either moves on to the next step or calls `ended`. The
 * subclass then calls `settle`, which waits for the displays, asks the server after a pass, and
 * leads to the result. `step_` ties the map, the pot signs and the rings together.
 */
#include "game/master/logic_mastergeneral.h"

#include "framework/log/log_manager.h"
#include "game/base/analysismanager.h"
#include "game/frame/formula.h"
#include "game/general/config_master.h"
#include "game/general/message_dialogs.h"
#include "game/master/halo.h"
#include "game/master/judge_lights.h"
#include "game/match/logic_gamemenu.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/online/logic_battlegame.h"
#include "game/match/online/seats.h"
#include "game/match/results/change_tips.h"
#include "game/match/results/logic_gameresult.h"
#include "game/match/scene_game.h"
#include "game/match/table/bezier.h"
#include "game/match/table/logic_gametable.h"
#include "game/match/table/table_marks.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/match/titles/widget_titlemaster.h"
#include "game/session/config_reward.h"
#include "game/session/net_friend.h"
#include "game/session/net_master.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr const char *skin = "10601003", *unsent = "301041";
constexpr int masterBall = 1;              // the number of the result's ball
constexpr int kickCity = 6, ledLevels = 6; // the first levels of the first city are led by the hand
constexpr double countTime = 2;            // of the total, in seconds
constexpr int glows = 3;                   // of the ring in which a ball has stopped
constexpr double haloPicture = 85;         // reach of the rings at scale 1
constexpr double arrowMeets = 40;          // from the ball that the second way begins at
constexpr Point medalPlace{WIDTH / 2.0, -HEIGHT / 2.0};

Point placeOf(const Logic_poolGeneral& table, int ball) {
    const pool::Position at = table.physics().getPosition(ball);
    return formula::physics2ccs(at.x, at.y);
}
} // namespace

std::string masterModuleOf(const std::string& levelId) {
    if (Net_master::cityOf(levelId) == kickCity) return "masterKBall";
    const Net_master& road = net<Net_master>();
    // It is the player's progress that counts here, not the number of the level asked for. With
    // the first city current and level 6 reached, its levels are led; from level 7 on, or from a
    // later city, the same levels are played as normal ones.
    const bool isLed =
        Net_master::cityOf(levelId) == 1 && road.getCurCity() == 1 && road.getCurLevel() <= ledLevels;
    return isLed ? "masterImposedGuide" : "masterNormal";
}

bool Logic_masterGeneral::build(const std::string& levelId, bool isVideo) {
    // This comes before anything is created. After a false return the scene and the table are
    // still null, so the caller has to stop at once.
    if (records::familyOf(levelId) != "masterStage") {
        print(Category::LOGIC, Level::ERROR, "there is no level ", levelId);
        leaveToRoad();
        return false;
    }
    levelId_ = levelId;
    city_ = Net_master::cityOf(levelId);
    stage_ = &Config_master::getLevelData(levelId);
    const std::string mapId = stage()["linkData"]["mapId"][1][1].text();
    map_ = &::record<MasterMap>(mapId);
    record_ = &Config_master::getMapData(mapId);
    play_ = std::make_unique<MasterPlay>(*map_);
    // Held until `showResult` resets the pointer.
    quiet_ = net<RewardQueue>().hold();
    scene_ = make<Scene_game>();
    scene_->tableLogic->setTableByID(skin);
    scene_->menuLogic->setBtIcon("master");
    fillTitles(isVideo);
    flights_ = make<Logic_gameFlyGoal>(*scene_, *bar_);
    const gameui::Symbols& symbols = scene_->symbols();
    cushions_ = make<Logic_gameCushionLight>(scene_->rtAgent, symbols);
    noBag_ = make<Logic_gameNoBag>(scene_->rtAgent, symbols["cont_tableGame_masterNo"]);
    table_ = make<Logic_poolGeneral>(*scene_, TableState::ofRecord((*record_)["map"]));
    firstBalls_ = map_->firstBalls();
    // One bit for each ball, at the place of its number: balls 1 and 3 give 2 + 8 = 10. Balls to
    // pot and balls to meet first share the mask, so one that is named twice counts once.
    pool::Balls wanted = 0;
    for (const MasterMap::Step& one : map_->steps)
        for (const pool::Fall& fall : one.falls) wanted |= 1u << fall.ball;
    // A step may have no first ball, given as 0 or less. Such an entry is left out: 0 is the cue
    // ball, and a shift by a negative number is undefined.
    for (const int ball : firstBalls_)
        if (ball > 0) wanted |= 1u << ball;
    table_->setObjectBalls(wanted);
    halo_ = make<Action_halo>(symbols["cont_tableGame_halo"],
                              isKick() ? Action_halo::Colour::yellow : Action_halo::Colour::blue);
    listenToTable();
    on(scene_->evLeft, [this, isVideo] {
        if (!isVideo) reportFirst("Exit", 2);
        leaveToRoad();
    });
    on(scene_->evRight, [this, isVideo] {
        if (!isVideo) reportFirst("Continue", 2);
        goOn();
    });
    // The status shown to friends names the city the player has reached, which may differ from
    // that of the level being played.
    const Value& city = Config_master::getCityData(Net_master::cityID(net<Net_master>().getCurCity()));
    net<Net_friend>().setMyFriendStatus(
        Value::of({{"type", "masterGame"}, {"args", Value::list({city["basicData"]["name"]})}}));
    reportFirst("Enter", 3);
    return true;
}

// How the road's first levels are taken is followed closely.
void Logic_masterGeneral::reportFirst(const char* what, int lastLevel) const {
    // Level 2 of the first city sends "master_lv2Enter", for example; its level 3 is followed on
    // entering, but not on "Exit" or "Continue", where the limit is 2.
    const int level = Net_master::levelOf(levelId_);
    if (city_ == 1 && level <= lastLevel)
        analysismanager::logEvent("master_lv" + std::to_string(level) + what);
}

void Logic_masterGeneral::reportPass(const Value& reply) const {
    const Value level = Value::of({{"关卡ID", levelId_}});
    const int stars = reply["star"].whole();
    // A pass with three stars and `perfect` sends two events, this one and the medal's; without
    // stars nothing is sent.
    if (stars > 0) analysismanager::logEvent("master_lvStar" + std::to_string(stars) + "Pass", level);
    if (stars == 3 && reply["perfect"].truth()) analysismanager::logEvent("master_lvMGet", level);
}

void Logic_masterGeneral::fillTitles(bool isVideo) {
    seatPlayer(*scene_);
    scene_->titleBgWidget->setLeftBtn("master", !isVideo);
    const gameui::Symbols& symbols = scene_->symbols();
    const std::string name =
        Config_master::getCityData(Net_master::cityID(city_))["basicData"]["name"].text();
    // The title shows what follows the first six characters of the id: "10801003" gives "03".
    title_ = make<Widget_titleMaster>(symbols["cont_titleBg_unit_titleEnemy"], name, levelId_.substr(6));
    title_->isShowMasterHit(isVideo || net<Net_master>().isHavedVideo(levelId_));
    lights_ = make<Widget_guideLightBg>(symbols["cont_titleBg_unit_titleBallBg_l"]);
    bar_ = make<Widget_titleMasterScore>(symbols["cont_titleBg_unit_titleBallBg_r"], isVideo);
}

void Logic_masterGeneral::openPlay() {
    const MasterMap::Step& first = step();
    // The radius is in table units, and the picture reaches 85 at scale 1, so a radius of 42.5
    // gives a scale of 0.5.
    halo_->appear({1.0 * first.x, 1.0 * first.y}, first.radius / haloPicture);
    // `appear` starts the middle's animation in every kind of level, so kick levels have to hide
    // it afterwards, here and after each move.
    if (isKick()) halo_->centerPointAction->hide();
    // The record's lists count from 1 and `step_` from 0: the first step reads entry 1, and
    // `moveOn` adds one to the index.
    noBag_->initNoShow((*record_)["potStack"][1]);
    showArrows();
    nextShot();
}

// Ways to take: blue arrows for the cue ball, and as the first of them meets the ball, yellow ones for that.

void Logic_masterGeneral::showArrows() {
    const Value& ways = (*record_)["bezier"];
    const auto wayOf = [&](int place) {
        gameui::UIBase& layer = scene_->symbols()["cont_tableGame_bezier"];
        const Point middle = formula::table2ccs(0, 0);
        layer.setPosition(middle.x, middle.y);
        return make<Bezier>(scene_->rtAgent, layer.getNode(), ways[place]);
    };
    const auto play = [](Bezier& way, const char* kind, const Value& record) {
        way.play(kind, record["num"].whole(), record["speed"].number(), record["distance"].number());
    };
    cueWay_ = wayOf(1);
    ballWay_ = wayOf(2);
    // The start of the ball's way. The record's y runs the other way from that of the arrows,
    // hence the minus sign.
    const Point ball{ways[2][1][1].number(), -ways[2][1][2].number()};
    on(cueWay_->arrowmoving, [this, ball, play, &ways](int arrow, double x, double y) {
        // Only the first arrow sets off the yellow ones, and only once in each round: the flag
        // falls here and rises again when that arrow reaches its target. Without it they would
        // start anew with each movement inside the 40 units.
        if (arrow != 1 || !isBallDue_ || formula::distance(x, y, ball.x, ball.y) > arrowMeets) return;
        isBallDue_ = false;
        play(*ballWay_, "arrowyellow", ways[2]);
    });
    on(cueWay_->arrivetarget, [this, play, &ways](int arrow) {
        if (!isKick()) halo_->centerPointAction->pop();
        // The middle beats for each arrow that arrives, but only the first one starts the next
        // round; otherwise a row of arrows would restart the way again and again.
        if (arrow != 1) return;
        isBallDue_ = true;
        play(*cueWay_, "arrowblue", ways[1]);
    });
    play(*cueWay_, "arrowblue", ways[1]);
}

void Logic_masterGeneral::clearArrows() {
    // Each way is taken out of its member before it is removed. From the second stroke on both are
    // already null, and nothing happens.
    for (auto* way : {&cueWay_, &ballWay_})
        if (const auto gone = std::exchange(*way, nullptr)) gone->remove();
}

// A stroke.

void Logic_masterGeneral::listenToTable() {
    on(table_->evHitBegin, [this](const pool::Hit& hit) { begin(hit); });
    on(table_->evBall2Cushion, [this](int ball, int cushion, int) {
        // Only the cue ball earns points at the cushions and lights them up.
        if (ball != 0) return;
        score(Score::From::cushion, &MasterScore::cushion, map_->cushion, cushion, placeOf(*table_, 0));
        cushions_->light(cushion);
    });
    on(table_->evBall2Bag, [this](int ball, int pocket, int) {
        // Points need the right ball in the right pocket, as the step demands. The test for
        // forbidden pockets below is made for every ball that falls, the cue ball too.
        if (step().wants(ball, pocket)) score(Score::From::inBag, &MasterScore::inBag, map_->pot, pocket, {});
        noBag_->testInErrorBag(pocket);
    });
    on(table_->evHitEnd, [this](bool, bool) { end(); });
}

void Logic_masterGeneral::score(Score::From from, int MasterScore::*kind, int points, int index, Point at) {
    // Without points there is no flight either, so a level that gives nothing for cushions shows
    // nothing there.
    if (points == 0) return;
    score_.*kind += points;
    // The total already includes these points: with 100 before and 50 now, the flight is given the
    // progress for 150.
    flights_->flyGoalStart({from, index, at, points, map_->progressOf(score_.total())});
}

void Logic_masterGeneral::begin(const pool::Hit& hit) {
    // The stroke is judged by how it was played, before it is known whether it passes.
    lights_->judge({step().isExact(hit), step().isRightPower(hit), step().isRightSpin(hit)});
    clearArrows();
    // Each stroke is kept in the order of play, because `askServer` sends the whole list along
    // with the score.
    strokes_.add(
        Value::of({{"vigor", hit.force}, {"rx", hit.ax}, {"ry", hit.ay}, {"tx", hit.sx}, {"ty", hit.sy}}));
    // The outcome is complete here, while the balls are only starting to roll: passed or not, the
    // ring, and the kicks with their times. What follows only reads it and waits for the picture
    // to catch up.
    shot_ = play_->strike(hit);
    kicksSeen_ = 0;
    struckAt_ = rtAgent->time();
    if (isKick()) kicks_ = own(rtAgent->onFrame([this](double, double) { countKicks(false); }));
    shotBegins(hit);
}

// One at a time while the balls roll, so that each is seen; what is left when they rest.
void Logic_masterGeneral::countKicks(bool untilNone) {
    // Seconds since the stroke become steps of the simulation, the unit in which kicks are dated.
    // A kick at step s is due after s / STEPS_PER_SECOND seconds.
    const double steps = (rtAgent->time() - struckAt_) * pool::STEPS_PER_SECOND;
    while (kicksSeen_ < shot_.kicks.size() && (untilNone || shot_.kicks[kicksSeen_].step <= steps)) {
        const KickCount::Event event = shot_.kicks[kicksSeen_++].event;
        score(Score::From::ring, &MasterScore::ring, KickCount::worth(*map_, event), 0, placeOf(*table_, 2));
        halo_->oneHaloDisappear(event);
        // At most one kick is counted per frame. If two fall due together, the second follows in
        // the next frame.
        if (!untilNone) return;
    }
}

void Logic_masterGeneral::end() {
    // The frame handler has to stop before the rest is counted, and before the next stroke
    // replaces `shot_`.
    kicks_.cancel();
    if (isKick()) countKicks(true);
    const auto [isPassed, ring, kicks] = shot_;
    shotEnds(isPassed, ring);
    // Failing one stroke ends the level, even with steps left. Its points for cushions and pockets
    // stay in the total, but the ring gives none.
    if (!isPassed) return ended(false);
    // Kick levels have had their ring points from `countKicks`, kick by kick; here they would
    // count twice.
    if (!isKick())
        score(Score::From::ring, &MasterScore::ring, map_->ring[static_cast<size_t>(ring)], 0,
              placeOf(*table_, 0));
    const bool isLast = step_ + 1 == map_->steps.size();
    // A kick level passes ring 0, which calls back at once, so it goes on without a glow.
    halo_->haloGlow(isKick() ? 0 : ring, glows, bound([this, isLast] {
                        if (isLast) return ended(true);
                        moveOn();
                    }));
}

void Logic_masterGeneral::moveOn() {
    // This comes first, since the signs, the rings and `nextShot` all read the new step. `end` has
    // made sure that there is one.
    ++step_;
    noBag_->resetNoShow((*record_)["potStack"][static_cast<int>(step_) + 1]);
    lights_->resetGuideLight();
    halo_->moveHalo({1.0 * step().x, 1.0 * step().y}, step().radius / haloPicture, bound([this] {
                        if (isKick()) halo_->centerPointAction->hide();
                        nextShot();
                    }));
}

// The end.

// Menu and dialogs give way: they would lie over the medal, which waits for a touch.
void Logic_masterGeneral::settle(bool isPassed, bool isVideo, const Value& rewards) {
    dialogManager().clearDialogs();
    scene_->menuLogic->close();
    lock_ = ui::filter();
    // Points may still be flying or words being said; the touch lock bridges the wait, so that
    // nothing can be pressed in between.
    scene_->isAllIntervalEnd(bound([this, isPassed, isVideo, rewards] {
        if (isPassed) return askServer(isVideo, rewards);
        // A failed level sends no score to the server. It counts the failure and goes straight on
        // to the changes, without rewards.
        lost();
        tellChanges({}, false);
    }));
}

void Logic_masterGeneral::askServer(bool isVideo, const Value& rewards) {
    // Locked anew, because a second attempt comes from the dialog, for which the first lock was
    // given up.
    lock_ = ui::filter();
    const auto answered = [this, isVideo, rewards](const Value& error, const Value& data) {
        if (error.truth()) {
            // The score is still there: it can be sent again.
            lock_.cancel();
            const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(unsent));
            on(question->evClose,
               [this, isVideo, rewards](bool again) { again ? askServer(isVideo, rewards) : leaveToRoad(); });
            return;
        }
        // The server's stars decide whether the level is won, not the shot that passed on the
        // table.
        isWon_ = data["star"].whole() > 0;
        reportPass(data);
        // What a subclass has set before stays; the server's answer can add experience but not
        // take it away.
        bringsExperience_ = bringsExperience_ || net<Net_master>().getIsFirstHitLevel();
        settled();
        const Value won = Config_reward::getRewardList(rewards.isTable() ? rewards : data["reward"]);
        // Only the player's own shots earn the flight; a film goes on without it, even with three
        // stars and `perfect`.
        if (!isVideo && data["star"].whole() >= 3 && data["perfect"].truth()) return flyMedal(won);
        tellChanges(won, false);
    };
    net<Net_master>().passLevel(levelId_, score_.total(), isVideo, strokes_, bound(answered));
}

// It jumps out of the score and waits for a touch.
void Logic_masterGeneral::flyMedal(const Value& won) {
    // The medal waits for a touch, which the lock would swallow.
    lock_.cancel();
    gameui::UIBase& place = scene_->symbols()["cont_contentGame_act_game"];
    const auto medal = make<Widget_masterIconFX>(place, [this, won] { tellChanges(won, true); });
    // The medal sets off from the token's place, so the token has to go or there would be two.
    bar_->hideToken();
    medal->fly(place.getNode()->screenToLocal(bar_->getScreenPos()), medalPlace);
}

void Logic_masterGeneral::tellChanges(const Value& won, bool hasMedal) {
    // All three ways meet here: failed, passed, and passed with a medal. The first two still hold
    // the lock.
    lock_.cancel();
    dialogManager().clearDialogs();
    scene_->changeTipsLogic->setIsCanGetExp(bringsExperience_);
    scene_->changeTipsLogic->show({MatchSystem::master, city_, isWon_},
                                  bound([this, won, hasMedal] { showResult(won, hasMedal); }));
}

// `isWon_` chooses the right button: "continue" after a win, "replay" otherwise. What it does is
// left to the subclass's `goOn`.
void Logic_masterGeneral::showResult(const Value& won, bool hasMedal) {
    Logic_gameResult& result = *scene_->resultLogic;
    result.setBtnIcon("exit", nullptr, isWon_ ? "continue" : "replay");
    result.startBallResult(isWon_, masterBall);
    result.updateTotalScore(1.0 * score_.total(), countTime);
    make<Widget_masterResult>(result.panel(), score_, Value::of({{"stageID", levelId_}, {"reward", won}}));
    if (hasMedal) make<Widget_masterIconFX>(scene_->symbols()["cont_act_result_materStar"])->showResultM();
    quiet_.reset();
}

bool Logic_masterGeneral::isWanted(int ball) const {
    return ball == firstBalls_[step_] ||
           std::any_of(step().falls.begin(), step().falls.end(),
                       [ball](const pool::Fall& fall) { return fall.ball == ball; });
}

int Logic_masterGeneral::nextBall() const {
    const int first = firstBalls_[step_];
    // If the step names no first ball, the first one to be potted is aimed at: 0 with falls that
    // begin with ball 3 gives 3. Without falls the 0 or negative number is returned as it is.
    return first > 0 || step().falls.empty() ? first : step().falls.front().ball;
}

bool Logic_masterGeneral::isRoadNext(int city, int level) const {
    const Net_master& road = net<Net_master>();
    // Any one of three is enough: the level is the city's `unlockStage`, it is the last the player
    // can reach, or the selected city has three stars for each of its levels.
    return level ==
               Config_master::getCityData(Net_master::cityID(city))["basicData"]["unlockStage"].whole() ||
           levelId_ == road.getMaxLevelID() ||
           road.getCityStars(road.getSelectedCity()) == 3 * Net_master::maxLevel;
}

void Logic_masterGeneral::leaveToRoad() {
    leaveThroughLoading("masterReady");
}
