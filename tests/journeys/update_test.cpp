/*
 * Plays the update of the game's files against a small web server, from the first look for a newer
 * revision to the game that reads the new data. A phone that trusts one signer's key is the base
 * of all cases; they put a signed revision on the server with offer(), start the game, and steer
 * it by answering its questions. Free space, signatures and archives are spoiled on the way.
 * Addresses and offers must be in place before the step that looks for them, and a limit on space
 * holds until it is lifted with -1.
 */
#include "engine/io/files.h"
#include "game/base/net_manager.h"
#include "game/frame/by_key.h"
#include "game/frame/data.h"
#include "tests/journeys/events.h"
#include "tests/journeys/journey.h"
#include "tests/journeys/web_server.h"
#include "tests/support/archives.h"

namespace {
// A build that looks for newer files, and a server that has them.
struct OldPhone : Journey {
    OldPhone() {
        game = nullptr;
        std::string key = signer.publicKey();
        // The key goes into a quoted string of a script, which can't hold a bare line break. Each
        // becomes a backslash and an n, and the search goes on behind both: in "A", break, "B" the
        // break at 1 is replaced and the next look begins at 3.
        for (size_t at = 0; (at = key.find('\n', at)) != key.npos; at += 2) key.replace(at, 1, "\\n");
        files::makeFolder("data://cache/launcher");
        REQUIRE(files::write("data://cache/launcher/addresses.scr",
                             R"({update = "http://updates/", updateKey = ")" + key + "\"}") == "");
        config().NO_UPDATE = false;
        // Revision 1 is announced, but its index lists no files. Without an offer() this ends in
        // ${UPDATE_FAILED}, which one of the cases below needs.
        web.files = {{"/pool.rev", "1"}, {"/pool.idx.1", "0 -1 *end*\n"}};
    }
    // The setting outlives the phone; left at false, later journeys would look for updates, too.
    ~OldPhone() { config().NO_UPDATE = true; }

    // Files of the same name are replaced, all others stay, so an older revision remains on the
    // server beside a newer one.
    void offer(int revision, const Files& entries) {
        for (const auto& [name, bytes] : revisionOf(signer, revision, entries, "/")) web.files[name] = bytes;
    }
    // The picture of the first moment at which the panel says so.
    void shootPanel(const char* title, const std::string& name) {
        // Gives up after 600 frames, which are ten seconds. The check then fails, but the picture
        // is still taken and shows where the game stood.
        for (int frame = 0; frame < 600 && textOf("txt_download_title") != format(title, {}); ++frame)
            program->app.frame(1.0 / 60);
        CHECK(textOf("txt_download_title") == format(title, {}));
        shoot(name);
    }

    Signer signer;
    WebServer web{"updates"};
    Events events;
};
} // namespace

TEST_CASE("newer files come before the game that reads them, and the player sees how far they are") {
    OldPhone player;
    // Five megabytes of random bytes hardly shrink when packed, so the loading takes enough frames
    // to be caught on a picture.
    std::string large(5 << 20, ' ');
    for (char& c : large) c = static_cast<char>(player.program->app.random.whole(0, 255));
    Files entries = {{"large", large}};
    for (int i = 0; i < 40; ++i) entries["small/" + std::to_string(i)] = "small";
    // A word and a record that the game hasn't known.
    for (const auto& [file, more] :
         {std::pair{"strings.scr", "BRAND_NEW=\"New!\","},
          {"strings@(en-US).scr", "BRAND_NEW=\"New!\","},
          {"templateData/global/idPath/idPath.scr", "[\"13299001\"]=\"achievement\","}}) {
        std::string& bytes = entries[std::string("data/") + file];
        REQUIRE(files::read(std::string("res://data/") + file, bytes));
        // Goes in right behind the first brace, as the first entry of the table. The comma at its
        // end keeps the entries after it valid.
        bytes.insert(bytes.find('{') + 1, more);
    }
    // The entry added to idPath names the kind of record, and this is the record itself.
    // readDataByID needs both to get from the number to num.
    entries["data/templateData/achievement/achievement_13299001.scr"] = "return {taskData={num=7}}";
    player.offer(1, entries);
    player.start();
    player.enter();
    player.shootPanel("${LAUNCHER_UPDATE_CHECK}", "update_check");
    player.shootPanel("${LAUNCHER_UPDATE_LOAD}", "update_load");
    for (int frame = 0; frame < 3; ++frame) player.program->app.frame(1.0 / 60);
    player.shoot("update_half");
    player.shootPanel("${LAUNCHER_UPDATE_UNPACK}", "update_unpack");
    CHECK(player.awaits("btn_createName_start"));
    CHECK(textkeys::replace("${BRAND_NEW}") == "New!");
    CHECK(GameConfig::readDataByID("13299001")["taskData"]["num"] == 7);
    // All events in one string: one that is missing, repeated or out of order breaks the
    // comparison.
    CHECK(player.events.told == "1002 1001 1003 1004 1005 1006 1007 ");
}

TEST_CASE("a full phone is told of its update, and so is whoever gets a stranger's") {
    OldPhone player;
    std::string large(200000, ' ');
    for (char& c : large) c = static_cast<char>(player.program->app.random.whole(0, 255));
    player.offer(1, {{"large", large}});
    // Kept because the stranger's revision has the same number and overwrites files of the same
    // names.
    const Files good = player.web.files;
    Signer stranger;
    // The content is the same and only the signer differs, so it is the signature that the phone
    // must object to.
    for (const auto& [name, bytes] : revisionOf(stranger, 1, {{"large", large}}, "/"))
        player.web.files[name] = bytes;
    player.start();
    player.enter();
    player.wait(2);
    REQUIRE(player.wasAsked("${UPDATE_UNPROVEN}"));
    player.shootQuestion("update_stranger");
    player.web.files = good;
    // 100000 bytes are too few for 200000 random ones, which packing can't make smaller.
    files::setSpace(100000);
    player.phone.asked.back().answered(0);
    player.wait(2);
    REQUIRE(player.wasAsked("${UPDATE_NO_ROOM}"));
    player.shootQuestion("update_no_room");
    files::setSpace(-1);
    player.phone.asked.back().answered(0);
    CHECK(player.awaits("btn_createName_start"));
}

TEST_CASE("without its update the game doesn't begin: the player tries again, or leaves") {
    OldPhone player;
    player.start();
    player.enter();
    player.wait(2);
    REQUIRE(player.wasAsked("${UPDATE_FAILED}"));
    player.shootQuestion("update_failed");
    // Offered only while the question is open: answering it with 0 must look at the server again,
    // not just repeat the old result.
    player.offer(1, {{"small", "small"}});
    player.phone.asked.back().answered(0);
    CHECK(player.awaits("btn_createName_start"));
}

TEST_CASE("an update that any write of the phone cuts off comes with the next start") {
    const auto update = [](OldPhone& player) {
        std::string large(20000, ' ');
        for (char& c : large) c = static_cast<char>(player.program->app.random.whole(0, 255));
        Files entries = {{"large", large}};
        // Only the table of the language in use gets the new word, as that is the one the last
        // check reads.
        const std::string table = config().LOCALE == "zh-CN" ? "data/strings.scr" : "data/strings@(en-US).scr";
        std::string& words = entries[table];
        REQUIRE(files::read("res://" + table, words));
        words.insert(words.find('{') + 1, "BRAND_NEW=\"New!\",");
        player.offer(1, entries);
    };
    int cut = 0;
    // The space goes 0, 500, 1000, 2000 and then doubles up to 1024000: thirteen phones, close
    // together where the space is small.
    for (int64_t room = 0; room < 1 << 20; room += std::max<int64_t>(500, room)) {
        CAPTURE(room);
        OldPhone player;
        player.complaints->announced = {"Cannot write", "Cannot replace", "no text for the key BRAND_NEW"};
        update(player);
        player.start();
        // Set after start(), so that the limit meets the update and not what start() itself
        // writes.
        files::setSpace(room);
        // Nobody reaches what lies behind a question.
        const auto isAsked = [&] {
            return player.wasAsked("${UPDATE_NO_ROOM}") || player.wasAsked("${UPDATE_FAILED}");
        };
        for (int i = 0; i < 40 && !isAsked(); ++i) {
            player.wait(0.25);
            if (player.wasAsked("${ACCOUNT_UNSAVED}")) {
                // The answer is copied before the list that holds it is cleared. Clearing keeps
                // the next round from finding the same question again.
                const auto playOn = player.phone.asked.back().answered;
                player.phone.asked.clear();
                playOn(1);
            }
            // What shows up, and in which order, depends on what could be written, so each round
            // taps whatever is there.
            for (const char* button :
                 {"btn_luncherNotice_confirm", "btn_launcher_login_GUEST", "btn_luncher_startGame"})
                if (player.sees(button)) player.tapAt(Journey::middle(*player.find(button)));
        }
        const bool wasCut = !player.sees("btn_createName_start");
        cut += wasCut;
        // With room again the next start must finish the update, wherever it was cut off.
        files::setSpace(-1);
        player.start(); // killed
        player.enter();
        REQUIRE(player.awaits("btn_createName_start", 30));
        CHECK(textkeys::replace("${BRAND_NEW}") == "New!");
    }
    MESSAGE(cut, " updates cut off");
}

TEST_CASE("the older login asks before it fetches newer files, and who wants none is asked who plays") {
    OldPhone player;
    player.server->settings.grown = true;
    player.offer(1, {{"small", "small"}});
    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    player.wait(2);
    // The second revision appears while the game is running, so it is the way back to the login
    // that comes upon it.
    player.offer(2, {{"more", "more"}});
    CHECK(leaveFor("login"));
    const auto awaitQuestion = [&](const char* question) {
        for (int i = 0; i < 20 && !player.wasAsked(question); ++i) player.wait(0.5);
        REQUIRE(player.wasAsked(question));
    };
    const auto answer = [&](const char* question, int button) {
        awaitQuestion(question);
        // Copied first, as clearing destroys the original. An emptied list also means that
        // awaitQuestion can't take an old question for a new one with the same text.
        const auto answered = player.phone.asked.back().answered;
        player.phone.asked.clear();
        answered(button);
        player.wait(1);
    };
    // The server's list of requests tells whether revision 2 was touched; until the player agrees
    // it must not be.
    const auto isFetched = [&] { return player.web.asked.find("/pool.info.2") != std::string::npos; };
    player.tap("btn_luncher_startGame");
    awaitQuestion("${OLDER_UPDATE}");
    player.shootQuestion("older_update");
    answer("${OLDER_UPDATE}", 1);
    // 1 keeps the guest, and "start" then asks about the update again; 0, further down, logs out
    // and empties the sid.
    answer("${ACCOUNT_LOGOUT}", 1); // a guest's only key
    player.shoot("older_update_stays");
    player.tap("btn_luncher_startGame");
    answer("${OLDER_UPDATE}", 1);
    answer("${ACCOUNT_LOGOUT}", 0);
    CHECK(netManager().sid.empty());

    player.tap("btn_olderLogin_tolvani");
    player.wait(1);
    player.type("nod_launcherLogin_account_input", "otto");
    player.type("nod_launcherLogin_account_code_input", "sesame");
    player.tap("btn_launcher_register_confirm");
    player.tap("btn_luncher_startGame");
    // An account can be entered again, so no question about logging out follows here. Refusing
    // leads straight to the choice of logins, and both records of the login are emptied.
    answer("${OLDER_UPDATE}", 1);
    player.shoot("older_update_refused");
    CHECK(player.sees("btn_olderLogin_tolvani"));
    CHECK(netManager().sid.empty());
    for (const char* record : {"loginInfo", "tolvaniLogin"}) CHECK(cache::getData(record).table()->empty());
    CHECK_FALSE(isFetched());

    player.tap("btn_launcher_login_GUEST");
    player.tap("btn_luncher_startGame");
    // The archive is swapped for rubbish, so that the agreed update fails once. The real one is
    // back before the question is answered with 0.
    const std::string archive = std::exchange(player.web.files["/pool.zip.2"], "lost on the way");
    answer("${OLDER_UPDATE}", 0);
    awaitQuestion("${UPDATE_FAILED}");
    player.web.files["/pool.zip.2"] = archive;
    answer("${UPDATE_FAILED}", 0); // and isn't asked whether once more
    CHECK(player.awaits("btn_mainui_cue", 20));
    CHECK(isFetched());
}
