/*
 * Each change goes to the server through ask, which books the result in userInfo when the reply
 * carries no error and then tells the caller. Both nickname commands share rename. The face, the
 * location and the GAList mark are written locally before their request leaves, so they don't wait
 * for a reply. The daily reward bypasses ask and goes through sendQuietly, with its own booking.
 */
#include "game/session/net_profile.h"

#include "game/base/config.h"
#include "game/session/user_info.h"

void Net_profile::ask(const char* cmd, const Value& args, Callback done,
                      std::function<void(const Value& reply)> book) {
    sendRequest(
        [done = std::move(done), book = std::move(book)](const Value& error, const Value& reply) {
            // Booked before done is called, so a callback that reads userInfo finds the new
            // values.
            if (!error.truth() && book) book(reply);
            // On an error the caller gets an empty Value, whatever the reply held.
            if (done) done(error, error.truth() ? Value() : reply["data"]);
        },
        cmd, args);
}

void Net_profile::rename(const char* cmd, const std::string& nickname, Callback done) {
    ask(cmd, Value::of({{"nickname", nickname}}), std::move(done), [nickname](const Value& reply) {
        userInfo().set("nickname", nickname);
        // Applied after the nickname that was sent, so what the server returns has the last word.
        userInfo().updateUserInfo(reply["data"]);
    });
}

void Net_profile::setNickname(const std::string& nickname, Callback done) {
    // Only a setting that is present and false picks the second command; a missing one counts as
    // true.
    const Value& debug = config().debugcfg["isOpenGuide"];
    rename(debug.isNothing() || debug.truth() ? "userProfile.setNickname" : "userProfile.testSetGMNickName",
           nickname, std::move(done));
}

void Net_profile::resetNickname(const std::string& nickname, Callback done) {
    rename("userProfile.resetNickName", nickname, std::move(done));
}

void Net_profile::setInitialCue(const std::string& cueId, Callback done) {
    ask("userProfile.setInitialCue", Value::of({{"cueID", cueId}}), std::move(done),
        [cueId](const Value&) { userInfo().keep("current_cue", cueId); });
}

void Net_profile::setCurCue(const std::string& cueId, Callback done) {
    ask("userProfile.setCurrentCue", Value::of({{"currentCue", cueId}}), std::move(done),
        [cueId](const Value&) { userInfo().set("current_cue", cueId); });
}

void Net_profile::setHeadID(const std::string& id) {
    // Kept at once, with no booking step or callback: the reply changes nothing here.
    userInfo().keep("head", id);
    ask("userProfile.setHeadIcon", Value::of({{"commodityCode", id}}), nullptr);
}

void Net_profile::setLocation(const std::string& location) {
    userInfo().set("location", location);
    ask("userProfile.setLocation", Value::of({{"location", location}}), nullptr);
}

void Net_profile::getDailyReward(Callback done) {
    sendQuietly(
        [done = std::move(done)](const Value& error, const Value& reply) {
            if (!error.truth()) userInfo().updateUserInfo(reply["data"]);
            // Unlike ask, this passes the reply's data on even beside an error.
            if (done) done(error, reply["data"]);
        },
        "userProfile.dailyRewards", Value::of());
}

void Net_profile::getTitleRole(Callback done) {
    ask("userProfile.getTitleRole", {}, std::move(done),
        [](const Value& reply) { userInfo().evTitleName(reply["data"]); });
}

void Net_profile::setInitialTalkPack(const std::string& id, Callback done) {
    ask("userProfile.setInitialTalkPack", Value::of({{"talkPackID", id}}), std::move(done),
        [id](const Value&) {
            userInfo().keep("talkPacks", Value::of()); // the one that all begin with goes
            // Has to follow the clearing above, or the new pack would be wiped out with the old
            // ones.
            userInfo().addOwnedTalkPack(id);
        });
}

// Counted when it is sent: what was missed once isn't told again.
void Net_profile::setGAFirstList(const std::string& name, Callback done) {
    userInfo().mark("GAList", name, true);
    ask("userProfile.setGAMessage", Value::of({{"GAId", name}}), std::move(done));
}
