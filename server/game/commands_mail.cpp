#include "server/game/mails.h"

#include "engine/core/app.h"
#include "server/game/counts.h"
#include "server/game/rewards.h"

#include <algorithm>

namespace {

constexpr size_t most = 100; // letters; the oldest goes then, and what lay in it is the player's

void setMails(const Player& player, const std::vector<Value>& mails) {
    const Value list = player.part("mails");
    list.table()->clear();
    for (const Value& mail : mails) list.add(mail);
    player.part("counts").set("mail", static_cast<int>(mails.size()));
}

Value getMailList(Request& request) {
    return withData(Value::of({{"mailList", request.player->part("mails")}}));
}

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
    if (mail == mails.end()) return failed(errors::takenAlready);
    const Value entries = open(player, *mail);
    mails.erase(mail);
    setMails(player, mails);
    request.server.agent->nextTick([&server = request.server, uid = player.uid] {
        if (const Player* reader = server.players.find(uid)) tellCounts(server, *reader);
    });
    return withData(withTotals(player, Value::of({{"reward", entries}})));
}

Value noMails() {
    return Value::of();
}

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
    for (; mails.size() > most; mails.pop_back()) open(player, mails.back());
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
