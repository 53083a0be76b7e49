/*
 * Runs whole servers on an in-memory network, with phones that log in, lose their lines and come
 * back, to check logins, saving, limits and recovery. A World owns app, network and server; a
 * Phone goes through the gate, is told where to connect and waits for replies while it moves the
 * app's time on. Tests that restart a server let the first World go before they build the next on
 * the same file, since a file in use is locked. Time passes only as the tests run the app or set
 * its clock, except where worker threads are used, and those are waited for by turning frames
 * without any time passing.
 */
#include "tests/server/game/phone.h"

#include "framework/log/log_manager.h"
#include "server/game/boards.h"
#include "server/game/keys.h"
#include "server/game/rewards.h"
#include "server/game/server.h"
#include "tests/support/certificate.h"
#include "tests/support/folder.h"

#include <atomic>
#include <doctest/doctest.h>
#include <filesystem>
#include <future>
#include <thread>

namespace {

Value account(const char* name, const char* password) {
    return Value::of({{"userName", name}, {"password", password}});
}

// Takes as long as the test likes, as a password's digest takes its time.
std::shared_future<void> digest;
// Atomic, because worker threads raise it while the test's own thread reads it.
std::atomic<int> digests;

// A command whose work waits for the shared digest on a worker and then answers with the household
// of whoever asked. The test must set digest before the first request, since waiting on an empty
// future is undefined.
Value logIn(Request& request) {
    const auto work = [] {
        digest.wait();
        ++digests;
        return std::string();
    };
    return request.server.slowly(
        request, work, [](Request& asked, const std::string&) { return withData(asked.client.peer); });
}

} // namespace

TEST_CASE("a new player comes in through the gate and finds all that a starting game asks for") {
    // The same start for an ordinary server and for one with grown players; the visible difference
    // checked here is the nickname, which a new guest lacks and a grown one has.
    for (const bool grown : {false, true}) {
        CAPTURE(grown);
        ServerSettings settings;
        settings.grown = grown;
        World world(settings);
        Phone phone(world.app);
        CHECK(phone.ask("conn.getServiceStatus")["current"].text() == "online");
        // Before any login the server answers, but tells nothing of a player.
        CHECK(phone.ask("user.getInfo")["err"].whole() == errors::notLoggedIn);
        const Value guest =
            phone.ask("user.guest", Value::of({{"platform", "win32"}, {"loginType", "GUEST"}}));
        CHECK(phone.ask("user.getInfo")["nickname"].isNothing() != grown);
        for (const char* cmd :
             {"newGames.getAllGameUnitState", "vip.initVipInfo", "user.getInfo", "cue.getOwnedCues",
              "equip.getOwnedEquips", "master.getLevelProgress", "master.getOwnedMasterVideo",
              "famous.getLevelProgress", "ladder.getLadderInfo", "friend.getList", "friend.getApplyList",
              "props.getPropsBackPack", "user.isInnerUser", "play.getIsGamingStatus"}) {
            CAPTURE(cmd);
            const Value reply = phone.ask(cmd);
            CHECK(reply.isTable());
            CHECK(reply["err"].isNothing());
        }
        CHECK(phone.ask("ladder.getLadderInfo")["data"]["ladder"]["lv"].isNumber());
        CHECK(phone.ask("user.getInfo")["talkPacks"].size() == 1); // something to say at the table
        CHECK(phone.ask("no.such")["err"].whole() == errors::unknownCommand);
        // Nobody asked for these counts: they were pushed after the login, and Phone keeps the
        // last ones.
        CHECK(phone.counts["isReadMailNum"].isNumber());
    }
}

TEST_CASE("an account opens with its password only, and the second device sends the first away") {
    World world;
    Phone first(world.app), second(world.app);
    // Logging in doesn't make an account; only registering does.
    CHECK(first.ask("user.loginUserPass", account("ann", "digest"))["err"].whole() == errors::wrongLogin);
    const Value made = first.ask("user.register", account("ann", "digest"));
    // The reply may have been lost on the way.
    CHECK(first.ask("user.register", account("ann", "digest"))["uid"] == made["uid"]);
    // With another password, registering is no way into an account that exists, nor does it make a
    // second one.
    CHECK(second.ask("user.register", account("ann", "other"))["err"].whole() == errors::wrongLogin);
    CHECK(second.ask("user.register", account("ann ", "other"))["err"].whole() == errors::badArguments);
    CHECK(second.ask("user.loginUserPass", account("ann", "other"))["err"].whole() == errors::wrongLogin);
    // The failed tries of the second phone must not have disturbed the first.
    CHECK(first.pushes.empty());
    const Value again = second.ask("user.loginUserPass", account("ann", "digest"));
    CHECK(again["uid"] == made["uid"]);
    world.app.run(0.1);
    REQUIRE(first.pushes.size() == 1);
    CHECK(first.pushes[0].first == "kick");
    // The kick is told first and the line closed a little later, so that the phone can still
    // receive the reason.
    world.app.run(3);
    CHECK_FALSE(first.connection->isOpen());
    Phone third(world.app);
    // The second login has replaced the first session: the old sid is void, the new one opens the
    // same player.
    CHECK(third.ask("conn.resume", Value::of({{"sid", made["sid"]}}))["err"].whole() == errors::notLoggedIn);
    CHECK(third.ask("conn.resume", Value::of({{"sid", again["sid"]}}))["uid"] == made["uid"]);
    CHECK(second.pushes.empty());
}

