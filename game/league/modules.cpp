/*
 * Enters three logics and one dialog of the league into the module list, each under its own text
 * key.
 */
#include "game/league/dialog_leaguehistory.h"
#include "game/league/logic_leagueenroll.h"
#include "game/league/logic_leaguegame.h"
#include "game/league/logic_leagueready.h"

void modulesOf_league(ModuleList& list) {
    list.add<Logic_leagueEnroll>("leagueEnroll");
    list.add<Logic_newLeagueReady>("leagueReady");
    list.add<Logic_leagueGame>("leagueGame");
    list.add<Dialog_leagueHistory>("Dialog_leagueHistory");
}
