#include "game/general/message_dialogs.h"

void modulesOf_general(ModuleList& list) {
    list.add<Dialog_pushTips>("Dialog_pushTips");
}
