/*
 * Runs the peak challenge on a pool table, together with the screen that leads to it. Table events
 * drive a run: a strike opens a shot in the rules and is recorded, each potted ball is scored, and
 * the end of the shot settles lives, a new level and the next turn. Ball numbers are tied to kinds
 * in one array, which scattering fills, potting empties and the end of a shot counts. The table,
 * the combo display and the cue ball's entry in that array must exist before the first level is
 * laid.
 */
#include "game/testers/peak_game.h"

#include "engine/core/app.h"
#include "engine/view/text.h"
#include "engine/view/textkeys.h"
#include "framework/gameui/gameui.h"
#include "framework/log/log_manager.h"
#include "game/famous/famous_title.h"
#include "game/frame/formula.h"
#include "game/general/citys.h"
#include "game/general/message_dialogs.h"
#include "game/general/widgets.h"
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
#include "game/rules/records.h"
#include "game/session/net_friend.h"
#include "game/session/net_master.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"

#include <algorithm>

namespace {
constexpr const char* leaveTable = "301009";
constexpr int firstTable = 10601000, mostTries = 400;
// In table units: the cue ball's place on the line, and the field before it, where balls may lie.
constexpr int cueSpotX = -216;
// The field starts at -203, to the right of the cue ball's -216, so no scattered ball has its
// centre on the opening spot.
constexpr int fieldLeft = -203, fieldRight = 399, fieldHalf = 197;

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

Scene_peakReadyTest::Scene_peakReadyTest()
    : ReadyScene("scene_peakReady", "cont_mainChallenge_unit_readyStart"),
      citysLogic(make<Logic_generalCitys>(symbols())) {
    for (const char* unused : {"btn_readyStart_info", "btn_readyStart_rank"})
        startWidget->symbols()[unused].hide();
    for (const char* kind : {"red", "colour", "black"})
        make<Logic_gameBall>(get(std::string("cont_mainChallenge_") + kind),
                             Config_peakChallenge::getBallData(kind)["skin"].whole())
            ->rotating();
}

void Logic_peakReadyTest::start(const Args&) {
    scene_ = make<Scene_peakReadyTest>();
    const Net_master& road = net<Net_master>();
    scene_->citysLogic->lockCityRange(road.getCurCity());
    scene_->citysLogic->initInfo(road.getSelectedCity());
    on(scene_->startWidget->evStart, [] { leaveFor("peakGame"); });
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", "masterReady"}}));
}

void Logic_peakChallengeGameTest::start(const Args& args) {
    // Without an argument the run begins at level 1; others are brought into range, so 0 gives 1
    // and 25 gives 10.
    level_ = std::clamp(args.empty() ? 1 : args[0].whole(1), 1, PeakRules::levels);
    scene_ = make<Scene_game>();
    scene_->menuLogic->setBtIcon("famous");
    seatPlayer(*scene_);
    scene_->titleBgWidget->addLeftBallHoles();
    // Starts from the same number as shownLives_, since show() takes away only the difference.
    scene_->titleBgWidget->leftBallBg->initLifeBalls(rules_.life);
    const gameui::Symbols& symbols = scene_->symbols();
    combo_ =
        make<Widget_titleFamous>(symbols["cont_titleBg_unit_titleEnemy"], symbols["cont_contentGame_ball"]);
    total_ = newText(symbols["cont_titleBg_unit_titleBallBg_r"].getNode(), gameui::cacheTTF({}, 30));
    TableState bare;
    // A set bit means that the ball is off the table. Bits 1 to 15 are set and bit 0 is clear, so
    // only the cue ball lies there.
    bare.mapFlag = 0xFFFE;
    const Point spot = formula::table2physics(cueSpotX, 0);
    bare.map[0] = static_cast<int>(spot.x), bare.map[1] = static_cast<int>(spot.y);
    table_ = make<Logic_poolGeneral>(*scene_, bare);
    // This entry is never cleared: scatter() cannot take number 0 as a spare, and hitEnd() counts
    // the cue ball even when it has just fallen.
    kinds_[0] = "white";
    on(table_->evHitBegin, [this](const pool::Hit& hit) {
        rules_.begin();
        record(hit);
    });
    on(table_->evBall2Bag, [this](int ball, int, int) { pot(ball); });
    on(table_->evHitEnd, [this](bool hasCueFallen, bool) { hitEnd(hasCueFallen); });
    on(scene_->menuLogic->evBtLeft, [this] {
        if (!scene_->menuLogic->clubMenuShowOrHide())
            openDialog<Dialog_rule>(format("${PEAK_SCORE}", {rules_.total()}) +
                                    "\n\n${PEAK_RED}\n\n${PEAK_COLOUR}\n\n${PEAK_BLACK}\n\n${PEAK_LIVES}");
    });
    on(scene_->menuLogic->evBtRight, [this] { scene_->menuLogic->clubMenuShowOrHide("option"); });
    on(scene_->menuLogic->optionWidget->evExitGame, [this] {
        scene_->menuLogic->clubMenuShowOrHide();
        exitGame();
    });
    // Needs table_, combo_ and the white entry of kinds_, all used by scatter().
    initLevel();
    table_->setCue(net<Net_newCue>().getCueByID(userInfo().getCurCue()), false);
    table_->canHitState();
    // Only the opening shot is bound to the area behind the line; hitEnd() gives the ball without
    // that option.
    table_->freeBall(0, {.isBehindLine = true});
    show();
    tips_ = make<Logic_guideGameTips>(symbols["cont_contentGame_act_game"]);
    tips_->guideStart(1);
}

// Takes the layout of level_ and moves level_ on, so during play it names the level to come. After
// level 10 it stays at 11, and further calls lay nothing.
void Logic_peakChallengeGameTest::initLevel() {
    report("peak level ", level_, ", so far ", rules_.total());
    if (level_ > PeakRules::levels) return;
    const Value& level = Config_peakChallenge::getLevelData(level_++);
    // The drawn layer is added to the first table's number: a 3 gives 10601003.
    scene_->tableLogic->setTableByID(
        std::to_string(firstTable + drawShare(level["manic"]["layers"], app().random).whole(1)));
    scatter(level["ballsNum"]);
}

// Onto free places. Colour balls come first: without one no level could be passed.
void Logic_peakChallengeGameTest::scatter(const Value& wanted) {
    // Works on a copy that still holds the balls left from before. New ones are entered here and
    // reach the physics together at the end.
    TableState state = table_->getCurrentMap();
    const pool::Constants& sizes = table_->physics().getConstants();
    // Two checks are needed: the physics does not yet know the balls placed during this call,
    // while state does.
    const auto isFree = [&](int x, int y, int ball) {
        if (!table_->physics().isFree(x, y, ball)) return false;
        for (int other = 0; other < pool::BALLS; ++other) {
            const double dx = x - state.map[static_cast<size_t>(2 * other)],
                         dy = y - state.map[static_cast<size_t>(2 * other + 1)];
            // Compares squares and so needs no root. 4.2 squared radii keep centres about 2.05
            // radii apart, a little more than the 2 at which balls touch. Entries of balls off the
            // table are passed over.
            if (!state.isOff(other) && dx * dx + dy * dy < 4.2 * sizes.BALL_R * sizes.BALL_R) return false;
        }
        return true;
    };
    std::shared_ptr<Logic_gameBall> opener;
    for (const char* kind : {"colour", "red", "black"})
        for (int count = wanted[kind].whole(); count > 0; --count) {
            const auto spare = std::find(kinds_.begin(), kinds_.end(), "");
            // With every number taken, the rest of the wanted balls are dropped.
            if (spare == kinds_.end()) break;
            const int ball = static_cast<int>(spare - kinds_.begin());
            // The limit keeps a crowded table from holding the game up. A ball that finds no place
            // is left out, and its number stays spare for the next one.
            for (int tries = 0; tries < mostTries; ++tries) {
                const Point at =
                    formula::table2physics(static_cast<double>(app().random.whole(fieldLeft, fieldRight)),
                                           static_cast<double>(app().random.whole(-fieldHalf, fieldHalf)));
                // Rounded before the check, so that the place tested is exactly the place stored.
                const int x = static_cast<int>(at.x), y = static_cast<int>(at.y);
                if (!isFree(x, y, ball)) continue;
                *spare = kind;
                state.map[static_cast<size_t>(2 * ball)] = x,
                                                  state.map[static_cast<size_t>(2 * ball + 1)] = y;
                // Puts the ball on the table in state, which makes isFree() keep later ones away
                // from it.
                state.mapFlag &= ~(1u << ball);
                const std::shared_ptr<Logic_gameBall>& sprite = scene_->getBalls()[static_cast<size_t>(ball)];
                sprite->setBall(Config_peakChallenge::getBallData(kind)["skin"].whole());
                // Of several colour balls the last one placed is shown; if none was placed, opener
                // stays null.
                if (*spare == "colour") opener = sprite;
                break;
            }
        }
    table_->syncPool(state);
    // Here a set bit means a ball that lies, the reverse of mapFlag, and the cue ball is masked
    // out. A mapFlag of 0xFFF0 gives 0x000E: balls 1, 2 and 3.
    table_->setObjectBalls(~state.mapFlag & 0xFFFE);
    combo_->nextBallShow(opener);
}

// As the campaign records its strokes.
void Logic_peakChallengeGameTest::record(const pool::Hit& hit) {
    const auto add = [this](const char* type, const Value& args) {
        hitData_.add(Value::of({{"type", type}, {"args", args}}));
    };
    const pool::Position from = table_->physics().getPosition(0);
    // isFreeBall_ still tells how the last shot ended, as hitEnd() sets it. The placing goes in
    // ahead of its stroke and does not advance step_.
    if (isFreeBall_) add("freeball", Value::of({{"x", from.x}, {"y", from.y}}));
    add("hit", Value::of({{"cueID", userInfo().getCurCue()},
                          {"vigor", hit.force},
                          {"rx", hit.ax},
                          {"ry", hit.ay},
                          {"tx", hit.sx},
                          {"ty", hit.sy},
                          {"times", ++step_}}));
    report("peak shots ", hitData_);
}

// Scores one ball while the shot is still running. Its entry in kinds_ is emptied here, so that
// hitEnd() counts only what is left.
void Logic_peakChallengeGameTest::pot(int ball) {
    const std::string kind = kinds_[static_cast<size_t>(ball)];
    const CuePtr cue = net<Net_newCue>().getCueByID(userInfo().getCurCue());
    const auto worth = [&](CueProperty what) { return cue ? cue->totalPropertyCount(what) : 0; };
    const int before = rules_.run;
    rules_.pot(kind, Config_peakChallenge::getBallData(kind)["score"].number(),
               {1.0 * worth(CueProperty::nPlus), 1.0 * worth(CueProperty::gPlus)});
    // The run grows with a red or colour ball only, so black and white play no combo.
    if (rules_.run > before) combo_->cueComboAction(Widget_titleFamous::Counter::shots);
    // level_ is already one ahead: during level 3 it is 4, and the items are those of 3.
    const Value& items = Config_peakChallenge::getLevelData(std::max(1, level_ - 1))["manic"]["items"];
    // The coefficient is the chance of a draw: 0.1 lets one pot in ten through.
    if (app().random.unit() < items[kind + "Coefficient"].number())
        report("peak item ", drawShare(items["itemsManic"], app().random));
    if (kind == "colour") combo_->nextBallShow(nullptr);
    if (ball > 0) kinds_[static_cast<size_t>(ball)].clear();
    show();
}

// Settles the shot in a fixed order: the rules first, then a new level, the display, and the next
// turn. A run that is over gets no new level, because the rules' end() then returns false.
void Logic_peakChallengeGameTest::hitEnd(bool hasCueFallen) {
    isFreeBall_ = hasCueFallen;
    const auto onTable =
        std::count_if(kinds_.begin(), kinds_.end(), [](const std::string& kind) { return !kind.empty(); });
    if (rules_.end(static_cast<int>(onTable))) initLevel();
    show();
    if (rules_.isOver()) {
        report("peak over: ", rules_.total());
        return table_->notCanHitState();
    }
    if (!hasCueFallen) return table_->canHitState();
    // The turn opens only in the callback, once the cue ball is back. A new level has been laid by
    // then.
    table_->bringCueBall([this] {
        table_->canHitState();
        table_->freeBall(0);
    });
}

// Called after each pot and again at the end of a shot, so a potted cue ball costs its lives on
// screen at once, a miss when the balls lie.
void Logic_peakChallengeGameTest::show() {
    total_->setText(std::to_string(static_cast<long>(rules_.total())));
    combo_->setComboAmount(rules_.run, 0);
    // Stores the new number while comparing it with the old: going from 14 to 12 removes two life
    // balls, and a second call removes none.
    if (const int lost = std::exchange(shownLives_, rules_.life) - rules_.life; lost > 0)
        scene_->titleBgWidget->leftBallBg->loseAnyLifeBalls(lost);
}

// Play is left only when the dialog closes with a yes.
void Logic_peakChallengeGameTest::exitGame() {
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(leaveTable));
    on(question->evClose, [](bool confirmed) {
        if (confirmed) leaveFor("peakReady");
    });
}
