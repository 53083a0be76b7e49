/*
 * Registers the daily practice's logic under the name "signIn".
 */
#include "game/practice/logic_signin.h"

void modulesOf_practice(ModuleList& list) {
    list.add<practice::Logic_signIn>("signIn");
}
