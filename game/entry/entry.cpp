/*
 * Starts the services that run from login on, then turns the debug setting "mode" into the
 * argument list for firstLoading: a module's name first, its own arguments behind it. The list
 * stays empty for "normal", which is also what a missing setting gives, and for a module of the
 * table that this build lacks.
 */
#include "game/entry/entry.h"

#include "game/base/config.h"
#include "game/base/push_manager.h"
#include "game/frame/director.h"
#include "game/general/message_dialogs.h"
#include "game/session/auto_msg.h"

#include <algorithm>
#include <iterator>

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
    const auto mode = std::find_if(std::begin(modes), std::end(modes),
                                   [&](const StartMode& one) { return name == one.name; });
    // "debugMaster" gives {"masterKBall", "10806001"}. A name outside the table goes in as it is,
    // followed by the entries of "arguments"; has() is asked for table modules alone.
    Args all;
    if (mode == std::end(modes)) {
        all = {name};
        if (const Table* arguments = config().debugcfg["arguments"].table())
            all.insert(all.end(), arguments->list().begin(), arguments->list().end());
    } else if (mode->module && GDirector().modules().has(mode->module)) { // some builds lack it
        all = {mode->module};
        if (mode->argument) all.push_back(mode->argument);
    }
    leaveFor("firstLoading", all);
}
