// The ladder: matches between players who stand alike, stars for who wins, and a chest at the end of each month.
#include "engine/core/app.h"
#include "game/rules/record.h"
#include "server/game/battles.h"
#include "server/game/boards.h"
#include "server/game/ladder.h"
#include "server/game/rewards.h"
#include "server/game/testers.h"

#include <cmath>

namespace {

constexpr int nothingDue = 220902;
constexpr const char *ladderRoom = "10708001", *board = "ladder", *ownPart = "ladder";

struct LevelRecord {
    static constexpr const char* family = "ladderLv";

    int boxLv = 1;

    void read(const Fields& field) { field("ruleData.boxLv", boxLv); }
};

// The season's number.
int thisSeason() {
    return Boards::monthOf(serverClock());
}

bool hasPlayed(const Value& ladder) {
    return ladder["winNum"].whole() + ladder["loseNum"].whole() > 0;
}

// Whoever has played in a season is owed its chest, until it is asked for. Where it has ended is kept until then, too: a
// match that was still played has begun the next one.
void turnSeason(const Value& ladder) {
    if (ladder["season"].whole() == thisSeason()) return;
    if (hasPlayed(ladder)) {
        if (!ladder["owed"].isTable()) ladder.set("owed", Value::list());
        ladder["owed"].add(ladder["lv"]);
        const Value ended = Value::of();
        for (const char* field : {"lv", "star", "starNum", "count", "rank"}) ended.set(field, ladder[field]);
        ladder.set("ended", ended);
    }
    LadderPlace place = LadderPlace::of(ladder);
    place.beginSeason();
    place.write(ladder);
    ladder.set("rank", {});
    for (const char* count : {"winNum", "loseNum"}) ladder.set(count, 0);
    ladder.set("season", thisSeason());
}

// Only who has played in a season is ranked in it.
const std::vector<BoardRow>& boards() {
    static const std::vector<BoardRow> rows{
        {.id = board, .period = Boards::monthOf, .part = ownPart, .held = [](const Value& ladder) {
             return hasPlayed(ladder) ? Held{ladder["season"].whole(), ladder["starNum"].number(),
                                             ladder["starAt"].number()}
                                      : Held{};
         }}};
    return rows;
}

// Where somebody with so many stars is among all, and what part of them stands lower.
struct Rank {
    int place = 1;
    double count = 0; // percent
};
Rank rankOf(GameServer& server, const Player& player) {
    const std::vector<Boards::Entry>& all = server.keep<Boards>().order(board);
    const double own = player.part(ownPart)["starNum"].number();
    Rank rank;
    size_t lower = 0;
    for (const Boards::Entry& one : all) {
        if (one.uid == player.uid) continue;
        rank.place += one.value > own;
        lower += one.value < own;
    }
    if (!all.empty()) rank.count = 100.0 * static_cast<double>(lower) / static_cast<double>(all.size());
    return rank;
}

// Only the top has a rank.
void rate(GameServer& server, const Player& player, const Value& ladder) {
    const Rank rank = rankOf(server, player);
    ladder.set("count", std::round(rank.count * 100) / 100);
    ladder.set("rank", ladder["lv"].whole() == 0 ? Value(rank.place) : Value());
}

// The record as phones know it. What it says of the others holds from a season's last match to the next one's first:
// all begin lower alike.
Value told(GameServer& server, const Player& player) {
    const Value ladder = player.part(ownPart).clone();
    // A season that the player has missed has no end to be told.
    if (!hasPlayed(ladder))
        turnSeason(ladder);
    else if (ladder["season"].whole() == thisSeason())
        rate(server, player, ladder);
    return ladder;
}

Value getLadderInfo(Request& request) {
    return withData(Value::of({{"nickname", request.player->info()["nickname"]},
                               {"ladder", told(request.server, *request.player)}}));
}

Value ladderMasterRank(Request& request) {
    return withData(Value::of({{"rank", rankOf(request.server, *request.player).place}}));
}

Value getLadderMonthReward(Request& request) {
    const Player& player = *request.player;
    const Value ladder = player.part(ownPart);
    turnSeason(ladder);
    const Value owed = ladder["owed"], chests = Value::list();
    if (!owed.isTable()) return failed(nothingDue);
    for (const Value& lv : owed.table()->list()) {
        const int box = record<LevelRecord>(records::idOf(111, 1, lv.whole() + 1)).boxLv;
        chests.add(Value::of({{"rewardId", records::idOf(160, 71, box)}}));
    }
    const Value reward = giveRewards(player, chests);
    const Value ended = ladder["ended"];
    ladder.set("owed", {});
    ladder.set("ended", {});
    return withData(withTotals(
        player, Value::of({{"ladder", told(request.server, player)}, {"ended", ended}, {"reward", reward}})));
}

// Matches.

double standing(const Player& player) {
    return LadderPlace::of(player.part(ownPart)).standing();
}

int ownLevel(const Player& player) {
    return player.part(ownPart)["lv"].whole();
}

// The computer stands where the player does, or beside.
void dress(const Value& card, const Player& player) {
    Random& random = app().random;
    const int stars = player.part(ownPart)["starNum"].whole() + static_cast<int>(random.whole(-2, 2));
    const Value ladder = Value::of({{"winNum", random.whole(5, 40)}, {"loseNum", random.whole(5, 40)}});
    LadderPlace::with(std::clamp(stars, 0, LadderPlace::crown - 1)).write(ladder);
    card.set(ownPart, ladder);
}

std::array<Value, 2> settle(const Battle& battle) {
    for (int seat = 0; seat < 2; ++seat) {
        const Player* player = battle.player(seat);
        if (!player || !battle.countsFor(seat)) continue;
        const Value ladder = player->part(ownPart);
        turnSeason(ladder);
        const bool isWon = battle.room->winner() == seat;
        LadderPlace place = LadderPlace::of(ladder);
        if (!isWon || !meritOf(battle, seat).wasAway) place.play(isWon);
        place.write(ladder);
        const char* count = isWon ? "winNum" : "loseNum";
        ladder.set(count, ladder[count].whole() + 1);
        if (isWon) ladder.set("totalWinNum", ladder["totalWinNum"].whole() + 1);
        ladder.set("starAt", app().wallTime());
        rate(battle.server, *player, ladder);
    }
    return {};
}

const BattleMode ladder{.name = "ladder",
                        .system = MatchSystem::ladder,
                        .ownLevel = ownLevel,
                        .standing = standing,
                        .dress = dress,
                        .settle = settle,
                        .quittersLearn = false,
                        .resumes = true};

// What the phone claims of its place counts for nothing. The opponent sees today's rank.
Value applyLadder(Request& request) {
    const Value own = request.player->part(ownPart);
    turnSeason(own);
    if (hasPlayed(own)) rate(request.server, *request.player, own);
    return request.server.keep<Battles>().apply(request, ladder, ladderRoom);
}

// The ten best.

Value getLadderRank(Request& request) {
    Boards& boards = request.server.keep<Boards>();
    const Value list = boards.places(board, request.args["start"].whole(1), request.args["count"].whole(10));
    for (const Value& row : list["rank"].table()->list()) {
        // As that player sees it: a full level has as many stars as the empty one above.
        const std::string& uid = boards.order(board)[static_cast<size_t>(row["index"].whole()) - 1].uid;
        const Player* player = request.server.players.find(uid);
        const Value ladder = player ? player->part(ownPart) : Value::of();
        row.set("rankValue", Value::of({{"lv", ladder["lv"]}, {"star", ladder["star"]}}));
    }
    return list;
}

Value getUserLadderRank(Request& request) {
    const Value own = request.server.keep<Boards>().placeOf(board, *request.player);
    const Value ladder = request.player->part(ownPart);
    own.set("rankValue", Value::of({{"lv", ladder["lv"]}, {"star", ladder["star"]}}));
    return Value::of({{"rankData", own}});
}

// When the season ends, by the phone's clock.
Value getActivityTime(Request&) {
    constexpr double aDay = 86400;
    int day = serverDay();
    while (Boards::monthOf(day * aDay) == thisSeason()) ++day;
    const double now = serverNow();
    return withData(Value::of({{"nowTime", now}, {"endTime", now + (day * aDay - serverClock()) * 1000}}));
}

void entered(GameServer& server, const Player&) {
    server.keep<Boards>().keep(boards());
}

Value fresh() {
    const Value ladder = Value::of(
        {{"winNum", 0}, {"loseNum", 0}, {"totalWinNum", 0}, {"count", 0}, {"season", thisSeason()}});
    LadderPlace().write(ladder);
    return ladder;
}

void grow(const Player& player) {
    const Value ladder = player.part(ownPart);
    LadderPlace::with(25).write(ladder);
    ladder.set("winNum", 61);
    ladder.set("loseNum", 44);
    ladder.set("totalWinNum", 61);
}

} // namespace

Feature featureOf_ladder() {
    return {
        .commands =
            {
                {"ladder.getLadderInfo", getLadderInfo, Command::asks},
                {"ladder.ladderMasterRank", ladderMasterRank, Command::asks},
                {"ladder.getLadderMonthReward", getLadderMonthReward},
                {"play.applyLadder", applyLadder},
                {"rank.getLadderRank", getLadderRank, Command::asks},
                {"rank.getUserLadderRank", getUserLadderRank, Command::asks},
                {"ladder.getladderRanks", onlyTesters<getLadderRank>, Command::asks},
                {"ladder.getActivityTime", onlyTesters<getActivityTime>, Command::asks},
            },
        .parts = {{ownPart, fresh, grow}},
        .entered = entered,
    };
}
