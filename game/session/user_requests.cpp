// What the record asks the server for.
#include "game/base/config.h"
#include "game/session/user_info.h"

void UserInfo::rename(const char* cmd, const std::string& nickname, Done done) {
    // The new name is booked first, then whatever totals the reply carries, such as a currency
    // that has changed.
    ask(cmd, Value::of({{"nickname", nickname}}), std::move(done), [this, nickname](const Value& reply) {
        set("nickname", nickname);
        updateUserInfo(reply["data"]);
    });
}

void UserInfo::setNickname(const std::string& nickname, Done done) {
    // Only a setting that is present and false picks the test command; a missing one counts as
    // true.
    const Value& debug = config().debugcfg["isOpenGuide"];
    rename(debug.isNothing() || debug.truth() ? "userProfile.setNickname" : "userProfile.testSetGMNickName",
           nickname, std::move(done));
}

void UserInfo::resetNickname(const std::string& nickname, Done done) {
    rename("userProfile.resetNickName", nickname, std::move(done));
}

// Written without set, so evChangeCue isn't raised, unlike in setCurCue. The two commands also
// name the cue's id differently.
void UserInfo::setInitialCue(const std::string& cueId, Done done) {
    ask("userProfile.setInitialCue", Value::of({{"cueID", cueId}}), std::move(done),
        [this, cueId](const Value&) { info_.set("current_cue", cueId); });
}

void UserInfo::setCurCue(const std::string& cueId, Done done) {
    ask("userProfile.setCurrentCue", Value::of({{"currentCue", cueId}}), std::move(done),
        [this, cueId](const Value&) { set("current_cue", cueId); });
}

// Booked before the request goes out and without raising evHead; the reply isn't waited for.
void UserInfo::setHeadID(const std::string& id) {
    info_.set("head", id);
    ask("userProfile.setHeadIcon", Value::of({{"commodityCode", id}}), nullptr);
}

// Booked at once as well, but through set, so those who follow "location" are told.
void UserInfo::setLocation(const std::string& location) {
    set("location", location);
    ask("userProfile.setLocation", Value::of({{"location", location}}), nullptr);
}

void UserInfo::getDailyReward(Done done) {
    sendQuietly(
        [this, done = std::move(done)](const Value& error, const Value& reply) {
            // Booked before `done`, so that the caller already reads the new totals from the
            // record.
            if (!error.truth()) updateUserInfo(reply["data"]);
            if (done) done(error, reply["data"]);
        },
        "userProfile.dailyRewards", Value::of());
}

// The titles aren't kept in the record: they go out with evTitleName, and whoever listens later
// has to ask again.
void UserInfo::getTitleRole(Done done) {
    ask("userProfile.getTitleRole", {}, std::move(done),
        [this](const Value& reply) { evTitleName(reply["data"]); });
}

// Here `done` is called without a check, so a caller has to pass one.
void UserInfo::getCurServerTime(Done done) {
    sendRequest(
        [done = std::move(done)](const Value& error, const Value& reply) { done(error, reply["nowTime"]); },
        "userProfile.getServerNowtime");
}

// Who can't be told how long it lasts has none of it.
void UserInfo::getVipExpirationDate(Done done) {
    sendRequest(
        [this, done = std::move(done)](const Value& error, const Value& reply) {
            // Runs after an error too, when the missing time counts as 0. Milliseconds become
            // hours, 7200000 giving 2, and evVipDay isn't raised.
            info_.set("vipDay", reply["time"].number() / millisecondsOfHour);
            // After an error the caller gets nothing, not the 0 just stored, and can tell a failed
            // request from a VIP time that has run out.
            if (done) done(error, error.truth() ? Value() : info_["vipDay"]);
        },
        "vipHander.vipExpirationDate");
}

void UserInfo::getCardExpirationDate(Done done) {
    sendRequest(
        [this, done = std::move(done)](const Value& error, const Value& reply) {
            // As with the VIP time, an error leaves 0 hours, and evMonthGift isn't raised.
            info_.set("cardTime", reply["cardTime"].number() / millisecondsOfHour);
            // Only a good reply touches these two; after an error they keep their last values.
            if (!error.truth())
                for (const char* key : {"todayIsGet", "giftCardDayTime"}) info_.set(key, reply[key]);
            if (done) done(error, error.truth() ? Value() : info_["cardTime"]);
        },
        "cardHander.cardExpirationDate");
}

// The reward is only handed on, and nothing is booked here. This too needs a `done`.
void UserInfo::getMonthCardReward(Done done) {
    sendRequest(
        [done = std::move(done)](const Value& error, const Value& reply) { done(error, reply["reward"]); },
        "reward.getMonthCardDailyReward");
}

// Replaces the whole table that getLocalYearGiftBtnStatus reads, and tells those who follow
// "yearGiftStatus".
void UserInfo::getGiftStatus(Done done) {
    ask("giftActivities.getGiftActivitiesStatus", {}, std::move(done),
        [this](const Value& reply) { set("yearGiftStatus", reply["data"]); });
}

// The counts get into the record only because bookedFields marks them as totals; a further count
// would need a row there.
void UserInfo::getTodayBuyTimes(Done done) {
    ask("userProfile.getTodayBuyTimes", {}, std::move(done),
        [this](const Value& reply) { updateUserInfo(reply["data"]); });
}

// The pack joins the list when the reply is handled, not when the request is sent.
void UserInfo::setInitialTalkPack(const std::string& id, Done done) {
    ask("userProfile.setInitialTalkPack", Value::of({{"talkPackID", id}}), std::move(done),
        [this, id](const Value&) { addOwnedTalkPack(id); });
}

// Counted when it is sent: what was missed once isn't told again.
void UserInfo::setGAFirstList(const std::string& name, Done done) {
    mark("GAList", name, true);
    ask("userProfile.setGAMessage", Value::of({{"GAId", name}}), std::move(done));
}
