/*
 * Checks the ladder on three levels: the arithmetic of a single LadderPlace, a season played with
 * places and the pairing rule alone, and seasons on a running server that is asked by bare phones.
 * Strengths are drawn at random and decide who wins, and a rank correlation then tells whether the
 * stars have sorted the players by them. The server cases share a fixture whose clock starts on
 * the first day of a month. They move that clock into later months, and the season's end is
 * settled when a player next asks or plays.
 */
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "server/game/battles.h"
#include "server/game/ladder.h"
#include "tests/server/game/bare_phone.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <numeric>

namespace {

// Day 19997 since 1970, at midnight UTC. Steps of 31 days and one more day from here fall on the
// 2nd of November, the 3rd of December, the 3rd of January and so on, a new month each time.
constexpr double firstOfMonth = 19997.0 * 86400; // October

// A server early in a season. The clock is set before the start, to a little after eleven in the
// morning of the first day, and only the package root is changed while the data root stays as it
// was.
struct Staircase {
    Staircase() {
        app.setWallTime(firstOfMonth + 40000);
        files::setRoots({"build/package", files::roots().data});
        REQUIRE(server.start() == "");
    }
    App app;
    MemoryNetwork net;
    GameServer server{ServerSettings{}};
};

// Ranks from 0 for the smallest value, in the order of the input. Equal values share the middle of
// the places they take up, so many players with the same stars don't get an order by chance.
std::vector<double> ranksOf(const std::vector<double>& values) {
    std::vector<size_t> order(values.size());
    std::iota(order.begin(), order.end(), 0);
    std::sort(order.begin(), order.end(), [&](size_t a, size_t b) { return values[a] < values[b]; });
    std::vector<double> ranks(values.size());
    for (size_t i = 0; i < order.size();) {
        size_t end = i;
        while (end < order.size() && values[order[end]] == values[order[i]]) ++end;
        // For 3, 5, 5, 9 the two fives have i = 1 and end = 3, so both get (1 + 3 - 1) / 2 = 1.5,
        // between ranks 0 and 3.
        for (size_t k = i; k < end; ++k) ranks[order[k]] = static_cast<double>(i + end - 1) / 2;
        i = end;
    }
    return ranks;
}

// Pearson's coefficient; given ranks, it is Spearman's. Both lists need the same length, and each
// at least two different values, or the division is 0 by 0 and the result no number.
double correlation(const std::vector<double>& a, const std::vector<double>& b) {
    const double n = static_cast<double>(a.size());
    const double ma = std::accumulate(a.begin(), a.end(), 0.0) / n,
                 mb = std::accumulate(b.begin(), b.end(), 0.0) / n;
    double ab = 0, aa = 0, bb = 0;
    for (size_t i = 0; i < a.size(); ++i) {
        ab += (a[i] - ma) * (b[i] - mb);
        aa += (a[i] - ma) * (a[i] - ma);
        bb += (b[i] - mb) * (b[i] - mb);
    }
    return ab / std::sqrt(aa * bb);
}

} // namespace

TEST_CASE("stars come and go as the rules say, and carry over the levels") {
    struct Case {
        int lv, star, streak;
        bool isWon;
        int toLv, toStar;
    };
    // A smaller lv is better. A win in a streak brings two stars: 5 with 4 stars goes over the
    // five that the level holds and lands at 4 with 1. A loss at 4 with none falls to 5 with 4.
    // Level 15 without stars is the floor.
    constexpr Case cases[] = {{7, 1, 0, true, 7, 2},    {7, 1, 1, true, 7, 3}, {7, 2, 4, false, 7, 1},
                              {5, 4, 1, true, 4, 1},    {5, 5, 0, true, 4, 1}, {4, 0, 0, false, 5, 4},
                              {15, 0, 0, false, 15, 0}, {1, 5, 0, true, 0, 0}, {0, 0, 0, false, 0, 0}};
    for (const Case& one : cases) {
        CAPTURE(one.lv);
        CAPTURE(one.star);
        // The 30 is the sum of all stars and fits none of the rows on purpose of them; lv and star
        // are expected to move without regard to it.
        LadderPlace place{one.lv, one.star, 30, one.streak};
        place.play(one.isWon);
        CHECK(place.lv == one.toLv);
        CHECK(place.star == one.toStar);
    }
    // However it was reached, the number of all stars tells the level.
    LadderPlace place;
    // Every third match is lost, beginning with the second, so the place goes up and down over the
    // edges of levels while it climbs.
    for (int match = 0; match < 400; ++match) {
        place.play(match % 3 != 1);
        const LadderPlace again = LadderPlace::with(place.starNum);
        // Two places can have the same sum: 5 with 5 stars and 4 with none, as a win from the
        // first gives 4 with 1 and a loss from the second 5 with 4. From the sum alone, with() may
        // name the lower of the two.
        CHECK((again.lv == place.lv || (place.star == 0 && again.lv == place.lv + 1)));
    }
}