TEST_CASE("the maker's own account opens with its password only, and takes nobody's name") {
    ServerSettings trusting;
    trusting.trustStores = true; // even then
    // Both ways of running the server must ask for the password; trusting the stores doesn't
    // extend to this channel.
    for (const ServerSettings& settings : {ServerSettings(), trusting}) {
        World world(settings);
        Phone phone(world.app);
        const auto logIn = [&](const char* name, const Value& digest) {
            const Value record = Value::of({{"uid", name}, {"username", name}, {"channel", "TOLVANI"}});
            record.set("password", digest);
            return phone.ask("user.sdkLogin", Value::of({{"args", record}}));
        };
        const Value other = phone.ask("user.register", account("ann", "digest"));
        const Value made = logIn("ann", "digest");
        CHECK(made["uid"].isText());
        // The same name on the two ways of logging in leads to two different players, so neither
        // can take the other's account.
        CHECK(made["uid"] != other["uid"]);
        CHECK(logIn("ann", "digest")["uid"] == made["uid"]);
        // Wrong text, a number and a missing password must all be refused, not merely a password
        // that differs.
        for (const Value& wrong : {Value("other"), Value(""), Value(7), Value()})
            CHECK(logIn("ann", wrong)["uid"].isNothing());
        CHECK(logIn("", "digest")["uid"].isNothing());
    }
}

TEST_CASE("a guest comes back with the stored reply, and nobody else does with the uid") {
    World world;
    Phone phone(world.app);
    const Value stored = phone.ask("user.guest");
    // The uid is known to other players, so it doesn't suffice; the stored reply holds the token
    // as well.
    CHECK(phone.ask("user.relogin", Value::of({{"uid", stored["uid"]}}))["err"].whole() ==
          errors::wrongLogin);
    const Value again = phone.ask("user.relogin", stored);
    CHECK(again["uid"] == stored["uid"]);
    CHECK(again["token"] == stored["token"]);
    // The player and the token stay the same, and the reply brings a sid for the session.
    CHECK(again["sid"].text() != "");
}

TEST_CASE("codes and stores let in as far as there is someone to vouch") {
    World world;
    Phone phone(world.app);
    const Value number = Value::of({{"phoneNumber", "555"}});
    const Value store = Value::of({{"args", Value::of({{"loginType", "GOOGLEPLAY"}, {"uid", "g1"}})}});
    // Nobody listens to evSms yet and the stores aren't trusted, so neither way can vouch for
    // anyone and both are refused as notHere.
    CHECK(phone.ask("user.sendSmsVerifyCode", number)["err"].whole() == errors::notHere);
    CHECK(phone.ask("user.sdkLogin", store)["err"].whole() == errors::notHere);

    std::string code;
    // A listener is what makes codes available: the server hands it the code, and the test keeps
    // it as a phone's owner would read it.
    world.server.evSms.add([&](const std::string&, const std::string& sent) { code = sent; });
    phone.ask("user.sendSmsVerifyCode", number);
    const auto login = [&](const std::string& typed) {
        return phone.ask("user.sendVerifySmsVerifyCodeAndLogin",
                         Value::of({{"phoneNumber", "555"}, {"code", typed}}));
    };
    // A wrong code leaves the real one in force for the next try; the right one then serves a
    // single time.
    CHECK(login("000000")["err"].whole() == errors::wrongLogin);
    const Value in = login(code);
    CHECK(in["uid"].isText());
    CHECK(login(code)["err"].whole() == errors::wrongLogin);
    // A phone whose answer was lost asks again, by the key that it has.
    for (int i = 0; i < 2; ++i)
        CHECK(phone.ask("user.sendUidSmsLogin", Value::of({{"authId", in["authId"]}}))["uid"] == in["uid"]);

    // A second server on the same network, with a port of its own, since the first still holds its
    // gate.
    ServerSettings trusting;
    trusting.port = 7711;
    trusting.trustStores = true;
    GameServer other(trusting);
    other.start();
    Phone guest(world.app, 7711);
    const Value first = guest.ask("user.sdkLogin", store);
    const Value token =
        Value::of({{"loginType", "WEIXIN"}, {"refreshToken", first["wxData"]["refreshToken"]}});
    const Value byToken = Value::of({{"args", token}});
    // The refresh token may be used more than once, as a phone that lost the answer asks again. It
    // stays good until a newer one has been given out, which the login through the store on the
    // next line does.
    for (int i = 0; i < 2; ++i) CHECK(guest.ask("user.sdkLogin", byToken)["uid"] == first["uid"]);
    CHECK(guest.ask("user.sdkLogin", store)["uid"] == first["uid"]);
    // A newer one is out.
    CHECK(guest.ask("user.checkWeixinToken", token)["err"].whole() == errors::wrongLogin);
    CHECK(guest.ask("user.sdkLogin", byToken)["err"].whole() == errors::wrongLogin);
    // Some stores number their players, and give a key that serves once.
    const auto numbered = [&](double uid, const char* key) {
        const Value record = Value::of({{"loginType", "FACEBOOK"}, {"uid", uid}, {"token", key}});
        return guest.ask("user.sdkLogin", Value::of({{"args", record}}))["uid"];
    };
    const Value known = numbered(100024680135, "key-1");
    CHECK(known.isText());
    // This number is held exactly, so it names the player by itself and the changed key doesn't
    // matter.
    CHECK(numbered(100024680135, "key-2") == known);
    // Beyond 2^53 a double can't hold each whole number, so two stores' players may arrive with
    // the same 0x1p55. Joining them would open one's account to the other; here different keys
    // give different players.
    CHECK(numbered(0x1p55, "key-3") != numbered(0x1p55, "key-4")); // two numbers that were rounded

    // Only they have a portrait, and only where the stores keep them.
    phone.ask("user.guest");
    // The pairs to compare are the first two, where the same portrait is taken from a store's
    // player and refused from a guest. In the ones that follow, the store's name stands behind an
    // @ or in the path, and neither passes for the host.
    const struct {
        Phone& who;
        const char* address;
        bool isTaken;
    } portraits[] = {{guest, "https://wx.qlogo.cn/mmopen/abc/0", true},
                     {phone, "https://wx.qlogo.cn/mmopen/abc/0", false},
                     {guest, "http://192.168.1.1/reboot/0", false},
                     {guest, "http://192.168.1.1:80@wx.qlogo.cn/abc/0", false},
                     {guest, "http://192.168.1.1/.qlogo.cn/0", false},
                     {guest, "", true}};
    for (const auto& one : portraits) {
        CAPTURE(one.address);
        const Value reply = one.who.ask("user.postWeChatHeadImg", Value::of({{"headImgUrl", one.address}}));
        CHECK(reply["err"].isNothing() == one.isTaken);
    }
}

