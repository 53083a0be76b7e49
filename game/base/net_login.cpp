/*
 * Turns the ways of logging in into server commands and brings their replies into one form. The
 * logins build their arguments and meet in sendLogin, which resumes a session that is already held
 * or else sends the command and stores the new session id in the connection manager. Plain
 * requests go straight to send, which logs failures. The cached login records are read here but
 * not written: the callers get the name and digest in the reply.
 */
#include "game/base/net_login.h"

#include "engine/io/digest.h"
#include "framework/log/log_manager.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/net_manager.h"
#include "game/base/sdk.h"
#include "game/rules/errors.h"

namespace {
std::string channel = "REGISTERED";

// What every login says of itself.
Value described(const Value& fields = {}) {
    // Works on a clone, so that a record from the cache doesn't take on these two entries.
    const Value all = fields.isTable() ? fields.clone() : Value::of();
    all.set("platform", config().platform);
    all.set("channel", config().CHANNAL);
    return all;
}

// The purpose is kept as a bare pointer until the reply comes, so it must outlive the request, as
// a literal does.
void send(const char* purpose, const std::string& cmd, const Value& args, NetLogin::Callback callback) {
    netManager().sendRequest(
        [purpose, callback = std::move(callback)](const Value& error, const Value& reply) {
            if (error.truth()) print(Category::LAUNCHER, Level::ERROR, purpose, " failed: ", error);
            if (callback) callback(error, reply);
        },
        cmd, args);
}

void sendLogin(const char* purpose, const std::string& cmd, const Value& args, const char* loginChannel,
               NetLogin::Callback callback) {
    // The command and its arguments aren't sent in this case, and the login channel stays what it
    // was.
    if (!netManager().sid.empty()) return NetLogin::resume(std::move(callback));
    send(purpose, cmd, args,
         [loginChannel, callback = std::move(callback)](const Value& error, const Value& reply) {
             // Session and channel are set before the callback runs, so it can already use both. A
             // null loginChannel leaves the old one in place.
             if (!error.truth()) {
                 netManager().sid = reply["sid"].text();
                 if (loginChannel) channel = loginChannel;
             }
             if (callback) callback(error, reply);
         });
}
} // namespace

