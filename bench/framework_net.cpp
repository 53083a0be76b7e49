/*
 * Measures messages between two ends of a connection within one process, and the parsing of a
 * single one without any socket. For the connection, a listener and a client are set up first and
 * frames of the app are run until both ends exist. After that each pass sends a batch and runs
 * frames until the handler has counted all of it, so nothing is under way when the next pass
 * begins.
 */
#include "engine/core/app.h"
#include "framework/net/connection.h"

#include <benchmark/benchmark.h>

// A shot as a match sends it: 200 bytes on the wire.
static Value shot() {
    // The note is only filling that brings the message to its length: when a field changes, adapt
    // it.
    return Value::of({{"vigor", 48213},
                      {"rx", 65211},
                      {"ry", -6554},
                      {"tx", 0},
                      {"ty", 12000},
                      {"px", 1048576},
                      {"py", 524288},
                      {"time", 21.5},
                      {"serverid", "match-1"},
                      {"note", std::string(59, 'x')}});
}

// Both ends of a loopback connection on this one core, the frames of the app included.
static void carryMessages(benchmark::State& state) {
    App a;
    std::string error;
    // Port 0 lets the system choose a free one, which the client then asks of the listener.
    const auto listener = network().listen("127.0.0.1", 0, error);
    int64_t received = 0, sent = 0;
    Connection::Handler handler;
    handler.onRequest = [&](Connection&, const std::string&, const Value& message, const std::string&) {
        // Counts a message only if its content arrived intact. The loop below waits for this
        // count, so it would not end if one were lost.
        received += message["vigor"].whole() == 48213;
    };
    std::shared_ptr<Connection> client, server;
    Connection::asyncConnect(
        {"127.0.0.1", listener->port(), "", jsondata::create(), {}},
        [&](const std::string&, const std::shared_ptr<Connection>& one) { client = one; });
    while (!client || !server) {
        a.frame(0.01);
        if (auto socket = listener->accept())
            server = Connection::newWithAcceptor(jsondata::create(), handler, std::move(socket));
    }
    // 1667 messages in each of 60 frames make 100,020 a second.
    for (auto _ : state) {
        // A frame's share of 100,000 a second.
        for (int i = 0; i < 1667; ++i, ++sent) client->sendMessage("play.hit", shot());
        while (received < sent) a.frame(1.0 / 60);
    }
    state.SetItemsProcessed(received);
}
BENCHMARK(carryMessages);

static void parseMessage(benchmark::State& state) {
    const std::string frame = jsondata::create()->pack("play.hit", shot());
    const auto parser = jsondata::create()->newParser();
    Message message;
    std::string error;
    for (auto _ : state) {
        // One whole message goes in and one is taken out, so nothing piles up in the parser from
        // pass to pass.
        parser->push(frame);
        benchmark::DoNotOptimize(parser->poll(message, error));
    }
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(frame.size()));
    state.SetLabel(std::to_string(frame.size()) + " bytes");
}
BENCHMARK(parseMessage);
