/*
 * Keeps the player's record as one table of fields under the server's names and tells followers
 * about changes. Replies to user.getInfo come in through book, totals through updateUserInfo, and
 * what is earned or spent through testAddCurrency. All three use set, which stores the value,
 * raises the field's own event and then tells those who follow the key. bookedFields decides which
 * keys are taken as totals, how amounts are scaled and which event belongs to a key. Writing to
 * info_ directly tells nobody, and several steps rely on that.
 */
#include "game/session/user_info.h"

#include "engine/core/app.h"
#include "engine/core/number.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/game_service.h"
#include "game/base/net_manager.h"
#include "game/frame/server_time.h"
#include "game/rules/errors.h"
#include "game/rules/first_cue.h"
#include "game/session/reward_queue.h"
#include "game/session/role_report.h"

#include <algorithm>

namespace {
constexpr double anotherTry = 30;             // seconds
constexpr const char* manyChips = "13205001"; // an achievement

// The overloads of tell turn a field's value into what its event carries. Here a flag that is set
// counts as 1, and what is neither number nor set flag as 0.
void tell(const Event<double>& event, const Value& value) {
    event(value.number(value.truth() ? 1 : 0));
}
void tell(const Event<bool>& event, const Value& value) {
    event(value.truth());
}
void tell(const Event<int>& event, const Value& value) {
    event(value.whole());
}
void tell(const Event<const std::string&>& event, const Value& value) {
    event(value.text());
}
void tell(const Event<const Value&>& event, const Value& value) {
    event(value);
}
// Makes a plain function for one event, so that the constant table below can point to it; the
// event's type picks the overload of tell.
template <auto event> void raise(UserInfo& user, const Value& value) {
    tell(user.*event, value);
}

// Leaves its value unused and reads both marks from the record, so the changed one has to be
// stored before this runs.
void signedIn(UserInfo& user, const Value&) {
    user.evSignIn(user.get("isMonthSignIn").truth() && user.get("isWeekSignIn").truth());
}
void signedInWeek(UserInfo& user, const Value& flag) {
    user.evSignIn7(flag.truth());
    signedIn(user, flag);
}

// Fields that replies and rewards change, or that have an event.
struct Field {
    std::string_view key;
    bool isTotal = false; // replies carry it as a total
    double unit = 0;      // of an amount that is earned or spent; 0 when it never is
    void (*raise)(UserInfo&, const Value&) = nullptr;
};
// A new field needs a row here only if replies carry its total, rewards change it, or it has an
// event. The number scales an amount: two days of "vipDay" add 2 * 24 = 48 hours.
constexpr Field bookedFields[] = {
    {"gem", true, 1, raise<&UserInfo::evGem>},
    {"chip", true, 1, raise<&UserInfo::evChip>},
    {"ticket", true, 1, raise<&UserInfo::evTicket>},
    {"piece", true, 1, raise<&UserInfo::evPiece>},
    {"coin", true},
    {"liveness", true, 1},
    {"masterTicket", false, 1, raise<&UserInfo::evGrandTicket>},
    {"grandScore", true, 1},
    // Hours; earned by the day.
    {"vipDay", true, 24, raise<&UserInfo::evVipDay>},
    {"cardTime", true, 24, raise<&UserInfo::evMonthGift>},
    {"vipLv", true, 0, raise<&UserInfo::evVipState>},
    {"vipInfo", true},
    {"todayBuyChipTimes", true},
    {"todayBuyTicketTimes", true},
    {"ownedSkills", true},
    {"talkPacks", true},
    {"lv", false, 0, raise<&UserInfo::evLv>},
    {"nickname", false, 0, raise<&UserInfo::evNickname>},
    {"head", false, 0, raise<&UserInfo::evHead>},
    {"current_cue", false, 0, raise<&UserInfo::evChangeCue>},
    {"isFirstRecharge", false, 0, raise<&UserInfo::evFirstRecharge>},
    {"isMonthSignIn", false, 0, signedIn},
    {"isWeekSignIn", false, 0, signedInWeek},
    {"giftPackStatus", false, 0, raise<&UserInfo::evGiftStatus>},
    {"todayIsGet", false, 0, raise<&UserInfo::evGiftCardReward>},
};

const Field* bookedField(std::string_view key) {
    for (const Field& one : bookedFields)
        if (one.key == key) return &one;
    return nullptr;
}
} // namespace

