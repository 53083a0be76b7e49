// Each message that the server sends the game is lost once, with the line: nothing is missing afterwards.
#include "engine/core/number.h"
#include "game/rules/chest.h"
#include "game/session/badges.h"
#include "game/session/net_chestbox.h"
#include "game/session/net_friend.h"
#include "game/session/net_mail.h"
#include "game/session/net_props.h"
#include "server/game/mails.h"
#include "server/game/tasks.h"
#include "tests/journeys/frail_line.h"
#include "tests/journeys/journey.h"
#include "tests/server/game/bare_phone.h"

namespace {

// A player in the lobby with a friend who stays online. The line is a member and so exists before
// the constructor's body runs; the start() there is what puts the game on it.
struct Town : Journey {
    Town() {
        start(); // by the frail line
        come();
        wait(1);
        // The friend's phone asks something every 10 s for as long as the town stands. The
        // callback holds this, which is why the destructor cancels it.
        alive = app().root()->onTimer(10, [this] { other.ask("conn.p"); });
        befriend();
    }
    ~Town() { alive.cancel(); }

    const Player& friendly() const { return *server->players.find(other.uid); }
    Value toMe() const { return Value::of({{"uid", kept().uid}}); }
    // Writes the friendship into both players' records at the server, replacing whatever lists
    // they had. This also mends it after a round that ended it.
    void befriend() {
        kept().setPart("friends", Value::list({other.uid}));
        friendly().setPart("friends", Value::list({kept().uid}));
    }
    // Starts the game afresh and returns once the lobby has been up for 3 s, so that what it holds
    // then comes from a new start.
    void again() {
        start();
        enter();
        REQUIRE(awaits("btn_mainui_cue"));
        wait(3);
    }
    // What the game has of the player.
    std::string belongings() const {
        // One text with money, props, friends and lit badges, so that two states can be compared
        // at once and a failure shows both.
        std::string all;
        for (const char* field : {"chip", "gem", "ticket", "piece", "exp"})
            all += field + std::string(" ") + written(userInfo().get(field)) + ", ";
        for (const PropPtr& one : net<Net_props>().getPropsList())
            all += one->id + " x" + std::to_string(one->num) + ", ";
        for (const Value& one : net<Net_friend>().getList())
            all += one["nickname"].text() + " " + written(one["status"]["number"]) + ", ";
        for (const char* badge : {"mail", "tasks.main", "tasks.daily", "friend.apply"})
            if (badges().isLit(badge)) all += badge + std::string(", ");
        return all;
    }

    FrailLine line;
    BarePhone other;
    Handle alive;
};

// Each entry sets something off and returns, mostly without waiting for the outcome; the test
// waits afterwards. The lambdas capture nothing, as function pointers require, and get at the game
// through the town.
const struct {
    const char* name;
    void (*happen)(Town& town);
} happenings[] = {
    {"a letter comes, and is taken",
     [](Town& town) {
         // The letter brings 300 chips. The minute's wait lets a broken line recover before the
         // list is asked for, and an empty list takes nothing.
         sendMail(*town.server, town.kept(),
                  {.title = "x", .text = "x", .rewards = {{"chip", "16102601", "16102601", 300, true}}});
         town.wait(60);
         net<Net_mail>().updateMailList([](const Value&, const std::vector<Value>& mails) {
             if (!mails.empty()) net<Net_mail>().getMailReward(mails[0]["id"], nullptr);
         });
     }},
    {"a task is done",
     [](Town& town) {
         countTasks(town.kept(), {{"clubWin", 2}, {"clubGame", 3}});
     }},
    {"a chest is opened",
     [](Town&) { net<Net_chestBox>().openBox(chest::ids[0], [](const Value&, const Value&) {}); }},
    {"a friend ends the friendship, and wants it back",
     [](Town& town) {
         town.other.ask("friend.deleteFriend", town.toMe());
         town.wait(1);
         town.other.ask("friend.applyFriend", Value::of({{"nickname", userInfo().getNickname()}}));
     }},
};

} // namespace

// Each happening is repeated with the break one message later each time, until a round ends with
// no break. With three messages, rounds 1 to 3 lose one each and round 4 ends the loop.
TEST_CASE("whatever message is lost with the line, the game has all that a new start finds") {
    Town town;
    for (const auto& one : happenings)
        for (const bool isQuiet : {false, true})
            for (int number = 1;; ++number) {
                CAPTURE(std::string(one.name));
                CAPTURE(isQuiet);
                town.befriend();
                town.line.breakAt(0);
                town.again();
                // The break is set only after again() has reached the lobby, so that it falls into
                // the happening and not into the start.
                town.line.breakAt(number, isQuiet ? 45 : 2, isQuiet);
                one.happen(town);
                town.wait(70);
                // No break means that the number lies beyond the last message, so this round has
                // nothing to compare.
                if (!town.line.hasBroken()) break;
                const std::string lost = town.line.lost();
                CAPTURE(lost);
                // Taken before the restart: this is what the game made of the broken line, and the
                // fresh start after it shows what it should have had.
                const std::string has = town.belongings();
                town.line.breakAt(0);
                town.again();
                CHECK(has == town.belongings());
            }
}

// The answer to opening the chest is lost and comes again later. Between the two the server's
// purse shrinks by 500, and the late answer must not put the old sum back on the phone.
TEST_CASE("an answer that comes again brings back no money that has gone since") {
    Town town;
    town.wait(5); // until all that a start asks for has come
    town.line.breakAt(1, 5);
    net<Net_chestBox>().openBox(chest::ids[0], nullptr);
    town.watch(1);
    REQUIRE(town.line.hasBroken());
    const Value purse = town.kept().info();
    purse.set("chip", purse["chip"].number() - 500); // as a cup's fee
    town.wait(15);
    town.checkPurse();
}

TEST_CASE("each line that a friend was let say is heard once, also by a phone that had gone quiet") {
    Town town;
    for (const bool isQuiet : {false, true})
        for (int number = 1; number <= 4; ++number) {
            CAPTURE(isQuiet);
            CAPTURE(number);
            town.line.breakAt(0);
            town.again();
            town.line.breakAt(number, isQuiet ? 45 : 2, isQuiet);
            // said collects the texts that the server let through, heard those in the phone's
            // chat. Comparing them as strings finds a lost line, a doubled one and a wrong order:
            // "abcd" against "abd", "abbcd" or "acbd".
            std::string said, heard;
            for (const char* text : {"a", "b", "c", "d"}) {
                const Value line = Value::of({{"uid", town.kept().uid}, {"chat", text}});
                town.other.ask("friend.chatFriend", line,
                               [&](const Value& reply) { said += reply["data"]["chat"].text(); });
                town.wait(0.5);
            }
            // Longer than the longest break of 45 s, so the line is back before the chat is read.
            town.wait(60);
            const Value lines = net<Net_friend>().getFriend(town.other.uid)["chatInfo"]["list"];
            for (const Value& one : lines.table()->list()) heard += one["text"].text();
            CHECK(heard == said);
            // Each text is one letter, so the size is the number of lines let through. On a quiet
            // line all four must be, on the other at least one, or equal empty strings would pass
            // the check above.
            CHECK(said.size() >= (isQuiet ? 4 : 1));
        }
}
