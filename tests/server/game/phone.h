// A server within the test, and phones that ask it whatever they like.
#pragma once

#include "engine/core/app.h"
#include "engine/net/memory_network.h"
#include "framework/net/connection.h"
#include "server/game/server.h"
#include "tests/support/full_disk.h"

#include <doctest/doctest.h>

// A client as small as can be: through the gate, then requests that wait for their reply.
struct Phone {
    // By TLS when it has a name to prove.
    explicit Phone(App& a, int gate = 7710, const std::string& name = "") : app(a), gate_(gate), name_(name) {
        dial();
    }

    // On a new line; the old one is closed.
    void dial() {
        connection = nullptr;
        Connection::Handler atGate;
        atGate.onRequest = [this](Connection& one, const std::string&, const Value& message,
                                  const std::string&) {
            place = message;
            one.close();
        };
        connection = connect("127.0.0.1", gate_, atGate);
        app.run(0.1);
        Connection::Handler handler;
        handler.onRequest = [this](Connection&, const std::string& cmd, const Value& message,
                                   const std::string&) {
            if (cmd == "push.push")
                counts = message["head"];
            else
                pushes.emplace_back(cmd, message);
        };
        connection = connect(place["host"].text(), place["port"].whole(), handler);
    }

    std::shared_ptr<Connection> connect(const std::string& host, int port,
                                        const Connection::Handler& handler) {
        std::shared_ptr<Connection> opened;
        Connection::asyncConnect(
            {host, port, "", jsondata::create(), handler, name_},
            [&](const std::string&, const std::shared_ptr<Connection>& one) { opened = one; });
        app.run(0.1);
        REQUIRE(opened);
        return opened;
    }

    Value ask(const std::string& cmd, const Value& args = {}) {
        Value reply;
        Handle answer = connection->sendRequest([&](const Value& one) { reply = one; }, cmd, args);
        for (int i = 0; i < 60 && reply.isNothing(); ++i) app.frame(1.0 / 60);
        answer.cancel(); // one that is late finds nobody
        return reply;
    }

    App& app;
    Value place;
    std::shared_ptr<Connection> connection;
    std::vector<std::pair<std::string, Value>> pushes;
    Value counts; // of the red points, as they were told last

  private:
    const int gate_;
    const std::string name_;
};

struct World {
    explicit World(ServerSettings settings = {}) : server(std::move(settings)) {
        REQUIRE(server.start() == "");
    }
    App app;
    MemoryNetwork net;
    GameServer server;
};
