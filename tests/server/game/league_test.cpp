/*
 * Takes players through cups on a running server, from paying the fee to the prize, and looks at
 * what is left in their records when something comes between. That is a full disk, a restart, a
 * match that is given up, or a player who is away. The cases enrol by phone, let the app's time
 * run until the cup or a match has begun, and end matches by letting one seat give up. They then
 * read the player's "now", where the cup stands with its bracket and its reward.
 */
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "game/rules/guides.h"
#include "server/game/leagues.h"
#include "server/store/database.h"
#include "tests/server/game/bare_phone.h"
#include "tests/server/game/phone.h"
#include "tests/support/folder.h"
#include "tests/support/full_disk.h"

#include <doctest/doctest.h>

#include <ctime>

namespace {

// A day of January 2027, which has a Saturday on the 16th, on the clock of wherever this runs.
double localTime(int day, int hour) {
    std::tm moment{};
    // Years count from 1900 and the month is left at 0, which is January. The -1 has mktime find
    // out about summer time, so the hour is right in any zone.
    moment.tm_year = 127, moment.tm_mday = day, moment.tm_hour = hour, moment.tm_isdst = -1;
    return static_cast<double>(std::mktime(&moment));
}
constexpr int fee = 500;

// A server that can be started again over the same folder. The app, the network and the settings
// stay, so only what was saved comes through a restart.
struct Hall {
    explicit Hall(const std::string& file = "") {
        app.setWallTime(localTime(16, 12)); // all cups are open
        files::setRoots({"build/package", folder.path + "/data"});
        settings.file = file;
        start();
    }
    // Also anew.
    void start() {
        // The old server has to be gone first. Assigning the new one alone would build it while
        // the old one still holds the port and the database.
        server = nullptr;
        server = std::make_unique<GameServer>(settings);
        REQUIRE(server->start() == "");
    }

    TestFolder folder;
    App app;
    MemoryNetwork net;
    ServerSettings settings;
    std::unique_ptr<GameServer> server;

    double chips(const BarePhone& phone) { return server->players.find(phone.uid)->info()["chip"].number(); }
    // Answers with the refusal, 0 when the player is let in, and -1 when no reply came, so a lost
    // line isn't taken for a success.
    int enrol(BarePhone& phone, int mode = 1) {
        const Value reply = phone.replyTo("play.applyLeague", Value::of({{"room", 8}, {"id", mode}}));
        return reply.isNothing() ? -1 : reply["err"].whole();
    }
    // Looks every half second of the app's time, first before any has passed and once more at the
    // end. What holds already costs no time.
    bool await(double seconds, const std::function<bool()>& holds) {
        for (double waited = 0; waited < seconds; waited += 0.5) {
            if (holds()) return true;
            app.run(0.5);
        }
        return holds();
    }
};

} // namespace

TEST_CASE("who was refused for want of room on the disk plays in no cup, and pays for none") {
    Hall hall("data://players.db");
    BarePhone ann;
    hall.app.run(1);
    const double before = hall.chips(ann);
    {
        // The disk is full for as long as this lives, so the block sets how long saving fails.
        const FullDisk full;
        hall.enrol(ann); // closes the line; from now on each request is saved by itself
        hall.app.run(5);
        CHECK(hall.enrol(ann) == errors::notSaved);
    }
    hall.app.run(60);
    // A minute is enough for a cup to begin and take its fee, as the end of this case shows. Here
    // it must not have happened.
    CHECK(hall.chips(ann) == before);
    CHECK(hall.enrol(ann) == 0);
    hall.app.run(60);
    CHECK(hall.chips(ann) == before - fee);
}

