// What all online matches have in common, from the first question to the server to the last ball: turns, clocks,
// cues, ball rows, the referee's word, a line that breaks.
#pragma once

#include "game/frame/game_object.h"
#include "game/match/online/logic_pooleight.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class Scene_game;

// What differs between modes while they are played.
struct BattleRules {
    std::string praise; // the key under which shots are praised, such as "clubGame"
    // Whom the aim is turned to at the beginning of a turn: nobody, or the lowest ball that may be hit.
    enum class AimHelp {
        own,     // on the own turns; the other player sees it
        either,  // on both players' turns
        grouped, // on the own turns, once there are groups
        none
    } aimHelp = AimHelp::own;
    double turnTime = 35; // seconds
    bool talks = true;
    bool isContest = false; // foul dots, and a badge on whom the computer plays for
};

// The record of a match as the server gives it to whoever has applied. One that no match can be played with has no
// place here: see isBattle.
//
//     battle_ = make<Logic_battleGame>(*scene_, record, rules);
//     on(battle_->poolLogic->evResult, [this](bool isWon) { ended(isWon); });
//     battle_->startBattle();
//
// The mode has put the cards, the ball rows and whatever else it wants into the title bar before.
class Logic_battleGame : public GameObject {
  public:
    Logic_battleGame(Scene_game& scene, const Value& record, BattleRules rules);

    // Both phones say that they are ready; then come the opening and the first turn. A match that runs already is
    // joined where it stands, one that is over tells its result at once.
    void startBattle(std::function<void()> live = nullptr);

    const std::shared_ptr<Logic_poolEight> poolLogic;
    // What the mode shows before the rack comes; it calls back.
    std::function<void(std::function<void()> shown)> banner;
    // The other player, as the record has it.
    const Value& enemy() const { return enemy_; }

    Event<> evAbandoned; // the server gives no match: leave
    // It has told the player why: the match ended with an earlier run of it, and nobody has won or lost.
    bool isCancelled() const { return isCancelled_; }

  private:
    void listen();
    void ask();
    void answered(const Value& error, const Value& reply);
    void opening();
    void begun();
    void turn(int player, bool isOpen, double left);
    void setCueOf(int player);
    void helpAim(int player, bool isOpen);
    void showGroups(pool::Group mine, pool::Group other);
    void showFouls();
    void pot(int ball);
    void rejoined(const Value& reply);

    Scene_game& scene_;
    const Value enemy_;
    const BattleRules rules_;
    std::vector<int> inBagBalls_;
    std::function<void()> live_;
    Handle again_;
    int asked_ = 0;
    bool isCancelled_ = false;
};

// Says that a match doesn't count, if the server's last word on it says so.
void tellIfVoid(const Value& verdict);
// Whether the server's reply begins a match: a table and somebody to play against.
bool isBattle(const Value& record);
// The ring that a player wears, from the player's record.
std::string ringOf(const Value& player);
