#include "game/frame/game_net.h"

#include "game/base/net_manager.h"

#include <algorithm>
#include <vector>

std::function<void(const Value& error)> showServerError;

namespace {
std::vector<GameNet*> netList;
}

GameNet::GameNet() {
    netList.push_back(this);
}
GameNet::~GameNet() {
    std::erase(netList, this);
}

void GameNet::sendRequest(Callback callback, const std::string& cmd, const Value& args) {
    netManager().sendRequest(
        [callback = std::move(callback)](const Value& error, const Value& reply) {
            if (error.truth() && showServerError) showServerError(error);
            if (callback) callback(error, reply);
        },
        cmd, args);
}

void GameNet::onPush(const std::string& cmd, std::function<void(const Value& message)> handler) {
    if (pushes_.empty())
        on(netManager().base_pool.evOnRequest, [this](const Value& message) {
            const auto found = pushes_.find(message["cmd"].text());
            if (found == pushes_.end()) return;
            const auto run = found->second;
            run(message);
        });
    pushes_[cmd] = std::move(handler);
}

void GameNetManager::clearNets() {
    for (GameNet* net : std::vector(netList))
        if (std::find(netList.begin(), netList.end(), net) != netList.end()) net->remove();
}