TEST_CASE("days of VIP that are won during play end in play") {
    World world;
    Phone ann(world.app);
    const std::string uid = ann.ask("user.guest")["uid"].text();
    const Value ends = world.server.players.find(uid)->part("ends");
    // Counts what was pushed, not what was asked for, since the phone must hear of the end without
    // a question.
    const auto told = [&] {
        return std::count_if(ann.pushes.begin(), ann.pushes.end(),
                             [](const auto& one) { return one.first == "vipHander.pushVipStatus"; });
    };
    const double now = world.app.wallTime();
    // The end is kept in milliseconds, the app's clock in seconds: thirty seconds from now is (now
    // + 30) * 1000.
    ends.set("vip", (now + 30) * 1000);
    CHECK(ann.ask("user.getInfo")["vipLv"].whole() == 1);
    world.app.run(12);
    CHECK(told() == 0);
    // One second past the end. The clock is set instead of run, and the next twelve seconds give
    // the server the time to notice.
    world.app.setWallTime(now + 31);
    world.app.run(12);
    // Exactly one push: after the end has been told, later looks at the clock don't repeat it.
    CHECK(told() == 1);
    CHECK(ann.ask("user.getInfo")["vipLv"].whole() == 0);
}

TEST_CASE("names are checked, and each is one player's") {
    World world;
    Phone ann(world.app), ben(world.app);
    const std::string uid = ann.ask("user.guest")["uid"].text();
    ben.ask("user.guest");
    // An error of 0 stands for a reply without err. Among the cases, the three bytes of one
    // character are accepted and the same without the last byte refused; thirteen digits are too
    // long, and a character of four bytes isn't taken.
    struct {
        const char* name;
        int error;
    } cases[] = {{"", 310204},
                 {"a b", 310202},
                 {"\xe7\x8e\x8b", 0},
                 {"\xe7\x8e", 310202},
                 {"1234567890123", 310203},
                 {"\xc3\xa9t", 0},
                 {"Ann", 0},
                 {"\xf0\x9f\x98\x80", 310202}};
    for (const auto& one : cases) {
        CAPTURE(one.name);
        CHECK(ann.ask("userProfile.setNickname", Value::of({{"nickname", one.name}}))["err"].whole() ==
              one.error);
        // Frees the player to choose again, so each case is judged as a first choice. "Ann" is
        // left in place for the checks below.
        if (one.error == 0 && one.name != std::string("Ann"))
            world.server.players.find(uid)->info().set("nickname", ""); // else another one costs something
    }
    // Giving the name one already has is no change and no error, while a different one is refused
    // with 310205, as it would have to be paid for.
    CHECK(ann.ask("userProfile.setNickname", Value::of({{"nickname", "Ann"}}))["err"].isNothing());
    CHECK(ann.ask("userProfile.setNickname", Value::of({{"nickname", "Eve"}}))["err"].whole() == 310205);
    // Refused because the name is ann's, although ben has none yet.
    CHECK(ben.ask("userProfile.setNickname", Value::of({{"nickname", "Ann"}}))["err"].whole() == 310201);
    CHECK(ann.ask("user.getInfo")["nickname"].text() == "Ann");
    CHECK(ann.ask("userProfile.setInitialCue", Value::of({{"cueID", "10401099"}}))["err"].isNothing());
    CHECK(ann.ask("userProfile.setInitialCue", Value::of({{"cueID", "10401001"}}))["err"].whole() ==
          errors::badArguments);
    ann.ask("guide.finishGuide", Value::of({{"guideId", "17098003"}}));
    CHECK(ann.ask("user.getInfo")["guide"]["17098003"].truth());
}

TEST_CASE("what is asked again is done once, whatever was lost") {
    TestFolder folder;
    ServerSettings settings;
    settings.file = "data://players.db";
    auto world = std::make_unique<World>(settings);
    auto phone = std::make_unique<Phone>(world->app);
    const Value login = phone->ask("user.guest");
    const std::string uid = login["uid"].text();
    // The count of pieces shows whether a request was carried out: each time it is, six more are
    // there.
    const auto pieces = [&] { return world->server.players.find(uid)->part("equips").size(); };
    // Marks all pieces as worn, so that the next request finds nothing spare and hands out six
    // again. Without it a second execution might add nothing and go unnoticed.
    const auto wearAll = [&] {
        for (const Value& one : world->server.players.find(uid)->part("equips").table()->list())
            one.set("isWear", true);
    };
    // A new line for the same session: the sid from the first login still holds, and the answers
    // that were kept for it can be asked for again.
    const auto comeBack = [&] {
        phone = std::make_unique<Phone>(world->app);
        CHECK(phone->ask("conn.resume", Value::of({{"sid", login["sid"]}}))["uid"] == login["uid"]);
    };
    // Whoever asks gets what the six parts lack, so doing it twice would show.
    const auto ask = [&](int number, int answered) {
        wearAll();
        return phone->ask("equip.addBaseEquip",
                          Value::of({{"askId", number}, {"answered", answered}}))["data"];
    };
    const Value first = ask(1, 0);
    CHECK(first.size() == 6);
    // Six from the start and six from the request.
    CHECK(pieces() == 12);
    CHECK(ask(2, 1).size() == 6); // the same words with a number of their own are a new wish
    CHECK(pieces() == 18);
    // Cut between two requests: the session goes on and the next number is taken as a new request.
    world->net.cut();
    comeBack();
    const Value third = ask(3, 1);
    world->net.cut();
    comeBack();
    // The line was lost after number 3, and the phone doesn't count it as answered, so it asks
    // again with the same number. The kept reply comes back, and nothing is handed out.
    CHECK(ask(3, 1).same(third));
    // Number 2 isn't acknowledged either, so its reply is still kept too. The count goes from 18
    // to 24 for number 3 alone.
    CHECK(ask(2, 1).size() == 6);
    CHECK(pieces() == 24);
    // Another server on the same folder, as after a kill.
    phone = nullptr;
    // The phone goes first, because it refers to the world's app. The old server must be gone
    // before the new one can open the file.
    world = nullptr;
    world = std::make_unique<World>(settings);
    comeBack();
    // The reply itself was saved with the player, not merely the fact that the request was done.
    CHECK(ask(3, 1).same(third));
    // Number 3 is now acknowledged and 4 is new, so six more pieces come: 30.
    CHECK(ask(4, 3).size() == 6);
    CHECK(pieces() == 30);
    // Bytes that come twice on one connection are one request.
    wearAll();
    const std::string bytes = jsondata::create()->packRequest(999, "equip.addBaseEquip", {});
    // The same packet twice with the same request number, 999, and no askId: the connection itself
    // must drop the second. So 30 becomes 36, not 42.
    phone->connection->sendRawData(bytes + bytes);
    world->app.run(1);
    CHECK(pieces() == 36);
    phone = nullptr;
}

