/*
 * Asks the server about the ladder and keeps the last place it told in ladder_. getLadderInfo
 * stores a new record before it calls back, so a callback can already read it through getBaseInfo.
 * The list of the best is kept too, until a time that the server sets.
 */
#include "game/ladder/net_ladder.h"

#include "game/frame/server_time.h"
#include "game/session/user_info.h"

#include <cmath>
#include <cstdio>

// The level is held within 0 to 16, so 20 becomes 16. A count of 87.341 is rounded up to 87.35,
// while 8735.000000000001 hundredths stay 8735. A count of 0 comes out of ceil as minus zero, and
// max turns it into a plain 0, or countText would say "-0%".
LadderInfo LadderInfo::of(const Value& record, const std::string& name) {
    LadderInfo info;
    info.lv = std::clamp(record["lv"].whole(LadderLevel::lowest), LadderLevel::top, LadderLevel::unknown);
    info.star = record["star"].whole();
    info.starNum = record["starNum"].whole();
    info.winNum = record["winNum"].whole();
    info.loseNum = record["loseNum"].whole();
    info.totalWinNum = record["totalWinNum"].whole();
    info.rank = record["rank"].whole();
    // Up to hundredths, but not by the crumbs of a double.
    info.count = std::max(0.0, std::ceil(record["count"].number() * 100 - 1e-6) / 100);
    info.name = name;
    return info;
}

std::string LadderInfo::countText() const {
    char text[32];
    // %g drops zeros at the end: 87.5 gives "87.5%", 87 gives "87%".
    std::snprintf(text, sizeof text, "%.10g%%", count);
    return text;
}

void Net_ladder::getLadderInfo(Callback callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            // A reply without the table, as after an error, leaves the old place standing.
            if (reply["data"]["ladder"].isTable()) ladder_ = reply["data"]["ladder"];
            callback(error, reply);
        },
        "ladder.getLadderInfo");
}

LadderInfo Net_ladder::getBaseInfo() const {
    return LadderInfo::of(ladder_, userInfo().getNickname());
}

Value Net_ladder::application() const {
    const LadderInfo info = getBaseInfo();
    // 30 wins and 10 losses make a rate of 0.75; with no match played it is 0 instead of a
    // division by zero.
    const int played = info.winNum + info.loseNum;
    const Value args = Value::of({{"lv", info.lv},
                                  {"winRate", played ? static_cast<double>(info.winNum) / played : 0.0},
                                  {"starNum", info.starNum},
                                  {"nickname", info.name}});
    if (info.rank) args.set("rank", info.rank);
    return args;
}

void Net_ladder::getLadderMonthReward(Callback callback) {
    sendQuietly(booked(std::move(callback),
                       [this](const Value& data) {
                           if (data["ladder"].isTable()) ladder_ = data["ladder"];
                       }),
                "ladder.getLadderMonthReward");
}

void Net_ladder::getLadderRank(std::function<void(const Value&)> callback) {
    // A kept list is handed over at once, before this method returns.
    if (serverTime() < rankUntil_) return callback(rank_);
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            // The caller hears nothing of an error. The deadline stays as it was, so the next call
            // asks again.
            if (error.truth()) return;
            rankUntil_ = serverTime() + reply["nextTime"].number();
            rank_ = reply["rank"];
            callback(rank_);
        },
        "rank.getLadderRank", Value::of({{"start", 1}, {"count", 10}}));
}

// Unlike getLadderRank, this calls back after an error too, so the caller has to check it.
void Net_ladder::getSelfRank(Callback callback) {
    sendRequest([callback = std::move(callback)](const Value& error,
                                                 const Value& reply) { callback(error, reply["rankData"]); },
                "rank.getUserLadderRank");
}
