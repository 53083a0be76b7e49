#include "game/createrole/logic_createrole.h"
#include "game/loading/logic_loading.h"

#include "app/game/game.h"

// Every feature's modules, under the keys by which the game enters them.
ModuleList gameModules() {
    ModuleList list;
    list.add<Logic_firstLoading>("firstLoading");
    list.add<Logic_generalLoading>("generalLoading");
    list.add<Logic_createRole>("createRole");
    // Rooms that are still to be built.
    for (const char* key : {"main", "guideHitBall", "grandGame", "phoneFeeGame", "friendGame"})
        list.add<Logic_arrived>(key);
    return list;
}