TEST_CASE("the lobby's lessons pay once, and nobody who hasn't come so far") {
    TestFolder folder;
    files::setRoots({"build/package", files::roots().data});
    ServerSettings settings;
    settings.file = "data://players.db";
    auto world = std::make_unique<World>(settings);
    auto phone = std::make_unique<Phone>(world->app);
    const Value login = phone->ask("user.guest");
    const auto chips = [&] {
        return world->server.players.find(login["uid"].text())->info()["chip"].number();
    };
    const auto comeBack = [&] {
        phone = std::make_unique<Phone>(world->app);
        phone->ask("conn.resume", Value::of({{"sid", login["sid"]}}));
    };
    // Raised once for each step, not for each try. The repeat after a lost line therefore carries
    // the same askId, with answered one less.
    int number = 0;
    const auto finish = [&](const char* guide) {
        return phone->ask("guide.finishGuide",
                          Value::of({{"guideId", guide}, {"askId", number}, {"answered", number - 1}}));
    };
    // In order, each row depends on those before it. 17002001 pays nothing at first, 100 after
    // 17199001, and nothing the second time; 17003001 waits for 17108031 in the same way, and
    // 17004001 for 17203001.
    const struct {
        const char* guide;
        int pays;
    } steps[] = {
        {"17002001", 0}, {"17003001", 0},   {"17004001", 0},   // at the naming, or by a changed phone
        {"17199001", 0}, {"17002001", 100}, {"17002001", 0},   // in the lobby
        {"17003001", 0}, {"17108031", 0},   {"17003001", 200}, // the club's ball was shown
        {"17004001", 0}, {"17203001", 0},   {"17004001", 300}, // a match was played there
    };
    for (const auto& step : steps) {
        CAPTURE(number);
        const double before = chips();
        ++number;
        const Value reply = finish(step.guide);
        CHECK(reply["data"]["reward"][1]["num"].whole() == step.pays);
        // The reply counts as lost: the same number is asked again on a new line and must give the
        // same answer, with the chips raised by one payment, not two.
        world->net.cut();
        comeBack();
        CHECK(finish(step.guide)["data"].same(reply["data"])); // the answer was lost
        CHECK(chips() == before + step.pays);
    }
    phone = nullptr;
    world = nullptr;
    world = std::make_unique<World>(settings);
    comeBack();
    const double all = chips();
    // Numbers go on, so these are new requests and not repeats. All steps have been taken by now,
    // and still nothing pays a second time, also after a restart.
    for (const auto& step : steps) ++number, finish(step.guide);
    CHECK(chips() == all);
    phone = nullptr;
}

TEST_CASE("players and sessions survive the server, secrets stay out of file and log") {
    TestFolder folder;
    ServerSettings settings;
    settings.file = "data://players.db";
    std::string log;
    Value in;
    {
        World world(settings);
        LogManager manager(Level::ALL);
        manager.setConnectShow(true);
        // Collects all that is logged, at every level, for the search at the end.
        manager.addAppender(std::make_shared<ConsoleAppender>([&](const std::string& line) { log += line; }),
                            "test", false);
        Phone phone(world.app);
        in = phone.ask("user.register", account("ann", "digest-of-ann"));
        const auto rename = [&](const char* name) {
            return phone.ask("userProfile.setNickname", Value::of({{"nickname", name}}))["err"].whole();
        };
        {
            // The first time the lines of all who would hear of it are closed; then it is refused.
            const FullDisk full;
            // The name is given in memory but can't be saved, so the server takes it back and
            // closes the line instead of answering as if it had been done.
            rename("Annabel");
            CHECK_FALSE(phone.connection->isOpen());
            phone.dial();
            CHECK(phone.ask("conn.resume", Value::of({{"sid", in["sid"]}}))["uid"] == in["uid"]);
            // Now the server knows that it can't save, and refuses beforehand; the line stays open
            // and the nickname is still blank.
            CHECK(rename("Annabel") == errors::notSaved);
            CHECK(phone.ask("user.getInfo")["nickname"].text() == "");
        }
        CHECK(rename("Anna") == 0);
        // The name that failed must not stay reserved, or nobody could ever take it.
        CHECK_FALSE(world.server.players.named("nickname", "Annabel"));
        // Two servers on one file would overwrite each other's players, so the second one finds it
        // locked and says so.
        GameServer second(settings);
        CHECK(second.start().find("locked") != std::string::npos);
    }
    // Shows that the log was collected at all; on an empty one the searches for secrets below
    // would pass without proving anything.
    CHECK(log.find("user.register") != log.npos);
    std::string file;
    REQUIRE(files::read(settings.file, file));
    // Neither the password's digest nor the sid may stand in the file or the log as the phone sent
    // or received it.
    for (const std::string& secret : {std::string("digest-of-ann"), in["sid"].text()}) {
        CHECK(log.find(secret) == log.npos);
        CHECK(file.find(secret) == file.npos);
    }
    {
        World world(settings);
        Phone phone(world.app);
        // The sid still opens the session after the restart, although the file doesn't hold it in
        // plain form.
        CHECK(phone.ask("conn.resume", Value::of({{"sid", in["sid"]}}))["uid"] == in["uid"]);
        CHECK(phone.ask("user.getInfo")["nickname"].text() == "Anna");
    }
    // A file that isn't a database must stop the start with a message.
    files::write(settings.file, "no database");
    App app;
    MemoryNetwork net;
    CHECK(GameServer(settings).start() != "");
}

