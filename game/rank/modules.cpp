#include "game/rank/dialog_rank.h"

void modulesOf_rank(ModuleList& list) {
    list.add<Dialog_rank>("Dialog_rank");
}
