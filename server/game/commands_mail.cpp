/*
 * Letters with rewards lie in the player's part "mails", the newest first. Sending one puts it at
 * the front and, when there are too many, moves the rewards of the oldest into the next oldest.
 * Receiving one pays its rewards and removes it in the same request. Both ways end in setMails and
 * then tellCounts, so that the list, the stored count and what is told of it agree.
 */
#include "server/game/mails.h"

#include "engine/core/app.h"
#include "server/game/counts.h"
#include "server/game/rewards.h"

#include <algorithm>

namespace {

constexpr size_t most = 100; // letters; the oldest goes then, and what lay in it lies in the next one

// Refills the player's own table instead of putting a new one in its place. The callers hand over
// a vector of their own, so clearing the table can't empty what is about to be added. Whoever
// changes the list has to come through here, or the count "mail" no longer fits it.
void setMails(const Player& player, const std::vector<Value>& mails) {
    const Value list = player.part("mails");
    list.table()->clear();
    for (const Value& mail : mails) list.add(mail);
    player.part("counts").set("mail", static_cast<int>(mails.size()));
}

Value getMailList(Request& request) {
    return withData(Value::of({{"mailList", request.player->part("mails")}}));
}

// Turns the entries of the letter back into Given, the reverse of what sendMail does with entry().
// A thing without a number counts as one.
Value open(const Player& player, const Value& mail) {
    std::vector<Given> things;
    for (const Value& one : mail["reward"].table()->list())
        things.push_back({one["type"].text(), one["itemID"].text(), one["id"].text(), one["num"].whole(1),
                          one["isCurrency"].truth()});
    return giveAll(player, things);
}

Value rewardMail(Request& request) {
    const Player& player = *request.player;
    std::vector<Value> mails = player.part("mails").table()->list();
    const auto mail = std::find_if(mails.begin(), mails.end(),
                                   [&](const Value& one) { return one["id"] == request.args["id"]; });
    // A letter goes away with its reward, so asking a second time for the same id ends here and
    // pays nothing.
    if (mail == mails.end()) return failed(errors::takenAlready);
    const Value entries = open(player, *mail);
    mails.erase(mail);
    setMails(player, mails);
    tellCounts(request.server, player);
    return withData(withTotals(player, Value::of({{"reward", entries}})));
}

// Adds them to what lies in that letter. Phone cards stay apart: each has a number of its own.
void putInto(const Value& letter, const Value& rewards) {
    const Value there = letter["reward"];
    for (const Value& one : rewards.table()->list()) {
        const std::vector<Value>& all = there.table()->list();
        // Things of the same type and itemID become one entry: 3000 chips here and 500 of the same
        // there make 3500. Those of type "item" are never added up, even when all else is equal.
        const auto same = std::find_if(all.begin(), all.end(), [&](const Value& other) {
            return other["type"] == one["type"] && other["itemID"] == one["itemID"] &&
                   one["type"].text() != "item";
        });
        if (same == all.end())
            there.add(one.clone());
        else
            same->set("num", (*same)["num"].whole(1) + one["num"].whole(1));
    }
}

Value noMails() {
    return Value::of();
}

// Replaces all letters by this one, which is why its id can simply be 1.
void grow(const Player& player) {
    const Value reward = Value::list({Given{"chip", "16102601", "16102601", 3000, true}.entry()});
    setMails(player, {Value::of({{"id", 1},
                                 {"mailFrom", "Quorvel"},
                                 {"mailtitle", "Welcome back! 欢迎回来！"},
                                 {"mailDesc", "The house has kept your table. 球房为您留着球桌。"},
                                 {"mailIcon", "1"},
                                 {"time", serverDate()},
                                 {"reward", reward},
                                 {"del", true}})});
}

} // namespace

void sendMail(GameServer& server, const Player& player, const Letter& letter) {
    std::vector<Value> mails = player.part("mails").table()->list();
    // The highest id plus one, not the size plus one: letters are taken from the middle, so with 1
    // and 3 left the size would give 3 a second time. An empty list begins with 1.
    int last = 0;
    for (const Value& mail : mails) last = std::max(last, mail["id"].whole());
    const Value rewards = Value::of();
    for (const Given& one : letter.rewards) rewards.add(one.entry());
    mails.insert(mails.begin(), Value::of({{"id", last + 1},
                                           {"mailFrom", letter.from},
                                           {"mailtitle", letter.title},
                                           {"mailDesc", letter.text},
                                           {"hasKeys", true},
                                           {"mailIcon", letter.icon},
                                           {"time", serverDate()},
                                           {"reward", rewards},
                                           {"del", true}}));
    // The last is the oldest. Of 101 letters the 101st gives its rewards to the 100th before it is
    // dropped; the other order would lose them.
    for (; mails.size() > most; mails.pop_back()) putInto(mails[mails.size() - 2], mails.back()["reward"]);
    setMails(player, mails);
    tellCounts(server, player);
}

Feature featureOf_mail() {
    return {
        .commands =
            {
                {"mail.getMailList", getMailList, Command::asks},
                {"mail.rewardMail", rewardMail},
            },
        .parts = {{"mails", noMails, grow}},
    };
}
