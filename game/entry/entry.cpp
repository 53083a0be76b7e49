#include "game/entry/entry.h"

#include "game/base/config.h"
#include "game/base/push_manager.h"
#include "game/frame/director.h"
#include "game/general/message_dialogs.h"
#include "game/session/auto_msg.h"

namespace {
struct StartMode {
    const char *name, *module = nullptr, *argument = nullptr;
};
// Each module is opened once the player's data are there. Any other name is that of one, with the list "arguments".
constexpr StartMode modes[] = {
    {"normal"},
    {"debugMain", "main"},
    {"debugClub", "clubReady"},
    {"debugMaster", "masterKBall", "10806001"},
    {"debugFamous", "famousReady"},
    {"debugGrandReady", "grandReady"},
    {"debugTest", "famousReadyTest"},
    {"debugCue", "cueList"},
};
} // namespace

GameEntry::GameEntry() {
    showServerErrors([](int tab) { openDialog("Dialog_recharge", {tab}); });
    net<Logic_autoMsg>();
    pushManager::refreshLoginNotification();
    const std::string& name = config().debugcfg["mode"].text("normal");
    for (const StartMode& mode : modes)
        if (name == mode.name) {
            Args all;
            if (mode.module && GDirector().modules().has(mode.module)) all = {mode.module};
            if (!all.empty() && mode.argument) all.push_back(mode.argument);
            leaveFor("firstLoading", all);
            return;
        }
    Args all = {name};
    if (const Table* arguments = config().debugcfg["arguments"].table())
        all.insert(all.end(), arguments->list().begin(), arguments->list().end());
    leaveFor("firstLoading", all);
}
