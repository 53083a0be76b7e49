/*
 * Plays a stage that is decided by a single stroke: when the balls rest, the record goes to the
 * server for its verdict. The table comes from a map record that the server's start reply names.
 * After a win the panel with the lives follows directly; after a loss questions come first, and
 * the lives won there are added before the same panel is shown. The start reply is kept so that a
 * replay can begin from it.
 */
#include "game/famous/logic_famousgame.h"
#include "game/famous/puzzle_result.h"
#include "game/match/results/change_tips.h"
#include "game/match/results/logic_gameresult.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/scene_game.h"
#include "game/match/titles/title_ballrow.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/session/net_famousnewzel.h"
#include "game/session/user_info.h"

#include <algorithm>

namespace {
constexpr const char* puzzleSkin = "10601002";
constexpr int puzzlesBall = 3; // the number of the result's ball

class Widget_titleFamousSpecialTarget : public GameWidget {
  public:
    explicit Widget_titleFamousSpecialTarget(gameui::UIBase& father)
        : GameWidget("unit_famousSpecialTarget", father) {}
};
} // namespace

void Logic_famousGameSpecial::start(const Args& args) {
    // A replay hands this back as args[2], so the same map is built without another request from
    // here.
    data_ = args[2];
    const std::string mapId = data_["mapData"]["mapId"].text("");
    // An id of another family gives an empty value; its map is no table, and build() turns the
    // stage away.
    const Value& map = records::familyOf(mapId) == MapRecord::family ? records::byID(mapId) : Value();
    const std::optional<TableState> table =
        map["map"].isTable() ? std::optional(TableState::ofRecord(map["map"])) : std::nullopt;
    // The return also protects the typed lookup of the map record further down, which needs a
    // valid id.
    if (!build(args[1].text(""), table, puzzleSkin, "", {{}, {}, {"start"}})) return;
    table_->createObjectBall(map["potStack"]);
    table_->updateAimView();
    Widget_titleBg& titles = *scene_->titleBgWidget;
    make<Widget_titleFamousSpecialTarget>(scene_->symbols()["cont_titleBg_unit_famousSpecialTarget"]);
    titles.setLeftBtn("club", false);
    titles.addRightBallHoles();
    titles.rightBallBg->initRadTBalls(::record<MapRecord>(mapId).target);
    // The shot's number is fixed, since the first stroke ends the stage.
    on(table_->evHitBegin, [this](const pool::Hit& hit) { recordStroke("hit", hit, 1); });
    on(table_->evHitEnd, [this](bool, bool) { finish(); });
    on(scene_->evRight, [this] { leave(); });
    open();
}

void Logic_famousGameSpecial::opened() {
    boss_->setType("start");
    boss_->isCanUp();
}

// What stands is the server's count.
void Logic_famousGameSpecial::settled(const Value& reply, int lives) {
    const bool isWon = reply["result"].text("") == "win";
    // If the reply has no count, the lives that finish() read before sending stand in. The clamp
    // keeps the row within 0 and maxLife.
    const int now = std::clamp(reply["life"].whole(lives), 0, Net_famousNewZel::maxLife);
    scene_->isAllIntervalEnd(bound([this, isWon, lives, now] {
        scene_->changeTipsLogic->show({MatchSystem::famous, sceneNumber(), isWon},
                                      bound([this, isWon, lives, now] { showResult(isWon, lives, now); }));
    }));
}

void Logic_famousGameSpecial::showResult(bool isWon, int before, int now) {
    Logic_gameResult& result = *scene_->resultLogic;
    result.hideTotalScore();
    result.startBallResult(isWon, puzzlesBall);
    quiet_.reset();
    if (isWon) return showLives({true, before, now});
    // No button gets an icon while the questions run; showLives() sets them afterwards.
    result.setBtnIcon(nullptr, nullptr, nullptr);
    askQuestions(before, now);
}

void Logic_famousGameSpecial::askQuestions(int before, int now) {
    quiz_ = make<Widget_famousResultSpecialLose>(scene_->resultLogic->panel(), stageId_);
    // The first slot is left empty because start() does not read it.
    on(quiz_->evReplay, [this] { leaveFor("famousGameSpecial", {Value(), stageId_, data_}); });
    on(quiz_->evAnswerEnd, [this, before, now](int won) {
        // The member is emptied before the widget is removed, while the value that exchange
        // returns keeps the widget alive during the call.
        std::exchange(quiz_, nullptr)->remove();
        // The sum is capped: one life below maxLife and three won still show maxLife, while the
        // number won is passed on as it is.
        showLives({false, before, std::min(now + won, Net_famousNewZel::maxLife), won});
    });
    // A VIP is given a choice first, where evReplay can come from; others go straight to the
    // questions.
    userInfo().getVipState() ? quiz_->showVipChoice() : quiz_->startAnswer();
}

void Logic_famousGameSpecial::showLives(const PuzzleOutcome& outcome) {
    scene_->resultLogic->setBtnIcon("exit", nullptr, "continue");
    make<Widget_famousResultSpecialWin>(scene_->resultLogic->panel(), outcome);
}
