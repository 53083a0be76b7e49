// The grand prix: sessions with an ante, which the winner gets as often as the match was worth.
#include "game/rules/grand.h"
#include "server/game/boards.h"
#include "server/game/contests.h"
#include "server/game/rewards.h"

#include <cmath>

namespace {

constexpr int tooManyChips = 220801;
constexpr int cueTooYoung = 220802;
constexpr double all = 1e12;        // chips, of anybody
constexpr double losersShare = 0.2; // of the points for the boards

struct GrandSession : GrandStakes {
    int maxFoul = 0;
    ContestWorths worths;

    void read(const Fields& field) {
        GrandStakes::read(field);
        field("modeData.maxFoul", maxFoul);
        field("rewardData", worths);
    }
};

int refuse(const Player& player, const std::string& id) {
    const GrandSession& session = record<GrandSession>(id);
    if (purse(player, "chip") < session.least) return errors::tooFewChips;
    if (session.most > 0 && player.info()["chip"].number() > session.most) return tooManyChips;
    int cueLv = 0;
    for (const Value& cue : player.part("cues").table()->list())
        if (cue["id"] == player.info()["current_cue"]) cueLv = cue["lv"].whole();
    return cueLv < session.cueLvLimit ? cueTooYoung : 0;
}

// As much as the ante can grow to, or all.
double mayTake(const std::string& id) {
    const GrandSession& session = record<GrandSession>(id);
    return session.isAllIn || session.maxMultiple <= 0 ? all : session.ante * session.maxMultiple;
}

// The last of the list.
bool isLesson(const std::string& id) {
    return !records::idsOf("grand").empty() && id == records::idsOf("grand").back();
}

int maxFouls(const std::string& id) {
    return record<GrandSession>(id).maxFoul;
}

// The session's place in the list.
int levelOf(const std::string& id) {
    const std::vector<std::string>& all = records::idsOf("grand");
    return static_cast<int>(std::find(all.begin(), all.end(), id) - all.begin()) + 1;
}

// Chips that a player could lose; the computer always pays.
double purseOf(const Player* player) {
    return player ? purse(*player, "chip") : all;
}

std::array<Value, 2> settle(const Battle& battle) {
    const GrandSession& session = record<GrandSession>(battle.stake);
    const Room& room = *battle.room;
    const int winner = room.winner(), loser = 1 - winner;
    const Player* players[] = {battle.player(0), battle.player(1)};

    double ante = session.ante, multiple = 1;
    bool isCapped = false;
    if (session.isAllIn) {
        ante = std::min(purseOf(players[0]), purseOf(players[1]));
        // The computer has brought what the place asks for.
        if (!players[0] || !players[1]) ante = std::min(ante, session.least);
    } else {
        multiple = session.worths.multiple(figuresOf(battle, winner), figuresOf(battle, loser));
        isCapped = session.maxMultiple > 0 && multiple >= session.maxMultiple;
        if (isCapped) multiple = session.maxMultiple;
    }
    // A multiple is a product of decimals, and may end a crumb below the whole chip.
    const double due = std::floor(ante * multiple + 1e-6), paid = std::min(due, purseOf(players[loser]));
    const bool isBankrupt = players[loser] && purseOf(players[loser]) <= due;

    std::array<Value, 2> told;
    for (int seat = 0; seat < 2; ++seat) {
        if (!players[seat]) continue;
        const Player& player = *players[seat];
        const bool won = seat == winner;
        const Merit merit = meritOf(battle, seat);
        // A match that doesn't count is worth nothing to who has won it, and nobody climbs a board by giving up.
        const bool isVoid = !battle.countsFor(seat);
        const double points = !isVoid && merit.learns() ? std::ceil(due * (won ? 1 : losersShare)) : 0;
        const double withBonus = std::floor(points * (1 + vipBonus(player)));
        const double gained = isVoid ? 0 : paid;
        const double moved = change(player, "chip", won ? gained : -paid);
        change(player, "grandScore", withBonus);
        Boards::add(player, Boards::grandPoints, withBonus, merit.potted > 0);
        if (won && !merit.wasAway) Boards::add(player, Boards::grandChips, gained, merit.potted > 0);
        told[seat] =
            Value::of({{"currencyType", "chip"},
                       {"multiple", isVoid ? 0 : multiple},
                       {"grandScore", points},
                       {"isBankrupted", isBankrupt && !isVoid},
                       {"isCurrencyMaxed", won && moved < gained},
                       {"isMaxLimit", false},
                       {"isMaxMultiple", isCapped && !isVoid},
                       {"isForeQuit", room.quitter() == 1 - seat},
                       {won ? "win" : "lose", Value::of({{"currency", moved}, {"grandScore", withBonus}})}});
        keepSettlement(player, "grand", battle, seat, told[seat]);
    }
    return told;
}

const BattleMode grand{.name = "grand",
                       .system = MatchSystem::grand,
                       .refuse = refuse,
                       .mayTake = mayTake,
                       .level = levelOf,
                       .maxFouls = maxFouls,
                       .settle = settle,
                       .isLesson = isLesson,
                       .talks = false,
                       .resumes = true};

Value applyGrand(Request& request) {
    const std::string& id = request.args["id"].text();
    if (records::familyOf(id) != GrandSession::family) return failed(errors::badArguments);
    return request.server.keep<Battles>().apply(request, grand, id);
}

Value settleInfo(Request& request) {
    return settlement(request, "grand");
}

} // namespace

Feature featureOf_grand() {
    return {
        .commands =
            {
                {"play.applyGrand", applyGrand},
                {"play.cancelGrand", cancelApply},
                {"grand.settle", settleInfo, Command::asks},
            },
    };
}
