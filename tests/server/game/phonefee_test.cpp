/*
 * Plays whole matches at a booth that is open for part of the day, and checks what entries cost,
 * which points a match brings and who gets a prize when a board closes. The fixture sets the clock
 * to 13 o'clock and then starts the server; phones enter, simulated seconds pass until the room is
 * over, and the results are read both from the phones' replies and from the server's records. The
 * clock is the shared state that matters: it decides whether the booth is open, which board counts
 * and whether the day's entries are used up, so tests set it again where play has moved it.
 */
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "server/game/battles.h"
#include "server/game/boards.h"
#include "tests/server/game/bare_phone.h"

#include <doctest/doctest.h>

namespace {

constexpr const char* booth =
    "13401001"; // open from 10 to 22, boards until 14, 18 and 22; 200 after two entries
// A whole number of days in seconds, so that midnight + 13 * anHour is 13 o'clock by the booth's
// hours.
constexpr double midnight = 20000.0 * 86400, anHour = 3600;

// The clock is set before the server starts, to an hour at which the booth is open and its first
// board has not closed. Only the package folder is changed; the data folder stays as it was.
struct PhoneBooth {
    PhoneBooth() {
        app.setWallTime(midnight + 13 * anHour);
        files::setRoots({"build/package", files::roots().data});
        REQUIRE(server.start() == "");
    }
    App app;
    MemoryNetwork net;
    GameServer server{ServerSettings{}};

    // Needs a phone that has logged in: without a known uid there is no player to refer to. Hence
    // the app.run(1) after the phones are made in each test.
    const Player& player(const BarePhone& phone) { return *server.players.find(phone.uid); }
    double chips(const BarePhone& phone) { return player(phone).info()["chip"].number(); }
    void enter(BarePhone& phone) { phone.play("play.applyPhonefee", Value::of({{"phonefeeId", booth}})); }
    int used(BarePhone& phone) {
        return phone.replyTo("phonefee.getPhonefeeFreeInfo")["data"]["phonefeeFreeInfo"][booth].whole();
    }
};

} // namespace

TEST_CASE_FIXTURE(
    PhoneBooth,
    "two entries a day are free, the third is paid, and each match brings the points that it tells") {
    BarePhone ann(0.9), ben(0.3);
    app.run(1);
    // Taken once for all three matches, so the check in the loop is on the sum: nothing is gone
    // after the first and second, 200 after the third.
    const double before = chips(ann);
    double points = 0;
    for (int match = 1; match <= 3; ++match) {
        CAPTURE(match);
        CHECK(used(ann) == match - 1);
        enter(ann), enter(ben);
        app.run(10);
        REQUIRE(ann.isPlaying());
        CHECK(chips(ann) == before - (match == 3 ? 200 : 0));
        // Simulated seconds with an upper bound, so a match that doesn't end fails the checks
        // below instead of hanging the test. Both phones must have finished, since both enter
        // again in the next round.
        for (int second = 0; second < 3000 && (ann.isPlaying() || ben.isPlaying()); ++second) app.run(1);
        app.run(1);
        const Value told = ann.settled[ann.result.text()];
        double sum = 0;
        for (const char* part :
             {"basicScore", "vipScore", "comboShotScore", "comboNumScore", "goalDifferenceScore"})
            sum += told[part].number();
        CHECK(told["phonefeeScore"].number() == sum);
        points += sum;
        // The phone can ask for the result again by the game's id, and must get the same as it was
        // told at the end.
        const Value info = ann.replyTo("phonefee.settle",
                                       Value::of({{"gameId", ann.match["gameId"]}}))["data"]["settleInfo"];
        CHECK(info["settleData"].same(ann.settled));
        app.setWallTime(midnight + 13 * anHour); // before its board closes
    }
    app.run(61);
    // The same request is asked three times and answered by the clock: settle1 at 13 o'clock, a
    // board without ann after 14:30, and err at 23 o'clock.
    const Value board = Value::of({{"rankType", booth}, {"settleId", ""}});
    const Value own = ann.replyTo("rank.getUserRankByType", board);
    CHECK(own["rankData"]["rankValue"].number() == points);
    CHECK(own["settleId"].text() == "settle1");
    CHECK(points > 0);

    // Over: the next one is empty, the closed one can still be read, and the best have their mail once.
    for (int i = 0; i < 20; ++i) { // only the first tenth is paid
        const Player& other = server.players.create(false);
        // A clone, because setting the points on the next line would otherwise change ann's own
        // boards. With these twenty, ann and ben make 22, so that a tenth has room for somebody.
        other.setPart("boards", player(ann).part("boards").clone());
        other.part("boards").set(std::string(booth) + "settle1", 1);
    }
    const auto letters = [&] { return player(ann).part("mails").size(); };
    const int had = letters();
    app.setWallTime(midnight + 14.5 * anHour);
    app.run(130);
    CHECK(letters() == had + 1);
    CHECK(player(ann).part("mails")[1]["reward"][1]["itemID"].text().substr(0, 3) == "159"); // a phone card
    CHECK(ann.replyTo("rank.getUserRankByType", board)["rankData"]["index"].whole() == -1);
    const Value closed = Value::of({{"rankType", booth}, {"settleId", "settle1"}});
    CHECK(ann.replyTo("rank.getUserRankByType", closed)["rankData"]["rankValue"].number() == points);

    // At night nobody gets in, and the day's entries are free again after it.
    app.setWallTime(midnight + 23 * anHour);
    // At 23 o'clock the booth has been closed for an hour, so the phone is refused instead of
    // waiting for an opponent.
    enter(ann);
    app.run(1);
    CHECK(ann.refusal == 220804);
    CHECK(ann.replyTo("rank.getUserRankByType", board)["settleId"].text() == "err");
    // 35 hours after midnight is 11 o'clock of the next day, when the booth is open again.
    app.setWallTime(midnight + 35 * anHour);
    CHECK(used(ann) == 0);
}

