/*
 * Wires what these screens share: the title bar's way back, the friends button and, where a panel
 * is named, the start panel with its ranks.
 */
#include "game/player/ready_scene.h"

#include "game/frame/by_key.h"
#include "game/player/widget_chatfriendbtn.h"

ReadyScene::ReadyScene(const std::string& key, const char* startPanel)
    : GameScene(key), titleLogic(make<Logic_generalTitle>(symbols())),
      startWidget(startPanel ? make<Widget_readyStart>(get(startPanel)) : nullptr) {
    titleLogic->setLeftBtnType("back");
    on(titleLogic->evBack, [] { leaveFor("main"); });
    make<Widget_chatFriendBtn>(symbols()["cont_titleGeneral_friendbtn"]);
    // Without `startPanel` this is null.
    if (!startWidget) return;
    startWidget->setIsHaveOLNum(false);
    on(startWidget->evRank, [] { openDialog("Dialog_rank"); });
}
