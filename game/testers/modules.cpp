/*
 * Registers the testers' screens, each type under the name that other code opens it by.
 */
#include "game/testers/peak_game.h"
#include "game/testers/peak_levels.h"
#include "game/testers/served_table.h"
#include "game/testers/test_screens.h"

void modulesOf_testers(ModuleList& list) {
    list.add<Logic_connTest>("connTest");
    list.add<FamousReadyTest>("famousReadyTest");
    // The pages pass these names to leaveFor as plain strings, so a name changed here has to be
    // changed there too.
    list.add<Logic_olderWidgets>("olderWidgets");
    list.add<Logic_widgetMotions>("olderWidgets2");
    list.add<Logic_widgetSamples>("olderWidgets3");
    list.add<Logic_gameWidgets>("olderWidgets4");
    list.add<Logic_cueWidgets>("olderWidgets5");
    list.add<Logic_peakReadyTest>("peakReady");
    list.add<Logic_peakChallengeGameTest>("peakGame");
    list.add<Logic_peakLevels>("peakLevels");
    list.add<Logic_servedTable>("servedTable");
    list.add<Logic_olderTable>("olderTable");
    list.add<Logic_testRequest>("testRequest");
}
