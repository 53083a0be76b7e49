/*
 * League fills a round of eight with five players and then sends news through the connection's own
 * event, as a server would. Net_league gathers them by round and player, and the tests ask it who
 * is in a round, whom somebody has met and how it ended for the phone's user, ann. The order of
 * the news matters, as later entries build on what earlier ones have left.
 */
#include "game/league/net_league.h"

#include "game/base/cache.h"
#include "tests/game/session/packaged.h"

#include <doctest/doctest.h>

namespace {

Value entry(const char* uid, int progress, int part, int pos, const char* status = nullptr) {
    const Value one = Value::of(
        {{"uid", uid}, {"progress", progress}, {"part", part}, {"group", 1}, {"pos", pos}, {"nickname", uid}});
    // An entry without a status leaves the field out altogether, so it says nothing about it.
    if (status) one.set("status", status);
    return one;
}

struct League : Packaged {
    League() {
        cache::saveData("user", Value::of({{"uid", "ann"}}));
        net<Net_league>().setLeagueMaxPlayer(8);
        // Two players with the same round and part meet: ann and bob, cat and dan. eva has nobody
        // against her.
        for (const Value& one : {entry("ann", 8, 2, 1), entry("bob", 8, 2, 2), entry("cat", 8, 1, 1, "in"),
                                 entry("dan", 8, 1, 2, "in"), entry("eva", 8, 3, 1)})
            push("play.otherApply", one);
    }
    void push(const char* cmd, const Value& data) {
        connection.base_pool.evOnRequest(Value::of({{"cmd", cmd}, {"data", data}}));
    }
    void agenda(std::initializer_list<Value> entries) { push("play.agenda", Value::list(entries)); }
    // "cat dan": against whom that player has come so far.
    static std::string history(const char* uid) {
        std::string all;
        for (const Value& one : net<Net_league>().getHistory(uid)) all += (all.empty() ? "" : " ") + one["uid"].text();
        return all;
    }
};

} // namespace

TEST_CASE_FIXTURE(League, "Players come into the rounds with what is known of them") {
    const Net_league& league = net<Net_league>();
    CHECK(league.getCurAlivePlayer(8) == 5);
    // eva is known already, so a second application doesn't count her twice.
    push("play.otherApply", entry("eva", 8, 4, 1));
    CHECK(league.getCurAlivePlayer(8) == 5);

    // News bring what has changed, a place only with a new round. "hat" is nothing that cards have.
    agenda({Value::of({{"uid", "bob"}, {"progress", 8}, {"status", "out"}}),
            Value::of({{"uid", "ann"}, {"progress", 4}, {"part", 1}, {"pos", 2}, {"nickname", false}, {"hat", 1}}),
            entry("zoe", 4, 1, 1)});
    const Value& ann = league.getPlayers(4).at("ann");
    // Not in the news as a text, only as false, so the name from the round of eight is kept.
    CHECK(ann["nickname"].text() == "ann");
    CHECK(ann["part"].whole() == 1);
    CHECK(ann["hat"].isNothing());
    // The new place belongs to the round of four; the old round keeps its own.
    CHECK(league.getPlayers(8).at("ann")["part"].whole() == 2);
    CHECK(league.getPlayers(8).at("bob")["status"].text() == "out");
    // zoe never applied and isn't taken in.
    CHECK(league.getPlayers(4).size() == 1);
    CHECK(league.getCurAlivePlayer(8) == 4);

    // The newest of a round counts, and a round may be missed.
    agenda({Value::of({{"uid", "ann"}, {"progress", 4}, {"nickname", "Ann"}}), entry("cat", 2, 1, 1)});
    // Brings only a status, so the name "Ann" from the news before stays.
    agenda({Value::of({{"uid", "ann"}, {"progress", 4}, {"status", "in"}})});
    CHECK(league.getPlayers(4).at("ann")["nickname"].text() == "Ann");
    CHECK(league.getPlayerCurProgress("cat") == 2);

    // There are no such places.
    agenda({entry("eva", 4, 3, 1), entry("eva", 2, 1, 3), entry("eva", 5, 1, 1), entry("eva", 0, 1, 1)});
    CHECK(league.getPlayerCurProgress("eva") == 8);

    push("play.otherCancel", entry("eva", 8, 4, 1));
    // The second cancel finds nobody: five players become four, not three.
    push("play.otherCancel", entry("eva", 8, 4, 1));
    CHECK(league.getPlayers(8).size() == 4);
}

TEST_CASE_FIXTURE(League, "The way through the league is told round by round, and so is its end") {
    const Net_league& league = net<Net_league>();
    CHECK(history("ann") == "bob");
    CHECK(history("eva") == "");
    // ann and cat share part 1 of the round of four, so cat joins the history. In the round of two
    // ann still waits for somebody.
    agenda({entry("ann", 4, 1, 2, "in"), entry("cat", 4, 1, 1, "in"), entry("ann", 2, 1, 1, "in")});
    CHECK(history("ann") == "bob cat");
    CHECK(league.getCurProgress() == 2);
    agenda({entry("eva", 2, 1, 2, "in")});
    CHECK(history("ann") == "bob cat eva");
    // Both are still in, so there is no outcome yet, which is not the same as false.
    CHECK(!league.getOutcome());
    agenda({entry("eva", 2, 1, 2, "out")});
    CHECK(league.getOutcome() == true);
    // Her own "out" turns the outcome round, although eva is out as well.
    agenda({entry("ann", 2, 1, 1, "out")});
    CHECK(league.getOutcome() == false);
}
