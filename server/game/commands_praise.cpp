// Fine shots: phones tell them, the referee has seen them, and a match that is over pays for them once.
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

// Of either player, as a phone has counted them; the table may be keyed by texts.
std::array<int, 4> levelsOf(const Value& lists, int player, const std::vector<Praise>& seen) {
    const Value &byText = lists[std::to_string(player)], &list = byText.isTable() ? byText : lists[player];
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

Value payFor(Request& request, Battle* battle) {
    if (!battle || !battle->room->isOver() || !battle->counts) return failed(nothingDue);
    const std::vector<double> worths = worthsOf(battle->stake);
    if (worths.empty()) return failed(nothingDue);
    const int seat = battle->room->seatOf(request.player->uid);
    Value& paid = battle->praised[static_cast<size_t>(seat)];
    if (paid.isTable()) return withData(withTotals(*request.player, copyOfTop(paid)));
    const Value& lists = request.args["praiseInfo"]["praiseLevelList"];
    const auto chipsOf = [&](int player) {
        const Figures& figures = battle->room->referee().figures(player == 0 ? seat : 1 - seat);
        return praiseChips(levelsOf(lists, player, figures.praises), worths);
    };
    const Player& player = *request.player;
    const bool isVip = vipLevelOf(player) > 0;
    const double own = change(player, "chip", std::floor(chipsOf(0) * (isVip ? vipShare : 1)));
    if (const int room = clubRoomOf(*battle))
        clubTasks::count(player, room, "praiseChip", static_cast<int>(own));
    paid = Value::of({{"chipNum", Value::list({own, chipsOf(1)})}});
    return withData(withTotals(player, copyOfTop(paid)));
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
    // A phone that was away has missed some.
    const std::vector<Praise>& seen = battle->room->referee().figures(seat).praises;
    size_t& told = battle->told[static_cast<size_t>(seat)];
    const auto shot =
        std::find_if(seen.begin() + static_cast<std::ptrdiff_t>(told), seen.end(), [&](const Praise& fine) {
            return static_cast<int>(fine.kind) == kind && fine.level >= points;
        });
    if (shot == seen.end()) return failed(errors::badArguments);
    told = static_cast<size_t>(shot - seen.begin()) + 1;
    const Value& praises = battle->praises[static_cast<size_t>(seat)];
    praises.set(kinds[kind], praises[kinds[kind]].number() + points);
    if (const int room = clubRoomOf(*battle)) {
        clubTasks::count(*request.player, room, "praise");
        clubTasks::count(*request.player, room, kinds[kind]);
    }
    return done();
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
    };
}
