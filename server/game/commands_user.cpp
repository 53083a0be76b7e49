// The ways in.
#include "engine/core/app.h"
#include "engine/core/number.h"
#include "engine/core/utf8.h"
#include "game/rules/portrait.h"
#include "server/game/guesses.h"
#include "server/game/keys.h"
#include "server/game/pace.h"
#include "server/game/tally.h"
#include "server/game/testers.h"

#include <string_view>

namespace {

// The session id lets the player back in after a lost connection; a new login ends it.
Value letIn(Request& request, const Player& player) {
    request.server.letIn(request.client, player, false);
    return Value::of({{"uid", player.uid}, {"sid", request.server.players.newKey(player, "sid")}});
}

// Of whoever isn't let in. A player who can't be read keeps name and key for better days.
Value refusal(Request& request) {
    if (request.server.players.isUnreadable()) return failed(errors::unreadable);
    request.server.keep<Tally>().add("gave a wrong login");
    return failed(errors::wrongLogin);
}

// New players from one address: as many at once as a phone company may send, then one every few seconds. Each costs the
// server a place for ever, and would have all that is given to a new one.
constexpr int newAtOnce = 200;
constexpr double newPause = 10; // seconds

// This machine's own address, 127.0.0.1: tools play from here, or a proxy hides everybody behind it.
constexpr std::string_view here{"\x7f\0\0\1", 4};

// None when too many have come from there.
Player* create(Request& request) {
    const std::string& home = request.client.peer;
    if (home != here && !request.server.keep<Pace>().allows("newcomer " + home, newAtOnce, newPause)) {
        request.server.keep<Tally>().add("were too many new players from one address");
        return nullptr;
    }
    return &request.server.players.create(request.server.settings.grown);
}

// The client keeps the reply and sends it whole the next time. Other players see the uid, so a token proves
// it.
Value guest(Request& request) {
    const Player* player = create(request);
    if (!player) return failed(errors::tooMuch);
    const Value reply = letIn(request, *player);
    reply.set("token", request.server.players.newKey(*player, "token"));
    return reply;
}

Value relogin(Request& request) {
    const Value& token = request.args["token"];
    const Player* player = request.server.players.opened("token", token.text());
    if (!player) return refusal(request);
    const Value reply = letIn(request, *player);
    reply.set("token", token);
    return reply;
}

// What proves a name: a digest that the phone has made of the password.
struct Account {
    const char* kind; // "account" or "tolvani", the maker's own: each has names of its own
    std::string name, password;
};

Value enter(Request& request, const Account& account) {
    const Player* player = request.server.players.named(account.kind, account.name);
    if (!player) return refusal(request);
    // From elsewhere its owner comes in all the same.
    const std::string guess = "password " + player->uid + "@" + request.client.peer;
    Guesses& guesses = request.server.keep<Guesses>();
    if (!guesses.mayTry(guess)) {
        request.server.keep<Tally>().add("gave a wrong password too often");
        return failed(errors::wrongTooOften);
    }
    guesses.wasWrong(guess); // until it proves right: many may be tried at once
    return request.server.slowly(
        request,
        [sealed = player->part("keys")["password"].text(), password = account.password] {
            return keys::opens(sealed, password) ? "opens" : "";
        },
        [uid = player->uid, guess](Request& asked, const std::string& opens) {
            if (!opens.empty()) asked.server.keep<Guesses>().wasRight(guess);
            const Player* owner = asked.server.players.find(uid);
            return owner && !opens.empty() ? letIn(asked, *owner) : refusal(asked);
        });
}

// A name that is taken lets its owner in: the reply to the first try may have been lost.
Value enterOrRegister(Request& request, const Account& account) {
    const auto& [kind, name, password] = account;
    if (name.empty() || name.size() > 64 || password.empty() || password.size() > 256)
        return failed(errors::badArguments);
    if (request.server.players.named(kind, name)) return enter(request, account);
    if (request.server.players.isUnreadable()) return refusal(request);
    // A keyboard's blank makes no second account of a name; one that was made so lets its owner in.
    if (withoutBlanksAround(name) != name) return failed(errors::badArguments);
    return request.server.slowly(
        request, [password = account.password] { return keys::sealPassword(password); },
        [kind = account.kind, name = account.name](Request& asked, const std::string& sealed) {
            Players& players = asked.server.players;
            const Player* player = players.named(kind, name) ? nullptr : create(asked); // taken meanwhile
            if (!player) return failed(errors::tooMuch);
            players.setName(*player, kind, name);
            player->part("keys").set("password", sealed);
            return letIn(asked, *player);
        });
}

Account accountIn(const Request& request) {
    return {"account", request.args["userName"].text(), request.args["password"].text()};
}
Value loginUserPass(Request& request) {
    return enter(request, accountIn(request));
}
Value registerAccount(Request& request) {
    return enterOrRegister(request, accountIn(request));
}

// Whom a store's login record names, in the store's own words; some have no more than a key that the store knows.
std::string nameIn(const Value& record) {
    for (const char* field : {"uid", "userID", "userId", "sdkUserId", "ssoid", "auth_code", "code", "token",
                              "access_token", "sid"}) {
        const Value& name = record[field];
        // Larger numbers aren't exact: several players would share one.
        if (name.isNumber() ? name.number() > 0 && name.number() < 0x1p53 : !name.text().empty())
            return written(name);
    }
    return "";
}

// A store's or WeChat's login record. With a refresh token it proves itself, and the maker's own with its password;
// else it must be taken at its word.
Value sdkLogin(Request& request) {
    Players& players = request.server.players;
    const Value& record = request.args["args"];
    const std::string& kind = record["loginType"].text();
    if (kind.empty() && !record["password"].isNothing())
        return enterOrRegister(request, {"tolvani", record["username"].text(), record["password"].text()});
    // Like a guest's, the key stays: with a new one a lost answer would take it from the phone, which asks again.
    Value key = record["refreshToken"];
    Player* player = players.opened("refreshToken", key.text());
    if (!player) {
        const std::string name = nameIn(record);
        if (name.empty() && !key.isNothing()) return refusal(request);
        if (!request.server.settings.trustStores) return failed(errors::notHere);
        if (kind.empty() || name.empty() || kind.size() + name.size() > 500)
            return failed(errors::badArguments);
        player = players.named("store", kind + ":" + name);
        if (!player && players.isUnreadable()) return refusal(request);
        if (!player && !(player = create(request))) return failed(errors::tooMuch);
        players.setName(*player, "store", kind + ":" + name);
        key = players.newKey(*player, "refreshToken");
    }
    const Value reply = letIn(request, *player);
    reply.set("wxData",
              Value::of({{"headImgUrl", player->info()["headImgUrl"].text()}, {"refreshToken", key}}));
    return reply;
}

Value checkWeixinToken(Request& request) {
    const bool holds = request.server.players.opened("refreshToken", request.args["refreshToken"].text());
    return holds ? done() : refusal(request);
}

// Only players of a store have a portrait there.
Value postWeChatHeadImg(Request& request) {
    const std::string& url = request.args["headImgUrl"].text();
    const bool isTheirs = isPortraitAddress(url) && request.player->part("keys")["refreshToken"].truth();
    if (url.size() > 1000 || (!url.empty() && !isTheirs)) return failed(errors::badArguments);
    request.player->info().set("headImgUrl", url);
    return done();
}

Value sendSmsVerifyCode(Request& request) {
    GameServer& server = request.server;
    const std::string& phone = request.args["phoneNumber"].text();
    if (server.evSms.empty()) return failed(errors::notHere);
    if (phone.empty() || phone.size() > 20) return failed(errors::badArguments);
    std::erase_if(server.smsCodes, [](const auto& one) { return one.second.until < app().time(); });
    const std::string code =
        std::to_string(100000 + std::stoul(keys::random().substr(0, 8), nullptr, 16) % 900000);
    server.smsCodes[phone] = {code, app().time() + 300, 5};
    server.evSms(phone, code);
    return done();
}

Value letInByPhone(Request& request, const Player& player, const Value& key) {
    const Value reply = letIn(request, player);
    reply.set("authId", key);
    return reply;
}

// A code that was sent to the phone; it serves once.
bool takeCode(Request& request) {
    auto& codes = request.server.smsCodes;
    const auto sent = codes.find(request.args["phoneNumber"].text());
    if (sent == codes.end() || sent->second.until < app().time() || --sent->second.tries < 0 ||
        sent->second.code != request.args["code"].text())
        return false;
    codes.erase(sent);
    return true;
}

Value testVerifySmsVerifyCode(Request& request) {
    return takeCode(request) ? done() : failed(errors::wrongLogin);
}

Value sendVerifySmsVerifyCodeAndLogin(Request& request) {
    GameServer& server = request.server;
    const std::string& phone = request.args["phoneNumber"].text();
    if (!takeCode(request)) return refusal(request);
    const Player* player = server.players.named("phone", phone);
    if (!player && server.players.isUnreadable()) return refusal(request);
    if (!player && !(player = create(request))) return failed(errors::tooMuch);
    server.players.setName(*player, "phone", phone);
    return letInByPhone(request, *player, server.players.newKey(*player, "authId"));
}

Value sendUidSmsLogin(Request& request) {
    const Value& key = request.args["authId"];
    const Player* player = request.server.players.opened("authId", key.text());
    return player ? letInByPhone(request, *player, key) : refusal(request);
}

// The phones of testers send their log to the collector of their build.
Value isInnerUser(Request& request) {
    const bool isTester = request.server.settings.testers.contains(request.player->uid);
    return withData(Value::of({{"isInnerUser", isTester}}));
}

} // namespace

Feature featureOf_user() {
    return {
        .commands =
            {
                {"user.guest", guest, Command::enters},
                {"user.relogin", relogin, Command::enters},
                {"user.register", registerAccount, Command::enters},
                {"user.loginUserPass", loginUserPass, Command::enters},
                {"user.sdkLogin", sdkLogin, Command::enters},
                {"user.sendSmsVerifyCode", sendSmsVerifyCode, Command::open},
                {"user.sendVerifySmsVerifyCodeAndLogin", sendVerifySmsVerifyCodeAndLogin, Command::enters},
                {"user.sendUidSmsLogin", sendUidSmsLogin, Command::enters},
                {"user.checkWeixinToken", checkWeixinToken, Command::open},
                {"user.postWeChatHeadImg", postWeChatHeadImg},
                {"user.isInnerUser", isInnerUser, Command::asks},
                {"test.testSendSmsVerifyCode", onlyTesters<sendSmsVerifyCode>, Command::asks},
                {"test.testVerifySmsVerifyCode", onlyTesters<testVerifySmsVerifyCode>, Command::asks},
            },
    };
}
