#include "game/session/user_info.h"

#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/net_manager.h"

namespace {
constexpr double hour = 3600000; // milliseconds

// What replies and rewards change by its key.
struct Booked {
    std::string_view key;
    bool isTotal; // replies carry it as a total
    double unit;  // of an amount that is earned or spent; 0 when it never is
    Event<double> UserInfo::*changed = nullptr;
};
constexpr Booked bookings[] = {
    {"gem", true, 1, &UserInfo::evGem},
    {"chip", true, 1, &UserInfo::evChip},
    {"ticket", true, 1, &UserInfo::evTicket},
    {"piece", true, 1, &UserInfo::evPiece},
    {"coin", true, 0},
    {"liveness", true, 1},
    {"masterTicket", false, 1, &UserInfo::evGrandTicket},
    {"grandScore", true, 1},
    // Hours; earned by the day.
    {"vipDay", true, 24, &UserInfo::evVipDay},
    {"cardTime", true, 24, &UserInfo::evMonthGift},
    {"vipLv", true, 0, &UserInfo::evVipState},
    {"vipInfo", true, 0},
    {"todayBuyChipTimes", true, 0},
    {"todayBuyTicketTimes", true, 0},
    {"ownedSkills", true, 0},
    {"talkPacks", true, 0},
};

const Booked* booking(std::string_view key) {
    for (const Booked& one : bookings)
        if (one.key == key) return &one;
    return nullptr;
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

double UserInfo::getCurNumByType(std::string_view key) const {
    const Value& value = info_[key];
    return value.number(value.truth() ? 1 : 0);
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
    for (const Booked& one : bookings)
        if (const Value& total = totals[one.key]; one.isTotal && !total.isNothing()) book(one.key, total);
}

void UserInfo::testAddCurrency(const std::string& key, double amount) {
    const Booked* one = booking(key);
    if (key == "vipLv")
        book(key, amount); // a reward gives a level, not some more of them
    else if (one && one->unit != 0)
        book(key, getCurNumByType(key) + amount * one->unit);
}

void UserInfo::book(std::string_view key, const Value& value) {
    const bool isTooLow = key == "grandScore" && value.number() < 0;
    info_.set(key, isTooLow ? Value(0) : value);
    if (const auto changed = booking(key)->changed) (this->*changed)(getCurNumByType(key));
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
