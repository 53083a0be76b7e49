// Each of the server's saves is refused once, for a frame and for longer than a match is remembered: nothing is lost,
// and nothing comes twice.
#include "engine/core/number.h"
#include "engine/io/files.h"
#include "game/frame/by_key.h"
#include "game/league/net_league.h"
#include "game/session/net_payments.h"
#include "game/session/net_props.h"
#include "game/session/user_info.h"
#include "server/game/activities.h"
#include "server/game/leagues.h"
#include "server/game/orders.h"
#include "server/game/rewards.h"
#include "server/store/database.h"
#include "tests/journeys/journey.h"

#include <set>

namespace {

constexpr const char *sixtyGems = "16302013", *phoneCard = "15901001";
constexpr double aFrame = 0, twelveMinutes = 720;

// The server's own; the phone's has room.
struct ScantDisk {
    ScantDisk() {
        Database::hasRoom = [this] {
            if (++count_ == fullAt_) until_ = app().time() + lasting_;
            return !isFull();
        };
    }
    ~ScantDisk() { Database::hasRoom = nullptr; }
    // From the save of that number on it has no room for so long.
    void fillAt(int number, double seconds) { count_ = 0, fullAt_ = number, lasting_ = seconds, until_ = -1; }
    void clear() { fullAt_ = 0, until_ = std::min(until_, 0.0); }
    bool wasFull() const { return until_ >= 0; }
    bool isFull() const { return app().time() <= until_; }

  private:
    int count_ = 0, fullAt_ = 0;
    double lasting_ = 0, until_ = -1;
};

// Whoever is refused tries again.
struct Patron : Journey {
    Patron() {
        program->app.setWallTime(1800100800);                // a Saturday at noon: all cups are open
        phone.answers[textkeys::replace("${PAY_TEST}")] = 0; // yes
        begin();
        // Once only these bring more.
        kept().part("bought").set(sixtyGems, 1);
        activities::takeFirstWin(kept(), 1);
        wait(1);
    }

    // Server and game begin anew, with what they have kept, and lead there.
    void begin(const char* to = "btn_mainui_cue") {
        disk.clear();
        ServerSettings settings;
        settings.file = "data://players.db";
        settings.playMoney = settings.grown = true;
        game = nullptr;
        serve(settings);
        server->players.setFlushing(false);
        start();
        enter();
        REQUIRE(passUntil(60, [&] {
            // A cup is shown until the server knows that it was seen.
            if (sees("btn_leagueCup_continue")) tap("btn_leagueCup_continue"), leaveFor("main");
            return sees(to);
        }));
        wait(3);
    }
    // In longer frames than a phone's, since nobody looks.
    void pass(double seconds) {
        for (const double end = app().time() + seconds; app().time() < end;) program->app.frame(0.1);
    }
    bool passUntil(double most, const std::function<bool()>& holds) {
        bool isSo = holds();
        for (const double end = app().time() + most; app().time() < end && !isSo; isSo = holds()) pass(0.5);
        return isSo;
    }
    Room* room() {
        Battle* battle = server->keep<Battles>().last(userInfo().getUid());
        return battle && !battle->room->isOver() ? battle->room.get() : nullptr;
    }
    void win() {
        REQUIRE(passUntil(100, [&] { return room() != nullptr; }));
        pass(8);
        room()->giveUp(1 - room()->seatOf(userInfo().getUid()));
    }