UserInfo::UserInfo() {
    // Sent when VIP ends: false reaches the followers of evVipState as 0, and getVipState turns
    // false.
    onPush("vipHander.pushVipStatus", [this](const Value&) {
        set("vipLv", false);
        set("vipDay", 0);
    });
    own(everyDay(app().root(), [this] { refresh(); }));
    // The flag lives in the handler, so the achievement is unlocked at most once for each
    // UserInfo, at the first chip total that reaches its number.
    on(evChip, [isReached = false](double chips) mutable {
        if (isReached || chips < records::byID(manyChips)["taskData"]["num"].number()) return;
        isReached = true;
        Logic_achievement::unlock(manyChips);
    });
    // What a match has brought, or taken, whatever screen is open by then.
    for (const char* end : {"play.win", "play.lose", "play.settle", "play.totals"})
        onPush(end, [this](const Value& message) { updateUserInfo(message); });
}

void UserInfo::getInfo(Callback done) {
    sendRequest(
        [this, done = std::move(done)](const Value& error, const Value& reply) {
            // Booked before `done` is called, so the caller finds the record filled; after an
            // error it is left as it was.
            if (!error.truth()) book(reply);
            done(error, {});
        },
        "user.getInfo");
}

void UserInfo::refresh() {
    sendQuietly(
        [this](const Value& error, const Value& reply) {
            // A server whose disk is full turns the day when there is room.
            if (error == errors::notSaved) own(app().root()->after(anotherTry, [this] { refresh(); }));
            // Every error ends here, notSaved too, whose next try is already set; the record keeps
            // its old values.
            if (error.truth()) return;
            // The phone may know more of these by now: marks are made here, and the check-ins' boards say whether
            // there is anything left to claim.
            for (const char* field : {"guide", "isMonthSignIn", "isWeekSignIn"}) reply.set(field, {});
            // What a match has brought is added when its end is seen.
            if (net<RewardQueue>().isHeld())
                for (const char* field : {"lv", "exp"}) reply.set(field, {});
            book(reply);
        },
        "user.getInfo");
}

// Whoever looks at a field hears of it when it has changed.
void UserInfo::book(const Value& reply) {
    // Turned into hours before the comparison below, as the record holds hours: 7200000 becomes 2.
    // Otherwise an unchanged time would look changed.
    for (const char* time : {"vipDay", "cardTime"})
        if (reply[time].isNumber()) reply.set(time, reply[time].number() / millisecondsOfHour);
    // Walks a copy of the fields, as handlers run inside the loop. They may hear of one field
    // while later ones of the same reply still have their old values, and shouldn't count on the
    // others. Equal values raise nothing.
    for (const Value::Field& one : std::vector<Value::Field>(reply.table()->fields()))
        if (!info_[one.key.text()].same(one.value)) set(one.key.text(), one.value);
    // Later reads look up keys inside these fields, so each is made a table if the reply brought
    // none; nobody is told.
    for (const char* table : {"clubBattle", "ownedBackPack", "giftPackStatus", "yearGiftStatus", "guide"})
        if (!info_[table].isTable()) info_.set(table, Value::of());
    if (info_["uid"].isNothing()) info_.set("uid", getUid());
    Logic_gameservice::submitChipLeaderboardScore(info_["chip"].number());
}

// The defaults are never written into the record. Code that reads info_ directly sees an unset
// "lv" as nothing, where this gives 1.
const Value& UserInfo::get(std::string_view key) const {
    static const Value unset = Value::of({{"lv", 1}, {"vipDay", 60}, {"cardTime", 60}, {"ring", plainRing}});
    const Value& value = info_[key];
    return value.isNothing() ? unset[key] : value;
}

double UserInfo::getCurNumByType(std::string_view key) const {
    const Value& value = get(key);
    return value.number(value.truth() ? 1 : 0);
}

void UserInfo::set(std::string_view key, const Value& value) {
    // This score can't go below zero: -5 is stored, and told to followers, as 0.
    const bool isTooLow = key == "grandScore" && value.number() < 0;
    const Value kept = isTooLow ? Value(0) : value;
    // Stored before anybody is told, because handlers such as signedIn read the record. Unlike
    // book, this raises events even when the value is the same.
    info_.set(key, kept);
    const Field* known = bookedField(key);
    if (known && known->raise) known->raise(*this, kept);
    // Looked up with find, so that setting a key nobody follows doesn't create an event for it.
    if (const auto found = changed_.find(key); found != changed_.end()) found->second(kept);
}

// Takes only the rows marked as totals: a message with "chip" 500 and "lv" 9 sets the chips and
// leaves the level alone.
void UserInfo::updateUserInfo(const Value& totals) {
    for (const Field& one : bookedFields)
        if (const Value& total = totals[one.key]; one.isTotal && !total.isNothing()) set(one.key, total);
}

