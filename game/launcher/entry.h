// The launcher's entry: makes the services that live as long as the program, and opens the first screen.
#pragma once

#include "game/base/net_manager.h"
#include "game/frame/director.h"
#include "game/general/connect_tips.h"
#include "game/launcher/login_controller.h"
#include "game/launcher/server_choose.h"

#include <functional>
#include <memory>
#include <vector>

class LauncherEntry {
  public:
    struct Settings {
        ModuleList modules;
        std::vector<ServerEntry> servers;
        int serverID = 1;                // its place in the list; 0 lets the player choose
        std::function<void()> enterGame; // after login
        MakeLogin login;                 // in place of today's controller
    };

    explicit LauncherEntry(Settings settings);
    ~LauncherEntry();

  private:
    void onServerStatus(const Value& status, const NetManager::Continue& goOn);
    void onClientVersion(const Value& version, const NetManager::Continue& goOn);
    void logIn(int serverID);

    GameDirector director_;
    NetManager netManager_;
    std::shared_ptr<DialogConnectTips> connectTips_;
    std::function<void()> enterGame_;
    MakeLogin makeLogin_;
    std::unique_ptr<ServerChoose> serverChoose_;
    std::unique_ptr<Login_new> login_;
    std::shared_ptr<GameDialog> barrier_; // says why the server lets nobody in
    bool isServerOnline_ = false;
};
