/*
 * Enters the older screens in the module list, each under the name by which it is asked for. The
 * names are plain strings that the compiler can't check against their users, so a renamed one has
 * to be changed there too.
 */
#include "game/older/cue_rooms.h"
#include "game/older/famous_lobby.h"
#include "game/older/famous_reward.h"
#include "game/older/famous_stage.h"
#include "game/older/guide_club.h"
#include "game/older/guide_ready.h"
#include "game/older/guided_shots.h"
#include "game/older/login.h"
#include "game/older/part_exchange.h"

void modulesOf_older(ModuleList& list) {
    list.add<Logic_changeCue>("cueChange");
    list.add<Logic_cue>("olderCue");
    list.add<Logic_guideMasterReady>("guideMasterReady");
    list.add<older::Logic_guideMasterGame>("guideMasterGame");
    list.add<older::Logic_guideFamousGame>("guideFamousGame");
    list.add<older::Logic_famousReady>("olderFamous");
    list.add<older::Logic_famousReadyTest>("olderFamousTest");
    list.add<older::Logic_famousGameNormal>("olderFamousGame");
    list.add<older::Logic_famousGameSpecial>("olderFamousPuzzle");
    list.add<Logic_guideClub>("guideClub");
    list.add<Logic_guideClubGame>("guideClubGame");
    list.add<older::Logic_login>("login");
    // These two are dialogs, not logics. Dialog_equipDesc expects the id of a part as its first
    // argument.
    list.add<older::Dialog_equipDesc>("Dialog_equipDesc");
    list.add<older::Dialog_famousReward>("Dialog_famousReward");
}