TEST_CASE(
    "who asks for a place once more, since the server has started anew, is still in the cup that was paid") {
    Hall hall("data://players.db");
    Phone ann(hall.app);
    const Value in = ann.ask("user.guest");
    // The same numbers are sent each time, so the second call looks to the server like the first
    // one repeated, with the quitting of an earlier cup before it.
    const auto enrol = [&] {
        ann.ask("play.quitLeague", Value::of({{"askId", 1}})); // the one before
        return ann.ask("play.applyLeague", Value::of({{"id", 1}, {"askId", 2}}));
    };
    const std::string cup = enrol()["league"].text();
    const auto paid = [&] {
        return hall.server->players.find(in["uid"].text())->part("league")["now"]["id"].text();
    };
    // Waits until the cup stands in the player's record. Before that, a restart would have nothing
    // to bring back.
    REQUIRE(hall.await(60, [&] { return !cup.empty() && paid() == cup; }));
    hall.start();
    ann.dial();
    // The new server knows the phone only by the session it got before; the number of the cup then
    // has to be the old one.
    ann.ask("conn.resume", Value::of({{"sid", in["sid"]}}));
    CHECK(enrol()["league"].text() == cup);
    CHECK(paid() == cup);
}

TEST_CASE(
    "who can't leave a cup for want of room on the disk is still in it, and so is who can't enter another") {
    Hall hall("data://players.db");
    BarePhone ann;
    hall.app.run(1);
    ann.plays = false;
    REQUIRE(hall.enrol(ann) == 0);
    const auto battle = [&] { return hall.server->keep<Battles>().last(ann.uid); };
    REQUIRE(hall.await(60, [&] { return battle() != nullptr; }));
    // Taken after the fee, so an equal sum later means that nothing was given back and nothing
    // taken twice.
    const double paid = hall.chips(ann);
    // Three places have to agree: the player's record, the room of the match and the list of cups.
    // A failed save that was undone in only one of them would show here.
    const auto isIn = [&] {
        const Value now = hall.server->players.find(ann.uid)->part("league")["now"];
        return now.isTable() && !battle()->room->isOver() &&
               hall.server->keep<Leagues>().standing(*hall.server->players.find(ann.uid))["match"].isTable();
    };
    // Entering another cup leaves the present one, so the refusal has to come before anything is
    // left.
    CHECK(hall.enrol(ann, 2) != 0); // too dear
    CHECK(isIn());
    {
        const FullDisk full;
        for (int tries = 0; tries < 2; ++tries) { // the first one learns of it
            CHECK(ann.replyTo("play.quitLeague")["err"].whole() == errors::notSaved);
            CHECK(hall.enrol(ann) == errors::notSaved);
        }
        CHECK(isIn());
    }
    hall.app.run(20);
    CHECK(isIn());
    // The case runs from its beginning for each of the two endings, with a new hall. The checks
    // below them hold for both.
    SUBCASE("and leaves it later") {
        CHECK(ann.replyTo("play.quitLeague")["err"].isNothing());
        CHECK(battle()->room->isOver());
        hall.app.run(20);
        CHECK(hall.chips(ann) == paid);
    }
    SUBCASE("and leaves it for another match, which no cup ends") {
        ann.play("play.apply", Value::of({{"id", 1}}));
        hall.app.run(60);
        CHECK(ann.isPlaying());
        CHECK(battle()->mode.name == std::string("club"));
    }
    CHECK_FALSE(hall.server->players.find(ann.uid)->part("league")["now"].isTable());
    CHECK(hall.server->keep<Leagues>().count() == 0);
}

TEST_CASE("who leaves a cup in the frame in which the disk fills is still in it") {
    Hall hall("data://players.db");
    BarePhone ann;
    hall.app.run(1);
    ann.plays = false;
    REQUIRE(hall.enrol(ann) == 0);
    const auto isIn = [&] { return hall.server->players.find(ann.uid)->part("league")["now"].isTable(); };
    REQUIRE(hall.await(60, isIn));
    {
        const FullDisk full;
        // Two requests without time between them, so they meet in one frame. The first gives the
        // server something to save by itself, and the quitting has to be taken back when that
        // fails.
        ann.ask("guide.finishGuide", Value::of({{"guideId", guides::lobbyVisited}}));
        ann.ask("play.quitLeague");
        hall.app.run(5);
    }
    CHECK(isIn());
}

