#include "game/loading/logic_loading.h"

void modulesOf_loading(ModuleList& list) {
    list.add<FirstLoading>("firstLoading");
    list.add<Logic_generalLoading>("generalLoading");
    // Rooms that are still to be built.
    for (const char* key : {"main", "guideHitBall", "grandGame", "phoneFeeGame", "friendGame"})
        if (!list.has(key)) list.add<Logic_arrived>(key);
}
