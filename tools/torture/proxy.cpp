/*
 * Stands between the players and the server on this machine and passes their bytes on late, twice
 * or not at all. A player asks gate_ and is told the port of door_; for each socket accepted
 * there, open() asks the server's gate for its door and connects to it. step() has to be called
 * again and again, as it accepts, lets carry() move bytes both ways and drops lines that are over.
 */
#include "tools/torture/proxy.h"

#include "engine/core/app.h"
#include "engine/net/async_connect.h"

#include <algorithm>

// Port 0 lets the system pick a free port, so both are known only by port().
Proxy::Proxy(int server) : server_(server) {
    std::string error;
    gate_ = network().listen("127.0.0.1", 0, error);
    door_ = network().listen("127.0.0.1", 0, error);
}

void Proxy::step() {
    while (auto socket = gate_->accept()) {
        const auto guest = Connection::newWithAcceptor(jsondata::create(), {}, std::move(socket));
        guest->sendMessage("gate", Value::of({{"host", "127.0.0.1"}, {"port", door_->port()}}));
        app().root()->after(2, [guest] { guest->close(); });
    }
    while (auto socket = door_->accept()) {
        const auto line = std::make_shared<Line>();
        line->ends[0] = std::move(socket);
        // Counted from accepting, so reaching the server takes part of it: a draw of 0.5 cuts 4.2
        // later.
        line->cutAt = app().time() + 0.2 + app().random.unit() * 8;
        ++lines;
        open(line);
        lines_.push_back(line);
    }
    for (const auto& line : lines_) {
        for (const int from : {0, 1})
            if (line->ends[1]) carry(*line, from);
        // A line that ended by itself goes below, too, but isn't counted as a cut.
        if (app().time() < line->cutAt || line->over) continue;
        line->over = true;
        ++cuts;
    }
    std::erase_if(lines_, [](const auto& line) { return line->over; });
}

// The server's door moves with each of its lives; the gate knows where it is.
void Proxy::open(const std::shared_ptr<Line>& line) {
    Connection::Handler handler;
    // Weak, since the line holds its gate: a strong reference in the gate's handler would close a
    // circle.
    handler.onRequest = [weak = std::weak_ptr(line)](Connection& gate, const std::string&, const Value& place,
                                                     const std::string&) {
        gate.close();
        const auto one = weak.lock();
        if (!one) return;
        one->opening = asyncConnect("127.0.0.1", place["port"].whole(),
                                    [weak](const std::string& error, std::unique_ptr<Socket> socket) {
                                        const auto opened = weak.lock();
                                        if (!opened) return;
                                        opened->ends[1] = std::move(socket);
                                        opened->over = !error.empty();
                                    });
    };
    Connection::asyncConnect({"127.0.0.1", server_, "", jsondata::create(), handler},
                             [line](const std::string& error, const std::shared_ptr<Connection>& gate) {
                                 line->gate = gate;
                                 if (!error.empty()) line->over = true;
                             });
}

// What was read counts as arrived for whoever sent it, and may still be lost here.
void Proxy::carry(Line& line, int from) {
    char bytes[4096];
    Way& way = line.ways[from];
    const Socket::Result got = line.ends[from]->read(bytes, sizeof bytes);
    if (got.over) line.over = true;
    if (got.bytes > 0) {
        // Never earlier than the piece before, so order holds: with last at 10.05, a draw that
        // gives 10.03 becomes 10.05.
        way.last = std::max(way.last, app().time() + app().random.unit() * 0.06);
        way.pieces.push_back({way.last, {bytes, got.bytes}});
        if (app().random.unit() < 0.03) {
            way.pieces.push_back(way.pieces.back());
            ++repeats;
        }
    }
    while (!way.pieces.empty() && way.pieces.front().due <= app().time()) {
        std::string& next = way.pieces.front().bytes;
        const Socket::Result put = line.ends[1 - from]->write(next);
        if (put.over) line.over = true;
        next.erase(0, put.bytes);
        // The rest stays in front for the next call: if 1000 of 4096 bytes were taken, 3096
        // remain.
        if (!next.empty()) return;
        way.pieces.pop_front();
    }
}
