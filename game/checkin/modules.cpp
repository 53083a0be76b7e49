/*
 * Enters the check-in logic in the module list as "signIn".
 */
#include "game/checkin/logic_signin.h"

void modulesOf_checkin(ModuleList& list) {
    list.add<checkin::Logic_signIn>("signIn");
}
