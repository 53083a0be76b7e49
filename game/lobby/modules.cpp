/*
 * Registers the lobby and its variant with lessons by name.
 */
#include "game/lobby/lobby_lessons.h"

void modulesOf_lobby(ModuleList& list) {
    list.add<Logic_main>("main");
    list.add<Logic_mainLessons>("mainLessons");
}
