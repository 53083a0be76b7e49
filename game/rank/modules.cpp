/*
 * Adds the two leaderboard dialogs to the given list, each under its name.
 */
#include "game/rank/dialog_rank.h"
#include "game/rank/dialog_singlerank.h"

void modulesOf_rank(ModuleList& list) {
    list.add<Dialog_rank>("Dialog_rank");
    list.add<Dialog_singleRank>("Dialog_singleRank");
}