TEST_CASE("who comes back to a cup's match that is over hears so at once, for the next may begin") {
    Hall hall;
    BarePhone ann;
    hall.app.run(1);
    ann.plays = false;
    REQUIRE(hall.enrol(ann) == 0);
    const auto battle = [&] { return hall.server->keep<Battles>().last(ann.uid); };
    REQUIRE(hall.await(60, [&] { return battle() != nullptr; }));
    // The other seat gives up, so she has won a match that her phone knows nothing of yet.
    battle()->room->giveUp(1 - battle()->room->seatOf(ann.uid));
    const Value reply = ann.replyTo("play.reline");
    CHECK(reply["err"].whole() == errors::over);
    CHECK(reply["result"].text() == "win");
}

TEST_CASE("a cup lets in whom it can, and nobody out once it has begun") {
    Hall hall;
    BarePhone ann;
    hall.app.run(1);
    // Tries a cup at a given time and takes the place back at once, before the cup can begin and
    // cost something.
    const auto at = [&](int day, int hour, int cup) {
        hall.app.setWallTime(localTime(day, hour));
        const int refusal = hall.enrol(ann, cup);
        ann.ask("play.cancelLeague");
        hall.app.run(0.3);
        return refusal;
    };
    // Open from ten, and closed again at ten in the evening: 9 and 22 are refused with the same
    // number, 10 isn't.
    CHECK(at(15, 9, 1) == 320101);
    CHECK(at(15, 10, 1) == 0);
    CHECK(at(15, 22, 1) == 320101);
    CHECK(at(15, 12, 3) == 320101); // a Friday
    CHECK(at(15, 12, 2) != 0);      // too dear
    CHECK(at(15, 12, 4) != 0);      // there is none
    hall.server->players.find(ann.uid)->info().set("ticket", 2);
    // Early on a Sunday the third cup is open. It is paid with tickets, so the chips are still the
    // 3000 of the start.
    CHECK(at(17, 3, 3) == 0);
    CHECK(hall.chips(ann) == 3000);

    hall.app.setWallTime(localTime(16, 12));
    REQUIRE(hall.enrol(ann) == 0);
    // The fee is taken when the cup begins and not on enrolling. From then on the place can't be
    // given back.
    REQUIRE(hall.await(30, [&] { return hall.chips(ann) == 3000 - fee; }));
    CHECK(ann.replyTo("play.cancelLeague")["err"].whole() == 320102);
    CHECK(hall.chips(ann) == 3000 - fee);
    const bool isOver = hall.await(600, [&] {
        const Battle* battle = hall.server->keep<Battles>().last(ann.uid);
        // She wins whatever match she is in, again and again, until the cup has no more of them
        // and lets her go.
        if (battle && !battle->room->isOver()) battle->room->giveUp(1 - battle->room->seatOf(ann.uid));
        return !hall.server->keep<Leagues>().isIn(ann.uid);
    });
    REQUIRE(isOver);
    hall.app.run(1);
    CHECK(ann.replyTo("play.cancelLeague")["err"].whole() == 320102);
}

TEST_CASE("a tester's league fills at once, and nobody else's does") {
    Hall hall;
    BarePhone ann;
    hall.app.run(1);
    const auto fill = [&] {
        return ann.replyTo("play.newEightLeagueAI", Value::of({{"id", 1}, {"room", 8}}));
    };
    REQUIRE(hall.enrol(ann) == 0);
    // Others get the answer for a command that doesn't exist, so they don't learn that there is
    // one.
    CHECK(fill()["err"].whole() == errors::unknownCommand);
    hall.server->settings.testers = {ann.uid};
    // A cup has eight places and she holds one, which leaves seven to fill. It then begins within
    // a second.
    CHECK(fill()["data"]["added"].whole() == 7);
    CHECK(hall.await(1, [&] { return hall.chips(ann) == 3000 - fee; }));
    CHECK(fill()["err"].whole() == 320102);
}

