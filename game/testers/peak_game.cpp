#include "game/testers/peak_game.h"

#include "engine/core/app.h"
#include "engine/view/text.h"
#include "framework/gameui/gameui.h"
#include "framework/log/log_manager.h"
#include "game/famous/famous_title.h"
#include "game/frame/formula.h"
#include "game/general/citys.h"
#include "game/general/message_dialogs.h"
#include "game/general/widgets.h"
#include "game/master/scene_masterready.h"
#include "game/match/logic_gamemenu.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/menu_panels.h"
#include "game/match/online/seats.h"
#include "game/match/scene_game.h"
#include "game/match/table/logic_gameball.h"
#include "game/match/table/logic_gametable.h"
#include "game/match/titles/title_ballrow.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/older/game_tips.h"
#include "game/player/logic_generaltitle.h"
#include "game/rules/records.h"
#include "game/session/net_friend.h"
#include "game/session/net_master.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"

#include <algorithm>

namespace {
constexpr const char* leaveTable = "301009";
constexpr int firstTable = 10601000, mostTries = 400;
constexpr int cueSpotX = -216; // in table units: on the line

template <class... Parts> void report(const Parts&... parts) {
    print(Category::LOGIC, Level::DEBUG, parts...);
}
} // namespace

const Value& Config_peakChallenge::getLevelData(int level) {
    return records::table("peak")["levels"][level];
}

const Value& Config_peakChallenge::getBallData(const std::string& kind) {
    return records::table("peak")["balls"][kind];
}

void Logic_peakReadyTest::start(const Args&) {
    scene_ = make<Scene_masterReady>();
    const Net_master& road = net<Net_master>();
    scene_->citysLogic->lockCityRange(road.getCurCity());
    scene_->citysLogic->initInfo(road.getSelectedCity());
    // Neither levels nor their prizes belong to it.
    for (const char* part : {"s9_mainMaster_levels", "txt_mainMaster_reward", "btn_mainMaster_ring_get"})
        scene_->symbols()[part].hide();
    on(scene_->titleLogic->evBack, [] { leaveFor("main"); });
    on(scene_->startWidget->evStart, [] { leaveFor("peakGame"); });
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", "masterReady"}}));
}

void Logic_peakChallengeGameTest::start(const Args& args) {
    level_ = std::clamp(args.empty() ? 1 : args[0].whole(1), 1, PeakRules::levels);
    scene_ = make<Scene_game>();
    scene_->menuLogic->setBtIcon("famous");
    seatPlayer(*scene_);
    scene_->titleBgWidget->addLeftBallHoles();
    scene_->titleBgWidget->leftBallBg->initLifeBalls(rules_.life);
    const gameui::Symbols& symbols = scene_->symbols();
    combo_ =
        make<Widget_titleFamous>(symbols["cont_titleBg_unit_titleEnemy"], symbols["cont_contentGame_ball"]);
    total_ = newText(symbols["cont_titleBg_unit_titleBallBg_r"].getNode(), gameui::cacheTTF({}, 30));
    TableState bare;
    bare.mapFlag = 0xFFFE;
    const Point spot = formula::table2physics(cueSpotX, 0);
    bare.map[0] = static_cast<int>(spot.x), bare.map[1] = static_cast<int>(spot.y);
    table_ = make<Logic_poolGeneral>(*scene_, bare);
    kinds_[0] = "white";
    on(table_->evHitBegin, [this](const pool::Hit&) { rules_.begin(); });
    on(table_->evBall2Bag, [this](int ball, int, int) { pot(ball); });
    on(table_->evHitEnd, [this](bool hasCueFallen, bool) { hitEnd(hasCueFallen); });
    on(scene_->menuLogic->evBtRight, [this] { scene_->menuLogic->clubMenuShowOrHide("option"); });
    on(scene_->menuLogic->optionWidget->evExitGame, [this] {
        scene_->menuLogic->clubMenuShowOrHide();
        exitGame();
    });
    initLevel();
    table_->setCue(net<Net_newCue>().getCueByID(userInfo().getCurCue()), true);
    table_->canHitState();
    table_->freeBall(0, {.isBehindLine = true});
    show();
    tips_ = make<Logic_guideGameTips>(symbols["cont_contentGame_act_game"]);
    tips_->guideStart(1);
}