TEST_CASE("players that are lost stop the server, and their copy brings them back") {
    TestFolder folder;
    ServerSettings settings;
    settings.file = "data://players.db";
    std::string sid;
    {
        World world(settings);
        Phone phone(world.app);
        sid = phone.ask("user.guest")["sid"].text();
        // Time for the server to make its backup, which the checks below read and later put in the
        // file's place.
        world.app.run(15);
    }
    // The mask leaves the permission bits alone, so that they can be compared with read and write
    // for the owner and nothing for anybody else.
    const auto rights = [](const char* uri) {
        return std::filesystem::status(files::path(uri)).permissions() & std::filesystem::perms::all;
    };
    for (const char* uri : {"data://players.db", "data://players.db.backup"})
        CHECK(rights(uri) == (std::filesystem::perms::owner_read | std::filesystem::perms::owner_write));
    const auto refusal = [&] {
        App app;
        MemoryNetwork net;
        return GameServer(settings).start();
    };
    // An empty file would open as a database without players, and the phones would be told that
    // their accounts don't exist. The server refuses to start instead.
    files::write(settings.file, "");
    CHECK(refusal().find("is empty") != std::string::npos);
    files::remove(settings.file);
    // In the other tests a server begins in a new folder without complaint. Here players have been
    // kept before, so a missing file means a loss and not a first start.
    CHECK(refusal().find("is gone") != std::string::npos);
    files::move("data://players.db.backup", settings.file);
    World world(settings);
    Phone phone(world.app);
    // The session that was opened before the loss is in the copy too, so the phone comes back with
    // its old sid.
    CHECK(phone.ask("conn.resume", Value::of({{"sid", sid}}))["uid"].isText());
}

TEST_CASE("a phone whose player can't be read isn't told that its key is wrong, or it would forget it") {
    TestFolder folder;
    files::setRoots({"build/package", folder.path + "/data"});
    ServerSettings settings;
    settings.file = "data://players.db";
    settings.trustStores = true;
    Value in;
    {
        World world(settings);
        const Value record = Value::of({{"loginType", "WEIXIN"}, {"code", "c1"}});
        in = Phone(world.app).ask("user.sdkLogin", Value::of({{"args", record}}));
    }
    // Spoils the player's row while no server is running; the next one meets it when it looks for
    // the player.
    Database(files::path(settings.file))
        .exec(("UPDATE rows SET body = x'7b7b' WHERE record = " + in["uid"].text()).c_str());
    World world(settings);
    Phone phone(world.app);
    const Value key = Value::of({{"refreshToken", in["wxData"]["refreshToken"]}});
    // wrongLogin would make the phone throw its token away, and the player would be lost to it
    // even after the row was repaired. So both ways of using the token must answer unreadable.
    CHECK(phone.ask("user.checkWeixinToken", key)["err"].whole() == errors::unreadable);
    CHECK(phone.ask("user.sdkLogin", Value::of({{"args", key}}))["err"].whole() == errors::unreadable);
}

TEST_CASE("a server that can't write its first file says which, and begins once it can") {
    TestFolder folder;
    ServerSettings settings;
    settings.file = "data://players.db";
    const auto refusal = [&] {
        App app;
        MemoryNetwork net;
        return GameServer(settings).start();
    };
    {
        const FullDisk full;
        CHECK(refusal().find(files::path(settings.file)) != std::string::npos);
    }
    // In the same folder as the failed start: whatever that one left behind doesn't stand in the
    // way.
    CHECK(refusal() == "");
}

TEST_CASE("players of the file that came before the database are taken over, once") {
    TestFolder folder;
    ServerSettings settings;
    settings.file = "data://players.db";
    // One from before the guides, and a name that another feature has given.
    files::write("data://players.txt",
                 "return {lastUid=100002,players={[\"100002\"]={info={uid=\"100002\",chip=7},"
                 "names={account=\"ann\"},keys={},equips={{index=3,id=\"12101000\"}}}}}");
    // The first run takes over the text file, the second finds the database. Both use the same
    // folder, and the text file may still be lying there.
    for (int run = 0; run < 2; ++run) {
        World world(settings);
        Player* ann = world.server.players.named("account", "ann");
        REQUIRE(ann);
        // First 7 from the text file, then the 8 that the first run set. A second take-over would
        // bring back the 7.
        CHECK(ann->info()["chip"].whole() == 7 + run);
        ann->info().set("chip", 8);
        CHECK(ann->part("equips").size() == 1);
        // The old record has no such part; it is added when the player is read.
        CHECK(ann->info()["guide"].isTable());
        // The numbering goes on from lastUid 100002, and the second run goes on from the first: no
        // uid is given twice.
        CHECK(world.server.players.create(false).uid == (run == 0 ? "100003" : "100004"));
    }
}

