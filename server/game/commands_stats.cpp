/*
 * Counts wins, losses, fouls and praises over a player's whole career and turns them into a chart,
 * a manner and a title. Matches come in through stats::note and praises one by one from the phone
 * through stats::praise; both add to the same part "stats". The chart is worked out anew and
 * stored at each twentieth match, whereas the title and the manner are read from the running
 * totals whenever somebody asks.
 */
#include "server/game/stats.h"

#include <cmath>

namespace {

constexpr int matchesOfChart = 20;
constexpr size_t wholeRack = 8; // the own balls and the black

// The chart's rows, and the kind of praise that each counts.
struct Row {
    const char* key;
    // The number under which stats::praise stores the points, written as text in the table
    // "praises".
    int kind;
    const char* title; // of a player who is best at it; none for some
};
// Kinds 3 and 10 are accepted by stats::praise but have no row, so they show neither in the chart
// nor in the title.
constexpr Row rows[] = {
    {"breakPraise", 0, "19003001"},   {"farPraise", 5, "19003002"},      {"topSpinPraise", 1, "19003003"},
    {"turningPraise", 7, "19003004"}, {"backSpinPraise", 2, "19003005"}, {"hookPraise", 6, "19003006"},
    {"stopPraise", 4, "19003007"},    {"luckyPraise", 12, nullptr},      {"passPraise", 9, "19003008"},
    {"balkPraise", 11, "19003009"},   {"borrowPraise", 8, "19003010"}};

// Creates the key if it isn't there yet, so the praises can start as an empty table.
void count(const Value& table, const std::string& key, double more) {
    table.set(key, table[key].number() + more);
}

// 0 to 100: points a match, each worth less than the one before.
int share(double points, double matches) {
    // One point a match gives 100 * (1 - 1/e) = 63, two give 86, and more only creep towards 100.
    // Taking at least one match avoids a division by zero.
    return static_cast<int>(std::lround(100 * (1 - std::exp(-points / std::max(1.0, matches)))));
}

Value chart(const Value& stats) {
    // Both points and matches are those of the whole career, so the longer it is, the slower the
    // chart moves.
    const double matches = stats["win"].number() + stats["lose"].number();
    const Value attr = Value::of();
    for (const Row& row : rows)
        attr.set(row.key, share(stats["praises"][std::to_string(row.kind)].number(), matches));
    // Fouls weigh a third of a praise point: 60 in 20 matches count as 20 points and give 63.
    attr.set("faultPraise", share(stats["fouls"].number() / 3, matches));
    return attr;
}

// How somebody plays, in a word.
const char* manner(const Value& stats) {
    // The first test that fits decides, so their order matters: four wins in four matches are
    // still "cheerful", as there are fewer than five. Thirteen wins of twenty are more than 12 and
    // give "sharp", whatever the fouls.
    const double won = stats["win"].number(), matches = std::max(1.0, won + stats["lose"].number());
    double praised = 0;
    for (const Row& row : rows) praised += stats["praises"][std::to_string(row.kind)].number();
    if (matches < 5) return "19002005";                           // cheerful
    if (matches > 300) return "19002007";                         // tireless
    if (won > 0.6 * matches) return "19002006";                   // sharp
    if (praised > 10 * matches) return "19002004";                // dazzling
    if (stats["fouls"].number() < matches) return "19002001";     // calm
    if (stats["fouls"].number() > 4 * matches) return "19002002"; // bold
    return praised > 4 * matches ? "19002008" : "19002003";       // graceful, patient
}

Value getStatInfo(Request& request) {
    return withData(stats::info(*request.player));
}
Value getTitleRole(Request& request) {
    return withData(stats::title(*request.player));
}

// The phone tells each of the player's own praises.
Value praise(Request& request) {
    const Value& one = request.args["praise"];
    // The phone counts levels from zero. A missing type becomes -1 and a missing level 0, which
    // stats::praise both ignores; the reply is the same either way.
    stats::praise(*request.player, one["type"].whole(-1), one["level"].whole(-1) + 1);
    return done();
}

// There is no "chart" here: until the first twenty matches are played, stats::info shows an empty
// one.
Value fresh() {
    return Value::of({{"win", 0}, {"lose", 0}, {"perfect", 0}, {"fouls", 0}, {"praises", Value::of()}});
}

} // namespace

void stats::note(const Player& player, const Figures& figures, bool won) {
    const Value all = player.part("stats");
    count(all, won ? "win" : "lose", 1);
    count(all, "fouls", figures.fouls);
    const auto& runs = figures.runs.shots;
    if (won && std::any_of(runs.begin(), runs.end(), [](const auto& run) { return run.size() >= wholeRack; }))
        count(all, "perfect", 1);
    // Must follow the counting above, so that this match is included: 12 wins and 8 losses make 20
    // and renew the chart.
    if ((all["win"].whole() + all["lose"].whole()) % matchesOfChart == 0) all.set("chart", chart(all));
}

void stats::praise(const Player& player, int kind, int level) {
    // The level is also the weight: a praise of level 3 adds 3 points to its kind.
    if (kind >= 0 && kind <= 12 && level >= 1 && level <= 4)
        count(player.part("stats")["praises"], std::to_string(kind), level);
}

Value stats::info(const Player& player) {
    const Value all = player.part("stats");
    // Working out the chart of an empty table gives every row at 0, so the reply has the same keys
    // from the first day.
    return Value::of({{"attr", all["chart"].isTable() ? all["chart"] : chart(Value::of())},
                      {"times", (all["win"].whole() + all["lose"].whole()) % matchesOfChart},
                      {"win", all["win"]},
                      {"lose", all["lose"]},
                      {"perfect", all["perfect"]}});
}

Value stats::title(const Player& player) {
    const Value all = player.part("stats");
    const char* best = rows[0].title;
    double most = 0;
    // Rows without a title are passed over, however many points they have. With no praise at all
    // the first row's title stands, and a tie goes to the earlier row.
    for (const Row& row : rows)
        if (const double points = all["praises"][std::to_string(row.kind)].number();
            row.title && points > most) {
            most = points;
            best = row.title;
        }
    // From a novice to a legend, with the player's level.
    const int rank = std::clamp(1 + player.info()["lv"].whole(1) / 8, 1, 8);
    return Value::list({manner(all), best, "1900400" + std::to_string(rank), ""});
}

Feature featureOf_stats() {
    return {
        .commands =
            {
                {"userProfile.getStatInfo", getStatInfo, Command::asks},
                {"userProfile.getTitleRole", getTitleRole, Command::asks},
                {"play.praise", praise},
            },
        .parts = {{"stats", fresh}},
    };
}
