/*
 * Registers the task page in the module list under its name.
 */
#include "game/tasks/dialog_task.h"

void modulesOf_tasks(ModuleList& list) {
    list.add<Dialog_task>("Dialog_task");
}