TEST_CASE("who waits for a player hears of each lost line at once, and when nobody need wait any more") {
    World world;
    auto phone = std::make_unique<Phone>(world.app);
    const Value in = phone->ask("user.guest");
    Session& session = world.server.session(in["uid"].text());
    std::string heard;
    // Both events write into one string, so it shows their order as well as their number.
    session.evLost.add([&] { heard += "lost "; });
    session.evLeft.add([&] { heard += "left "; });
    // The new phone opens the session from a line of its own; the old phone is untouched until the
    // caller lets it go.
    const auto resume = [&] {
        auto next = std::make_unique<Phone>(world.app);
        next->ask("conn.resume", Value::of({{"sid", in["sid"]}}));
        return next;
    };
    phone->connection->close();
    world.app.run(0.1);
    CHECK(heard == "lost ");
    phone = resume();
    CHECK(heard == "lost ");
    // The phone has changed its network, and the server doesn't know yet.
    const auto old = std::exchange(phone, resume());
    CHECK(heard == "lost lost ");
    phone->connection->close();
    // Long enough without any line for the server to give the player up: left comes once, after
    // the last lost, and not for the two losses after which the player came back.
    world.app.run(20);
    CHECK(heard == "lost lost lost left ");
}

TEST_CASE("every command answers nonsense") {
    ServerSettings settings;
    settings.trustStores = true;
    World world(settings);
    // A listener that does nothing, so the commands for codes get as far as reading their
    // arguments instead of being refused as notHere.
    world.server.evSms.add([](const std::string&, const std::string&) {});
    const char* names[] = {"uid",   "sid",         "token",   "userName",    "password",
                           "args",  "phoneNumber", "code",    "type",        "nickname",
                           "cueID", "guideId",     "count",   "authId",      "headImgUrl",
                           "id",    "index",       "levelID", "refreshToken"};
    // One of each kind: nothing, empty and overlong text that isn't valid UTF-8, a number as text,
    // a huge and a negative number, a truth value, an empty table and a mixed list.
    const Value nonsense[] = {{},         "",          std::string(2000, '\xff'),
                              "10401099", 1e300,       -1,
                              true,       Value::of(), Value::list({Value::of({{"uid", 7}}), "x"})};
    for (const Value& one : nonsense) {
        Phone phone(world.app);
        phone.ask("user.guest");
        const Value args = Value::of();
        // All the names get the same nonsense at once, so each command finds it under whichever
        // names it reads.
        for (const char* name : names) args.set(name, one);
        for (const Feature& feature : allFeatures())
            for (const Command& command : feature.commands) {
                CAPTURE(std::string(command.name));
                // They need to be told nothing, and wait for an opponent.
                const std::string_view name = command.name;
                if (name == "play.applyLadder" || name == "play.guideApply") continue;
                // Any table will do as a reply, an error too; no reply at all is the failure. Each
                // command gets a clone, so that one which changes its arguments doesn't spoil them
                // for the next.
                CHECK(phone.ask(command.name, args.clone()).isTable());
            }
    }
}

TEST_CASE("the server outlives any weather") {
    World world;
    for (int round = 0; round < 60; ++round) {
        // Fine weather for the connecting, because Phone requires its lines to open; the bad
        // weather begins once the guest has asked to come in.
        world.net.weather = {};
        Phone phone(world.app);
        phone.ask("user.guest");
        world.net.weather = {0.02, 9, 0.01, 0.05, 0.05, false};
        // The replies aren't looked at, since any of them may be lost on the way; what counts is
        // that the server still answers at the end.
        for (int i = 0; i < 10; ++i) phone.ask("user.getInfo", Value::of({{"text", std::string(40, 'x')}}));
    }
    world.net.weather = {};
    Phone phone(world.app);
    CHECK(phone.ask("conn.getServiceStatus")["current"].text() == "online");
}

TEST_CASE("who connects and says nothing keeps nobody out") {
    const TestCertificate certificate("game.test");
    trustCertificates(certificate.pem);
    std::string error;
    // Once without an identity and once with a certificate. In the second round the phones give
    // the name that they expect it to prove, while the silent ones speak no TLS at all.
    for (const auto& identity :
         {std::shared_ptr<const Identity>(), readIdentity(certificate.pem, certificate.key, error)}) {
        CAPTURE((identity != nullptr)); // then they don't even shake hands
        ServerSettings settings;
        settings.identity = identity;
        World world(settings);
        const std::string name = identity ? "game.test" : "";
        Phone first(world.app, 7710, name);
        CHECK(first.ask("conn.getServiceStatus")["err"].isNothing());
        // The gate and the port that it sends phones to each have to get rid of silent lines by
        // themselves.
        for (const int port : {7710, first.place["port"].whole()}) {
            CAPTURE(port);
            std::vector<std::shared_ptr<Connection>> silent;
            // Opened, then left alone: no handler, no name and no request. 250 is more than one
            // household may hold.
            for (int i = 0; i < 250; ++i)
                Connection::asyncConnect({"127.0.0.1", port, "", jsondata::create(), {}},
                                         [&](const std::string&, const std::shared_ptr<Connection>& one) {
                                             silent.push_back(one);
                                         });
            world.app.run(1);
            const auto open = [&] {
                return std::count_if(silent.begin(), silent.end(),
                                     [](const auto& one) { return one->isOpen(); });
            };
            REQUIRE(silent.size() == 250);
            // The limit of 200 counts all lines from one address. On the game's port the first
            // phone already holds one, which leaves 199; at the gate it has closed its line.
            CHECK(open() == (port == 7710 ? 200 : 199)); // beside the first, 200 from one household
            // Twelve seconds after they came, all silent lines are closed. The first phone, which
            // has logged in to nothing but has asked something, keeps its line.
            world.app.run(11);
            CHECK(open() == 0);
            CHECK(first.connection->isOpen());
            // The places are free again, so a newcomer from the same address gets through both
            // ports.
            Phone next(world.app, 7710, name);
            CHECK(next.ask("conn.getServiceStatus")["err"].isNothing());
        }
    }
}

