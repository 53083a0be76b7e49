/*
 * Lets two Connections talk over a MemoryNetwork within one App. A Pair listens as soon as it is
 * built; open connects the client, runs the app until it has arrived and then wraps the accepted
 * socket as the server. Handlers are handed over in open, so a test fills them before that, sends
 * afterwards, runs the app to move the bytes and compares what the handlers noted.
 */
#include "engine/core/app.h"
#include "engine/net/memory_network.h"
#include "framework/net/connection.h"

#include <doctest/doctest.h>

namespace {

using Held = std::shared_ptr<Connection>;

// A client and the server's end of one connection, both speaking the same protocol.
struct Pair {
    explicit Pair(std::shared_ptr<const Protocol> p = SimpleMessage::create()) : protocol(std::move(p)) {
        std::string error;
        listener = net.listen("", 10, error);
    }

    void open(Connection::Handler forClient = {}, Connection::Handler forServer = {}) {
        Connection::asyncConnect({"", 0, "game:10", protocol, std::move(forClient)},
                                 [this](const std::string&, const Held& one) { client = one; });
        a.run(0.1);
        // accept comes after the run, since the client has to get through to the listener first.
        server = Connection::newWithAcceptor(protocol, std::move(forServer), listener->accept());
    }

    // Members are destroyed in reverse order: both connections first, then the listener and the
    // network, the App last.
    App a;
    MemoryNetwork net;
    std::unique_ptr<Listener> listener;
    std::shared_ptr<const Protocol> protocol;
    Held client, server;
};

// Answers every request with its own number under "is".
Connection::Handler echo() {
    Connection::Handler handler;
    handler.onRequest = [](Connection& to, const std::string&, const Value& message, const std::string&) {
        // The number goes out twice: as the reqid, by which the client finds the callback, and
        // under "is", by which a test sees whether it was the right one.
        to.sendResponse(std::atoi(message["reqid"].text().c_str()), Value::of({{"is", message["reqid"]}}));
    };
    return handler;
}

} // namespace

TEST_CASE("each reply finds its request, under any splitting of the stream") {
    for (const size_t most : {0, 1, 2, 3, 5, 50}) {
        CAPTURE(most);
        // A fresh pair for each size, because requests are numbered per connection and the wanted
        // text starts at 1.
        Pair pair;
        pair.net.weather.most = most;
        pair.open({}, echo());
        std::string seen;
        for (int i = 1; i <= 20; ++i)
            pair.client->sendRequest([&](const Value& reply) { seen += reply["is"].text() + " "; },
                                     "user.getInfo", i % 2 ? Value() : Value::of({{"name", "someone"}}));
        pair.a.run(60);
        CHECK(seen == "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 18 19 20 ");
    }
}

TEST_CASE("a cancelled request stays silent, and so does a reply to nobody") {
    Pair pair;
    pair.open({}, echo());
    int replies = 0;
    const auto count = [&](const Value&) { ++replies; };
    Handle first = pair.client->sendRequest(count, "a", {});
    pair.client->sendRequest(count, "a", {});
    first.cancel();
    first.cancel();
    // Nobody asked with 77: the reply is dropped and the connection stays open, whereas a reqid of
    // 0 ends it, as a later test shows.
    pair.server->sendResponse(77, {});
    pair.a.run(1);
    CHECK(replies == 1);
    pair.client->sendRequest(
        [&](const Value& reply) {
            CHECK(reply["err"].text() == "disconnected");
            ++replies;
        },
        "b", {});
    // Unlike cancel on a handle, this answers what is still waiting, with err set, and only once:
    // an echo that comes later isn't told.
    pair.client->cancelAllRequest();
    pair.a.run(1);
    CHECK(replies == 2);
    CHECK(pair.client->isOpen());
}

TEST_CASE("a handler may close the connection and let go of it on the first message") {
    Pair pair;
    std::string seen;
    Connection::Handler handler;
    handler.onConnect = [&](Connection& one) {
        CHECK_FALSE(one.isConnected());
        seen += "connect ";
    };
    handler.onRequest = [&](Connection& one, const std::string& cmd, const Value&, const std::string&) {
        seen += cmd + " ";
        // The test lets go of its client while the handler runs, and one is still used after that,
        // so the connection has to stay alive until the handler returns.
        pair.client.reset();
        one.close();
        one.close();
    };
    handler.onDisconnect = [&](Connection& one) {
        seen += "disconnect ";
        one.close();
    };
    pair.open(handler);
    pair.server->sendMessage("gate", {});
    pair.server->sendMessage("more", {});
    pair.a.run(1);
    // close tells the end from within, hence disconnect before more; the message that came after
    // gate is still handed over. Closing three times gives one disconnect.
    CHECK(seen == "connect gate disconnect more ");
    CHECK_FALSE(pair.server->isOpen());
}

