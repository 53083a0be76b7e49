/*
 * Leads the player from the first connection into the game. After connecting come the unread
 * notice, a check of the saved login, the start button, the login on the server, the download of
 * newer files, and then enterGame. The steps run as callbacks, and record_ links them: while it is
 * a table, it is known who plays and later answers are ignored, until logOut or a refused account
 * clears it. Failures go through refused, which ends the waiting tips and tells the player why.
 */
#include "game/launcher/login_controller.h"

#include "engine/core/number.h"
#include "engine/host/native.h"
#include "engine/view/hooks.h"
#include "engine/view/textkeys.h"
#include "framework/log/log_manager.h"
#include "game/base/analysismanager.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/net_login.h"
#include "game/base/net_manager.h"
#include "game/base/read_notices.h"
#include "game/base/stores.h"
#include "game/frame/game_net.h"
#include "game/general/config_dialog.h"
#include "game/general/connect_tips.h"
#include "game/launcher/archive_update.h"
#include "game/launcher/dialogs.h"
#include "game/launcher/login_types.h"
#include "game/launcher/sdk_reports.h"
#include "game/rules/errors.h"

static constexpr double storePatience = 15; // seconds

Login_new::Login_new(int serverID, DialogConnectTips& connectTips, std::function<void()> enterGame)
    : connectTips_(connectTips), launcherScene_(std::make_shared<Launcher>(config().CHANNAL)),
      serverID_(serverID), enterGame_(std::move(enterGame)) {
    on(launcherScene_->evLogin, [this](const std::string& type) { choose(type); });
    on(launcherScene_->evStartGame, [this] { startGame(); });
    on(launcherScene_->evAgreement, [] { openDialog<DialogAgreement>(); });
    on(launcherScene_->evLogout, [this] { askToForget([this] { logOut(); }); });
    launcherScene_->fxShow();
    // Comes last, when the scene is shown and its events have their handlers.
    netManager().connectServer(serverID_, bound([this] { connected(); }));
}

void Login_new::onRemove() {
    launcherScene_->remove();
}

// The version and the saved login wait until the notice is closed, or go on at once when nothing
// is unread.
void Login_new::connected() {
    reportServer();
    showNotice([this] {
        launcherScene_->initVersionInfo();
        checkLogin();
    });
}

void Login_new::showNotice(std::function<void()> goOn) {
    NetLogin::getNoticeList("login", bound([this, goOn = std::move(goOn)](const Value&, const Value& reply) {
                                const Value notices = reply["notices"];
                                if (!hasUnread("login", notices)) return goOn();
                                openDialog<DialogLoginNotice>(notices, bound([notices, goOn] {
                                                                  // Marked as read on closing and not on opening, so a
                                                                  // player who quits with the notice open sees it
                                                                  // again.
                                                                  markRead("login", notices);
                                                                  analysismanager::logEvent(
                                                                      "login_noticeClose");
                                                                  goOn();
                                                              }));
                            }));
}

// Nobody else knows a guest's key: without it the player never comes back.
void Login_new::askToForget(std::function<void()> next) {
    const Value record = cache::getData("loginInfo");
    // Only a guest whose token is saved gets the question; for others `next` runs at once.
    const bool isLost = record["loginType"].text() == "GUEST" && !record["token"].isNothing();
    if (!isLost) return next();
    native::confirm(
        textkeys::replace("${ACCOUNT_LOGOUT}"), textkeys::replace("${ACCOUNT_LOGOUT_TITLE}"),
        {textkeys::replace("${ACCOUNT_LOGOUT_OK}"), textkeys::replace("${ACCOUNT_LOGOUT_CANCEL}")},
        bound([record, next = std::move(next)](int button) {
            if (button != 0) return;
            const Value old = cache::getData("oldGuests");
            old.add(record);
            // The guest's record must be in "oldGuests" before `next` runs. If it can't be saved,
            // the logout doesn't happen and the login stays as it is.
            if (!cache::saveData("oldGuests", old)) return showTip("${ACCOUNT_LOGOUT_NO_ROOM}");
            next();
        }));
}

void Login_new::logOut() {
    // hold ignores new players while record_ is a table, so this has to be cleared before another
    // login can count.
    record_ = {};
    netManager().sid.clear();
    forgetStorePlayer();
    launcherScene_->showStartGame(false);
    // An empty table has no login type, so checkLogin shows the choice at the next start.
    cache::saveData("loginInfo", Value::of());
}

