/*
 * Fills the title bar with those who play: seatPlayer() for the user, from the session's data, and
 * seatEnemy() for an opponent whose data the caller brings. The ball rows and the ping come with
 * the opponent, so a mode that seats only the player gets neither from here.
 */
#include "game/match/seats.h"

#include "game/frame/by_key.h"
#include "game/match/logic_battlegame.h"
#include "game/match/scene_game.h"
#include "game/match/title_card.h"
#include "game/match/widget_gearbar.h"
#include "game/match/widget_powerbar.h"
#include "game/match/widget_titlebg.h"
#include "game/session/user_info.h"

void seatPlayer(Scene_game& scene) {
    const Value player = userInfo().getBaseInfo();
    Widget_titleBg& titles = *scene.titleBgWidget;
    // Comes first, since playerInfo is used right after it.
    titles.addPlayerInfo();
    titles.playerInfo->setInfo(player);
    titles.playerInfo->setRingByID(ringOf(player));
    scene.on(titles.playerInfo->evInfo, [] { openDialog("Dialog_playerInfo"); });
    scene.powerBarWidget->setVipShow(userInfo().getVipState());
    scene.gearBarWidget->setVipShow(userInfo().getVipState());
}

void seatEnemy(Scene_game& scene, const Value& enemy) {
    Widget_titleBg& titles = *scene.titleBgWidget;
    titles.addEnemyInfo();
    titles.addLeftBallHoles();
    titles.addRightBallHoles();
    titles.addPingInfo();
    titles.setLeftBtn("club", false);
    titles.enemyInfo->setInfo(enemy);
    titles.enemyInfo->setRingByID(ringOf(enemy));
    // The handler keeps `enemy` itself, not the reference, because a tap can come long after this
    // call has returned.
    scene.on(titles.enemyInfo->evInfo, [enemy] { openDialog("Dialog_enemyInfo", {enemy}); });
}
