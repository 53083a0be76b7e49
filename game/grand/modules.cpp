/*
 * Registers the logics and rank dialogs of both contests by name; the strings must equal those
 * given to leaveFor, leaveThroughLoading and openDialog, which find them by these.
 */
#include "game/grand/dialog_contestrank.h"
#include "game/grand/logic_grandgame.h"
#include "game/grand/logic_grandready.h"
#include "game/grand/logic_phonefeegame.h"
#include "game/grand/logic_phonefeeready.h"

void modulesOf_grand(ModuleList& list) {
    list.add<Logic_grandReady>("grandReady");
    list.add<Logic_grandGame>("grandGame");
    list.add<Dialog_grandRank>("Dialog_grandRank");
    list.add<Logic_phoneFeeReady>("phoneFeeReady");
    list.add<Logic_phoneFeeGame>("phoneFeeGame");
    list.add<Dialog_phonefeeRank>("Dialog_phonefeeRank");
}
