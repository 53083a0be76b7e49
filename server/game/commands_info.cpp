// The player's record, which the client reads at its start, by the client's own names.
#include "game/rules/first_cue.h"
#include "game/rules/records.h"
#include "server/game/counts.h"
#include "server/game/rewards.h"
#include "server/game/vip.h"

#include <algorithm>

namespace {

// The first phrases are everybody's, also of players who came when they weren't.
void giveFirstPhrases(const Player& player) {
    // Only an empty list gets the pack, so calling this at each getInfo adds nothing more.
    const Value packs = player.info()["talkPacks"];
    if (packs.size() == 0) packs.add(records::table("global.idIndex.initialTalkPack")[1][1]);
}

// Times run down on the server and go out as what is left of them, in milliseconds.
Value getInfo(Request& request) {
    // The day has found no room to turn: whoever asks for it must ask again.
    if (request.player->part("dates")["day"].whole() != serverDay()) return failed(errors::notSaved);
    // Must come before the copy below, so that the answer already shows the phrases.
    giveFirstPhrases(*request.player);
    // The fields set from here on go into the copy, so times and levels worked out for this answer
    // don't end up in the player's record.
    const Value info = copyOfTop(request.player->info()), ends = request.player->part("ends");
    info.set("nowTime", serverNow());
    info.set("day", serverDay());
    info.set("vipInfo", vipInfoOf(*request.player));
    info.set("vipLv", vipLevelOf(*request.player));
    // The part "ends" holds moments on the server's clock. An end 60000 ms ahead goes out as
    // 60000; one that has passed would be negative and goes out as 0.
    info.set("vipDay", std::max(0.0, ends["vip"].number() - serverNow()));
    info.set("cardTime", std::max(0.0, ends["card"].number() - serverNow()));
    // Unlike cardTime, this is the end itself and not what is left, so it is not cut off at 0 once
    // the card has run out.
    info.set("giftCardDayTime", ends["card"].number());
    // Put off to the next tick, so this handler returns its answer before tellAll runs. The uid is
    // captured by value because the request may be gone by then; the server is captured by
    // reference and must outlive the tick.
    request.server.agent->nextTick(
        [&server = request.server, uid = request.player->uid] { server.tellAll(uid); });
    // Goes out bare, without the withData wrapping that initVipInfo uses.
    return info;
}

// The same VIP table that getInfo puts under vipInfo, for asking without the rest of the record.
Value initVipInfo(Request& request) {
    return withData(vipInfoOf(*request.player));
}

// Every counter that the client adds to is there from the start.
Value fresh() {
    // Built anew at each call, since newAccountTime takes the clock at that moment. The guide
    // feature adds its own "guide" table to the same part, so that key isn't listed here.
    return Value::of({{"head", "12601002"},
                      {"lv", 1},
                      {"exp", 0},
                      {"vipExp", 0},
                      {"gem", 20},
                      {"chip", 3000},
                      {"ticket", 10},
                      {"piece", 100},
                      {"coin", 0},
                      {"masterTicket", 3},
                      {"grandScore", 0},
                      {"liveness", 0},
                      {"todayBuyChipTimes", 0},
                      {"todayBuyTicketTimes", 0},
                      {"ownedSkills", Value::of()},
                      {"talkPacks", Value::of()},
                      {"GAList", Value::of()},
                      {"current_cue", firstCue},
                      {"ring", plainRing},
                      {"isDailyRewards", false},
                      {"isFirstRecharge", false},
                      {"isMonthSignIn", false},
                      {"isWeekSignIn", false},
                      {"clubBattle", Value::of()},
                      {"ownedBackPack", Value::of()},
                      {"isFirstOpenRewardBox", Value::list({false, false, false})},
                      {"masterVideo", Value::of()},
                      {"giftPackStatus", Value::of()},
                      {"yearGiftStatus", Value::of()},
                      {"todayIsGet", false},
                      {"newAccountTime", serverNow()}});
}

void grow(const Player& player) {
    // The list's type is spelled out because a bare braced list of mixed pairs gives the loop no
    // type to deduce. Only the fields named here change; the others, such as coin or the current
    // cue, keep what they had.
    for (const Value::Field& one : std::initializer_list<Value::Field>{{"nickname", "Player" + player.uid},
                                                                       {"lv", 24},
                                                                       {"exp", 300},
                                                                       {"vipExp", 260},
                                                                       {"gem", 860},
                                                                       {"chip", 254000},
                                                                       {"ticket", 320},
                                                                       {"piece", 4200},
                                                                       {"masterTicket", 12},
                                                                       {"grandScore", 1250}})
        player.info().set(one.key, one.value);
}

} // namespace

// Stands outside the unnamed namespace, so that other sources can call it. It only reads the
// "counts" part and changes nothing in it.
void tellCounts(GameServer& server, const Player& player) {
    const Value counts = player.part("counts");
    // The client's names differ from those in the part: "mail" goes out as isReadMailNum, which is
    // a number in spite of its name.
    const Value head = Value::of({{"isReadMailNum", counts["mail"].whole()},
                                  {"finishDailyTaskNum", counts["dailyTask"].whole()},
                                  {"finishMainTaskNum", counts["mainTask"].whole()}});
    // Pushed to the player by uid, not returned as an answer, with the three numbers one level
    // down, under "head".
    server.push(player.uid, "push.push", Value::of({{"head", head}}));
}

// Both commands only ask. The info part is also named by the guide feature, so a new field belongs
// in the fresh of the feature that uses it.
Feature featureOf_info() {
    return {
        .commands =
            {
                {"user.getInfo", getInfo, Command::asks},
                {"vip.initVipInfo", initVipInfo, Command::asks},
            },
        .parts = {{"info", fresh, grow}},
    };
}
