/*
 * Enters the mailbox dialog in the module list under its name.
 */
#include "game/mail/dialog_mail.h"

void modulesOf_mail(ModuleList& list) {
    list.add<Dialog_mail>("Dialog_mail");
}
