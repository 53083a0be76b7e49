/*
 * Enters the calendar's two dialogs in the module list under their class names.
 */
#include "game/calendar/dialog_newplayercheckin.h"
#include "game/calendar/dialog_signinmonth.h"

void modulesOf_calendar(ModuleList& list) {
    list.add<Dialog_signInMonth>("Dialog_signInMonth");
    list.add<Dialog_newPlayerCheckIn>("Dialog_newPlayerCheckIn");
}
