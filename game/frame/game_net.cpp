/*
 * Sends the commands of request modules and hands pushes to their handlers. Both ways of sending
 * end in `send`, which logs an error before the callback runs; sendRequest also shows the player a
 * tip. Callbacks are bound to the module that sends them.
 */
#include "game/frame/game_net.h"

#include "engine/core/app.h"
#include "framework/log/log_manager.h"
#include "game/base/net_manager.h"

std::function<void(const Value& error)> showServerError;

namespace {
std::map<std::type_index, std::shared_ptr<GameNet>> netList;
}

std::shared_ptr<GameNet>& GameNetManager::place(std::type_index type) {
    return netList[type];
}

void GameNetManager::clearNets() {
    // The list is emptied first, so a module asked for during the loop goes into the new list and
    // doesn't disturb this one.
    for (auto& [type, module] : std::exchange(netList, {})) letGo(module);
}

static void send(GameNet::Callback callback, const std::string& cmd, const Value& args, bool isQuiet) {
    netManager().sendRequest(
        [cmd, callback = std::move(callback)](const Value& error, const Value& reply) {
            if (error.truth()) print(Category::NET, Level::ERROR, cmd, " failed: ", error);
            if (callback) callback(error, reply);
        },
        cmd, args, isQuiet);
}

void GameNet::sendRequest(Callback callback, const std::string& cmd, const Value& args) {
    send(
        bound([callback = std::move(callback)](const Value& error, const Value& reply) {
            if (error.truth() && showServerError) showServerError(error);
            if (callback) callback(error, reply);
        }),
        cmd, args, false);
}

void GameNet::sendQuietly(Callback callback, const std::string& cmd, const Value& args) {
    // An empty callback stays empty, so that the test in `send` can still skip it.
    if (callback) callback = bound(std::move(callback));
    send(std::move(callback), cmd, args, true);
}

void GameNet::onPush(const std::string& cmd, std::function<void(const Value& message)> handler) {
    // One listener serves all commands of the module; later calls only add to the map.
    if (pushes_.empty())
        on(netManager().base_pool.evOnRequest, [this](const Value& message) {
            const auto found = pushes_.find(message["cmd"].text());
            if (found == pushes_.end()) return;
            // A copy, because the handler may call onPush for its own command and replace the
            // function that is running.
            const auto run = found->second;
            run(message);
        });
    pushes_[cmd] = std::move(handler);
}
