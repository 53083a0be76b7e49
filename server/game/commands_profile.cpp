// What players say of themselves: names, heads, where they are; and what their day brings.
#include "game/rules/nickname.h"
#include "game/rules/prices.h"
#include "server/game/names.h"
#include "server/game/rewards.h"

namespace {

// Handlers check what the phone has sent, write it into the player's info table and answer; a
// refusal returns before anything is changed. Names take a longer way: setNickname and
// resetNickName both end in rename, which also stands outside the namespace for other callers. The
// dates part holds what must outlast a day, the week of the last paid rename and the day a voice
// was chosen, while newDay clears the daily counts and flags that getTodayBuyTimes and
// dailyRewards read.
Value setNickname(Request& request) {
    const std::string &name = request.args["nickname"].text(),
                      &known = request.player->info()["nickname"].text();
    // Said again, when the phone has missed the answer.
    if (!known.empty() && name == known) return withData(Value::of({{"nickname", name}}));
    // The first name is free. With one already known, the change is paid and falls under the
    // weekly limit.
    return rename(request, name, !known.empty());
}

// Paid even for a player who has no name yet. Unlike setNickname, the current name said again is
// refused as taken.
Value resetNickName(Request& request) {
    return rename(request, request.args["nickname"].text(), true);
}

Value setInitialCue(Request& request) {
    const Value& id = request.args["cueID"];
    // Only a cue that the player owns can become the current one.
    for (const Value& cue : request.player->part("cues").table()->list())
        if (cue["id"] == id) {
            request.player->info().set("current_cue", id);
            return done();
        }
    return failed(errors::badArguments);
}

Value setHeadIcon(Request& request) {
    const Value& id = request.args["commodityCode"];
    const Value& choice = records::table("global.idIndex.headIcon");
    // Rows count from 1, and the first column of each is the code that may be chosen.
    for (int i = 1; i <= choice.size(); ++i)
        if (choice[i][1] == id) {
            request.player->info().set("head", id);
            return done();
        }
    return failed(errors::badArguments);
}

Value setLocation(Request& request) {
    const std::string& location = request.args["location"].text();
    // Counted in bytes, so letters outside ASCII use up more of the 100. An empty place is
    // accepted.
    if (location.size() > 100) return failed(errors::badArguments);
    request.player->info().set("location", location);
    return done();
}

// One of the voices that new players may choose from, in place of the one that all begin with. Who has chosen, or has
// bought another one, chooses no more.
Value setInitialTalkPack(Request& request) {
    const Value& id = request.args["talkPackID"];
    const Value& choice = records::table("global.idIndex.initialTalkPack");
    const Value packs = request.player->info()["talkPacks"], dates = request.player->part("dates");
    // Still untouched: one pack, the one all begin with, and no day of choosing.
    const bool isNew = packs.size() == 1 && packs[1] == choice[1][1] && dates["voice"].isNothing();
    for (int i = 1; i <= choice.size(); ++i)
        if (choice[i][1] == id && (isNew || packs[1] == id)) {
            packs.set(1, id);
            // Needed above all when the first voice itself was chosen: the packs look untouched
            // then, and only this day closes the choice.
            dates.set("voice", serverDay());
            return done();
        }
    return failed(errors::badArguments);
}

// Marks of what was done for the first time; few, and named by the client.
Value setGAMessage(Request& request) {
    const std::string& mark = request.args["GAId"].text();
    const Value marks = request.player->info()["GAList"];
    // The client makes up the names, so both limits bound what is stored: at most 200 marks of 64
    // bytes, 12800 bytes of names.
    if (mark.empty() || mark.size() > 64 || marks.table()->fields().size() >= 200)
        return failed(errors::badArguments);
    marks.set(mark, true);
    return done();
}

Value getTodayBuyTimes(Request& request) {
    const Value info = request.player->info();
    return withData(Value::of({{"todayBuyChipTimes", info["todayBuyChipTimes"]},
                               {"todayBuyTicketTimes", info["todayBuyTicketTimes"]}}));
}

// Once a day; asked again, it only tells what the player has.
Value dailyRewards(Request& request) {
    const Player& player = *request.player;
    // The flag guards only the giving; the totals are sent either way, so a phone that missed the
    // first answer can ask again.
    if (!player.info()["isDailyRewards"].truth()) {
        const Value& brings = records::table("global.loginReward");
        for (const char* currency : {"chip", "piece", "gem"})
            if (const int amount = brings[currency].whole()) give(player, {currency, "", "", amount, true});
        player.info().set("isDailyRewards", true);
    }
    return withData(withTotals(player));
}

// Days and weeks in which something was done last.
Value noDates() {
    return Value::of();
}

// Clearing isDailyRewards is what lets dailyRewards give again. The dates part is left alone, or a
// paid rename would be possible each day instead of each week.
void newDay(const Player& player) {
    const Value info = player.info();
    for (const char* count : {"todayBuyChipTimes", "todayBuyTicketTimes", "liveness"}) info.set(count, 0);
    for (const char* flag : {"isDailyRewards", "isMonthSignIn", "isWeekSignIn", "todayIsGet"})
        info.set(flag, false);
    info.set("clubBattle", Value::of());
}

} // namespace

// Refusals come in order: form, owner, week, price. Paying is the last step that can fail, so a
// refused name costs nothing and leaves the week unused.
Value rename(Request& request, const std::string& name, bool isPaid) {
    Players& players = request.server.players;
    const Player& player = *request.player;
    if (const auto verdict = nickname::check(name); verdict != nickname::good) return failed(verdict);
    const Player* owner = players.named("nickname", name);
    const bool isSame = name == player.info()["nickname"].text(); // nobody pays for that
    // The lookup may find the player as owner of a name that is spelled otherwise than the current
    // one; that change goes through.
    if (isSame || (owner && owner != request.player)) return failed(nickname::taken);
    if (isPaid) {
        // Compares week numbers, not seven days: a name changed at the end of week 10 can be
        // changed again as soon as week 11 begins.
        if (player.part("dates")["rename"].whole() == serverWeek()) return failed(nickname::tooOften);
        const auto& [currency, amount] = servicePrice(services::newName).at(1);
        if (!pay(player, currency, amount)) return failed(nickname::tooExpensive);
        player.part("dates").set("rename", serverWeek());
    }
    // The name is kept twice, for the lookup by name and in the player's info. Both must change
    // together, or the check for taken names and the check for the same name would disagree.
    players.setName(player, "nickname", name);
    player.info().set("nickname", name);
    return withData(isPaid ? withTotals(player, Value::of({{"nickname", name}}))
                           : Value::of({{"nickname", name}}));
}

Feature featureOf_profile() {
    return {
        .commands =
            {
                {"userProfile.setNickname", setNickname},
                {"userProfile.testSetGMNickName", setNickname},
                {"userProfile.resetNickName", resetNickName},
                {"userProfile.setInitialCue", setInitialCue},
                {"userProfile.setHeadIcon", setHeadIcon},
                {"userProfile.setLocation", setLocation},
                {"userProfile.setInitialTalkPack", setInitialTalkPack},
                {"userProfile.setGAMessage", setGAMessage},
                {"userProfile.getTodayBuyTimes", getTodayBuyTimes, Command::asks},
                {"userProfile.dailyRewards", dailyRewards},
            },
        .parts = {{"dates", noDates}},
        .newDay = newDay,
    };
}
