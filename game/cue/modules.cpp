/*
 * Registers the cue screens and the purchase dialog under the string keys that the module list
 * holds them by.
 */
#include "game/cue/dialog_getcuefx.h"
#include "game/cue/logic_cuedebug.h"
#include "game/cue/logic_cuelist.h"
#include "game/cue/logic_cuesystem.h"

void modulesOf_cue(ModuleList& list) {
    list.add<Logic_cueList>("cueList");
    list.add<Logic_cueSystem>("cueSystem");
    list.add<Logic_cueDebug>("cueDebug");
    list.add<Dialog_getCueFX>("Dialog_getCueFX");
}
