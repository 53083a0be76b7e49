/*
 * Registers dialogs under the names that callers such as the title bar pass to `openDialog`.
 */
#include "game/player/dialog_playerinfo.h"
#include "game/player/title_change.h"

void modulesOf_player(ModuleList& list) {
    list.add<Dialog_playerInfo>("Dialog_playerInfo");
    list.add<Dialog_enemyInfo>("Dialog_enemyInfo");
    list.add<Dialog_titleNameChange>("Dialog_titleNameChange");
}
