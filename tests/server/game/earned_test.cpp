// What players gain is what they have earned, whatever their phones say.
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "server/game/battles.h"
#include "server/game/ladder.h"
#include "server/game/mails.h"
#include "server/game/rewards.h"
#include "tests/server/game/bare_phone.h"

#include <doctest/doctest.h>

namespace {

// A server with two phones, and the two ways to look at them: what a phone was told, and what the
// server has booked for its player. The members are built in the order in which they stand, so the
// phones exist before the constructor's body starts the server, and the second run there is their
// time to get in.
struct House {
    House() : server({}) {
        files::setRoots({"build/package", files::roots().data});
        REQUIRE(server.start() == "");
        app.run(1);
    }
    Player& player(const BarePhone& phone) { return *server.players.find(phone.uid); }
    double chips(const BarePhone& phone) { return player(phone).info()["chip"].number(); }
    void meet(const char* cmd, const Value& args) {
        // Both ask for the same thing and are kept from playing by themselves, so that nothing but
        // the test's own requests decides the match.
        for (BarePhone* one : {&ann, &ben}) {
            one->plays = false;
            one->play(cmd, args);
        }
        // Twenty seconds at most, in steps of a half. The check after it matters, because one who
        // finds nobody is given the computer, and a test about two people would then show nothing.
        for (int tries = 0; tries < 40 && !(ann.isPlaying() && ben.isPlaying()); ++tries) app.run(0.5);
        REQUIRE(ann.match["enemy"]["uid"].text() == ben.uid);
    }

    App app;
    MemoryNetwork net;
    GameServer server;
    BarePhone ann, ben;
};

} // namespace

TEST_CASE_FIXTURE(House, "what a contest may take is nobody else's until it is settled") {
    meet("play.applyGrand", Value::of({{"id", "13301001"}}));
    // The total less what can be spent is what the contest has put aside.
    const double held = chips(ann) - purse(player(ann), "chip");
    CHECK(held >= 100);
    // Exactly 60 chips are left free, so a price of 61 must fail although the total would cover
    // it, and one of 60 must pass and leave just what is held.
    player(ann).info().set("chip", held + 60);
    player(ann).info().set("piece", 1000);
    const Value level = Value::of({{"cueID", player(ann).info()["current_cue"]}, {"exp", 61}});
    CHECK(ann.replyTo("cue.cueLevelUp", level)["err"].whole() == errors::tooFewChips);
    level.set("exp", 60);
    CHECK(ann.replyTo("cue.cueLevelUp", level)["data"]["chip"].number() == held); // the total stays whole
    CHECK(ann.replyTo("play.apply", Value::of({{"id", 1}}))["err"].truth());
    for (BarePhone* one : {&ann, &ben}) one->plays = true;
    for (int second = 0; second < 3000 && ann.isPlaying(); ++second) app.run(1);
    // The match is booked a little after it is over, and until then a part of the chips would
    // still be put aside.
    app.run(1);
    CHECK(purse(player(ann), "chip") == chips(ann));
    // All balls of one's own count, with or without a miss between them.
    const Room& room = *server.keep<Battles>().last(ann.uid)->room;
    for (const BarePhone* one : {&ann, &ben})
        CHECK(player(*one).part("tasks")["today"]["pot"].whole() ==
              room.referee().figures(room.seatOf(one->uid)).potted);
}

TEST_CASE_FIXTURE(House, "who has staked everything isn't broke until it is lost") {
    const Value present = Value::of({{"times", 1}});
    // Just the fee of this match, which is taken when it begins: her purse is empty while she
    // plays, but she may still win, so the gift for the broke has to wait until she gives up.
    player(ann).info().set("chip", 50);
    meet("play.apply", Value::of({{"id", 1}}));
    CHECK(ann.replyTo("grand.getBankruptGiftReward", present)["err"].truth());
    ann.replyTo("play.give_up");
    CHECK_FALSE(ann.replyTo("grand.getBankruptGiftReward", present)["err"].truth());
}