TEST_CASE("one address takes half of the places, whoever has logged in from there") {
    ServerSettings settings;
    settings.places = 8;
    World world(settings);
    std::vector<std::unique_ptr<Phone>> guests;
    int in = 0;
    // All eight come from one address, which may take half of the 8 places: 0 to 3 get in, 4 to 7
    // stay connected without a login.
    for (int i = 0; i < 8; ++i) {
        guests.push_back(std::make_unique<Phone>(world.app));
        in += guests.back()->ask("user.guest")["uid"].isText();
    }
    CHECK(in == 4);
    // The others are told, and called when somebody leaves: one for each place.
    CHECK(guests[4]->ask("conn.getServiceStatus")["current"].text() == "full");
    CHECK(guests[4]->ask("conn.getLoginNotice")["notices"][1]["notice"]["title"].isText());
    // The first guest's phone is gone, but its place isn't free at once; ten seconds later nobody
    // has been called yet.
    guests.front() = nullptr;
    world.app.run(10); // a match may wait for who has only lost the line
    CHECK(guests[4]->connection->isOpen());
    // Half a second at a time, so that the check on guests[5] comes soon after guests[4] is
    // called. The call is a closed line, on which the phone connects anew.
    for (int i = 0; i < 20 && guests[4]->connection->isOpen(); ++i) world.app.run(0.5);
    CHECK_FALSE(guests[4]->connection->isOpen());
    // One place was freed, so one is called; calling all would send three of them for nothing.
    CHECK(guests[5]->connection->isOpen());
    CHECK(Phone(world.app).ask("user.guest")["uid"].isText());
}

TEST_CASE("many new players may come from one address at once, and then some a minute") {
    World world;
    // One phone asks to be a new guest again and again on the same line; the result is how many of
    // those logins were granted.
    const auto come = [&](int tries) {
        int in = 0;
        Phone phone(world.app);
        for (int i = 0; i < tries; ++i) in += phone.ask("user.guest")["uid"].isText();
        return in;
    };
    const Value known = Phone(world.app).ask("user.guest");
    // About 200 are let in at once. The margin is for the guest made before and for what is
    // granted again while the 250 requests take their time.
    CHECK(std::abs(come(250) - 200) < 3);
    CHECK(come(10) < 2);
    // The limit is on new players: one who is known comes in even when it is used up.
    CHECK(Phone(world.app).ask("user.relogin", known)["uid"] == known["uid"]);
    world.app.run(60);
    // A minute gives about six more, so of 30 tries most are refused again.
    CHECK(std::abs(come(30) - 6) < 2);
}

TEST_CASE("a school logs in at once, and keeps nobody else waiting") {
    ServerSettings settings;
    // The work must run on worker threads, as the bell holds it up; on the server's own thread it
    // would stop everything.
    settings.threads = true;
    World world(settings);
    // Nothing is finished before the bell, so all 381 requests are waiting when the work begins,
    // and the order of the answers shows whom the server takes next.
    std::promise<void> bell;
    digest = bell.get_future().share();
    digests = 0;
    world.server.add({.commands = {{"test.logIn", logIn, Command::open}}});
    // Asked for once at the gate, so that the lines below go straight to the game's port.
    const int port = Phone(world.app).place["port"].whole();
    std::vector<std::string> in; // households, as they were let in
    const auto come = [&](const char* home, int count) {
        // Set before connecting, as the server counts and queues by the household from which a
        // line comes.
        world.net.home = home;
        std::vector<std::shared_ptr<Connection>> lines;
        for (int i = 0; i < count; ++i)
            Connection::asyncConnect(
                {"127.0.0.1", port, "", jsondata::create(), {}},
                [&](const std::string&, const std::shared_ptr<Connection>& one) {
                    lines.push_back(one);
                    one->sendRequest([&in](const Value& reply) { in.push_back(reply["data"].text()); },
                                     "test.logIn", {});
                });
        world.app.run(1);
        // The caller must hold on to the lines; the request was sent as soon as each one opened.
        return lines;
    };
    const auto pupils = come("school", 190);
    // These have asked and then hung up before their work was begun, so it can be dropped.
    for (const auto& one : come("gone", 190)) one->close();
    const auto neighbour = come("house", 1);
    bell.set_value();
    // Frames of no length: the simulated time stands still and nothing expires while the workers
    // use real time. 191 are the 190 pupils and the neighbour; the count of rounds ends the loop
    // if some answer never comes.
    for (int i = 0; i < 200000 && in.size() < 191; ++i) {
        world.app.frame(0);
        std::this_thread::yield();
    }
    CHECK(std::count(in.begin(), in.end(), "school") == 190);
    // The neighbour asked last and is among the first ten answered: households take turns, and 190
    // requests from one don't go ahead of another's.
    CHECK(std::find(in.begin(), in.end(), "house") - in.begin() < 10);
    // 191 pieces of work are needed, which leaves room for at most three that had been started for
    // those who hung up.
    CHECK(digests < 195); // hardly any for those who have gone
}

TEST_CASE("whoever guesses at a password is soon slowed down, and its owner comes in from elsewhere") {
    World world;
    Phone owner(world.app);
    const Value uid = owner.ask("user.register", account("ann", "digest"))["uid"];
    // From here on new lines come from another household, so that the guesses aren't counted
    // against the owner's.
    world.net.home = "elsewhere";
    Phone thief(world.app);
    const auto guess = [&](const char* password) {
        return thief.ask("user.loginUserPass", account("ann", password))["err"].whole();
    };
    for (int i = 0; i < 5; ++i) CHECK(guess("guess") == errors::wrongLogin);
    // After five wrong guesses even the right password gets wrongTooOften. A different answer
    // would tell the thief that it was right.
    for (const char* password : {"guess", "digest"}) CHECK(guess(password) == errors::wrongTooOften);
    // Registering with the right password opens an existing account too, so it has to be held up
    // by the same count.
    CHECK(thief.ask("user.register", account("ann", "digest"))["err"].whole() == errors::wrongTooOften);
    // The owner comes from elsewhere and isn't kept out by what the thief does.
    CHECK(owner.ask("user.loginUserPass", account("ann", "digest"))["uid"] == uid);
    // Fifteen seconds earn one more try, not five: the next guess is judged, the one after it is
    // refused again.
    world.app.run(15);
    CHECK(guess("guess") == errors::wrongLogin);
    CHECK(guess("guess") == errors::wrongTooOften);
    world.app.run(15);
    CHECK(guess("digest") == 0);
    // After a right password the earlier mistakes are forgotten, so a wrong one is again judged as
    // wrong and not as too many.
    CHECK(guess("guess") == errors::wrongLogin); // who has remembered it begins anew
}