TEST_CASE("a season of 500 players sorts them by strength, and nobody waits long") {
    // A fixed seed, so each run plays the same season.
    Random random(7);
    constexpr size_t players = 500;
    std::vector<double> strength(players);
    // Three throws added up lie between -3 and 3 and mostly near 0, so there are many middling
    // players and few very strong or weak ones.
    for (double& one : strength) one = random.randomf(-1, 1) + random.randomf(-1, 1) + random.randomf(-1, 1);
    std::vector<LadderPlace> places(players);
    struct Waiting {
        size_t player;
        double since, patience;
    };
    std::vector<Waiting> queue;
    double longest = 0;
    int matches = 0, alone = 0;
    // Chance of a win by the difference in strength: even at 0, about 0.73 when ahead by 0.5. The
    // rival's strength is passed by itself, so that the computer can be played, too.
    const auto play = [&](size_t a, double against) {
        return random.unit() < 1 / (1 + std::exp(-2 * (strength[a] - against)));
    };
    // Four hours each evening, in which everybody plays some six matches.
    const double season = 30 * 4 * 3600.0, step = 0.5;
    for (double now = 0; now < season; now += step) {
        // With 500 players this is about 0.104 for each half second. An evening has 28800 of them,
        // which makes 3000 arrivals or six for each player; whoever is drawn while waiting is left
        // out.
        if (random.unit() < players * 6 * step / (4 * 3600.0)) {
            const auto player = static_cast<size_t>(random.whole(0, players - 1));
            if (std::none_of(queue.begin(), queue.end(),
                             [&](const auto& one) { return one.player == player; }))
                queue.push_back(
                    {player, now, random.randomf(Battles::patience.first, Battles::patience.second)});
        }
        for (size_t i = 0; i < queue.size(); ++i) {
            // A copy, since the queue is changed further down while this one is still needed.
            const Waiting one = queue[i];
            const auto standing = [&](const Waiting& who) { return places[who.player].standing(); };
            const auto other = std::find_if(queue.begin(), queue.end(), [&](const Waiting& who) {
                // The wait counts from whoever came first, so one who has waited long is matched
                // more freely even with somebody who came just now.
                return who.player != one.player &&
                       Battles::areLike(standing(one), standing(who), now - std::min(one.since, who.since));
            });
            // Without a rival, one goes on waiting until the patience is used up, and then plays
            // the computer.
            if (other == queue.end() && now - one.since < one.patience) continue;
            longest = std::max(longest, now - one.since);
            ++matches;
            // The computer is given the player's own strength, which makes such a match an even
            // one. The same number on both sides also marks it as played alone.
            const size_t rival = other == queue.end() ? one.player : other->player;
            const bool isWon = play(one.player, strength[rival]);
            places[one.player].play(isWon);
            if (rival != one.player)
                places[rival].play(!isWon);
            else
                ++alone;
            std::erase_if(queue,
                          [&](const auto& who) { return who.player == one.player || who.player == rival; });
            // Erasing has moved the queue under the loop, so the search ends here. At most one
            // match begins in each step.
            break;
        }
    }
    std::vector<double> stars;
    for (const LadderPlace& one : places) stars.push_back(one.starNum);
    const double sorted = correlation(ranksOf(strength), ranksOf(stars));
    MESSAGE(matches, " matches, ", alone, " with the computer, correlation ", sorted, ", longest wait ",
            longest, " s");
    CHECK(sorted > 0.8);
    CHECK(longest <= 15);
}

