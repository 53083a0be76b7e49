/*
 * Shows the two sheets that can end a puzzle. The first runs a round of two questions:
 * startAnswer() leads to ask(), which fills the sheet and starts a countdown; a tap or the end of
 * the time goes to answer(), and send() learns from the server what that brought. Then the round
 * returns to ask() or ends with evAnswerEnd. The question's number and the lives won aren't set
 * back, so a widget serves for one round. The second sheet is filled once, from the outcome it is
 * given.
 */
#include "game/famous/puzzle_result.h"

#include "engine/view/presentations.h"
#include "engine/view/textkeys.h"
#include "framework/gameui/button.h"
#include "framework/motion/transition.h"
#include "game/famous/knowledge.h"
#include "game/frame/pictures.h"
#include "game/general/message_dialogs.h"
#include "game/general/vip_btn.h"
#include "game/match/titles/title_ballrow.h"
#include "game/rules/stages.h"
#include "game/session/net_famousnewzel.h"

#include <cmath>

using gameui::Label;

namespace {
// readAnswer keeps the marks in sight before the next question or the end.
constexpr double questionTime = 10, readAnswer = 1; // seconds
constexpr int quizQuestions = 2;
constexpr const char* quizUnsent = "301043";

std::string quizPart(const char* name, int number) {
    return std::string(name) + std::to_string(number);
}
} // namespace

Widget_famousResultSpecialLose::Widget_famousResultSpecialLose(gameui::UIBase& father,
                                                               const std::string& stageId)
    : GameWidget("unit_resultFamousSpecialLose", father), stageId_(stageId),
      wheel_(newReadingWheel(get("cont_resultFamousSpecialLose_timebar"))) {
    listen({{"btn_resultFamousSpecialLose_1_evTapped", [this] { answer(1); }},
            {"btn_resultFamousSpecialLose_2_evTapped", [this] { answer(2); }},
            {"btn_resultFamousSpecialLose_refresh_1_evTapped", [this] { startAnswer(); }},
            {"btn_resultFamousSpecialLose_refresh_2_evTapped", [this] { evReplay(); }}});
}

void Widget_famousResultSpecialLose::showVipChoice() {
    get("nod_resultFamousSpecialLose_question").hide();
    get("nod_resultFamousSpecialLose_refresh").show();
    make<Action_vipBtn>(get("cont_resultFamousSpecialLose_refresh_vipAct"))->vipRoll();
}

void Widget_famousResultSpecialLose::startAnswer() {
    get("nod_resultFamousSpecialLose_question").show();
    get("nod_resultFamousSpecialLose_refresh").hide();
    ask();
}

// The first question is about the tip that was shown before the stage.
void Widget_famousResultSpecialLose::ask() {
    // Counted before use: the first call makes it 1 and takes the stage's own tip, the second
    // makes it 2 and draws one at random. send() compares the same number with quizQuestions.
    ++question_;
    const Value& tip = question_ == 1 ? Config_knowledge::getCurData() : Config_knowledge::getOneRdmData();
    const Value& question = tip["questionData"];
    // More than the try has cost never comes back.
    if (won_ >= record<StageRecord>(stageId_).reduceLife)
        get<Label>("txt_resultFamousSpecialLose_line_2").setText("${STAGE_QUESTION_LAST}");
    id_ = tip["basicData"]["id"];
    correct_ = question["correct"].whole();
    for (int i = 1; i <= 2; ++i) {
        get(quizPart("s9_resultFamousSpecialLose_line_", i)).setVisible(i == question_);
        get(quizPart("img_resultFamousSpecialLose_yes_", i)).hide();
        get(quizPart("img_resultFamousSpecialLose_no_", i)).hide();
        get<Label>(quizPart("txt_resultFamousSpecialLose_choose_", i)).setText(question["answers"][i].text());
        get<gameui::Button>(quizPart("btn_resultFamousSpecialLose_", i)).setEnabled(true);
    }
    showPicture(get("cont_resultFamousSpecialLose_img"), tip["textureData"]["icon"]);
    get<Label>("txt_resultFamousSpecialLose_question").setText(question["question"].text());
    // Stopped before a new one starts, or two countdowns could move the same wheel and both could
    // answer.
    count_.cancel();
    count_ = transition::timePeriod(
        rtAgent, questionTime,
        [this](double part) {
            // Rounded up, so a second that has begun still counts: at part 0.25 there are 7.5 left
            // and it shows 8.
            wheel_->setValue(part);
            get<Label>("fnt_resultFamousSpecialLose_time")
                .setText(static_cast<int64_t>(std::ceil(questionTime * (1 - part))));
        },
        [this] { answer(correct_ == 1 ? 2 : 1); }); // who doesn't answer is wrong
}

void Widget_famousResultSpecialLose::answer(int which) {
    // Without this the countdown would send a second answer after a tap.
    count_.cancel();
    // The marks follow correct_, not the tap: with correct_ 2, the first answer gets the no and
    // the second the yes, whatever was chosen. Both buttons stay disabled until ask() enables them
    // again.
    for (int i = 1; i <= 2; ++i) {
        get<gameui::Button>(quizPart("btn_resultFamousSpecialLose_", i)).setEnabled(false);
        get(quizPart(i == correct_ ? "img_resultFamousSpecialLose_yes_" : "img_resultFamousSpecialLose_no_",
                     i))
            .show();
    }
    send(id_, which);
}

// An answer that didn't arrive can be sent again; who doesn't want to goes on without it.
void Widget_famousResultSpecialLose::send(const Value& question, int which) {
    const auto goOn = [this] {
        rtAgent->after(readAnswer, [this] { question_ == quizQuestions ? evAnswerEnd(won_) : ask(); });
    };
    net<Net_famousNewZel>().answerQuestion(
        stageId_, question, which,
        bound([this, question, which, goOn](const Value& error, const Value& data) {
            if (!error.truth()) {
                // The lives come from the server's reply; correct_ serves the marks and the answer
                // for who let the time run out.
                won_ += data["life"].whole();
                return goOn();
            }
            const auto again = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(quizUnsent));
            // Sending again repeats the same question and answer, and question_ stays as it is
            // until goOn().
            on(again->evClose,
               [this, question, which, goOn](bool isWanted) { isWanted ? send(question, which) : goOn(); });
        }));
}

Widget_famousResultSpecialWin::Widget_famousResultSpecialWin(gameui::UIBase& father,
                                                             const PuzzleOutcome& outcome)
    : GameWidget("unit_resultFamousSpecialWin", father) {
    // Below zero when lives were lost: 3 before and 2 now give -1.
    const int won = outcome.now - outcome.before;
    const auto row = make<Widget_titleBallBg>(get("cont_resultFamousSpecialWin"))->row;
    row->initTargetHoles(7);
    row->initLifeBalls(outcome.before);
    row->addLifeBalls(won);
    Label& gained = get<Label>("txt_resultFamousSpecialWin_1");
    gained.setText(format(gained.getText(), {won}));
    // The first case needs all three: not won, nothing gained, and nothing from the questions. So
    // a lost puzzle whose questions brought a life back goes on to the other two, where a player
    // who started with maxLife gets a line of his own.
    const char* line = !outcome.isWon && won <= 0 && outcome.answers == 0 ? "txt_resultFamousSpecialWin_wrong"
                       : outcome.before == Net_famousNewZel::maxLife      ? "txt_resultFamousSpecialWin_3"
                                                                          : "txt_resultFamousSpecialWin_1";
    get(line).show();
}
