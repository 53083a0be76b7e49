/*
 * Plays a level's ideal shots without the player's hand, each going from nextShot() through
 * playShot() to pull(). The first view cannot be left: it books the level as passed at the start
 * and ends in finish(), which settles with the rewards. A later view can be closed at a touch and
 * then only removes itself. isFirst_ decides between the two throughout.
 */
#include "game/master/logic_mastervideo.h"

#include "game/master/coach.h"
#include "game/match/table/action_cue.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/scene_game.h"
#include "game/match/titles/widget_titlemaster.h"
#include "game/session/net_master.h"
#include "game/session/net_newcue.h"

namespace {
constexpr const char* masterCue = "10402004";
constexpr double beforeFirst = 2, handTime = 1, spinPause = 0.5, strikePause = 0.5; // seconds
constexpr int goodbyeLevel = 3, goodbye = 7; // after the first film of all the coach has a word
} // namespace

void Logic_masterNormalVideo::start(const Args& args) {
    if (!build(args[0].text(), true)) return;
    isFirst_ = args[1].truth();
    table_->setCue(net<Net_newCue>().getCueByID(masterCue), false);
    scene_->cueAction->wait();
    // The first view has neither hint nor exit button, and the handler of evVideo below ignores
    // touches in it as well.
    const gameui::Symbols& symbols = scene_->symbols();
    symbols["s9_masterVideo_hint"].setVisible(!isFirst_);
    symbols["btn_masterVideo_exit"].setVisible(!isFirst_);
    symbols["CSD_masterVideo"].show();
    make<GameAction>("layer_masterVideo", symbols)->repeatAction("masterVideo_wait");
    bar_->playMtoP();
    on(scene_->evVideo, [this] {
        if (!isFirst_) close();
    });
    openPlay();
    if (isFirst_) passByWatching();
}

// Whoever is cut off while the shot is shown has passed the level all the same.
void Logic_masterNormalVideo::passByWatching() {
    net<Net_master>().passLevelVideo(levelId_, stage()["targetData"]["target_3"]["score"].whole(),
                                     bound([this](const Value& error, const Value& data) {
                                         // After an error rewards_ stays empty, and finish()
                                         // settles with that.
                                         if (error.truth()) return;
                                         rewards_ = data["reward"];
                                         bringsExperience_ = net<Net_master>().getIsFirstHitLevel();
                                     }));
}

void Logic_masterNormalVideo::nextShot() {
    table_->showState();
    // Only the first shot is held back, by 2 seconds: shots_ is compared before it is raised, so
    // the second shot finds 1 and gets no delay.
    own(rtAgent->after(shots_++ == 0 ? beforeFirst : 0, [this] { playShot(); }));
}

// Aim, spin, power: each can be followed with the eye.
void Logic_masterNormalVideo::playShot() {
    const pool::Hit& ideal = step().ideal;
    // The callback keeps a copy of the shot, because it runs after this method has returned. A
    // shot with no spin on either axis skips that step and goes straight to the pull.
    table_->autoAiming({ideal.ax, ideal.ay}, handTime, [this, ideal] {
        if (ideal.sx == 0 && ideal.sy == 0) return pull();
        table_->autoSpin(
            {ideal.sx, ideal.sy}, handTime, true, [this] { pull(); }, spinPause);
    });
}

void Logic_masterNormalVideo::pull() {
    table_->masterAutoForce(step().ideal, handTime, nullptr, strikePause);
}

void Logic_masterNormalVideo::ended(bool) {
    if (!isFirst_) return scene_->isAllIntervalEnd(bound([this] { close(); }));
    const Net_master& road = net<Net_master>();
    // The coach speaks only if the road stands at city 1, level 3 and this is no kick stage.
    // finish() then waits until he is done.
    if (isKick() || road.getCurCity() != 1 || road.getCurLevel() != goodbyeLevel) return finish();
    make<Logic_masterSpeech>(*scene_, *title_)->say("guideOpening", goodbye, bound([this] { finish(); }));
}

void Logic_masterNormalVideo::finish() {
    scene_->symbols()["CSD_masterVideo"].hide();
    settle(true, true, rewards_);
}

void Logic_masterNormalVideo::close() {
    // Both a touch and the end of the shots can lead here. The flag lets the first through, so the
    // token turns and the widget is removed once.
    if (std::exchange(isClosing_, true)) return;
    bar_->playPtoM(bound([this] { remove(); }));
}

void Logic_masterNormalVideo::goOn() {
    const Net_master& road = net<Net_master>();
    // Either the road itself comes next, or the selected level is opened directly. It then gets
    // its id alone, without the mark that the road led to it.
    if (isRoadNext(road.getCurCity(), road.getCurLevel())) return leaveToRoad();
    const std::string next = road.getSelectedLevelID();
    leaveFor(masterModuleOf(next), {next});
}
