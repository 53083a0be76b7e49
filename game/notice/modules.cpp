#include "game/notice/dialog_notice.h"

void modulesOf_notice(ModuleList& list) {
    list.add<Dialog_notice>("Dialog_notice");
}
