#include "game/famous/logic_famousready.h"

void modulesOf_famous(ModuleList& list) {
    list.add<Logic_famousReady>("famousReady");
}
