/*
 * Enters the campaign's logic classes in the module list, tying a name such as "famousReady" to a
 * class such as Logic_famousReady.
 */
#include "game/famous/logic_famousbosslevelfight.h"
#include "game/famous/logic_famousgame.h"
#include "game/famous/logic_famousready.h"

void modulesOf_famous(ModuleList& list) {
    list.add<Logic_famousReady>("famousReady");
    list.add<Logic_famousGameNormalNew>("famousGameNormal");
    list.add<Logic_famousGameSpecial>("famousGameSpecial");
    list.add<Logic_famousBossLevelFight>("famousGameBoss");
}