// Who goes on without it has been told.
void Login_new::keep(const Value& record, std::function<void()> next) {
    if (cache::saveData("loginInfo", record)) return next();
    // Holds back touches until the answer comes, so that the player can't start anything else in
    // between; the answer cancels it before going on.
    asking_ = ui::filter(); // the question comes a frame later
    native::confirm(
        textkeys::replace("${ACCOUNT_UNSAVED}"), textkeys::replace("${ACCOUNT_UNSAVED_TITLE}"),
        {textkeys::replace("${ACCOUNT_UNSAVED_AGAIN}"), textkeys::replace("${ACCOUNT_UNSAVED_GO}")},
        bound([=, this](int button) {
            asking_.cancel();
            // Button 0 tries to save again and may lead back to the same question; the other goes
            // on with the login unsaved.
            if (button == 0)
                keep(record, next);
            else
                next();
        }));
}

// Finds out whether the saved login still holds. An unknown type, or one not offered here, shows
// the choice; a type without a check is taken as saved; the rest are asked, with the connect tips
// shown meanwhile.
void Login_new::checkLogin() {
    const Value record = cache::getData("loginInfo");
    const std::string name = record["loginType"].text();
    const LoginType* type = loginType(name);
    if (!type || !type->isHere()) return launcherScene_->showStartGame(false);
    if (!type->check) return hold(name, record);
    launcherScene_->showLoginBtn(false);
    connectTips_.responseWait();
    // A store's SDK that says nothing leaves the choice to the player. It may still answer.
    Handle silence = own(netManager().rtAgent->after(storePatience, [this] {
        connectTips_.connectEnd();
        launcherScene_->showStartGame(false);
    }));
    type->check(record, bound([=, this](const Value& error, const Value& data) mutable {
                    // Tested before the cancel below. After the time limit the tips were already
                    // ended, and a wait shown since then may belong to another step. An answer
                    // after 4 seconds ends them here; one after 20 leaves them alone.
                    if (!silence.isOver()) connectTips_.connectEnd();
                    silence.cancel();
                    if (!error.truth())
                        hold(name, data);
                    else if (!record_.isTable())
                        launcherScene_->showStartGame(false);
                }));
}

void Login_new::choose(const std::string& name) {
    const LoginType* type = loginType(name);
    if (!type) return;
    analysismanager::logEvent("login_btnClick");
    type->login(name,
                bound([this, name](const Value& error, const Value& data) { chosen(name, error, data); }));
}

// Needs a name that loginType knows, as the last line uses the result without a test; choose has
// made sure of that.
void Login_new::chosen(const std::string& name, const Value& error, const Value& data) {
    if (record_.isTable()) return; // in already, by another window
    if (error.truth()) return refused("${LOGIN_NOT_HERE}");
    hold(name, data);
    // A type with a check is asked anew at the next start, so its name is enough. Without a check
    // the saved record is all there will be, so it is kept whole. This follows hold, which fills
    // record_.
    cache::saveData("loginInfo", loginType(name)->check ? Value::of({{"loginType", name}}) : record_);
}

// The first login counts, however late.
void Login_new::hold(const std::string& name, const Value& record) {
    if (record_.isTable()) return;
    takeStorePlayer();
    // The record has to be a table, since that is how the other methods see that somebody is
    // known.
    record_ = record;
    record_.set("loginType", name);
    launcherScene_->showStartGame(true);
}

// The player learns why nothing goes on.
void Login_new::refused(const char* text) {
    connectTips_.connectEnd();
    showTip(text);
}

// The login stays, for another try: it may be the only key to the player.
void Login_new::notIn(const Value& error) {
    // This error is a case of its own, with a text made from its number, so it is sorted out
    // before the general question of refused or failed.
    if (error == errors::wrongTooOften)
        return refused(Config_dialog::getErrTipsData(written(error))[1].text().c_str());
    refused(NetLogin::isRefusal(error) ? "${LOGIN_UNKNOWN}" : "${LOGIN_FAILED}");
}

