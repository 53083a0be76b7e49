/*
 * Fills the title bar with the cards of both players and lets a tap on the face or the ring open
 * the matching dialog. keepSeat lays out the other side from a bare card, and seatEnemy builds on
 * it for a real opponent, adding ping, ring and taps.
 */
#include "game/match/online/seats.h"

#include "game/frame/by_key.h"
#include "game/match/online/logic_battlegame.h"
#include "game/match/scene_game.h"
#include "game/match/table/widget_gearbar.h"
#include "game/match/table/widget_powerbar.h"
#include "game/match/titles/title_card.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/session/user_info.h"

void seatPlayer(Scene_game& scene) {
    const Value player = userInfo().getBaseInfo();
    Widget_titleBg& titles = *scene.titleBgWidget;
    titles.addPlayerInfo();
    titles.playerInfo->setInfo(player);
    titles.playerInfo->setRingByID(ringOf(player));
    // The ring lies over the face.
    for (Event<>* tapped : {&titles.playerInfo->evInfo, &titles.playerInfo->evRingTalk})
        scene.on(*tapped, [] { openDialog("Dialog_playerInfo"); });
    scene.powerBarWidget->setVipShow(userInfo().getVipState());
    scene.gearBarWidget->setVipShow(userInfo().getVipState());
}

void keepSeat(Scene_game& scene, const Value& card) {
    Widget_titleBg& titles = *scene.titleBgWidget;
    titles.addEnemyInfo();
    titles.addLeftBallHoles();
    titles.addRightBallHoles();
    titles.setLeftBtn("club", false);
    titles.enemyInfo->setInfo(card);
}

void seatEnemy(Scene_game& scene, const Value& enemy) {
    // Goes first, because it adds the enemyInfo card that the lines below work on.
    keepSeat(scene, enemy);
    scene.titleBgWidget->addPingInfo();
    const auto& card = scene.titleBgWidget->enemyInfo;
    // The tap handlers capture enemy by value, as a tap may come long after the caller's reference
    // has ended.
    card->setRingByID(ringOf(enemy));
    for (Event<>* tapped : {&card->evInfo, &card->evRingTalk})
        scene.on(*tapped, [enemy] { openDialog("Dialog_enemyInfo", {enemy}); });
}
