/*
 * Makes three of these dialogs known under a name, so that openDialog can be given a string and
 * arguments.
 */
#include "game/general/guide_instructions.h"
#include "game/general/message_dialogs.h"
#include "game/general/skip_hint.h"

void modulesOf_general(ModuleList& list) {
    list.add<Dialog_pushTips>("Dialog_pushTips");
    list.add<Dialog_guideInstructions>("Dialog_guideInstructions");
    list.add<Dialog_skipHint>("Dialog_skipHint");
}
