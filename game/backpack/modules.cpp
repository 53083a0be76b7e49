/*
 * Enters the bag's dialog in the module list by name.
 */
#include "game/backpack/dialog_backpack.h"

void modulesOf_backpack(ModuleList& list) {
    list.add<Dialog_backPack>("Dialog_backPack");
}
