// What whoever runs the server says to it by files, and reads of it in the log.
#include "server/game/house.h"

#include "engine/core/app.h"
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "framework/log/log_manager.h"
#include "server/game/clock.h"
#include "tests/support/certificate.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

namespace {

// One server and its house over a folder of its own. Members are built from the top down, so the
// app, the log and the memory network are there before the server, and the server before the house
// that is given it.
struct HouseWorld {
    explicit HouseWorld(ServerSettings settings = {}) : server(std::move(settings)), house(server) {
        // The data root is this world's own folder, so no case finds the files of another. It has
        // to be set before the first write and before the house begins.
        files::setRoots({"build/package", folder.path + "/data"});
        log.addAppender(std::make_shared<ConsoleAppender>([this](const std::string& line) { said += line; }),
                        "test", false);
    }
    void write(const std::string& name, const std::string& text) {
        REQUIRE(files::write("data://" + name, text) == "");
        // Two writings of one test come sooner than the disk's clock turns.
        std::filesystem::last_write_time(files::path("data://" + name),
                                         std::filesystem::file_time_type::clock::now() +
                                             std::chrono::seconds(++writings));
    }

    TestFolder folder;
    App app;
    LogManager log{Level::WARN};
    MemoryNetwork net;
    GameServer server;
    House house;
    std::string said;
    // Seconds by which a written file is dated ahead. The first is stamped one second after now
    // and the second two, so a file written again at once still shows a later time than before.
    int writings = 0;
};

} // namespace

TEST_CASE("codes and words that can't be meant so are refused, with their file and what is wrong") {
    // The fault is a piece of the message, not all of it. The 30th of February has the right form
    // and fails as a day, while the last row of SUMMER breaks off and fails as a table.
    struct {
        const char *file, *text, *fault;
    } const cases[] = {
        {"codes.table", "{SUMMER = {until=\"31.8.2020\"}}", "SUMMER: until must be a date"},
        {"codes.table", "{SUMMER = {until=\"2026-02-30\"}}", "until must be a date"},
        {"codes.table", "{SUMMER = {reward=\"99999999\"}}", "reward must be"},
        {"codes.table", "{SUMMER = {use=3}}", "\"use\" means nothing"},
        {"codes.table", "{SUMMER = 3}", "SUMMER"},
        {"codes.table", "{SUMMER = {", "codes.table"},
        {"server.table", "{maintainance=\"Back soon\"}", "\"maintainance\" means nothing"},
        {"server.table", "{version=\"new\"}", "version must be"},
        {"server.table", "{download=\"quorvel.example\"}", "download must be"},
        {"server.table", "{news={{title=\"One\"}}}", "news must be"},
    };
    // A new world for each row, so that a fault can come from that row's file alone.
    for (const auto& one : cases) {
        const auto [file, text, fault] = one;
        HouseWorld world;
        world.write(file, text);
        const std::string told = world.house.begin();
        CAPTURE(one.text);
        // Found at place 0: the complaint has to open with the path of the file, since an operator
        // may have several of them.
        CHECK(told.find(files::path(std::string("data://") + file)) == 0);
        CHECK(told.find(fault) != told.npos);
    }
}

TEST_CASE("what the files say holds as soon as they change, and what is wrong changes nothing") {
    HouseWorld world;
    world.write("codes.table", "{summer26 = {uses=2, until=\"2099-08-31\", reward=\"16017105\"}}");
    REQUIRE(world.house.begin() == "");
    // The file has the code in small letters and the settings hold it in capitals, so looking it
    // up as summer26 would miss it.
    CHECK(world.server.settings.codes["SUMMER26"]["uses"].whole() == 2); // as phones send it
    CHECK(world.server.status == "online");

    world.write(
        "server.table",
        "{maintenance=\"Back at six.\", version=\"1.2.0.400\", download=\"https://quorvel.example/new\"}");
    // Written together with a good server.table. The two files stand for themselves: that one
    // holds from now on, this one is refused as a whole.
    world.write("codes.table", "{summer26 = {uses=0}}");
    // Nobody calls begin again. The house finds the changes by itself while the app runs, within
    // these six seconds.
    world.app.run(6);
    CHECK(world.server.status != "online");
    CHECK(world.server.notices[1]["notice"]["content"].text() == "Back at six.");
    // Four numbers were written and five are kept; the one left out is 0.
    CHECK(world.server.settings.version == std::array{1, 2, 0, 400, 0});
    CHECK(world.server.settings.downloadUrl == "https://quorvel.example/new");
    CHECK(world.server.settings.codes["SUMMER26"]["uses"].whole() == 2);
    CHECK(world.said.find("uses must be") != world.said.npos);

    // A file taken away ends what it said, so the maintenance is over without another word.
    files::remove("data://server.table");
    world.app.run(6);
    CHECK(world.server.status == "online");
}

