/*
 * Adds the two dialogs to the list of modules by name.
 */
#include "game/notice/dialog_activity.h"
#include "game/notice/dialog_notice.h"

void modulesOf_notice(ModuleList& list) {
    list.add<Dialog_notice>("Dialog_notice");
    list.add<Dialog_activity>("Dialog_activity");
}
