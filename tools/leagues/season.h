// Leagues on a real server, on virtual time, side by side. Their players change their minds, stay away, lose their lines,
// give matches up, let their clocks run out, quit, and begin the game anew, while the server is killed at any moment.
#pragma once

#include "engine/net/memory_network.h"
#include "server/game/leagues.h"
#include "tests/server/game/bare_phone.h"
#include "tests/support/folder.h"

#include <ctime>
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace leagues {

class Season {
  public:
    // `package` is the game's own, with its records.
    Season(std::string package, int phones, uint64_t seed) : package_(std::move(package)), dice_(seed) {
        std::tm saturday{}; // the 16th of January 2027, at noon: all cups are open
        saturday.tm_year = 127, saturday.tm_mday = 16, saturday.tm_hour = 12, saturday.tm_isdst = -1;
        app.setWallTime(static_cast<double>(std::mktime(&saturday)));
        start();
        for (int i = 0; i < phones; ++i) phones_.push_back({std::make_unique<BarePhone>()});
        app.run(1);
    }

    // Until so many leagues have been won. Empty, or the first thing that went wrong.
    std::string play(size_t wanted) {
        double killAt = 200;
        while (fault_.empty() && won() < wanted) {
            for (int i = 0; i < 10 && fault_.empty(); ++i) app.frame(0.05), look();
            if (app.time() > killAt) {
                kill();
                killAt = app.time() + dice_.randomf(100, 1500);
            }
            // What is kept of a league may go with the player's next request.
            for (Contender& one : phones_) act(one), look();
        }
        // What still runs comes to its end by itself.
        for (int i = 0; i < 100000 && fault_.empty() && server_->keep<Leagues>().count() > 0; ++i) {
            for (Contender& one : phones_) {
                one.phone->plays = true;
                if (Room* room = this->room(one)) room->giveUp(0);
                look();
                if (server_->session(one.phone->uid).there && !isIn(one)) one.phone->ask("play.quitLeague");
            }
            app.run(0.5);
            look();
        }
        for (const auto& [id, story] : stories_)
            if (story.winners.empty() && !story.wasKilled) fail("a league has no winner");
        return fault_;
    }

    size_t won() const {
        return static_cast<size_t>(std::count_if(stories_.begin(), stories_.end(), [](const auto& one) {
            return !one.second.winners.empty();
        }));
    }
    // Those that nobody came back to after the server was killed.
    size_t forsaken() const { return stories_.size() - won(); }

    struct Figures {
        int fees = 0, prizes = 0, cups = 0; // of players, not of the computer
        int voided = 0;                                  // prizes that weren't played for
        int unseen = 0;                                  // leagues that all players had quit before their end
        int kills = 0, lostLines = 0, absences = 0, restarts = 0, quits = 0, surrenders = 0, timesOut = 0;
    };
    Figures figures;
    App app;

  private:
    static constexpr int fee = 500, cup = 3000, firstCup = 4000, final = 500;

    // What a player's chips must come to, told from what is kept of the player's leagues.
    struct Contender {
        std::unique_ptr<BarePhone> phone;
        double chips = 3000;
        std::string league = {};
        bool isPaid = false;
    };
    struct Story {
        std::set<int> winners; // places
        bool wasKilled = false;
    };

    void fail(const std::string& what) {
        if (fault_.empty()) fault_ = what + ", " + std::to_string(app.time()) + " s after the beginning";
    }

    void start() {
        ServerSettings settings;
        settings.file = "data://players.db";
        files::setRoots({package_, files::roots().data});
        server_ = std::make_unique<GameServer>(settings);
        if (const std::string error = server_->start(); !error.empty()) fail(error);
        server_->players.setFlushing(false);
        won_ = server_->keep<Leagues>().evWon.add([this](const std::string& id, int place) { decided(id, place); });
    }
    // Whatever it hasn't saved is lost.
    void kill() {
        const std::string data = files::roots().data, copy = folder_.path + "/copy";
        std::filesystem::remove_all(copy);
        std::filesystem::copy(data, copy);
        server_.reset();
        std::filesystem::remove_all(data);
        std::filesystem::rename(copy, data);
        for (auto& [id, story] : stories_) story.wasKilled = true;
        ++figures.kills;
        start();
        look();
    }

    Value now(const Contender& one) const { return server_->players.find(one.phone->uid)->part("league")["now"]; }
    bool isIn(const Contender& one) const { return now(one).isTable() && !now(one)["reward"].isTable(); }
    Room* room(const Contender& one) const {
        Battle* battle = server_->keep<Battles>().last(one.phone->uid);
        return battle && !battle->room->isOver() ? battle->room.get() : nullptr;
    }
    static int paidBy(const Value& now) {
        int sum = 0;
        for (const Value& one : now["reward"]["reward"].table()->list()) sum += one["num"].whole();
        return sum;
    }

    // Whoever is still in it has the prize by now.
    void decided(const std::string& id, int winner) {
        Story& story = stories_[id];
        if (!story.winners.insert(winner).second) return; // told once more after a kill
        if (story.winners.size() > 1) fail("a league has two winners");
        figures.unseen += std::none_of(phones_.begin(), phones_.end(),
                                       [&](const Contender& one) { return now(one)["id"].text() == id; });
        for (const Contender& one : phones_) {
            const Value league = now(one);
            if (league["id"].text() != id) continue;
            int place = 0;
            while (league["places"][place + 1]["uid"].text() != one.phone->uid) ++place;
            const auto finalists = Bracket(league["bracket"]).match(Bracket::matches - 1).places;
            const int paid = league["reward"].isTable() ? paidBy(league) : -1;
            const bool isRight = place == winner ? paid == cup || paid == firstCup
                                 : place == finalists[0] || place == finalists[1] ? paid == final
                                                                                 : paid == 0;
            // Matches given up at once bring nothing, nor do many cups among the same people.
            const bool isVoid = league["reward"]["isVoid"].truth();
            figures.voided += isVoid;
            if (isVoid ? paid != 0 : !isRight) fail("a prize of " + std::to_string(paid));
            figures.cups += place == winner;
        }
    }

    void look() {
        for (Contender& one : phones_) {
            const Value league = now(one);
            const double has = server_->players.find(one.phone->uid)->info()["chip"].number();
            if (league["id"].text() != one.league) {
                one.league = league["id"].text();
                one.isPaid = false;
                if (!one.league.empty()) one.chips -= fee, ++figures.fees, stories_[one.league];
            }
            if (league["reward"].isTable() && !std::exchange(one.isPaid, true)) {
                const int prize = paidBy(league);
                one.chips += prize;
                figures.prizes += prize > 0;
            }
            if (has != one.chips)
                fail("somebody has " + std::to_string(has) + " chips, and should have " + std::to_string(one.chips));
        }
    }

    // What a player does in half a second.
    void act(Contender& one) {
        BarePhone& phone = *one.phone;
        Room* const room = this->room(one);
        if (!room) phone.plays = true;
        if (!phone.plays) return dawdle(phone);
        double chance = dice_.unit();
        const auto in = [&chance](double part) { return (chance -= part) < 0; };
        if (!isIn(one)) {
            // Most who are out look on.
            const Value league = now(one);
            const bool isRunning = league.isTable() && Bracket(league["bracket"]).winner() == -1;
            if (in(isRunning ? 0.0005 : 0.1)) enrol(one);
        } else if (in(0.2)) {
            phone.ask("friend.statusFriend", Value::of({{"type", "leagueGame"}}));
        } else if (in(0.003)) {
            phone.hangUp(dice_.randomf(0.2, 50)), ++figures.lostLines;
        } else if (in(0.0005)) {
            phone.sleep(dice_.randomf(5, 100)), ++figures.absences;
        } else if (in(0.0005)) {
            phone.restart(dice_.randomf(0.2, 50)), ++figures.restarts;
        } else if (in(0.001)) {
            phone.ask(dice_.unit() < 0.5 ? "play.quitLeague" : "play.cancelLeague"), ++figures.quits;
        } else if (room && room->ownStrokes(room->seatOf(phone.uid)) > 0 && in(0.03)) {
            room->giveUp(static_cast<int>(dice_.whole(0, 1))), ++figures.surrenders;
        } else if (room && in(0.01)) {
            phone.plays = false;
        }
    }

    void enrol(Contender& one) {
        // Who is broke has a friend.
        if (one.chips < fee) {
            server_->players.find(one.phone->uid)->info().set("chip", one.chips += 3000);
            server_->players.save();
        }
        one.phone->ask("play.applyLeague", Value::of({{"room", 8}, {"id", 1}}));
    }

    // Aims and aims, until the time for the whole match is over.
    void dawdle(BarePhone& phone) {
        phone.ask("play.move_subline", Value::of({{"x", pool::ONE}, {"y", 0}}));
        phone.ask("play.timeLose", {}, [this, &phone](const Value& reply) {
            const Value& left = reply["clocks"][1]; // the server meets phones halfway, by some seconds
            if (phone.plays || !left.isNumber() || left.number() > 2000) return;
            phone.plays = true;
            ++figures.timesOut;
        });
    }

    const std::string package_;
    Random dice_;
    TestFolder folder_;
    MemoryNetwork net_;
    std::unique_ptr<GameServer> server_;
    Handle won_;
    std::vector<Contender> phones_;
    std::map<std::string, Story> stories_; // by the leagues' ids
    std::string fault_;
};

} // namespace leagues
