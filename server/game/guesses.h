// Slows down who guesses at what only some know: gift codes, the numbers of friends' rooms, passwords.
#pragma once

#include "engine/core/app.h"
#include "server/game/server.h"

#include <map>
#include <string>

class Guesses {
  public:
    explicit Guesses(GameServer& server) {
        server.agent->onTimer(60, [this] { tidy(); });
    }

    // False when this player, or somebody else at the same address, has just been wrong too often: then nobody looks at
    // what was said. `kind` is what is guessed at.
    bool mayTry(const Request& request, const std::string& kind) const {
        return left(kind + request.player->uid) < mostOfPlayer &&
               (request.client.peer.empty() || left(kind + "@" + request.client.peer) < mostOfAddress);
    }
    void wasWrong(const Request& request, const std::string& kind) {
        add(kind + request.player->uid, secondsOfPlayer);
        add(kind + "@" + request.client.peer, secondsOfAddress);
    }
    // The same for who isn't in yet: `who` names what is guessed at, and from where.
    bool mayTry(const std::string& who) const { return left(who) < mostOfPlayer; }
    void wasWrong(const std::string& who) { add(who, secondsOfPlayer); }
    void wasRight(const std::string& who) { wrong_.erase(who); }

  private:
    // So many wrong ones are free; after them one in so many seconds.
    static constexpr double mostOfPlayer = 5, secondsOfPlayer = 15;
    static constexpr double mostOfAddress = 50, secondsOfAddress = 1;

    // Wrong guesses are forgotten one after the other.
    struct Wrong {
        double until = 0, seconds = 1; // app time at which all are, and what each takes
    };

    double left(const std::string& who) const {
        const auto found = wrong_.find(who);
        return found == wrong_.end()
                   ? 0
                   : std::ceil((found->second.until - app().time()) / found->second.seconds);
    }
    void add(const std::string& who, double seconds) {
        Wrong& one = wrong_[who];
        one = {std::max(one.until, app().time()) + seconds, seconds};
    }
    void tidy() {
        std::erase_if(wrong_, [](const auto& one) { return one.second.until < app().time(); });
    }

    std::map<std::string, Wrong> wrong_;
};
