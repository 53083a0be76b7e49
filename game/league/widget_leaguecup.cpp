/*
 * Shows how the league has ended for the player, with the cup and whatever it brought.
 * showLeagueReward sets the texts, then takes one of two ways: a loser sees the darkened cup and
 * the reward at once, while a champion's reward waits until the cup has moved. The steps are
 * chained by callbacks at the end of each action, so a callback that isn't passed on would stop
 * the rest.
 */
#include "game/league/widget_leaguecup.h"

#include "engine/view/textkeys.h"
#include "game/frame/pictures.h"
#include "game/general/reward_cards.h"
#include "game/session/config_reward.h"
#include "game/session/user_info.h"

// The cup stands in the dark.
void Action_leagueLose::actionShow(const Value& cup) {
    gameui::UIBase& place = symbols()["cont_leagues_lostcup"];
    showPicture(place, cup);
    place.getNode()->setMaskColor(0.34, 0.46, 0.62);
    // Appears once, then loops the resting action for as long as the screen is there.
    playAction("act_leagues_end_lose_appear", [this] { repeatAction("act_leagues_end_lose_stay"); });
}

void Action_leagueWinnerCup::cupShow(const Value& cup, std::function<void()> moved) {
    showPicture(symbols()["cont_leagues_winnercup"], cup);
    // The callback is handed on to cupMove, not called when the cup has merely appeared.
    playAction("act_leagues_winnercup_appear", [this, moved = std::move(moved)] { cupMove(moved); });
}

void Action_leagueReward::showWinOrLoseTips(bool isChampion) {
    symbols()[isChampion ? "txt_leagues_end_reward_win" : "txt_leagues_end_reward_lose"].show();
}

void Action_leagueReward::sayHousePlayed(bool isChampion) {
    // Picks the same label as showWinOrLoseTips, which makes it visible, and replaces its text.
    symbols()
        .get<gameui::Label>(isChampion ? "txt_leagues_end_reward_win" : "txt_leagues_end_reward_lose")
        .setText("${LEAGUE_REWARD_NONE}");
    symbols().get<gameui::Label>("txt_leagues_end_reward_desc").setText("${LEAGUE_REWARD_HOUSE}");
}

void Action_leagueReward::appear(std::function<void()> appeared) {
    playAction("act_leaguesReward_appear",
               [this, appeared = std::move(appeared)] { showRewardFX(appeared); });
}

void Action_leagueReward::showReward(const Value& records) {
    appear([this, records] {
        // The cards are made when the reward's appearance is over, and cards_ keeps them alive
        // after this callback has returned. The records are captured by value, as the caller is
        // gone by then.
        cards_ = make<RewardCards>(symbols()["cont_leagues_end_reward_single"], records);
        cards_->enter();
    });
}

void Action_leagueReward::showRewardTips() {
    symbols()["txt_leagues_end_reward_desc"].show();
    // There are no cards to follow, so no callback is given.
    appear(nullptr);
}

Widget_leagueCup::Widget_leagueCup(gameui::UIBase& father)
    : GameWidget("unit_leagueCup", father),
      reward_(make<Action_leagueReward>(get("cont_league_act_winFont"))),
      winner_(make<Action_leagueWinner>(get("cont_league_act_cueLevelupFX"))),
      lose_(make<Action_leagueLose>(get("cont_league_act_cueLevelupFX"))),
      cup_(make<Action_leagueWinnerCup>(get("cont_league_act_winFont"))) {
    listen({{"btn_leagueCup_continue_evTapped", [this] { evResult(); }}});
}

void Widget_leagueCup::showLeagueReward(bool isChampion, const std::string& round, const Value& reward,
                                        const Value& cup) {
    const Value records = Config_reward::getRewardList(reward["reward"]);
    const bool wasAway = reward["wasAway"].truth();
    const FormatArg player = userInfo().getNickname();
    get("area_leagueCup").show();
    reward_->showWinOrLoseTips(isChampion);
    if (wasAway) reward_->sayHousePlayed(isChampion);
    get<gameui::Label>("txt_leagueCup")
        .setText(isChampion ? format("${LEAGUE_WON}", {player})
                            : format("${LEAGUE_LOST}", {player, FormatArg::own(round)}));
    // A loser with rewards gets the cards. Without any, the explanation comes up if the player was
    // away, and otherwise nothing more is shown.
    if (!isChampion) {
        lose_->actionShow(cup);
        if (records.size() > 0)
            reward_->showReward(records);
        else if (wasAway)
            reward_->showRewardTips();
        return;
    }
    winner_->actionShow();
    cup_->cupShow(cup, [this, records] {
        // Unlike a loser, a champion without rewards gets the explanation whether away or not.
        records.size() > 0 ? reward_->showReward(records) : reward_->showRewardTips();
    });
}
