/*
 * Ties the names by which the master road's screens are opened to the classes that run them, so
 * one can leave for another by string.
 */
#include "game/master/logic_masterlevel.h"
#include "game/master/logic_masterready.h"
#include "game/master/logic_mastervideo.h"

void modulesOf_master(ModuleList& list) {
    list.add<Logic_masterReady>("masterReady");
    list.add<Logic_masterNormal>("masterNormal");
    list.add<Logic_masterKBall>("masterKBall");
    list.add<Logic_masterNormalVideo>("masterNormalVideo");
    list.add<Logic_masterKBallVideo>("masterKBallVideo");
    list.add<Logic_masterGeneralImposedGuide>("masterImposedGuide");
}