namespace NetLogin {
const std::string& getCurrentLoginChannal() {
    return channel;
}

// Being locked out after too many wrong tries is not included; loginUserPass tests for that
// itself.
bool isRefusal(const Value& error) {
    return error == errors::wrongLogin;
}

std::string accountHash(const std::string& user, const std::string& password) {
    return sha1(user + password);
}

void resume(Callback callback) {
    if (netManager().sid.empty()) {
        if (callback) callback("SID为空值", {});
        return;
    }
    send("resume", "conn.resume", Value::of({{"sid", netManager().sid}}),
         [callback = std::move(callback)](const Value& error, const Value& reply) {
             // A reply without an error may still lack a uid, which is turned into error 2.
             // Success is an empty error, and the reply itself isn't handed on.
             if (callback)
                 callback(error.truth() ? error : reply["uid"].isNothing() ? Value(2) : Value(), {});
         });
}

void login(Callback callback) {
    const Value known = cache::getData("loginInfo");
    // A guest's record that has a uid is sent back whole. Any other record, such as an account's,
    // leads to a request for a new guest.
    if (known["loginType"].text() == "GUEST" && !known["uid"].isNothing())
        return sendLogin("guest login", "user.relogin", described(known), "REGISTERED", std::move(callback));
    const Value guest = described(Value::of({{"loginType", "GUEST"}}));
    if (const std::string phone = openUDID(); !phone.empty()) guest.set("openUDID", phone);
    sendLogin("guest login", "user.guest", guest, "REGISTERED", std::move(callback));
}

void loginUserPass(const std::string& user, const std::string& password, Callback callback) {
    const Value known = cache::getData("loginInfo");
    // For the name in the login record the stored digest is sent and the password argument isn't
    // used. Another name, or a record without a digest, gets a newly made one.
    const bool isKnown = known["userName"].text() == user && !known["password"].text().empty();
    const std::string hash = isKnown ? known["password"].text() : accountHash(user, password);
    const Value args = described(Value::of({{"userName", user}, {"password", hash}}));
    // Captures by copy, because it may run from the registration's reply, long after the arguments
    // of this call are gone.
    const auto enter = [=] {
        sendLogin("account login", "user.loginUserPass", args, "REGISTERED",
                  [=](const Value& error, const Value& reply) {
                      // A resumed session comes back without a table, and then there is nothing to
                      // write into.
                      if (reply.isTable()) reply.set("userName", user), reply.set("password", hash);
                      if (callback) callback(error, reply);
                  });
    };
    const bool registers =
        config().debugcfg["isRegister"].truth() && cache::getData("pwdLogin")["userName"].text() != user;
    // With a session held, registering is skipped too, as the login will only resume.
    if (!registers || !netManager().sid.empty()) return enter();
    send("registration", "user.register", args, [=](const Value& error, const Value& reply) {
        // The account is there, with another password: to ask for it once more would be a second guess.
        const bool isWrong = isRefusal(error) || error == errors::wrongTooOften;
        // Success and every error but those two go on to the login, whose result is then the one
        // that the caller gets.
        if (!isWrong) return enter();
        if (callback) callback(error, reply);
    });
}

void tolvaniLogin(const std::string& user, const std::string& password, Callback callback) {
    const Value known = cache::getData("tolvaniLogin");
    // This digest is of the password alone, while accountHash takes in the name, so the two can't
    // replace each other.
    const std::string hash = known["userName"].text() == user ? known["password"].text() : md5(password);
    sdkLogin(
        Value::of({{"uid", user}, {"username", user}, {"password", hash}, {"channel", config().CHANNAL}}),
        [=](const Value& error, const Value& reply) {
            // Name and digest are filled in even after a failure or a resume: a table here is no
            // sign of success, only the error tells.
            const Value all = reply.isTable() ? reply : Value::of();
            all.set("userName", user), all.set("password", hash);
            if (callback) callback(error, all);
        });
}

void sdkLogin(const Value& data, Callback callback) {
    // The data goes nested under "args" and without the fields of described, so a caller that
    // needs a channel in it adds it, as tolvaniLogin does.
    sendLogin("channel login", "user.sdkLogin", Value::of({{"args", data}}), "TYPE1", std::move(callback));
}

void smsLogin(const Value& fields, Callback callback) {
    // When both fields are there, authId decides and the command for the id is used.
    const bool byId = !fields["authId"].isNothing();
    if (!byId && fields["code"].isNothing()) {
        if (callback) callback("neither a code nor an id", {});
        return;
    }
    sendLogin("code login", byId ? "user.sendUidSmsLogin" : "user.sendVerifySmsVerifyCodeAndLogin",
              described(fields), nullptr,
              [fields, callback = std::move(callback)](const Value& error, const Value& reply) {
                  if (reply.isTable()) reply.set("phoneNumber", fields["phoneNumber"]);
                  if (callback) callback(error, reply);
              });
}

void requestSmsCode(const Value& fields, Callback callback) {
    send("code request", "user.sendSmsVerifyCode", fields, std::move(callback));
}

void getNoticeList(const std::string& type, Callback callback) {
    send("notice list", "notice.obtainNotice", Value::of({{"type", type}}), std::move(callback));
}

static void sendForData(const char* purpose, const std::string& cmd, const Value& args, Callback callback) {
    // Callers see the "data" field alone; whatever else the reply holds ends here.
    send(purpose, cmd, args, [callback = std::move(callback)](const Value& error, const Value& reply) {
        if (callback) callback(error, reply["data"]);
    });
}

void checkWechat(const Value& fields, Callback callback) {
    sendForData("token check", "user.checkWeixinToken", fields, std::move(callback));
}

void checekIsInnerUser(Callback callback) {
    sendForData("inner-user check", "user.isInnerUser", {}, std::move(callback));
}

void uploadImgUrl(const std::string& headImgUrl) {
    // Nobody waits for this one: a failure shows only in the log.
    send("head picture", "user.postWeChatHeadImg", Value::of({{"headImgUrl", headImgUrl}}), nullptr);
}
} // namespace NetLogin
