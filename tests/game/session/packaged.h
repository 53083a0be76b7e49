// A player's session without a server: the packaged records, a folder of its own, and nobody who answers.
#pragma once

#include "engine/core/app.h"
#include "game/base/net_manager.h"
#include "game/frame/game_net.h"
#include "tests/support/folder.h"

struct Packaged {
    App app;
    TestFolder folder;
    NetManager connection{{}};

    Packaged() { files::setRoots({"build/package", folder.path + "/data"}); }
    ~Packaged() { GameNetManager::clearNets(); }
};