TEST_CASE("whatever ends a connection is told once; what makes no sense ends it") {
    struct {
        const char* what;
        std::function<void(Pair&)> end;
        const char* error;
    } cases[] = {
        {"the peer closes", [](Pair& pair) { pair.server->close(); }, ""},
        {"the peer is let go of", [](Pair& pair) { pair.server.reset(); }, ""},
        {"the line breaks", [](Pair& pair) { pair.net.cut(); }, ""},
        {"its owner closes it", [](Pair& pair) { pair.client->shutdown(); }, ""},
        {"no command", [](Pair& pair) { pair.server->sendRawData(";;\n"); }, "Missing command."},
        {"a reply to nothing", [](Pair& pair) { pair.server->sendResponse(0, {}); },
         "Response with invalid reqid."},
        {"a length of no sense", [](Pair& pair) { pair.server->sendRawData("a;contentLength=x;\n"); },
         "Content length not a number."},
    };
    for (const auto& one : cases) {
        CAPTURE(one.what);
        Pair pair;
        int ends = 0;
        std::string error;
        Connection::Handler handler;
        handler.onDisconnect = [&](Connection&) { ++ends; };
        // Appended, so an error told twice would show as doubled text.
        handler.onError = [&](Connection&, const std::string& text) { error += text; };
        pair.open(handler);
        one.end(pair);
        pair.a.run(1);
        CHECK(ends == 1);
        CHECK(error == one.error);
        // isConnected stays true after the end; only isOpen tells that it is over.
        CHECK(pair.client->isConnected());
        CHECK_FALSE(pair.client->isOpen());
        pair.client->sendMessage("into the void", {});
        pair.a.run(1);
    }
}

TEST_CASE("what is sent is held while the owner wishes, and for good after cancel") {
    Pair pair;
    std::string seen;
    Connection::Handler handler;
    // Puts a mark behind each piece that arrives: ab| means that a and b came as one.
    handler.onRawData = [](Connection&, std::string_view bytes) {
        return std::optional(std::string(bytes) + "|");
    };
    handler.onData = [&](Connection&, std::string_view bytes) { seen += bytes; };
    // Has to be cleared before open, which gives it to both ends.
    pair.protocol = nullptr;
    pair.open({}, handler);
    pair.client->buffed = true;
    pair.client->sendRawData("a");
    pair.client->sendRawData("b");
    pair.a.run(1);
    CHECK(seen == "");
    pair.client->flush();
    pair.a.run(1);
    CHECK(seen == "ab|");
    pair.client->buffed = false;
    pair.client->sendRawData("c");
    pair.client->cancel();
    pair.a.run(1);
    CHECK(seen == "ab|");
    // The c is still waiting, as cancel came before the next run could send it.
    CHECK(pair.client->unsent() == 1);
    CHECK(pair.server->isOpen());
}

TEST_CASE("lines with a counted body are cut where they end") {
    const auto parser = SimpleMessage::create()->newParser();
    std::string error;
    Message message;
    // contentLength counts the bytes after the line: hi and the line break that comes with the
    // next push make 3, so poll has to wait.
    parser->push("\n\nchat.say;from=a=b;empty=;=no;odd;contentLength=3;\nhi");
    CHECK_FALSE(parser->poll(message, error));
    parser->push("\nresponse;reqid=7;\nne");
    REQUIRE(parser->poll(message, error));
    CHECK(message.cmd == "chat.say");
    CHECK(message.body == "hi\n");
    // A field is split at its first =, so from is a=b; one without a name or without = is dropped.
    CHECK(message.data.same(Value::of({{"from", "a=b"}, {"empty", ""}, {"contentLength", "3"}})));
    REQUIRE(parser->poll(message, error));
    CHECK(message.reqid == 7);
    CHECK_FALSE(parser->poll(message, error));
    CHECK(error == "");
}