// Logs in by the type that hold has put into the record: an account by name, a guest by its key,
// the others through sdkLogin. Success ends in handOver, and failure leaves the scene for another
// try.
void Login_new::startGame() {
    const Value record = record_;
    const std::string& type = record["loginType"].text();
    if (type == "ACCOUNT") {
        return NetLogin::loginUserPass(record["userName"].text(), "",
                                       bound([this](const Value& error, const Value& reply) {
                                           if (!error.truth()) return handOver(reply);
                                           if (!NetLogin::isRefusal(error)) return notIn(error);
                                           // A refused account may carry a second record under
                                           // "plain". That one takes its place, is saved and tried
                                           // at once. The retry goes one level deeper each time,
                                           // so it ends at a record without "plain".
                                           const Value plain = record_["plain"];
                                           record_ = plain;
                                           if (plain.isTable()) {
                                               cache::saveData("loginInfo", plain);
                                               // Named with its class, so that an override in a
                                               // derived class isn't run again for the retry.
                                               return Login_new::startGame();
                                           }
                                           // record_ is no table any more at this point, so the
                                           // next choice of a login is accepted.
                                           launcherScene_->showStartGame(false);
                                           refused("${LOGIN_WRONG}");
                                       }));
    }
    if (type == "GUEST") {
        connectTips_.responseWait();
        return NetLogin::login(bound([this, key = record["token"]](const Value& error, const Value& reply) {
            if (error.truth()) return notIn(error);
            // Sent back at the next start, so that the same guest comes in again.
            const Value guest = reply.clone();
            guest.set("loginType", "GUEST");
            // The tips lie above everything and block touches, so they must end before keep can
            // put its question.
            connectTips_.connectEnd();
            // A first key, or one that differs from the saved one, would be lost if it weren't
            // stored, so keep asks the player when that fails. With key "a" saved and "a" in the
            // reply, a failed save costs nothing.
            if (key.isNothing() || key != guest["token"])
                return keep(guest, [this, reply] { handOver(reply); });
            cache::saveData("loginInfo", guest); // without room the old one leads to the same player
            handOver(reply);
        }));
    }
    NetLogin::sdkLogin(record, bound([this, record, type](const Value& error, const Value& reply) {
                           if (error.truth()) return notIn(error);
                           if (type == "WEIXIN") {
                               NetLogin::uploadImgUrl(reply["wxData"]["headImgUrl"].text());
                               // Replaces what chosen had saved under "loginInfo": the refresh
                               // token comes from this reply, the app id from the record used to
                               // log in.
                               cache::saveData("loginInfo",
                                               Value::of({{"refreshToken", reply["wxData"]["refreshToken"]},
                                                          {"wxAppId", record["wxAppId"]},
                                                          {"loginType", type}}));
                           }
                           handOver(reply);
                       }));
}

// Newer files come before the game that reads them.
void Login_new::startDownload(std::function<void()> next) {
    archive_update::Args args = archive_update::ofBuild();
    // Without updates, or without a remote directory in the build, the game follows at once and
    // the update view isn't shown.
    if (config().NO_UPDATE || args.remoteDir.empty()) return next();
    launcherScene_->showUpdate();
    launcherScene_->setCheckUpdate();
    args.onRevisionDone = bound([this](int local, int remote, const archive_update::Response& response) {
        analysismanager::logEvent("login_checkSuc");
        // From revision 5 to 7 the update is offered, and the answer decides whether it goes on;
        // with 7 on both sides there is nothing to ask.
        remote > local ? offerUpdate(response) : response(true);
    });
    args.onDownloadingProgress =
        bound([this](int, const std::string&, double current, double total, double speed) {
            constexpr double kilo = 1024, mega = kilo * kilo;
            // Amounts are divided by 1024 twice and the speed once: 5242880 of 10485760 is shown
            // as 5 of 10, and a speed of 204800 as 200.
            launcherScene_->setDownloadDone(current / mega, total / mega, speed / kilo);
            if (current == total) analysismanager::logEvent("login_updateSuc");
        });
    args.onUnzip = bound([this](const std::string&, int current, int total) {
        launcherScene_->setUnZipDone(current, total);
        if (current == total) analysismanager::logEvent("login_installSuc");
    });
    own(archive_update::download(std::move(args), bound([this, next = std::move(next)](const Value& error) {
                                     if (error.isNothing()) {
                                         // Has to come before `next`, so that the game isn't
                                         // entered before the view layer knows of the changed
                                         // files.
                                         viewHooks().filesChanged();
                                         return next();
                                     }
                                     // Neither `next` nor the question follows, so the player
                                     // stays in the launcher.
                                     if (error == 1) return; // the player wants none
                                     print(Category::LAUNCHER, Level::ERROR, "更新失敗", error);
                                     // Trying again runs startDownload from its beginning, with
                                     // fresh arguments and the same `next`.
                                     askForUpdate(error.text(),
                                                  {"${UPDATE_FAILED}", "${UPDATE_AGAIN}", "${UPDATE_CANCEL}"},
                                                  bound([this, next] { startDownload(next); }));
                                 })));
}

void Login_new::handOver(const Value& reply) {
    connectTips_.connectEnd();
    // The reply is carried along by the callback, and enter runs only when the files are up to
    // date or no update applies.
    startDownload([this, reply] { enter(reply); });
}

void Login_new::enter(const Value& reply) {
    const std::string uid = written(reply["uid"]);
    // The path has to be set first, as "user" belongs under this player's uid; if that fails,
    // nothing is saved.
    if (cache::setPath(uid)) cache::saveData("user", Value::of({{"uid", uid}}));
    reportLogin(uid);
    analysismanager::logEvent("login_loginSuc");
    // Nothing of who played before is left for this player.
    GameNetManager::clearNets();
    // Copied to a local, because remove may end this controller; after it no member may be
    // touched.
    const auto enterGame = enterGame_;
    remove();
    enterGame();
}

Event<const MakeLogin&>& evLoginAnew() {
    // Made at the first call and shared by all callers, so it exists whenever somebody subscribes,
    // whatever the order of static objects.
    static Event<const MakeLogin&> event;
    return event;
}