TEST_CASE_FIXTURE(House,
                  "matches that nobody plays bring something five times a day, and cost who loses always") {
    for (int round = 1; round <= 7; ++round) {
        CAPTURE(round);
        const bool counts = round <= 5;
        const double before = chips(ann), others = chips(ben);
        // Level and experience in one number, so that rising a level counts as a gain even if the
        // experience starts again: level 3 with 90 is 3090, level 4 with 5 is 4005.
        const int exp = player(ann).info()["exp"].whole() + 1000 * player(ann).info()["lv"].whole();
        meet("play.apply", Value::of({{"id", 1}}));
        const Value reply = ben.replyTo("play.give_up");
        CHECK_FALSE(reply["isVoid"].truth());
        CHECK(reply["chip"].number() == chips(ben));
        app.run(0.5);
        CHECK(ann.result.text() == "win");
        // Rounds 1 to 5 bring the winner 50. In rounds 6 and 7 she only has her own fee back,
        // while the loser is 50 down each time, so losing on purpose to a friend doesn't pay for
        // long.
        CHECK(chips(ann) == before + (counts ? 50 : 0));
        CHECK(chips(ben) == others - 50);
        // Compared with counts, so it also fails if experience is gained in a round that doesn't
        // count.
        CHECK((player(ann).info()["exp"].whole() + 1000 * player(ann).info()["lv"].whole() > exp) == counts);
        const Value praise = Value::of({{"praise", Value::of({{"type", 5}, {"level", 3}})}});
        CHECK(ann.replyTo("play.praise", praise)["err"].truth()); // she hasn't struck once
    }
    // Nor does it help that the winner pots some balls first, while the other only waits.
    meet("play.apply", Value::of({{"id", 1}}));
    ann.plays = true;
    const Room& room = *server.keep<Battles>().last(ann.uid)->room;
    const auto potted = [&] { return room.referee().figures(room.seatOf(ann.uid)).potted; };
    // The five of the day are used up by now. Ben never strikes, so her three balls say nothing
    // about a real match.
    for (int second = 0; second < 1000 && potted() < 3; ++second) app.run(1);
    REQUIRE(ann.isPlaying());
    // Read while the match runs, with the fee already taken. Having before + fee afterwards
    // therefore means that she got her fee back and won nothing.
    const double fee = 50, before = chips(ann);
    ben.replyTo("play.give_up");
    app.run(0.5);
    CHECK(chips(ann) == before + fee);

    // A day later the five begin anew. One fee of the sum below came back from the last match, the
    // other is won in this one.
    app.setWallTime(app.wallTime() + 86400);
    meet("play.apply", Value::of({{"id", 1}}));
    ben.replyTo("play.give_up");
    app.run(0.5);
    CHECK(chips(ann) == before + 2 * fee);
}

TEST_CASE("who gives up pays as often as it is done, whatever the mode, and each is told what is booked") {
    struct Mode {
        std::string cmd;
        Value args;
        double has, costs; // chips; the third match and all after it
        bool isPaidBefore; // to the house, also by who wins
    };
    const Mode modes[] = {
        {"play.apply", Value::of({{"id", 1}}), 3000, 50, false},
        {"play.applyLadder", Value::of(), 3000, 0, false},
        {"play.applyGrand", Value::of({{"id", "13301001"}}), 3000, 100, false},
        {"play.applyGrand", Value::of({{"id", "13301006"}}), 600000, 600000, false}, // for all
        {"play.applyPhonefee", Value::of({{"phonefeeId", "13401001"}}), 3000, 200, true}};
    // Each mode gets a house of its own, as the count of matches that nobody plays goes on within
    // a day and would carry over from one mode to the next.
    for (const Mode& mode : modes) {
        CAPTURE(mode.cmd);
        CAPTURE(mode.has);
        House house;
        struct Booked {
            double chips, learnt, stars, grandPoints, feePoints, strength;
        };
        // Taken before and after each match, so that the checks can compare differences and
        // needn't know what a player starts with. Level and experience are joined as above, with a
        // greater weight for the level.
        const auto booked = [&](const BarePhone& phone) {
            const Player& player = house.player(phone);
            const Value info = player.info();
            return Booked{info["chip"].number(),
                          1e6 * info["lv"].number() + info["exp"].number(),
                          player.part("ladder")["starNum"].number(),
                          info["grandScore"].number(),
                          player.part("boards")["13401001settle1"].number(),
                          player.part("form")["strength"].number()};
        };
        for (int match = 1; match <= 7; ++match) {
            CAPTURE(match);
            // The last one is the other's first.
            BarePhone &winner = match == 7 ? house.ben : house.ann,
                      &loser = match == 7 ? house.ann : house.ben;
            // Ann wins the first five from Ben and these count, the sixth is one too many. The
            // seventh counts again because Ben wins it, and for him it is the first.
            const bool counts = match != 6;
            for (const BarePhone* one : {&winner, &loser}) {
                const Player& player = house.player(*one);
                // Everyone starts each match alike. Without this, who loses 600000 of 600000 chips
                // couldn't enter the next one, and the ladder's stars would drift from match to
                // match.
                player.info().set("chip", mode.has);
                player.part("cues")[1].set("lv", 20);
                LadderPlace::with(25).write(player.part("ladder"));
            }
            const std::array<Booked, 2> before{booked(winner), booked(loser)};
            house.meet(mode.cmd.c_str(), mode.args);
            const Value reply = loser.replyTo("play.give_up");
            house.app.run(1);
            for (const BarePhone* one : {&winner, &loser}) {
                const bool isWon = one == &winner;
                CAPTURE(isWon);
                const Booked &was = before[isWon ? 0 : 1], is = booked(*one);
                // Where the house is paid, the first two matches are free, hence the 2.
                const double price = match > 2 || !mode.isPaidBefore ? mode.costs : 0;
                // In match 4 at a price of 100 the winner gains 100 and the loser pays 100; where
                // the house takes 200, both are 200 down. In match 6 the winner's chips stay as
                // they were in every mode, and the loser pays all the same.
                const double prize = !counts ? 0 : mode.isPaidBefore ? -price : price;
                CHECK(is.chips - was.chips == (isWon ? prize : -price));
                if (mode.cmd == "play.applyLadder")
                    CHECK(is.stars - was.stars == (!isWon ? -1 : counts ? 1 : 0));

                CHECK(one->result.text() == (isWon ? "win" : "lose"));
                const Value& told = one->verdict;
                CHECK(told["chip"].number() == is.chips);
                CHECK(told["isVoid"].truth() == (isWon && !counts));
                // Experience has to grow exactly when the phone wasn't told that there is none,
                // for whichever reason.
                CHECK((is.learnt > was.learnt) == !(told["isVoid"].truth() || told["hasNoExp"].truth()));
                const Value contest = one->settled[one->result.text()];
                CHECK(contest["currency"].number(is.chips - was.chips) == is.chips - was.chips);
                CHECK(contest["grandScore"].number() == is.grandPoints - was.grandPoints);
                CHECK(contest["phonefeeScore"].number() == is.feePoints - was.feePoints);
                if (isWon) continue;
                // Who gives up hears of it twice, in the reply and in the verdict that all players
                // get, and the two mustn't differ.
                for (const char* field : {"chip", "isVoid", "hasNoExp"}) CHECK(reply[field] == told[field]);
                CHECK(is.strength == was.strength); // or the computer would soon be an easy prey
            }
        }
    }
}

