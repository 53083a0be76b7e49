// Fine shots: phones tell them, the referee has seen them, and a match that is over pays for each once.
#include "game/rules/praise.h"
#include "game/rules/record.h"
#include "server/game/battles.h"
#include "server/game/clubtasks.h"
#include "server/game/rewards.h"
#include "server/game/vip.h"

#include <cmath>

namespace {

constexpr int nothingDue = 220901;
constexpr double vipShare = 1.5;

// By the numbers that messages carry.
constexpr const char* kinds[] = {"breakPraise",  "topSpinPraise", "backSpinPraise", "curvePraise",
                                 "stopPraise",   "farPraise",     "hookPraise",     "turningPraise",
                                 "borrowPraise", "passPraise",    "tangentPraise",  "balkPraise",
                                 "luckyPraise"};

// Chips for a point of each level, by the club's rooms and the campaign's bosses; nothing elsewhere.
std::vector<double> worthsOf(const std::string& stake) {
    std::vector<double> worths;
    const Value& praise = records::byID(stake)["modeData"]["praise"];
    for (int level = 1; level <= praise.size(); ++level) worths.push_back(praise[level].number());
    return worths;
}

// The number of the club's room that is played in; 0: it isn't one.
int clubRoomOf(const Battle& battle) {
    return std::string_view(battle.mode.name) == "club" ? battle.mode.level(battle.stake) : 0;
}

// The other player's, as a phone has counted them; the table may be keyed by texts.
std::array<int, 4> othersLevels(const Value& lists, const std::vector<Praise>& seen) {
    const Value &byText = lists["1"], &list = byText.isTable() ? byText : lists[1];
    std::array<int, 4> levels{};
    int left = 0;
    for (int level = 4; level > 0; --level) {
        left += static_cast<int>(
            std::count_if(seen.begin(), seen.end(), [&](const Praise& one) { return one.level == level; }));
        int& count = levels[static_cast<size_t>(level) - 1];
        left -= count = std::clamp(list[level].whole(), 0, left);
    }
    return levels;
}

// Pays what the player's fine shots have brought by now, less what has been paid already: what the disk has no room for
// is still due. Who gives up gets nothing.
double payDue(const Player& player, const Battle& battle, int seat) {
    const std::vector<double> worths = worthsOf(battle.stake);
    const std::string& id = battle.room->plan().id;
    const Value paid = player.part("praised");
    if (worths.empty() || battle.room->hasGivenUp(seat) || !paid[id].isNumber()) return 0;
    const double share = vipLevelOf(player) > 0 ? vipShare : 1;
    const double worth = std::floor(praiseChips(battle.room->praised(seat).levels, worths) * share);
    const double due = worth - paid[id].number();
    if (due <= 0) return 0;
    paid.set(id, worth);
    change(player, "chip", due);
    if (const int room = clubRoomOf(battle))
        clubTasks::count(player, room, "praiseChip", static_cast<int>(due));
    return due;
}

// What a phone has told by the end is paid then, whether or not it asks.
void settled(const Settlement& match) {
    payDue(match.player, match.battle, match.seat);
}

Value payFor(Request& request, Battle* battle) {
    if (!battle || !battle->room->isOver()) return failed(nothingDue);
    const int seat = battle->room->seatOf(request.player->uid);
    const std::vector<double> worths = worthsOf(battle->stake);
    if (worths.empty() || !battle->countsFor(seat)) return failed(nothingDue);
    payDue(*request.player, *battle, seat);
    // The other one's last shot may not have been told yet, but this phone has seen it.
    const std::vector<Praise>& seen = battle->room->referee().figures(1 - seat).praises;
    const std::array<int, 4> levels = othersLevels(request.args["praiseInfo"]["praiseLevelList"], seen);
    const double others = battle->room->hasGivenUp(1 - seat) ? 0 : praiseChips(levels, worths);
    const double own = request.player->part("praised")[battle->room->plan().id].number();
    const Value chips = Value::list({own, others});
    return withData(withTotals(*request.player, Value::of({{"chipNum", chips}})));
}

Value praiseReward(Request& request) {
    Battle* battle = request.server.keep<Battles>().last(request.player->uid);
    return payFor(request, battle && battle->stake == request.args["levelID"].text() ? battle : nullptr);
}

// The league asks by one id for all its cups: which one was played for is known here.
Value clubPraiseReward(Request& request) {
    Battle* battle = request.server.keep<Battles>().last(request.player->uid);
    const bool isLeague = battle && std::string_view(battle->mode.name) == "league";
    return payFor(request, isLeague ? battle : nullptr);
}

// The last shot's comes when the match is already over.
Value praise(Request& request) {
    const Value& one = request.args["praise"];
    const int kind = one["type"].whole(-1), points = std::min(one["level"].whole(-1), 4) + 1;
    Battle* battle = request.server.keep<Battles>().last(request.player->uid);
    if (!battle || kind < 0 || kind >= static_cast<int>(std::size(kinds)) || points < 1 || points > 4)
        return failed(errors::badArguments);
    const int seat = battle->room->seatOf(request.player->uid);
    if (!battle->room->countPraise(seat, kind, points)) return failed(errors::badArguments);
    const Value& praises = battle->praises[static_cast<size_t>(seat)];
    praises.set(kinds[kind], praises[kinds[kind]].number() + points);
    if (const int room = clubRoomOf(*battle)) {
        clubTasks::count(*request.player, room, "praise");
        clubTasks::count(*request.player, room, kinds[kind]);
    }
    const bool isDue = battle->room->isOver() && battle->countsFor(seat);
    return isDue && payDue(*request.player, *battle, seat) > 0 ? withTotals(*request.player, done()) : done();
}

} // namespace

Feature featureOf_praise() {
    return {
        .commands =
            {
                {"praise.praiseReward", praiseReward},
                {"praise.guideClubPraiseReward", praiseReward},
                {"praise.clubPraiseReward", clubPraiseReward},
                {"play.praise", praise},
            },
        .settled = settled,
    };
}