TEST_CASE("a cup that is won on a full disk is the player's as soon as there is room") {
    Hall hall("data://players.db");
    BarePhone ann;
    hall.app.run(1);
    ann.thinks = false;
    hall.server->players.find(ann.uid)->info().set("chip", 100000);
    const auto now = [&] { return hall.server->players.find(ann.uid)->part("league")["now"]; };
    // Waits until both have struck. False when she is beaten by then.
    Room* room = nullptr;
    const auto plays = [&] {
        REQUIRE(hall.await(600, [&] {
            const Battle* battle = hall.server->keep<Battles>().last(ann.uid);
            room = battle && !battle->room->isOver() ? battle->room.get() : nullptr;
            return now()["reward"].isTable() ||
                   (room && room->ownStrokes(room->seatOf(ann.uid)) > 0 &&
                    room->referee().figures(1 - room->seatOf(ann.uid)).strokes > 0);
        }));
        return !now()["reward"].isTable();
    };
    const auto win = [&] { room->giveUp(1 - room->seatOf(ann.uid)); };
    bool isFinal = false;
    for (int tries = 0; tries < 20 && !isFinal; ++tries) {
        REQUIRE(hall.enrol(ann) == 0);
        // Eight players make three rounds. Two are won, and the third is left open once both have
        // struck. The second between lets the server go on, or the old match would be looked at
        // again; a defeat ends the chain and another cup is tried.
        isFinal = plays() && (win(), hall.app.run(1), plays()) && (win(), hall.app.run(1), plays());
    }
    REQUIRE(isFinal);
    {
        // Giving up happens in memory. The cup gets to saving it only as time runs, and by then
        // the disk is full.
        win();
        const FullDisk full;
        hall.app.run(3);
        CHECK_FALSE(now()["reward"].isTable());
    }
    // Emptied here, so the message counted below can only have come after there was room again.
    ann.heard.clear();
    hall.app.run(20);
    REQUIRE(now()["reward"].isTable());
    CHECK(now()["reward"]["reward"].size() > 0);
    CHECK(std::count(ann.heard.begin(), ann.heard.end(), "play.agendReward") > 0);
    CHECK(hall.server->keep<Leagues>().count() == 0);
}

TEST_CASE("who is out of a cup hears who has won it, though there was no room on the disk for that") {
    Hall hall;
    BarePhone ann;
    hall.app.run(1);
    ann.plays = false;
    REQUIRE(hall.enrol(ann) == 0);
    const auto battle = [&] { return hall.server->keep<Battles>().last(ann.uid); };
    REQUIRE(hall.await(60, [&] { return battle() != nullptr; }));
    // She loses the first match herself, so the rest of the cup goes on without her and only the
    // news of the winner is still to come.
    battle()->room->giveUp(battle()->room->seatOf(ann.uid));
    hall.app.run(1);
    const auto isWon = [&] {
        const Value now = hall.server->players.find(ann.uid)->part("league")["now"];
        return Bracket(now["bracket"]).winner() != -1;
    };
    REQUIRE_FALSE(isWon());
    bool wasFull = false; // for the save that has the winner in it
    // Refuses a single save. While nobody has won it says yes; on the first call with a winner in
    // the record it sets wasFull and says no; after that wasFull alone makes it yes.
    Database::hasRoom = [&] { return wasFull || !(wasFull = isWon()); };
    CHECK(hall.await(3000, [&] {
        // A sign of life at each look, as the phone would otherwise be silent for up to 3000
        // seconds.
        ann.ask("conn.p");
        return wasFull;
    }));
    // The function holds on to variables of this case and has to be taken out before they are
    // gone.
    Database::hasRoom = nullptr;
    // The save failed, so the winner is out of the record again until it is tried once more.
    CHECK_FALSE(isWon());
    ann.heard.clear();
    hall.app.run(20);
    CHECK(isWon());
    CHECK(std::count(ann.heard.begin(), ann.heard.end(), "play.agenda") > 0);
}