void Logic_peakChallengeGameTest::initLevel() {
    report("peak level ", level_, ", so far ", rules_.total());
    if (level_ > PeakRules::levels) return;
    const Value& level = Config_peakChallenge::getLevelData(level_++);
    scene_->tableLogic->setTableByID(
        std::to_string(firstTable + drawShare(level["layers"], app().random).whole(1)));
    scatter(level["ballsNum"]);
}

// Onto free places. Colour balls come first: without one no level could be passed.
void Logic_peakChallengeGameTest::scatter(const Value& wanted) {
    TableState state = table_->getCurrentMap();
    const pool::Constants& sizes = table_->physics().getConstants();
    const auto isFree = [&](int x, int y, int ball) {
        if (!table_->physics().isFree(x, y, ball)) return false;
        for (int other = 0; other < pool::BALLS; ++other) {
            const double dx = x - state.map[static_cast<size_t>(2 * other)],
                         dy = y - state.map[static_cast<size_t>(2 * other + 1)];
            if (!state.isOff(other) && dx * dx + dy * dy < 4.2 * sizes.BALL_R * sizes.BALL_R) return false;
        }
        return true;
    };
    for (const char* kind : {"colour", "red", "black"})
        for (int count = wanted[kind].whole(); count > 0; --count) {
            const auto spare = std::find(kinds_.begin(), kinds_.end(), "");
            if (spare == kinds_.end()) break;
            const int ball = static_cast<int>(spare - kinds_.begin());
            for (int tries = 0; tries < mostTries; ++tries) {
                const Point at = formula::table2physics(static_cast<double>(app().random.whole(-400, 400)),
                                                        static_cast<double>(app().random.whole(-190, 190)));
                const int x = static_cast<int>(at.x), y = static_cast<int>(at.y);
                if (!isFree(x, y, ball)) continue;
                *spare = kind;
                state.map[static_cast<size_t>(2 * ball)] = x,
                                                  state.map[static_cast<size_t>(2 * ball + 1)] = y;
                state.mapFlag &= ~(1u << ball);
                scene_->getBalls()[static_cast<size_t>(ball)]->setBall(
                    Config_peakChallenge::getBallData(kind)["skin"].whole());
                break;
            }
        }
    table_->syncPool(state);
    table_->setObjectBalls(~state.mapFlag & 0xFFFE);
}

void Logic_peakChallengeGameTest::pot(int ball) {
    const std::string kind = kinds_[static_cast<size_t>(ball)];
    const CuePtr cue = net<Net_newCue>().getCueByID(userInfo().getCurCue());
    const auto worth = [&](CueProperty what) { return cue ? cue->totalPropertyCount(what) : 0; };
    rules_.pot(kind, Config_peakChallenge::getBallData(kind)["score"].number(),
               {1.0 * worth(CueProperty::nPlus), 1.0 * worth(CueProperty::gPlus)});
    if (rules_.run > 0) combo_->cueComboAction(Widget_titleFamous::Counter::shots);
    const Value& items = Config_peakChallenge::getLevelData(std::max(1, level_ - 1))["items"];
    if (app().random.unit() < items[kind].number())
        report("peak item ", drawShare(items["kinds"], app().random));
    if (ball > 0) kinds_[static_cast<size_t>(ball)].clear();
    show();
}

void Logic_peakChallengeGameTest::hitEnd(bool hasCueFallen) {
    const auto onTable =
        std::count_if(kinds_.begin(), kinds_.end(), [](const std::string& kind) { return !kind.empty(); });
    const bool isPassed = rules_.end(static_cast<int>(onTable));
    if (const int lost = std::exchange(shownLives_, rules_.life) - rules_.life; lost > 0)
        scene_->titleBgWidget->leftBallBg->loseAnyLifeBalls(lost);
    if (isPassed) initLevel();
    show();
    if (rules_.isOver()) {
        report("peak over: ", rules_.total());
        return table_->notCanHitState();
    }
    table_->canHitState();
    if (hasCueFallen) table_->freeBall(0);
}

void Logic_peakChallengeGameTest::show() {
    total_->setText(std::to_string(static_cast<long>(rules_.total())));
    combo_->setComboAmount(rules_.run, 0);
}

void Logic_peakChallengeGameTest::exitGame() {
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(leaveTable));
    on(question->evClose, [](bool confirmed) {
        if (confirmed) leaveFor("peakReady");
    });
}
