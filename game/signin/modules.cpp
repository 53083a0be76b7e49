/*
 * Registers the two check-in dialogs in the module list under their names.
 */
#include "game/signin/dialog_newplayercheckin.h"
#include "game/signin/dialog_signinmonth.h"

void modulesOf_signin(ModuleList& list) {
    list.add<Dialog_signInMonth>("Dialog_signInMonth");
    list.add<Dialog_newPlayerCheckIn>("Dialog_newPlayerCheckIn");
}