TEST_CASE("many guesses at once are no more than one after the other") {
    ServerSettings settings;
    // With workers several guesses can be under way at once, which is the case to be tested.
    settings.threads = true;
    World world(settings);
    const Player& ann = world.server.players.create(false);
    world.server.players.setName(ann, "account", "ann");
    // The account is made on the server's side, with its password sealed as the login expects it,
    // so that no login has been counted yet.
    ann.part("keys").set("password", keys::sealPassword("digest"));
    std::vector<std::unique_ptr<Phone>> phones;
    while (phones.size() < 8) phones.push_back(std::make_unique<Phone>(world.app));
    std::vector<int> told;
    // All eight are sent before any answer is in. If a guess were counted only once its work was
    // done, all of them would be judged.
    for (const auto& one : phones)
        one->connection->sendRequest([&](const Value& reply) { told.push_back(reply["err"].whole()); },
                                     "user.loginUserPass", account("ann", "guess"));
    for (int i = 0; i < 200000 && told.size() < 8; ++i) {
        world.app.frame(0);
        std::this_thread::yield();
    }
    // The same five as for guesses one after the other; the remaining three must get another
    // answer.
    CHECK(std::count(told.begin(), told.end(), errors::wrongLogin) == 5);
}

TEST_CASE("who looks at everybody doesn't fill the memory") {
    ServerSettings settings;
    settings.places = 20;
    World world(settings);
    Players& players = world.server.players;
    const std::string first = players.create(false).uid;
    // A change to a player who will be put out of memory, to show that it isn't lost with it.
    players.find(first)->info().set("chip", 7);
    while (players.kept() < 100) players.create(false);
    // The server needs some time to let go of those who aren't in use; with 20 places, fewer than
    // 50 of the 100 may remain.
    world.app.run(10);
    CHECK(players.kept() < 50);
    // find brings the player back if it was put away, with the chips as they were last set.
    CHECK(players.find(first)->info()["chip"].whole() == 7);
}

TEST_CASE("who comes during maintenance is called when it is over") {
    World world;
    world.server.status = "maintenance";
    Phone phone(world.app);
    CHECK(phone.ask("conn.getServiceStatus")["current"].text() == "maintenance");
    // During maintenance a login makes no player, yet the phone gets an answer and its line stays
    // open for the call.
    CHECK(phone.ask("user.guest")["err"].whole() == errors::notLoggedIn);
    world.app.run(5);
    CHECK(phone.connection->isOpen());
    world.server.status = "online";
    // Once the status is online the server closes the line, and that is the call: the phone dials
    // again and can log in.
    world.app.run(2);
    CHECK_FALSE(phone.connection->isOpen());
    phone.dial();
    CHECK(phone.ask("user.guest")["uid"].isText());
}

TEST_CASE("what testers ask for is done for the accounts that are named, and for no other") {
    World world;
    Phone phone(world.app);
    const std::string uid = phone.ask("user.guest")["uid"].text();
    const Value parts = Value::of({{"ownedEquips", Value::list({"50503009", "nonsense", 10502001})}});
    // Who isn't a tester hears that there is no such command, just as for one that doesn't exist.
    CHECK(phone.ask("equip.testEquips", parts)["err"].whole() == errors::unknownCommand);
    CHECK_FALSE(phone.ask("user.isInnerUser")["data"]["isInnerUser"].truth());
    // Takes effect on the running server and on the line that is already open, without a new
    // login.
    world.server.settings.testers = {uid};
    CHECK(phone.ask("user.isInnerUser")["data"]["isInnerUser"].truth());
    // A copy, yet its parts are those of the record: the pieces that are added below are seen
    // through it.
    const Player player = *world.server.players.find(uid);
    const int owned = player.part("equips").size();
    // Of the three entries the text and the number are both taken as ids, and the nonsense is left
    // out, so two pieces come.
    CHECK(phone.ask("equip.testEquips", parts)["data"]["reward"].size() == 2);
    CHECK(player.part("equips").size() == owned + 2);

    // A prop is used by its place in the backpack alone.
    phone.ask("props.testProps", Value::of({{"propsList", Value::list({"15801007"})}}));
    const Value place = player.part("props")[1]["index"];
    // An index that isn't in the backpack is refused with noProp and uses up nothing; the real
    // one, on the next line, is.
    CHECK(phone.ask("props.usePropsAndGetReward", Value::of({{"index", 999}}))["err"].whole() ==
          errors::noProp);
    CHECK(phone.ask("props.usePropsAndGetReward", Value::of({{"index", place}}))["data"]["reward"].size() >
          0);
    CHECK(player.part("props").size() == 0);

    CHECK(phone.ask("ladder.getladderRanks")["err"].isNothing());
    // A season ends with its month.
    const Value season = phone.ask("ladder.getActivityTime")["data"];
    // endTime is in the server's milliseconds, so the time left is taken against serverNow, turned
    // into seconds and added to serverClock.
    const double end = serverClock() + (season["endTime"].number() - serverNow()) / 1000;
    // Five seconds past the end belong to the next month and five before it to this one, so the
    // season ends where the month does.
    CHECK(Boards::monthOf(end + 5) == Boards::monthOf(serverClock()) + 1);
    CHECK(Boards::monthOf(end - 5) == Boards::monthOf(serverClock()));
}
