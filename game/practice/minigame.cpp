/*
 * Holds what ends a small game and the table that makes one from its id. A game can turn its
 * remaining time into stars with starsOfTime(), which stops the clock, and hands its result to
 * report().
 */
#include "game/practice/minigame.h"

#include "game/practice/widget_minigamechalk.h"
#include "game/practice/widget_minigamecueequip.h"
#include "game/practice/widget_minigamedragball.h"
#include "game/practice/widget_minigamehand.h"
#include "game/practice/widget_minigamepiercingeye.h"

#include <algorithm>

namespace practice {
namespace {
// Gives the differing constructors one signature, so that the table can hold plain function
// pointers.
template <class Game>
std::shared_ptr<Minigame> newGame(gameui::UIBase& father, const Value& record, Logic_gameCountDown& clock) {
    return std::make_shared<Game>(father, record, clock);
}

struct Row {
    const char* id;
    std::shared_ptr<Minigame> (*make)(gameui::UIBase&, const Value&, Logic_gameCountDown&);
};
// The first is played in place of one that this build doesn't know yet: it needs no record.
constexpr Row games[] = {
    {"11804000", newGame<Widget_minigameChalk>},    {"11802000", newGame<Widget_minigameHand>},
    {"11803000", newGame<Widget_minigameDragBall>}, {"11805000", newGame<Widget_minigamePiercingEye>},
    {"11806000", newGame<Widget_minigameCueEquip>},
};
} // namespace

void Minigame::report(int stars) {
    // The flag is set before the event goes out, so a second report is dropped even if a listener
    // causes it. Stars are brought into range: 0 becomes 1, and 5 becomes 3.
    if (!std::exchange(isOver_, true)) evResult(std::clamp(stars, 1, 3));
}

int Minigame::starsOfTime(double three, double two) {
    // Read before the clock is cancelled. With limits 6 and 3, exactly 6 seconds left give three
    // stars, 3.5 give two, and exactly 3 give one.
    const double left = clock_.getLostTime();
    clock_.cancel();
    return left >= three ? 3 : left > two ? 2 : 1;
}

std::shared_ptr<Minigame> newMinigame(const std::string& gameId, gameui::UIBase& father, const Value& record,
                                      Logic_gameCountDown& clock) {
    const auto row =
        std::find_if(std::begin(games), std::end(games), [&](const Row& one) { return one.id == gameId; });
    return (row == std::end(games) ? games[0] : *row).make(father, record, clock);
}
} // namespace practice
