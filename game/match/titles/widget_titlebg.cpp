/*
 * Builds the parts of the title bar on demand, each in its named place among the symbols, and
 * keeps them in public pointers that are empty until then. Callers must add a part before they use
 * it.
 */
#include "game/match/titles/widget_titlebg.h"

#include "framework/gameui/built.h"
#include "framework/gameui/button.h"
#include "game/match/titles/title_ballrow.h"
#include "game/match/titles/title_card.h"
#include "game/match/titles/title_signs.h"

void Widget_titleBg::addPlayerInfo() {
    playerInfo = make<Widget_titlePlayer>(symbols_["cont_titleBg_unit_titlePlayer"]);
}

void Widget_titleBg::addEnemyInfo() {
    enemyInfo = make<Widget_titleEnemy>(symbols_["cont_titleBg_unit_titleEnemy"]);
}

void Widget_titleBg::addLeftBallHoles(int holes) {
    // Just the row is kept here, not the widget around it; the holes are made at once, so it can
    // be filled right away.
    leftBallBg = make<Widget_titleBallBg>(symbols_["cont_titleBg_unit_titleBallBg_l"])->row;
    leftBallBg->initTargetHoles(holes);
}

void Widget_titleBg::addRightBallHoles(int holes) {
    rightBallBg = make<Widget_titleBallBg>(symbols_["cont_titleBg_unit_titleBallBg_r"])->row;
    rightBallBg->initTargetHoles(holes);
}

void Widget_titleBg::addFoulCountInfo(int most) {
    playerFoul = make<Widget_titleFoul>(symbols_["cont_titleBg_unit_titlefoul_l"], most);
    // Reversed, so that the two sides mirror each other.
    enemyFoul = make<Widget_titleFoul>(symbols_["cont_titleBg_unit_titlefoul_r"], most, true);
}

void Widget_titleBg::addPingInfo() {
    pingInfo = make<Widget_gamePing>(symbols_["cont_general_signal"]);
}

void Widget_titleBg::setLeftBtn(const std::string& name, bool isEnabled) {
    // All three are visited, so the one shown before disappears. A name that isn't among them
    // hides them all.
    for (const char* one : {"club", "master", "league"}) {
        gameui::Button& button = symbols_.get<gameui::Button>(std::string("btn_titleBg_") + one);
        button.setVisible(name == one);
        button.setEnabled(isEnabled);
    }
}
