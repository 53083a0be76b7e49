/*
 * Makes the club's lobby and its two kinds of match known by name.
 */
#include "game/club/logic_clubgame.h"
#include "game/club/logic_clubready.h"

void modulesOf_club(ModuleList& list) {
    list.add<Logic_clubReady>("clubReady");
    list.add<Logic_clubGame>("clubGame");
    list.add<Logic_friendBattleGame>("friendGame");
}