TEST_CASE("a cup that the house has won for somebody who is away brings nothing") {
    Hall hall;
    Value now;
    // The house may lose, too.
    for (int tries = 0; tries < 10 && Bracket(now["bracket"]).winner() == -1; ++tries) {
        BarePhone ann;
        hall.app.run(1);
        ann.thinks = false;
        REQUIRE(hall.enrol(ann) == 0);
        const auto isOver = [&] {
            now = hall.server->players.find(ann.uid)->part("league")["now"];
            Battle* battle = hall.server->keep<Battles>().last(ann.uid);
            if (!battle || battle->room->isOver()) return now["reward"].isTable();
            Room& room = *battle->room;
            const int own = room.seatOf(ann.uid);
            // The referee counts all strokes of a seat, the room those the player made. The
            // difference is what the house has played for her.
            const int byHouse = room.referee().figures(own).strokes - room.ownStrokes(own);
            // Three strokes of her own come first, so the prize isn't withheld for want of
            // playing; being away has to be the reason.
            if (room.ownStrokes(own) == 3) ann.hangUp(1e6); // three strokes, and now the house
            if (byHouse >= 4) room.giveUp(1 - own);
            return false;
        };
        REQUIRE(hall.await(6000, isOver));
    }
    CHECK(Bracket(now["bracket"]).winner() != -1);
    CHECK(now["strokes"].whole() >= 3);
    CHECK(now["reward"]["isVoid"].truth());
    CHECK(now["reward"]["wasAway"].truth());
    CHECK(now["reward"]["reward"].size() == 0);
}

TEST_CASE(
    "a cup among one's own guests brings nothing unless it is played, and then only a few times a day") {
    Hall hall;
    std::vector<std::unique_ptr<BarePhone>> phones;
    // Eight phones fill a cup of eight, so no computer plays in it.
    for (int i = 0; i < 8; ++i) phones.push_back(std::make_unique<BarePhone>());
    hall.app.run(1);
    int firstPrizes = 0;
    // The others give up, at once or when both have struck the balls.
    const auto play = [&](bool isPlayed, const BarePhone& ann) {
        const auto now = [&] { return hall.server->players.find(ann.uid)->part("league")["now"]; };
        for (const auto& one : phones)
            one->ask("ladder.getLadderInfo"); // whoever was silent for long dials anew
        hall.app.run(3);
        for (const auto& one : phones) {
            hall.server->players.find(one->uid)->info().set("chip", 100000);
            one->plays = isPlayed, one->thinks = false;
            REQUIRE(hall.enrol(*one) == 0);
        }
        const auto isOver = [&] {
            // Counts down to 0 without going below it, which an unsigned number can't. Both
            // players of a match lead to the same room, and the second finds it over.
            for (size_t i = phones.size(); i-- > 0;) {
                Battle* battle = hall.server->keep<Battles>().last(phones[i]->uid);
                if (!battle || battle->room->isOver()) continue;
                Room& room = *battle->room;
                const int own = room.seatOf(ann.uid);
                if (!isPlayed || (room.ownStrokes(0) > 0 && room.ownStrokes(1) > 0))
                    room.giveUp(own == -1 ? 0 : 1 - own);
            }
            return now()["reward"].isTable();
        };
        REQUIRE(hall.await(1000, isOver));
        return now();
    };
    // She may be beaten before.
    const auto cup = [&](bool isPlayed, const BarePhone& ann) {
        Value now = play(isPlayed, ann);
        for (int tries = 0; tries < 9 && Bracket(now["bracket"]).winner() == -1; ++tries)
            now = play(isPlayed, ann);
        CHECK(Bracket(now["bracket"]).winner() != -1);
        double chips = 0;
        for (const Value& one : now["reward"]["reward"].table()->list()) chips += one["num"].number();
        // More than 3000 chips come only with the extra of the week's first cup, so this counts
        // how often that was paid.
        firstPrizes += chips > 3000; // with what the week's first cup brings
        return chips > 0;
    };
    CHECK_FALSE(cup(false, *phones[0]));
    int paid = 0;
    // Five cups won by playing on one day: some have to be paid, but not all five.
    for (int i = 0; i < 5; ++i) paid += cup(true, *phones[0]);
    CHECK(paid >= 2);
    CHECK(paid <= 4);
    CHECK(firstPrizes == 1);
    // Each new account would have the week's first cup once.
    for (size_t i = 1; i < 8; ++i) cup(true, *phones[i]);
    // The seven others win a cup each, too. Several get the extra, but there are at most six among
    // eight accounts, so new accounts don't bring it without end.
    CHECK(firstPrizes > 1);
    CHECK(firstPrizes <= 6);
}