// Adds to what is there: -500 chips on 2000 leave 1500. A key without a unit, such as "coin", or
// without a row is passed over silently.
void UserInfo::testAddCurrency(std::string_view key, double amount) {
    const Field* known = bookedField(key);
    if (key == "vipLv")
        set(key, amount); // a reward gives a level, not some more of them
    else if (known && known->unit != 0)
        set(key, info_[key].number() + amount * known->unit);
}

// Begins a new table when the field holds none, and sets the whole field again so that its
// followers hear of the entry.
void UserInfo::mark(std::string_view table, const Value& key, const Value& value) {
    const Value kept = info_[table].isTable() ? info_[table] : Value::of();
    kept.set(key, value);
    set(table, kept);
}

// Doesn't look whether the id is in the list already; adding it twice lists it twice.
void UserInfo::append(std::string_view list, const std::string& id) {
    const Value kept = info_[list].isTable() ? info_[list] : Value::of();
    kept.add(id);
    set(list, kept);
}

// Comes from the cache, not from the record, so it doesn't wait for user.getInfo.
std::string UserInfo::getUid() const {
    return written(cache::getData("user")["uid"]);
}

Value UserInfo::getBaseInfo() const {
    const Value copy = Value::of();
    for (const char* key : {"lv", "head", "headImgUrl", "vipLv", "nickname", "vipExp", "gem", "chip",
                            "ticket", "liveness", "newAccountTime"})
        copy.set(key, info_[key]);
    // Taken through getExp, which gives 0 at the last level, whereas the fields above are copied
    // as they stand, without get's defaults.
    copy.set("exp", getExp());
    copy.set("upgradeExp", getUpgradeExp());
    copy.set("loginTime", info_["nowTime"]);
    return copy;
}

// A new table at each call, which callers may add to. "vipLevel" is just 1 or 0 here, whatever the
// level is.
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

int UserInfo::getExp() const {
    return getUpgradeExp() > 0 ? info_["exp"].whole() : 0;
}

// Works on a copy of level and experience; add moves both on and returns the levels gained.
// Experience is stored without telling anybody.
void UserInfo::setExp(int amount) {
    PlayerLevel level{getLv(), info_["exp"].whole()};
    const int gained = level.add(amount);
    info_.set("exp", level.exp);
    // The stores hear of each level.
    for (int i = gained - 1; i >= 0; --i) {
        // From level 3 to 5 this stores and reports 4, then 5. It has to be stored, as reportRole
        // reads the level from the record, but silently, so that evLv comes once, from the set
        // below.
        info_.set("lv", level.lv - i);
        reportRole(RoleMoment::levelUp);
    }
    if (gained > 0) set("lv", level.lv);
}

int UserInfo::updateExp(MatchSystem system, int level, bool isWon) {
    const int amount = matchExp(system, level, isWon);
    setExp(amount);
    return amount;
}

// Two digits for the city: 7 gives "10707001", 12 gives "10712001".
static std::string clubRoom(int city) {
    const std::string digits = std::to_string(city);
    return "107" + std::string(digits.size() < 2 ? "0" : "") + digits + "001";
}

int UserInfo::getClubBattle(int city) const {
    return info_["clubBattle"][clubRoom(city)].whole();
}

void UserInfo::addClubBattle(int city) {
    mark("clubBattle", clubRoom(city), getClubBattle(city) + 1);
}

bool UserInfo::getIsFirstOpenChestBox(int chest) const {
    const Value& flag = info_["isFirstOpenRewardBox"][chest];
    // Only a stored false means that the free opening is left; a missing flag counts as used.
    return flag.isBoolean() && !flag.truth();
}

bool UserInfo::checkHavedTalkPack(const std::string& id) const {
    const Table* packs = info_["talkPacks"].table();
    // No table means that nothing is owned.
    return packs && std::find(packs->list().begin(), packs->list().end(), Value(id)) != packs->list().end();
}

void UserInfo::addOwnedTalkPack(const std::string& id) {
    append("talkPacks", id);
}

void UserInfo::setGiftPackStatus(const std::string& id) {
    append("giftPackStatus", id);
}

// Three results: the steps, an empty table for an activity that has none yet, and nothing for an
// unknown one. The empty table is shared by all calls, so callers mustn't write into it.
const Value& UserInfo::getLocalYearGiftBtnStatus(const std::string& activityId) const {
    static const Value none = Value::of();
    const Value& activity = info_["yearGiftStatus"][activityId];
    const Value& steps = activity["scheduleArr"];
    return activity.isTable() && steps.isNothing() ? none : steps;
}

// Checked first, so that evFirstRecharge isn't raised again by later payments.
void UserInfo::setIsFirstRecharge() {
    if (!info_["isFirstRecharge"].truth()) set("isFirstRecharge", true);
}