TEST_CASE_FIXTURE(
    Staircase, "every season that was played in brings its chest once, whatever is claimed or asked again") {
    BarePhone ann, ben;
    app.run(1);
    // Gives the player's record itself and not a copy: what is written to it below is what the
    // server goes by.
    const auto place = [&](const BarePhone& phone) { return server.players.find(phone.uid)->part("ladder"); };
    CHECK(ann.replyTo("ladder.getLadderMonthReward")["err"].truth());
    for (int month = 1; month <= 3; ++month) {
        CAPTURE(month);
        app.setWallTime(firstOfMonth + (month - 1) * 31 * 86400.0 + 86400);
        LadderPlace::with(38).write(place(ann));
        // A season counts as played by its matches, not by its stars. Without this there would be
        // no chest.
        place(ann).set("winNum", 3);
        place(ann).set("count", 87.5);
        const double chips = server.players.find(ann.uid)->info()["chip"].number();
        app.setWallTime(firstOfMonth + month * 31 * 86400.0 + 86400);
        CHECK(ann.replyTo("ladder.getLadderInfo")["data"]["ladder"]["starNum"].whole() ==
              38); // the season's end is still to be seen
        const Value end = ann.replyTo("ladder.getLadderMonthReward");
        CHECK(end["data"]["reward"].size() == 3);
        // Three quarters of the stars are carried over, rounded down: 38 * 3 / 4 = 28. Before the
        // chest is fetched, the info still shows 38.
        CHECK(end["data"]["ladder"]["starNum"].whole() == 28);
        CHECK(end["data"]["ladder"]["count"].number() == 87.5); // nobody else has begun yet
        CHECK(server.players.find(ann.uid)->info()["chip"].number() > chips);
        CHECK(ann.replyTo("ladder.getLadderMonthReward")["err"].truth());
        CHECK(ben.replyTo("ladder.getLadderMonthReward")["err"].truth());
    }
    // The server goes by its own record, and the computer stands where the player does.
    ann.play("play.applyLadder", Value::of({{"lv", 0}, {"starNum", 900}, {"rank", 1}}));
    app.run(12);
    REQUIRE(ann.isPlaying());
    CHECK(std::abs(ann.match["enemy"]["ladder"]["starNum"].whole() - 28) <= 2);
    // Who looks for a match at once, two seasons long, finds the chests of both later.
    for (int month = 4; month <= 5; ++month) {
        place(ben).set("winNum", 3);
        app.setWallTime(firstOfMonth + month * 31 * 86400.0 + 86400);
        // Looking for a match in a new month closes the old season, too. The chest has to be kept
        // then, and still be there when the next month adds its own.
        ben.play("play.applyLadder", Value::of());
        app.run(2);
    }
    ben.replyTo("play.cancelApply");
    // One answer brings the rewards of both seasons, and the next request finds nothing left.
    CHECK(ben.replyTo("ladder.getLadderMonthReward")["data"]["reward"].size() == 4);
    CHECK(ben.replyTo("ladder.getLadderMonthReward")["err"].truth());
}

// The same with the server's own queue, rooms and books: 500 players for 30 days with QUORVEL_SEASON=500x30, which
// takes minutes. Who wins is thrown by their strengths; nobody strikes a ball.
TEST_CASE_FIXTURE(Staircase, "a match that ends after its season counts for the next one, and the last is told as it was") {
    BarePhone ann;
    app.run(1);
    const Value ladder = server.players.find(ann.uid)->part("ladder");
    LadderPlace::with(27).write(ladder);
    ladder.set("winNum", 9);
    // Read now, as the record is changed when the season ends, and ladder would then show the new
    // level.
    const int lv = ladder["lv"].whole();
    ann.play("play.applyLadder", Value::of());
    app.run(15);
    REQUIRE(ann.isPlaying());
    // The month turns while the match is still on, so it begins in one season and ends in the
    // next.
    app.setWallTime(firstOfMonth + 32 * 86400.0);
    ann.ask("play.give_up");
    app.run(1);
    const Value end = ann.replyTo("ladder.getLadderMonthReward")["data"];
    CHECK(end["ended"]["lv"].whole() == lv);
    // This tells where the loss was counted. Taken from the old season it would leave 26 here,
    // while the new one would come to 19 either way: 27 * 3 / 4 - 1 and 26 * 3 / 4 are both 19.
    CHECK(end["ended"]["starNum"].whole() == 27);
    CHECK(end["ladder"]["starNum"].whole() == 27 * 3 / 4 - 1);
}

