/*
 * Registers the slot machine under the name the task page opens.
 */
#include "game/slot/dialog_slot.h"

void modulesOf_slot(ModuleList& list) {
    list.add<Dialog_slot>("Dialog_slot");
}
