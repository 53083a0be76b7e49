// A bad line between the players and their server: delays, repeats, and cuts what is under way.
#pragma once

#include "framework/net/connection.h"

#include <deque>
#include <memory>
#include <string>
#include <vector>

class Proxy {
  public:
    // `server` is the port of the real gate on this machine.
    explicit Proxy(int server);

    // Of its own gate.
    int port() const { return gate_->port(); }
    void step();

    int lines = 0, cuts = 0, repeats = 0; // so far

  private:
    struct Piece {
        double due; // app time
        std::string bytes;
    };
    struct Way {
        std::deque<Piece> pieces;
        double last = 0;
    };
    // From a player to the server and back.
    struct Line {
        std::unique_ptr<Socket> ends[2];
        Way ways[2];
        double cutAt = 0;
        std::shared_ptr<Connection> gate; // asked for the server's door
        Handle opening;
        bool over = false;
    };

    void open(const std::shared_ptr<Line>& line);
    void carry(Line& line, int from);

    const int server_;
    std::unique_ptr<Listener> gate_, door_;
    std::vector<std::shared_ptr<Line>> lines_;
};