    void playMatch() {
        leaveFor("clubReady");
        REQUIRE(passUntil(1500, [&] {
            if (sees("btn_readyStart_start")) tapAt(middle(*find("btn_readyStart_start")));
            return passUntil(20, [&] { return sees("cut_powerBar_cue"); });
        }));
        win();
        REQUIRE(passUntil(900, [&] { return sees("btn_resultBg_left"); }));
        tap("btn_resultBg_left");
    }
    void enterCup() {
        leaveFor("leagueEnroll");
        REQUIRE(passUntil(1500, [&] {
            if (sees("btn_championship_entrance")) tapIn("lpl_championship", {190, 460});
            return passUntil(20, [&] { return sees("src_leagueList_8to4"); });
        }));
        cup = kept().part("league")["now"].clone();
        REQUIRE(passUntil(1500, [&] { return room() != nullptr; }));
        // The match is lost by leaving. Who can't leave may have won it meanwhile, and be in the next one.
        std::set<std::string> matches;
        REQUIRE(passUntil(1500, [&] {
            bool isOut = false;
            net<Net_league>().quitLeague([&](const Value& error, const Value&) { isOut = !error.truth(); });
            const bool hasLeft = passUntil(4, [&] { return isOut; });
            matches.insert(server->keep<Battles>().last(userInfo().getUid())->room->plan().id);
            return hasLeft;
        }));
        matchesWon += static_cast<double>(matches.size()) - 1;
        leaveFor("main");
    }
    // Of the cup that was entered last only the final is left.
    void beginFinal() {
        REQUIRE(cup.isTable());
        const int own = League(cup).placeOf(userInfo().getUid());
        Bracket bracket;
        for (int number = 0; number < Bracket::matches - 1; ++number) {
            const auto [one, other] = bracket.match(number).places;
            bracket.decide(number, other == own ? other : one);
        }
        cup.set("bracket", bracket.kept());
        cup.set("strokes", 9);
        kept().part("league").set("now", cup.clone());
        begin("src_leagueList_2to1");
    }
    void winCup() {
        win();
        REQUIRE(passUntil(900, [&] { return sees("btn_leagueCup_continue"); }));
        tap("btn_leagueCup_continue");
    }
    // The store tells the server of it as soon as that has room.
    void buyGems() {
        const auto orders = [&] {
            return std::vector<Value::Field>(kept().part("orders").table()->fields());
        };
        REQUIRE(passUntil(1500, [&] {
            if (orders().empty()) net<Net_payments>().payBy("LOGIN", sixtyGems);
            pass(4);
            return !orders().empty() && orderPaid(*server, userInfo().getUid(), orders()[0].key.text());
        }));
        // A phone that no longer asks hears of it with the next start.
        if (!passUntil(10, [&] { return orders().empty(); })) begin();
    }
    void sendCard() {
        const auto card = [] {
            for (const PropPtr& one : net<Net_props>().getPropsList())
                if (one->id == phoneCard) return one;
            return PropPtr();
        };
        REQUIRE(card());
        REQUIRE(passUntil(1500, [&] {
            net<Net_props>().sendToPhone(card(), "13345678901");
            return passUntil(4, [&] { return !card(); });
        }));
    }

    // What the game has of the player, and where the server has something else.
    std::string belongings() const {
        std::string all;
        for (const char* field : {"chip", "gem", "ticket", "piece", "lv", "exp"}) {
            const Value here = userInfo().get(field), there = kept().info()[field];
            all += field + std::string(" ") + written(here) +
                   (here == there ? "" : " not " + written(there)) + ", ";
        }
        for (const PropPtr& one : net<Net_props>().getPropsList())
            all += one->id + " x" + std::to_string(one->num) + ", ";
        return all;
    }
    // Chips, gems, matches but for those that nobody meant to play, and orders for prizes.
    std::vector<double> tally() const {
        return {userInfo().getCurNumByType("chip"), userInfo().getCurNumByType("gem"),
                kept().part("form")["matches"].number() - matchesWon,
                static_cast<double>(files::list("data://prizes").size())};
    }

    ScantDisk disk;
    Value cup;
    double matchesWon = 0; // while the player couldn't leave their cup
};

const struct {
    const char* name;
    void (Patron::*happen)();
    void (*prepare)(Patron& patron);
    std::vector<double> brings; // see tally()
} dealings[] = {
    {"a match is won", &Patron::playMatch, nullptr, {50, 0, 1, 0}},
    {"a cup is entered", &Patron::enterCup, nullptr, {-500, 0, 0, 0}},
    {"a cup is won", &Patron::winCup, [](Patron& patron) { patron.beginFinal(); }, {3000, 0, 1, 0}},
    {"gems are bought", &Patron::buyGems, nullptr, {0, 60, 0, 0}},
    {"a phone card is sent for",
     &Patron::sendCard,
     [](Patron& patron) {
         give(patron.kept(), {"item", phoneCard, "", 1, false});
         patron.begin();
     },
     {0, 0, 0, 1}},
};

} // namespace

TEST_CASE("whichever save the server's disk has no room for, nothing is lost or doubled") {
    Patron patron;
    for (const auto& one : dealings)
        for (const double seconds : {aFrame, twelveMinutes})
            for (int number = 1;; ++number) {
                CAPTURE(std::string(one.name));
                CAPTURE(seconds);
                CAPTURE(number);
                if (one.prepare) one.prepare(patron);
                std::vector<double> expected = patron.tally();
                for (size_t i = 0; i < expected.size(); ++i) expected[i] += one.brings[i];
                patron.disk.fillAt(number, seconds);
                (patron.*one.happen)();
                patron.passUntil(900, [&] { return !patron.disk.isFull(); });
                patron.pass(20);
                const bool wasFull = patron.disk.wasFull();
                const std::string has = patron.belongings();
                CAPTURE(has);
                CHECK(has.find("not") == has.npos);
                CHECK(patron.tally() == expected);
                if (!wasFull) break;
                patron.begin();
                CHECK(has == patron.belongings());
            }
}
