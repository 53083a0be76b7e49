#include "game/session/user_info.h"

#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/net_manager.h"

#include <algorithm>

namespace {
constexpr double hour = 3600000; // milliseconds

constexpr std::string_view currencies[] = {"gem",  "chip",     "ticket",       "piece",
                                           "coin", "liveness", "masterTicket", "grandScore"};
// Totals that replies bring beside the currencies.
constexpr std::string_view others[] = {
    "todayBuyChipTimes", "todayBuyTicketTimes", "ownedSkills", "talkPacks", "vipLv", "vipDay", "vipInfo",
    "cardTime"};

template <class List> bool holds(const List& list, std::string_view key) {
    return std::find(std::begin(list), std::end(list), key) != std::end(list);
}
} // namespace

void UserInfo::getInfo(Done done) {
    sendRequest(
        [this, done = std::move(done)](const Value& error, const Value& reply) {
            if (error.truth()) return done(error, {});
            for (const Value::Field& field : reply.table()->fields()) info_.set(field.key, field.value);
            for (const char* table :
                 {"clubBattle", "ownedBackPack", "giftPackStatus", "yearGiftStatus", "guide"})
                if (!info_[table].isTable()) info_.set(table, Value::of());
            for (const char* time : {"vipDay", "cardTime"})
                if (reply[time].isNumber()) info_.set(time, reply[time].number() / hour);
            if (info_["uid"].isNothing()) info_.set("uid", getUid());
            done({}, {});
        },
        "user.getInfo");
}

std::string UserInfo::getUid() const {
    const Value uid = cache::getData("user")["uid"];
    return uid.isNumber() ? std::to_string(uid.whole()) : uid.text();
}

bool UserInfo::getVipState() const {
    const Value& level = info_["vipLv"];
    return level.isNumber() ? level.number() != 0 : level.truth();
}

void UserInfo::setFinishGuides(const std::string& guideId) {
    if (!info_["guide"].isTable()) info_.set("guide", Value::of());
    info_["guide"].set(guideId, true);
}

void UserInfo::setNickname(const std::string& nickname, Done done) {
    const Value& debug = config().debugcfg["isOpenGuide"];
    const char* cmd =
        debug.isNothing() || debug.truth() ? "userProfile.setNickname" : "userProfile.testSetGMNickName";
    sendRequest(
        [this, nickname, done = std::move(done)](const Value& error, const Value& reply) {
            if (error.truth()) return done(error, {});
            info_.set("nickname", nickname);
            evNickname(nickname);
            done({}, reply["data"]);
        },
        cmd, Value::of({{"nickname", nickname}}));
}

void UserInfo::setInitialCue(const std::string& cueId, Done done) {
    sendRequest(
        [this, cueId, done = std::move(done)](const Value& error, const Value& reply) {
            if (!error.truth()) info_.set("current_cue", cueId);
            done(error, reply["data"]);
        },
        "userProfile.setInitialCue", Value::of({{"cueID", cueId}}));
}

void UserInfo::updateUserInfo(const Value& totals) {
    if (!totals.isTable()) return;
    for (const Value::Field& field : totals.table()->fields()) {
        const std::string& key = field.key.text();
        if (holds(currencies, key))
            testAddCurrency(key, field.value.number() - getCurNumByType(key));
        else if (holds(others, key))
            info_.set(key, field.value);
    }
}

void UserInfo::testAddCurrency(const std::string& key, double amount) {
    if (!holds(currencies, key)) return;
    const double total = getCurNumByType(key) + amount;
    info_.set(key, key == "grandScore" ? std::max(total, 0.0) : total);
    evCurrency(key, getCurNumByType(key));
}

Value UserInfo::getUserInfo() const {
    const ServerEntry& server = netManager().base_pool.getCurServer();
    return Value::of({{"serverId", server.zone},
                      {"serverName", server.name},
                      {"roleName", getNickname()},
                      {"roleId", getUid()},
                      {"userLevel", getLv()},
                      {"vipLevel", getVipState() ? 1 : 0},
                      {"gameBalance", getCurNumByType("gem")},
                      {"partyName", "无"},
                      {"appName", "Quorvel"},
                      {"newAccountTime", info_["newAccountTime"]}});
}
