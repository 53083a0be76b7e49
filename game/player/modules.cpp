#include "game/player/dialog_playerinfo.h"

void modulesOf_player(ModuleList& list) {
    list.add<Dialog_playerInfo>("Dialog_playerInfo");
    list.add<Dialog_enemyInfo>("Dialog_enemyInfo");
}
