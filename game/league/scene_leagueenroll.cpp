/*
 * Builds the hall from two layers of one scene, the list of cups and the panel of eight places. A
 * card reports taps with its cup's number, and the scene passes them on as evRule and evStart
 * without acting on them. startMatch swaps the layers and starts a clock; cancelMatch stops it and
 * swaps back. createLeagueModeList has to come before initIsFirstGetCard, which goes through the
 * cards that it made.
 */
#include "game/league/scene_leagueenroll.h"

#include "engine/view/textkeys.h"
#include "framework/base/timer.h"
#include "game/frame/pictures.h"
#include "game/general/message_dialogs.h"

using gameui::Label;

namespace {
constexpr int seats = 8;
constexpr int firstWithPhoneCards = 3; // of the cups
} // namespace

Action_leagueModeFX::Action_leagueModeFX(gameui::UIBase& father, const Value& record, int mode)
    : GameAction("act_championship_entranceFX", father) {
    gameui::UIBase& cup = symbols()["cont_championship_card_fx"];
    // The picture has to be in place first, because the blend is set on the children that exist by
    // now. With one and one the colours are added to what lies beneath, so black parts leave no
    // trace.
    showPicture(cup, record["textureData"]["icon"]);
    for (const NodePtr& picture : cup.getNode()->children())
        picture->setBlend({BlendFactor::one, BlendFactor::one});
    symbols()["nod_championship_50yuancard_fx"].setVisible(mode >= firstWithPhoneCards);
    repeatAction("act_championship_entranceFX");
}

Widget_leagueSingleMode::Widget_leagueSingleMode(gameui::UIBase& father, int mode, const Value& record)
    : GameWidget("slt_championship_entrance", father), record_(record),
      firstWin_(make<Action_leagueFirstWinFX>(get("cont_championship_entrance_everyWeekFirstFX"))) {
    const Value &look = record["textureData"], &data = record["modeData"];
    showPicture(get("cont_championship_bg"), look["Bg"]);
    showPicture(get("cont_championship_card"), look["icon"]);
    showPicture(get("cont_championship_titleText"), look["title"]);
    showFrame(get("cont_championship_entrance_icon"), look["entrance"]["path"].text(),
              look["entrance"]["sprite"][1].text());
    get<Label>("fnt_championship_entrance_money").setText(format("%'d", {data["admission"][1][2]}));
    get<Label>("txt_championship_entrance_time").setText(data["openTimeDesc"].text());
    make<Action_leagueModeFX>(get("cont_championship_entranceFX"), record, mode);
    // A card starts with the usual reward until initIsFirstGetCard says otherwise.
    setIsFirst(false);
    listen({{"btn_championship_rule_evTapped", [this, mode] { evInfo(mode); }},
            {"btn_championship_entrance_evTapped", [this, mode] { evStart(mode); }}});
}

void Widget_leagueSingleMode::setIsFirst(bool isFirst) {
    get("cont_championship_entrance_everyWeekFirstFX").setVisible(isFirst);
    if (isFirst) firstWin_->showFX();
    // The first text is for the week's first win, the second for later ones.
    get<Label>("txt_championship_entrance_awardShow")
        .setText(record_["modeData"]["rewardDesc"][isFirst ? 1 : 2].text());
}

Widget_leaguePersonIcon::Widget_leaguePersonIcon(gameui::UIBase& father)
    : GameWidget("slt_leaguePrepare_person", father), action_(make<Action_leaguePersonIcon>(symbols())) {
    action_->showLoading();
}

Scene_newLeagueEnroll::Scene_newLeagueEnroll()
    : ReadyScene("scene_championship"), titleAction_(make<Action_general>(generalTitle, symbols())),
      enrollAction_(make<Action_leagueEnroll>(symbols())), matchAction_(make<Action_leagueMatch>(symbols())) {
    // This just reports the wish; the places stay until cancelMatch is called.
    listen({{"btn_leaguePrepareList_exit_evTapped", [this] { evCancel(); }}});
    get<gameui::ListViewPanel2>("lpl_leaguePrepareList").fill(seats, [this](gameui::UIBase& father, int) {
        return personIcons_.emplace_back(make<Widget_leaguePersonIcon>(father));
    });
    get("CSD_championship_new").show();
    enrollAction_->show();
}

void Scene_newLeagueEnroll::createLeagueModeList(const std::vector<Value>& records) {
    // Cards of an earlier list must go, or the positions in modes_ would no longer match the
    // flags.
    modes_.clear();
    get<gameui::ListViewPanel2>("lpl_championship")
        .fill(records, [this](gameui::UIBase& father, const Value& record, int mode) {
            const auto card = make<Widget_leagueSingleMode>(father, mode, record);
            on(card->evInfo, [this](int cup) { evRule(cup); });
            on(card->evStart, [this](int cup) { evStart(cup); });
            return modes_.emplace_back(card);
        });
}

void Scene_newLeagueEnroll::initIsFirstGetCard(const Value& flags) {
    // Cards count from 0 and flags from 1, so card 0 reads flags[1]. A missing flag leaves its
    // card alone, while one that is false turns the bonus off.
    for (size_t i = 0; i < modes_.size(); ++i)
        if (const Value& flag = flags[static_cast<int>(i) + 1]; !flag.isNothing())
            modes_[i]->setIsFirst(flag.truth());
}

void Scene_newLeagueEnroll::startMatch(const Value& record) {
    titleAction_->up();
    enrollAction_->hide();
    matchAction_->up();
    showPicture(get("cont_leaguePrepareList_title"), record["textureData"]["title"]);
    const auto show = [this](int seconds) {
        get<Label>("fnt_leaguePrepareList_fees").setText(getMMSS(seconds));
    };
    // The timer first fires after a second, so zero is shown by hand.
    show(0);
    // The count lives in the callback and starts at 0 with every match. The handle is kept for
    // cancelMatch, without which the clock would run on behind the cups.
    timer_ = own(rtAgent->onTimer(1, [show, seconds = 0]() mutable { show(++seconds); }));
}

void Scene_newLeagueEnroll::cancelMatch() {
    timer_.cancel();
    titleAction_->down();
    matchAction_->down();
    enrollAction_->show();
}

void Scene_newLeagueEnroll::showLeagueDesc(const std::string& text) {
    openDialog<Dialog_rule>(text);
}

void Scene_newLeagueEnroll::setPersonIconState(int seat, bool isTaken) {
    // Seats count from 1: seat 8 is icon 7. A seat outside 1 to 8 makes at() throw; 0 wraps round
    // to a huge index and throws too.
    Widget_leaguePersonIcon& icon = *personIcons_.at(static_cast<size_t>(seat) - 1);
    isTaken ? icon.playerIn() : icon.playerOut();
}
