#include "game/guide/logic_guidehitball.h"

void modulesOf_guide(ModuleList& list) {
    list.add<Logic_guideHitBall>("guideHitBall");
}