TEST_CASE_FIXTURE(Staircase, "a season on the server") {
    int people = 30, days = 2;
    // Without the variable, or with one that can't be read, 30 people and 2 days stay. A single
    // number changes only the people.
    if (const char* wanted = std::getenv("QUORVEL_SEASON")) std::sscanf(wanted, "%dx%d", &people, &days);
    constexpr double evening = 4 * 3600, step = 0.5;
    // One person with a phone and a hidden strength. They are held by pointers, so they stay in
    // place while the list grows.
    struct Climber {
        explicit Climber(double one) : strength(one) {}
        const double strength;
        BarePhone phone;
        double since = 0; // of the search
        bool isWaiting = false;
    };
    app.random = Random(7);
    std::vector<std::unique_ptr<Climber>> all;
    std::map<std::string, double> strengths;
    for (int i = 0; i < people; ++i) {
        all.push_back(
            std::make_unique<Climber>(app.random.randomf(-0.6, 0.6) + app.random.randomf(-0.6, 0.6)));
        // Time for the phone to get its account. Its uid is the key of the strengths and has to be
        // known before the next line.
        app.run(0.2);
        REQUIRE(server.players.find(all.back()->phone.uid));
        strengths[all.back()->phone.uid] = all.back()->strength;
    }
    double longest = 0;
    int matches = 0, alone = 0;
    const auto decide = [&](const std::string& uid) {
        const Battle& battle = *server.keep<Battles>().last(uid);
        // Both players of a match come here when their search ends. The second finds the room
        // closed, so the match is counted and decided once.
        if (battle.room->isOver()) return;
        const auto strengthOf = [&](int seat) {
            const Room::Seat& one = battle.room->plan().seats[static_cast<size_t>(seat)];
            // A seat without a uid is the computer's, whose strength is in the plan of the room.
            return one.uid.empty() ? one.strength : strengths[one.uid];
        };
        for (int seat = 0; seat < 2; ++seat) // matches without a stroke count, too
            if (const Player* player = battle.player(seat)) player->part("hasty").set("num", 0);
        ++matches;
        alone += !battle.player(1);
        // The chance of seat 0: even at equal strength, about 0.73 when it is ahead by 0.25. The
        // loser then gives up, so the server closes the match in its usual way.
        const bool isFirst = app.random.unit() < 1 / (1 + std::exp(4 * (strengthOf(1) - strengthOf(0))));
        battle.room->giveUp(isFirst ? 1 : 0);
    };
    for (int day = 0; day < days; ++day) {
        app.setWallTime(firstOfMonth + day * 86400.0 + 18 * 3600);
        for (double now = 0; now < evening; now += step) {
            app.frame(step);
            Climber& next = *all[static_cast<size_t>(app.random.whole(0, people - 1))];
            // For 30 people this is 0.00625 a step, or 180 searches in an evening, six for each.
            // Somebody who is already waiting lets the turn pass.
            if (app.random.unit() < people * 6 * step / evening && !next.isWaiting) {
                next.phone.play("play.applyLadder", Value::of());
                next.since = app.time();
                next.isWaiting = true;
            }
            for (const auto& one : all) {
                // Waiting by our book but no longer searching by the phone: the search has ended,
                // and refusal has to be 0 for it to have ended with a match.
                if (!one->isWaiting || one->phone.isSearching()) continue;
                one->isWaiting = false;
                longest = std::max(longest, app.time() - one->since);
                CHECK(one->phone.refusal == 0);
                decide(one->phone.uid);
            }
        }
    }
    std::vector<double> strength, stars;
    int played = 0;
    for (const auto& one : all) {
        const Value ladder = server.players.find(one->phone.uid)->part("ladder");
        strength.push_back(one->strength);
        stars.push_back(ladder["starNum"].number());
        // Counted before the clock is moved on, for fetching the chest begins a new season. There
        // has to be one chest for each of these players.
        played += ladder["winNum"].whole() + ladder["loseNum"].whole() > 0;
    }
    const double sorted = correlation(ranksOf(strength), ranksOf(stars));
    app.setWallTime(firstOfMonth + 32 * 86400.0);
    int chests = 0, again = 0;
    double best = 0;
    for (const auto& one : all) {
        const Value end = one->phone.replyTo("ladder.getLadderMonthReward");
        chests += !end["err"].truth();
        best = std::max(best, end["data"]["ladder"]["count"].number());
        again += !one->phone.replyTo("ladder.getLadderMonthReward")["err"].truth();
    }
    MESSAGE(matches, " matches, ", alone, " with the computer, correlation ", sorted, ", longest wait ",
            longest, " s, ", chests, " chests for ", played, " players");
    // Two evenings are some twelve matches for each, too few to sort anybody; the correlation is
    // asked for only after a full month.
    if (days >= 30) CHECK(sorted > 0.8);
    CHECK(longest <= 15);
    CHECK(chests == played);
    CHECK(best > 75); // percent of all who stood lower
    CHECK(again == 0);
}

TEST_CASE_FIXTURE(Staircase, "a ranking shows the best of all who play") {
    BarePhone ann;
    app.run(1);
    // Stars from 0 to 69, so each number is held by two or three players, and the first ten have
    // equals among them.
    for (int i = 0; i < 200; ++i) {
        const Value ladder = server.players.create(false).part("ladder");
        LadderPlace::with(i % 70).write(ladder);
        ladder.set("winNum", 1);
    }
    server.players.save();
    const Value board = ann.replyTo("rank.getLadderRank", Value::of({{"start", 1}, {"count", 10}}));
    CHECK(board["rank"].size() == 10);
    // The list counts from 1, as start does. Its first entry has to be of level 0, the highest.
    CHECK(board["rank"][1]["rankValue"]["lv"].whole() == 0);
}
