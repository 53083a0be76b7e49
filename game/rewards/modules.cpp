/*
 * Puts the three reward dialogs into the caller's module list, each under its own class name as a
 * string.
 */
#include "game/rewards/dialog_dailyreward.h"
#include "game/rewards/dialog_ladderrewardpop.h"
#include "game/rewards/dialog_rechargerewardpop.h"

void modulesOf_rewards(ModuleList& list) {
    list.add<Dialog_rechargeRewardPop>("Dialog_rechargeRewardPop");
    list.add<Dialog_ladderRewardPop>("Dialog_ladderRewardPop");
    list.add<Dialog_dailyReward>("Dialog_dailyReward");
}
