/*
 * Adds the settings dialog to the module list by name.
 */
#include "game/settings/dialog_option.h"

void modulesOf_settings(ModuleList& list) {
    list.add<Dialog_option>("Dialog_option");
}