TEST_CASE_FIXTURE(House, "who plays during an event's hours needn't be in the lobby for it") {
    app.setWallTime(app.wallTime() + 9.5 * 3600); // half past nine in the evening
    meet("play.apply", Value::of({{"id", 1}}));
    ann.replyTo("play.give_up");
    const Value mails = player(ann).part("mails");
    const int before = mails.size();
    // Half past eleven. She has sent nothing since giving up at half past nine, so the letter can
    // only come from her having played then.
    app.setWallTime(app.wallTime() + 2 * 3600);
    ann.replyTo("activities.activitiesCompleteStatus");
    CHECK(mails.size() == before + 1);
}

TEST_CASE_FIXTURE(House, "who comes back long after the end is told of it as the other one was") {
    // As if she had five such matches behind her, so that this one is void for her and there is
    // something special to be told again.
    player(ann).part("hasty").set("num", 5);
    meet("play.apply", Value::of({{"id", 1}}));
    ben.replyTo("play.give_up");
    // Long enough that the answer has to come from what was kept of the match, and it must agree
    // with what each phone was told at the time.
    app.run(700);
    for (BarePhone* one : {&ann, &ben}) {
        const Value reply = one->replyTo("play.reline");
        CHECK(reply["err"].whole() == errors::over);
        CHECK(reply["result"] == one->result);
        for (const std::string field : {"chip", "isVoid", "hasFeeBack", "hasNoExp", "wasAway"}) {
            CAPTURE(field);
            CHECK(reply[field] == one->verdict[field]);
        }
    }
}

TEST_CASE_FIXTURE(House, "a table keeps its own time, however soon phones strike again") {
    meet("play.apply", Value::of({{"id", 1}}));
    const Room& room = *server.keep<Battles>().last(ann.uid)->room;
    int refused = 0;
    // Cloned for each request, since a Value can be changed even through a const name and the
    // phones shouldn't share one.
    const Value stroke = Value::of({{"vigor", 40000}, {"rx", 65536}, {"ry", 0}, {"tx", 0}, {"ty", 0}});
    // 300 steps of a tenth are 30 seconds, in which both phones ask to strike 600 times in all. At
    // most 15 strokes means two seconds or more for each on average.
    for (int i = 0; i < 300 && !room.isOver(); ++i) {
        for (BarePhone* one : {&ann, &ben})
            one->ask("play.hit", stroke.clone(),
                     [&](const Value& reply) { refused += reply["err"].truth(); });
        app.run(0.1);
    }
    const int strokes = room.referee().figures(0).strokes + room.referee().figures(1).strokes;
    CHECK(strokes >= 3);
    CHECK(strokes <= 15); // in half a minute
    CHECK(refused > 0);   // of who isn't on turn
}