TEST_CASE("who doesn't get in is told once a minute, by the reason") {
    // The second argument is the end of validity, here the start of 2021, so the old certificate
    // has run out besides being unknown.
    const TestCertificate foreign("game.test"), old("game.test", "20210101000000"); // nobody trusts them
    for (const auto& [certificate, told] :
         {std::pair(&foreign, "1 didn't trust the certificate; 2 spoke no TLS"),
          std::pair(&old,
                    "1 found that the certificate has ended (start the server with a new one); 2 spoke")}) {
        ServerSettings settings;
        std::string error;
        settings.identity = readIdentity(certificate->pem, certificate->key, error);
        HouseWorld world(settings);
        REQUIRE(world.server.start() == "");
        std::vector<std::shared_ptr<Connection>> all;
        // Three clients for one line of the log: the named one expects TLS and turns the
        // certificate down, the two without a name speak none. That gives the 1 and the 2 in the
        // text.
        for (const char* name : {"", "game.test", ""})
            Connection::asyncConnect(
                {"127.0.0.1", 7710, "", jsondata::create(), {}, name},
                [&](const std::string&, const std::shared_ptr<Connection>& one) { all.push_back(one); });
        // Just over a minute, so that the summary is due. In the two minutes after it nobody
        // comes, and nothing may be said.
        world.app.run(61);
        CHECK_MESSAGE(world.said.find(told) != world.said.npos, world.said);
        CHECK(std::count(world.said.begin(), world.said.end(), '\n') <= 1);
        world.said.clear();
        world.app.run(120);
        CHECK(world.said == "");
    }
}

TEST_CASE("a server that starts with a wrong clock pays no day twice, and its operator has a way out") {
    // Half a day past the start of day 20000, so adding whole days moves serverDay by just as
    // many.
    constexpr double aDay = 86400, noon = 20000.5 * aDay;
    // The guard is a switch for the whole program. The destructor turns it off even when a REQUIRE
    // throws, or later cases would run with it.
    struct Guarded {
        Guarded() { isClockGuarded = true; }
        ~Guarded() { isClockGuarded = false; }
    } guarded;
    // Settings and folder outlive the single runs, so each run meets the day that the one before
    // has left in the database.
    ServerSettings settings;
    settings.file = "data://players.db";
    const TestFolder folder;
    // A run of the server that begins when the machine's clock shows that, and what it says.
    const auto run = [&](double moment, const std::string& today, const std::function<void(App & app)>& use) {
        App app;
        // Set before the server is built, as this is the clock it finds on starting. keepClock
        // likewise comes before start.
        app.setWallTime(moment);
        files::setRoots({"build/package", folder.path + "/data"});
        REQUIRE(files::makeFolderOf(settings.file) == "");
        std::string said;
        LogManager log{Level::WARN};
        log.addAppender(std::make_shared<ConsoleAppender>([&](const std::string& line) { said += line; }),
                        "test", false);
        MemoryNetwork net;
        GameServer server(settings);
        House house(server);
        house.keepClock(today);
        REQUIRE(server.start() == "");
        app.run(130);
        use(app);
        return said;
    };
    run(noon, "", [](App&) { CHECK(serverDay() == 20000); });
    // Behind by a day, by five days, and back at 1970, as a machine without a battery would be.
    for (const double wrong : {noon - aDay, noon - 5 * aDay, 0.0}) {
        CAPTURE(wrong);
        const std::string said = run(wrong, "", [&](App& app) {
            CHECK(serverDay() == 20000);
            app.run(1300); // no clock that has gone back is believed in time
            CHECK(serverDay() == 20000);
            app.setWallTime(noon + 3600); // somebody has put it right
            CHECK(serverDay() == 20000);
        });
        CHECK(said.find("--today") != said.npos);
    }
    // Ahead by years, until it is believed.
    run(noon + 3000 * aDay, "", [](App& app) {
        // After 130 seconds 3000 days are still held back, though the 60 days at the end of this
        // case pass in that time. Another 700 seconds, and they are believed.
        CHECK(serverDay() == 20000);
        app.run(700);
        CHECK(serverDay() == 23000);
        app.run(61);
    });
    // The clock is right again, but now it is behind the day that was believed, so the server
    // stays at 23000. Only the operator's word in the next run brings it back.
    run(noon + aDay, "", [](App&) { CHECK(serverDay() == 23000); });
    run(noon + aDay, "2024-10-05", [](App&) { CHECK(serverDay() == 20001); });
    // The same word one day later doesn't hold the clock at day 20001: it mends the record and
    // lets time go on.
    run(noon + 2 * aDay, "2024-10-05", [](App&) { CHECK(serverDay() == 20002); });
    // Whoever plays at home starts it after weeks, and finds that day.
    run(noon + 60 * aDay, "", [](App&) { CHECK(serverDay() == 20060); });
}
