/*
 * Lays reward cards out around a widget's middle and brings them in one by one. The end of a
 * card's entrance starts the next, and shown_ counts how far this has come. Showing the rest at
 * once moves the same count to the end, which also stops the chain.
 */
#include "game/general/reward_cards.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/plain_widgets.h"
#include "game/frame/functions.h"
#include "game/frame/pictures.h"
#include "game/general/effects.h"

namespace {
constexpr int roomyRow = 4, fullRow = 8; // cards side by side: as they are, and smaller
constexpr double smallCard = 0.72;
constexpr double cardAtRest = 16; // the entrance's last frame
} // namespace

Action_leagueRewardSlt::Action_leagueRewardSlt(const gameui::Symbols& symbols)
    : GameAction("slt_league_reward", symbols), stars_(symbols["cont_league_ani_fx"]) {}

void Action_leagueRewardSlt::rewardIn(gameui::ClipEnd ended) {
    const auto burst = make<FrameAction>(stars_, "ani_chestBox_open", "star");
    burst->setBlendMode();
    // The callback holds the burst weakly, so it doesn't itself keep it alive, and it does nothing
    // if the burst has already gone.
    burst->playAction("star", [burst = std::weak_ptr(burst)] {
        if (const auto over = burst.lock()) over->remove();
    });
    playAction("act_league_reward_in", std::move(ended));
}

Widget_leagueReward::Widget_leagueReward(gameui::UIBase& father, const Value& record)
    : GameWidget("slt_league_reward", father), act(make<Action_leagueRewardSlt>(symbols())) {
    showPicture(get("cont_league_reward_reward"), record["textureData"]["icon"]);
    get<gameui::Label>("fnt_league_reward_num")
        .setText(format("x%'d", {record["serverData"]["num"].number(1)}));
}

// From the fifth card on they shrink to 0.72, and after eight a new row begins. Nine cards give (9
// + 7) / 8 = 2 rows, and a shift by half a scaled card's height. Records count from 1, cards_ from
// 0.
RewardCards::RewardCards(gameui::UIBase& father, const Value& records) : GameObject(father.getRtAgent()) {
    const int count = records.size(), rows = (count + fullRow - 1) / fullRow;
    const auto place = publicFuncs::itemPosFactory(count, fullRow);
    for (int i = 1; i <= count; ++i) {
        const auto card = make<Widget_leagueReward>(father, records[i]);
        const double scale = count > roomyRow ? smallCard : 1;
        const Size size = card->getSize();
        const Point at = place(i, size.width * scale, size.height * scale);
        card->setScale(scale);
        card->setPosition(at.x, at.y - (rows - 1) * size.height * scale / 2);
        card->hide();
        cards_.push_back(card);
    }
}

// A card that has been shown, or a number past the last, ends the chain here; an empty list does
// so at once. Starting later than 0 leaves the cards before it hidden, for showAll goes on from
// shown_, too.
void RewardCards::enter(size_t first) {
    if (first < shown_ || first >= cards_.size()) return;
    shown_ = first + 1;
    cards_[first]->show();
    cards_[first]->act->rewardIn(bound([this, first] { enter(first + 1); }));
}

// The card that is just entering finishes its clip. With five cards and the second on its way,
// shown_ goes from 2 to 5, and the enter(2) that follows returns.
void RewardCards::showAll() {
    for (; shown_ < cards_.size(); ++shown_) {
        cards_[shown_]->show();
        cards_[shown_]->act->setCurrentFrame(cardAtRest);
    }
}
