// Connections that testers make by hand, beside the game's own.
#pragma once

#include "engine/core/removable.h"
#include "game/base/net_manager.h"

#include <memory>
#include <string>

class NetBase : public Removable {
  public:
    NetBase();
    ~NetBase() override { remove(), closeConnection(); }

    // One of the packaged list, from 1.
    void selectServer(int index) { pool_.selectServer(index); }
    // By the gate to the game server. Whoever asked before is told no more.
    void asyncConnect(BasePool::Opened callback);
    // The same, with a heartbeat each second until it is closed.
    void testConnect(BasePool::Opened callback);
    void closeConnection();

    // One request on a connection of its own, which ends with the reply. It goes to the log.
    void ask(const std::string& cmd, const Value& args = Value::of());

    Event<const Value&, const std::string&> evHeartBeat; // an error, or none, and the kind of network

  private:
    void beat();

    BasePool pool_;
    Handle opening_, beat_;
    int sent_ = 0, answered_ = 0; // heartbeats of this connection
    std::shared_ptr<Connection> connection_;
};