TEST_CASE_FIXTURE(House, "a letter brings as many parts as it promises, each one of its own") {
    const auto parts = [&] { return player(ann).part("equips").size(); };
    const int before = parts();
    sendMail(server, player(ann),
             {.title = "x", .text = "x", .rewards = {{"equip", "30501009", "", 4, false}}});
    // Lists count from 1, and the newest letter comes first.
    const Value reply =
        ann.replyTo("mail.rewardMail", Value::of({{"id", player(ann).part("mails")[1]["id"]}}));
    CHECK(reply["data"]["reward"].size() == 4);
    // Four entries in the reply aren't enough: there must be four parts in her bag too, not a
    // single one with a number on it.
    CHECK(parts() == before + 4);
}

TEST_CASE_FIXTURE(House, "matches with the computer count always, and who gives up at once learns nothing") {
    // Experience and the day's club games in one sum. Neither is expected to fall, so an unchanged
    // sum means that neither has grown.
    const auto learnt = [&] {
        const Value info = player(ann).info();
        return 1000 * info["lv"].whole() + info["exp"].whole() +
               player(ann).part("tasks")["today"]["clubGame"].whole();
    };
    const int before = learnt();
    for (int round = 1; round <= 7; ++round) {
        CAPTURE(round);
        const double had = chips(ann);
        ann.plays = false;
        // Only Ann asks, so after a while she is given the computer. Seven rounds go past the five
        // that a pair of players has, and she pays her 50 in each.
        ann.play("play.apply", Value::of({{"id", 1}}));
        for (int tries = 0; tries < 40 && !ann.isPlaying(); ++tries) app.run(0.5);
        const Value reply = ann.replyTo("play.give_up");
        CHECK_FALSE(reply["isVoid"].truth());
        CHECK(reply["hasNoExp"].truth());
        CHECK(chips(ann) == had - 50);
        app.run(1);
    }
    CHECK(learnt() == before);
    CHECK(player(ann).part("cueGain")["levelID"].isNothing()); // nor does the cue earn anything
}

TEST_CASE_FIXTURE(House, "a letter too many leaves what lay in the oldest one to the next") {
    const double before = chips(ann);
    // Letter i holds i chips and one item, so the sums below tell which letters were merged.
    for (int i = 1; i <= 103; ++i)
        sendMail(server, player(ann),
                 {.title = "x",
                  .text = "x",
                  .rewards = {{"chip", "", "", i, true}, {"item", "15901001", "", 1, false}}});
    const Value mails = player(ann).part("mails");
    CHECK(mails.size() == 100);
    CHECK(chips(ann) == before); // nothing is paid behind the player's back
    // Of 103 letters the three oldest had to go, and number 4 is now the last of the hundred. It
    // holds 1 + 2 + 3 + 4 = 10 chips as one reward, and four items that stay apart, which makes
    // five.
    const Value reply = ann.replyTo("mail.rewardMail", Value::of({{"id", mails[100]["id"]}}));
    CHECK(reply["data"]["reward"].size() == 1 + 4);
    CHECK(chips(ann) == before + 1 + 2 + 3 + 4);
}

TEST_CASE_FIXTURE(House,
                  "a cue wears parts of its own quality, and the ladder's cue is for those at its top") {
    const Player& owner = player(ann);
    const Value cue = owner.part("cues")[1], pieces = owner.part("equips");
    // Put straight into the player's own list, so the refusal can't be for want of the part; only
    // the cue's quality changes between the two requests.
    pieces.add(Value::of({{"index", 900}, {"id", "32103000"}, {"isWear", false}}));
    const Value args = Value::of({{"cueId", cue["id"]}, {"position", 3}, {"index", 900}});
    CHECK(ann.replyTo("equip.wearEquip", args)["err"].whole() == errors::badArguments);
    cue.set("quality", 3);
    CHECK(ann.replyTo("equip.wearEquip", args)["err"].isNothing());

    const Value gift = Value::of({{"flag", "ladder"}, {"cueID", "10402003"}});
    CHECK(ann.replyTo("shop.giftCue", gift)["err"].truth());
    // The same request is sent twice, and only the place on the ladder differs: level 0 is its
    // top.
    owner.part("ladder").set("lv", 0);
    const int owned = owner.part("cues").size();
    CHECK(ann.replyTo("shop.giftCue", gift)["data"]["ownedCues"].size() == owned + 1);
}
