/*
 * Puts the two loading logics on the module list under their keys.
 */
#include "game/loading/logic_loading.h"

void modulesOf_loading(ModuleList& list) {
    list.add<FirstLoading>("firstLoading");
    list.add<Logic_generalLoading>("generalLoading");
}
