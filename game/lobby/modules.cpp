#include "game/lobby/logic_main.h"

void modulesOf_lobby(ModuleList& list) {
    list.add<Logic_main>("main");
}
