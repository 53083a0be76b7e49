/*
 * Names the ladder's modules and adds the player's place to the data pulled for the player.
 */
#include "game/ladder/dialog_ladderrank.h"
#include "game/ladder/logic_laddergame.h"
#include "game/ladder/logic_ladderready.h"
#include "game/session/player_data.h"

void modulesOf_ladder(ModuleList& list) {
    list.add<Logic_ladderReady>("ladderReady");
    list.add<Logic_ladderGame>("ladderGame");
    list.add<Dialog_ladderRank>("Dialog_ladderRank");
    // Just the error is passed on; Net_ladder keeps the answer itself.
    PlayerData::pullBy("ladder.getLadderInfo", [](async::Done done) {
        net<Net_ladder>().getLadderInfo(
            [done = std::move(done)](const Value& error, const Value&) { done(error, {}); });
    });
}
