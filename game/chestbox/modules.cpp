/*
 * Makes the chest screen known as "chestBox", the name leaveFor() takes.
 */
#include "game/chestbox/logic_chestbox.h"

void modulesOf_chestbox(ModuleList& list) {
    list.add<Logic_chestBox>("chestBox");
}