TEST_CASE_FIXTURE(PhoneBooth, "who lets the house play has no points and learns nothing") {
    BarePhone ann, ben;
    ann.plays = false;
    app.run(1);
    enter(ann), enter(ben);
    app.run(9);
    const Room& room = *server.keep<Battles>().last(ann.uid)->room;
    const int seat = room.seatOf(ann.uid);
    const Value exp = player(ann).info()["exp"];
    // Ann's phone goes away during the match, and the house plays on her seat. The loop below
    // waits for a stroke from that seat; strokes counts it, while ownStrokes, for what the player
    // did herself, must stay 0.
    ann.hangUp(1000);
    for (int second = 0; second < 300 && room.referee().figures(seat).strokes == 0; ++second) app.run(1);
    REQUIRE(room.ownStrokes(seat) == 0);
    REQUIRE(!room.isOver());
    // Ben gives up so that ann wins. The win is recorded, yet it brings no points and leaves her
    // experience as it was.
    ben.ask("play.give_up");
    app.run(1);
    const Value last = player(ann).part("phonefee")["last"];
    CHECK(last["result"].text() == "win");
    CHECK(last["settleData"]["win"]["phonefeeScore"].number() == 0);
    CHECK(player(ann).info()["exp"] == exp);
}

TEST_CASE_FIXTURE(PhoneBooth, "whoever wins gets more points than the loser, also with fewer balls potted") {
    BarePhone ann(0.9), ben(0.3);
    app.run(1);
    enter(ann), enter(ben);
    app.run(10);
    Room* room = server.keep<Battles>().last(ann.uid)->room.get();
    const int seat = room->seatOf(ann.uid);
    // Ann's own balls less ben's; the seats are 0 and 1, so 1 - seat is the other one.
    const auto lead = [&] {
        return room->referee().figures(seat).ownBalls - room->referee().figures(1 - seat).ownBalls;
    };
    // Ann must be ahead in balls and have made enough strokes of her own, or the points below
    // would say nothing about a loser who had really played.
    const auto hasPlayed = [&] { return lead() >= 1 && room->ownStrokes(seat) >= Merit::fewStrokes; };
    for (int second = 0; second < 3000 && !hasPlayed() && !room->isOver(); ++second) app.run(1);
    REQUIRE(hasPlayed());
    ann.ask("play.give_up");
    app.run(20);
    const auto points = [](const BarePhone& phone) {
        const Value& told = phone.settled[phone.result.text()];
        return told["basicScore"].number() + told["goalDifferenceScore"].number();
    };
    CHECK(ben.result.text() == "win");
    // Basic score and goal difference together: 6 for ben, who wins because ann gives up, against
    // 2 for ann, who led in balls.
    CHECK(points(ben) == 6);
    CHECK(points(ann) == 2);
}

// Ten accounts play in pairs, 0 against 1, 2 against 3 and so on, and the odd one gives up at
// once. The five winners have points on the board, but after it closes none of the ten has a new
// letter.
TEST_CASE_FIXTURE(PhoneBooth, "accounts that only sit there win nothing for the first of them") {
    std::vector<std::unique_ptr<BarePhone>> own;
    for (int i = 0; i < 10; ++i) {
        own.push_back(std::make_unique<BarePhone>());
        own.back()->plays = false;
    }
    app.run(1);
    const int letters = player(*own[0]).part("mails").size();
    for (size_t i = 0; i < own.size(); i += 2) {
        enter(*own[i]), enter(*own[i + 1]);
        app.run(2);
        // The pairs enter one after the other so that these two meet; the rest of the test counts
        // on it.
        REQUIRE(own[i]->match["enemy"]["uid"].text() == own[i + 1]->uid);
        own[i + 1]->replyTo("play.give_up");
    }
    // Who has won is on the board; who has given up at once has no points.
    const std::string points = std::string(booth) + "settle1";
    for (size_t i = 0; i < own.size(); ++i)
        CHECK((player(*own[i]).part("boards")[points].number() > 0) == (i % 2 == 0));
    app.setWallTime(midnight + 14.5 * anHour);
    app.run(130);
    for (const auto& one : own) CHECK(player(*one).part("mails").size() == letters);
}
