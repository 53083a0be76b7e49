/*
 * Lets the player pick two of four hands, then marks all four as right or wrong and reports the
 * stars. Each tap goes through one method that counts the picks and the right ones among them.
 */
#include "game/practice/widget_minigamehand.h"

#include "game/practice/config_signin.h"
#include "game/frame/pictures.h"

namespace practice {
namespace {
constexpr int hands = 4, choices = 2;
constexpr double lit = 1.5;

std::string ofHand(const char* name, int hand) {
    return name + std::to_string(hand);
}
} // namespace

Widget_minigameHand::Widget_minigameHand(gameui::UIBase& father, const Value& game,
                                         Logic_gameCountDown& clock)
    : Minigame("unit_miniGame_hand", father, clock), level_(Config_signIn::getRandomLevelData(game)) {
    get("spi_tips_minigame_hand").show();
    const Value& pictures = level_["textureData"]["hand"];
    for (int hand = 1; hand <= hands; ++hand) {
        showFrame(get(ofHand("cont_miniGame_hand_", hand)), pictures["path"].text(),
                  pictures["sprite"][hand].text());
        listen({{ofHand("btn_miniGame_hand_", hand) + "_evTapped", [this, hand] { choose(hand); }}});
    }
}

void Widget_minigameHand::choose(int hand) {
    // Hands that were not picked keep their buttons enabled, so later taps still arrive and are
    // dropped here.
    if (chosen_ == choices) return;
    // The same hand must not fill both choices.
    get<gameui::Button>(ofHand("btn_miniGame_hand_", hand)).setEnabled(false);
    get(ofHand("cont_miniGame_hand_", hand)).getNode()->setBrightness(lit);
    // Adds 1 or 0, and must come before the second pick shows the result.
    correct_ += level_["modeData"]["isCorrect"][hand].truth();
    if (++chosen_ == choices) showAll();
}

void Widget_minigameHand::showAll() {
    sayJudged();
    for (int hand = 1; hand <= hands; ++hand) {
        const char* const mark = level_["modeData"]["isCorrect"][hand].truth() ? "_right" : "_wrong";
        get(ofHand("spi_miniGame_hand_", hand) + mark).show();
    }
    const Value& stars = level_["modeData"]["stars"];
    // A quadratic in the number of right picks: if the three values were 0, 1 and 1, then 0, 1 or
    // 2 right would give 1, 2 or 3 stars.
    report(stars[1].whole() * correct_ * correct_ + stars[2].whole() * correct_ + stars[3].whole());
}
} // namespace practice
