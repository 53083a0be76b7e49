#include "game/famous/logic_famousgame.h"
#include "game/famous/logic_famousgameboss.h"
#include "game/famous/logic_famousready.h"

void modulesOf_famous(ModuleList& list) {
    list.add<Logic_famousReady>("famousReady");
    list.add<Logic_famousGameNormal>("famousGameNormal");
    list.add<Logic_famousGameSpecial>("famousGameSpecial");
    list.add<Logic_famousGameBoss>("famousGameBoss");
}
