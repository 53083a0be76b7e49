#include "game/testers/test_screens.h"

void modulesOf_testers(ModuleList& list) {
    list.add<Logic_connTest>("connTest");
    list.add<FamousReadyTest>("famousReadyTest");
    list.add<Logic_olderWidgets>("olderWidgets");
}
