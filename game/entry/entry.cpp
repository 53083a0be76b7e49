#include "game/entry/entry.h"

#include "game/base/config.h"
#include "game/base/push_manager.h"
#include "game/frame/director.h"
#include "game/general/message_dialogs.h"
#include "game/session/auto_msg.h"

namespace {
struct StartMode {
    const char *name, *module;
    const char* argument = nullptr;
};
// Any other names a module: it is opened once the player's data are there, with the list "arguments".
constexpr StartMode modes[] = {
    {"normal", "firstLoading"},       {"debugMain", "main"},
    {"debugClub", "clubReady"},       {"debugMaster", "masterKBall", "10806001"},
    {"debugFamous", "famousReady"},   {"debugGrandReady", "firstLoading", "grandReady"},
    {"debugTest", "famousReadyTest"}, {"debugCue", "firstLoading", "cueList"},
};
} // namespace

GameEntry::GameEntry() {
    showServerErrors([](int tab) { openDialog("Dialog_recharge", {tab}); });
    net<Logic_autoMsg>();
    pushManager::refreshLoginNotification();
    const std::string& name = config().debugcfg["mode"].text("normal");
    for (const StartMode& mode : modes)
        if (name == mode.name) {
            if (!leaveFor(mode.module, mode.argument ? Args{mode.argument} : Args{})) leaveFor("firstLoading");
            return;
        }
    Args all = {name};
    if (const Table* arguments = config().debugcfg["arguments"].table())
        all.insert(all.end(), arguments->list().begin(), arguments->list().end());
    leaveFor("firstLoading", all);
}
