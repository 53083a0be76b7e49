/*
 * Builds the practice scene from two parts that work on the scene's symbols: the list of day
 * cards, and the coach with the stars. Scene_signIn hides the cards while a game runs, and lets
 * the game go before they return. Animations are chained by callbacks, the last of which tells the
 * caller. createList() has to run before showMiniGameAction(), which relies on cards_ and today_.
 */
#include "game/practice/scene_signin.h"

#include "engine/core/app.h"
#include "framework/gameui/trailer.h"
#include "game/practice/widget_signin.h"
#include "game/frame/action.h"
#include "game/general/config_guide.h"
#include "game/match/table/logic_gametable.h"
#include "game/match/titles/widget_titlemaster.h"

namespace practice {
namespace {
constexpr const char* skin = "10601002"; // of the table
constexpr double moveTime = 0.5, appearTime = 0.2;
// Counted from 0, so the fourth of seven.
constexpr size_t middle = 3; // of the cards
constexpr int bestStars = 3;
} // namespace

// One star of the result. It rests on its dark frame until shine() or lose() plays a clip, whose
// end calls `over`.
class Action_signInStar : public GameAction {
  public:
    explicit Action_signInStar(gameui::UIBase& father) : GameAction("act_guideStarFX", father) {
        setCurrentFrame(dark);
    }
    Size getSize() const { return symbols()["item_space"].getSize(); }

    void shine(std::function<void()> over) { playAction("act_gudieStarFX_shine", std::move(over)); }
    void lose(std::function<void()> over) { playAction("act_guideStarFX_lose", std::move(over)); }

  private:
    static constexpr double dark = 40;
};

Part_signInList::Part_signInList(const Agent& agent, const gameui::Symbols& symbols)
    : GameObject(agent), symbols_(symbols) {}

void Part_signInList::createList(const Value& state, int today) {
    // The list is filled a second time once the prizes are won; if the old cards stayed, today_
    // would point at one of them.
    cards_.clear();
    symbols_.get<gameui::ListViewPanel2>("lpl_signIn")
        .fill(state["rewardInfo"], [&](gameui::UIBase& in, const Value& prizes, int day) {
            // The card goes to the panel and is kept in cards_ too, so cards_[0] is day 1.
            return cards_.emplace_back(make<Widget_signIn>(in, day, prizes, state["gameList"][day]));
        });
    // Day 1 is index 0. A day of 0 would wrap round to a huge index, which the next check turns
    // away.
    today_ = static_cast<size_t>(today) - 1;
    if (today_ < cards_.size()) cards_[today_]->setCurSignIn();
}

// Locks the cards and fades out the others for half a second, then moves today's to the middle for
// another half, then opens it. There must be at least four cards, and today's among them, as
// neither index is checked here.
void Part_signInList::showMiniGameAction(std::function<void()> shown) {
    for (size_t i = 0; i < cards_.size(); ++i) {
        cards_[i]->clearAllRewardTips();
        cards_[i]->lockUI();
        if (i != today_) trailer::uiNodeFadeOut(rtAgent, cards_[i]->rootNode(), moveTime);
    }
    Widget_signIn& card = *cards_[today_];
    const Point to = cards_[middle]->getPosition();
    // The callbacks hold the card by reference, so the list mustn't be filled again before it has
    // opened.
    rtAgent->after(moveTime, [this, &card, to, shown = std::move(shown)] {
        trailer::uiNodeMoveTo(rtAgent, card.rootNode(), moveTime, to.x, to.y,
                              [&card, shown] { card.signInOpen(shown); });
    });
}

void Part_signInList::show() {
    symbols_["CSD_signIn"].show();
}

void Part_signInList::hide() {
    symbols_["CSD_signIn"].hide();
}

Part_signInTitle::Part_signInTitle(const Agent& agent, const gameui::Symbols& symbols)
    : GameObject(agent), master_(make<Widget_titleMaster>(symbols["cont_miniGame_title_nameBar"])) {
    master_->isShowMasterHit(true); // he has none to show here
    master_->speakAside();
    symbols.get<gameui::ListViewPanel2>("lpl_miniGame_title_star")
        .fill(bestStars,
              [this](gameui::UIBase& in, int) { return stars_.emplace_back(make<Action_signInStar>(in)); });
}

void Part_signInTitle::masterTalk2(const std::string& guideId, std::function<void()> over) {
    // The words and their sound come from the same record, so what is read and what is heard
    // belong together.
    const Value& words = Config_guide::getGuideData(guideId)["basicData"];
    master_->talkShow(words["tips"], voice_.playMusicOnce(words["sound"].text()), std::move(over));
}

void Part_signInTitle::resultStar(int stars, std::function<void()> shown) {
    nextStar(0, stars, std::move(shown));
}

// Goes through the stars one by one, each started by the end of the one before. With 2 stars of 3,
// indexes 0 and 1 shine and 2 is lost; index 3 is the end and calls `shown`.
void Part_signInTitle::nextStar(size_t star, int stars, std::function<void()> shown) {
    if (star == stars_.size()) return shown();
    const auto next = [this, star, stars, shown] { nextStar(star + 1, stars, shown); };
    static_cast<int>(star) < stars ? stars_[star]->shine(next) : stars_[star]->lose(next);
}

Scene_signIn::Scene_signIn()
    : GameScene("scene_miniGame"), listPart(make<Part_signInList>(rtAgent, symbols())),
      titlePart(make<Part_signInTitle>(rtAgent, symbols())),
      clock_(make<Logic_gameCountDown>(symbols(), "cont_signIn_titleButton_timebar_")) {
    make<Logic_gameTable>(rtAgent, symbols())->setTableByID(skin);
}

void Scene_signIn::minigameCreate(const Value& game, std::function<void(int stars)> played) {
    listPart->hide();
    game_ = newMinigame(game["gameId"].text(), get("cont_miniGame_hand"), game["info"], *clock_);
    // Connected before the game appears, so that no result can be missed.
    on(game_->evResult, std::move(played));
    trailer::uiNodeAppearIn(game_->rtAgent, game_->rootNode(), appearTime, 0.9, 0.9);
}

void Scene_signIn::showCards() {
    // The cards can also be shown when no game has been made.
    if (game_) letGo(game_);
    listPart->show();
}
} // namespace practice
