#include "game/grand/dialog_grandrank.h"
#include "game/grand/logic_grandgame.h"
#include "game/grand/logic_grandready.h"

void modulesOf_grand(ModuleList& list) {
    list.add<Logic_grandReady>("grandReady");
    list.add<Logic_grandGame>("grandGame");
    list.add<Dialog_grandRank>("Dialog_grandRank");
}
