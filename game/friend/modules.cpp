/*
 * Puts three dialogs and one logic object of the friend feature into the module list, each type
 * under its own key.
 */
#include "game/friend/dialog_chatfriend.h"
#include "game/friend/dialog_friend.h"
#include "game/friend/dialog_recentchats.h"
#include "game/friend/logic_wechatbattle.h"

void modulesOf_friend(ModuleList& list) {
    list.add<Dialog_friend>("Dialog_friend");
    list.add<Dialog_chatFriend>("Dialog_chatFriend");
    list.add<Dialog_recentChats>("Dialog_recentChats");
    list.add<Logic_wechatBattle>("wechatBattleReady");
}
