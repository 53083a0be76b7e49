/*
 * Registers the role creation logic under "createRole" in the module list.
 */
#include "game/createrole/logic_createrole.h"

void modulesOf_createrole(ModuleList& list) {
    list.add<Logic_createRole>("createRole");
}
