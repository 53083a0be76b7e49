// The game server as a program. README.md says how it is run.
#include "engine/core/app.h"
#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "game/rules/records.h"
#include "server/game/clock.h"
#include "server/game/house.h"
#include "server/game/package.h"
#include "server/game/server.h"

#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <map>
#include <random>
#include <sstream>
#include <sys/resource.h>
#include <thread>

namespace {

constexpr const char* usage = R"(quorvel-server [OPTION VALUE ...]
  --port N        port of the gate, where games call first (7710); 0 takes any free one
  --play-port N   port where they are sent to play (the gate's and one more)
  --host ADDRESS  address to listen on (127.0.0.1); 0.0.0.0 is all that this machine has
  --address NAME  where games find this machine: its name or address, as they see it (that of --host)
  --players N     how many may be here at once (2000), half of them from one address; others wait
  --data FOLDER   where accounts and players are kept, as players.db; without it they end with the program
  --grown 1       new accounts start as players of some months
  --stores 1      takes a client's word for a store's login
  --testers UID,UID
                  accounts that may ask for money, progress and letters to everybody, and whose
                  phones send their log to the collector of their build
  --today DATE    this machine's clock is right on that day (2026-03-01), though it was ahead before
  --certificate FILE, --key FILE
                  speaks TLS, with this certificate (PEM, with those above it) and its key; without, in the clear
)";

// Set by the signal handler and looked at by the loop of `main` before each frame. A handler may
// write little else than this type.
volatile std::sig_atomic_t asked = 0;

// Each player takes a file. Many machines let a program have a thousand, unless it asks for more.
void makeRoom() {
    rlimit files{};
    if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
    // A program may raise its own limit up to the hard one without special rights. If that fails,
    // the old limit stays and the server starts all the same.
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

// As it was asked for.
struct Wishes {
    ServerSettings settings;
    std::string certificate, key;
    std::string today;
};

// Takes options in pairs, a name and its value, and writes each value straight to where its table
// points. False sends `main` to the usage text.
bool read(int count, char** words, Wishes& wishes) {
    ServerSettings& settings = wishes.settings;
    std::string data;
    int playPort = -1, places = static_cast<int>(settings.places);
    // -1 tells that `--play-port` wasn't given, since 0 is a wish of its own.
    const std::map<std::string, int*> numbers = {
        {"--port", &settings.port}, {"--play-port", &playPort}, {"--players", &places}};
    const std::map<std::string, std::string*> texts = {
        {"--host", &settings.host}, {"--address", &settings.address},       {"--data", &data},
        {"--today", &wishes.today}, {"--certificate", &wishes.certificate}, {"--key", &wishes.key}};
    const std::map<std::string, bool*> switches = {{"--grown", &settings.grown},
                                                   {"--stores", &settings.trustStores}};
    for (int i = 1; i < count; i += 2) {
        const std::string option = words[i], value = i + 1 < count ? words[i + 1] : "";
        // A last option without its value ends here, and so does a value that is empty.
        if (value.empty()) return false;
        if (const auto number = numbers.find(option); number != numbers.end()) {
            const auto [end, error] =
                std::from_chars(value.data(), value.data() + value.size(), *number->second);
            // The number must fill the whole value: "77x" gives 77 but stops before the end, and
            // is refused like "-1" or what doesn't fit an int.
            if (error != std::errc() || end != value.data() + value.size() || *number->second < 0)
                return false;
        } else if (const auto text = texts.find(option); text != texts.end())
            *text->second = value;
        else if (const auto on = switches.find(option); on != switches.end())
            *on->second = value != "0";
        else if (option == "--testers") {
            std::istringstream list(value);
            // "12,34" names two accounts. A second `--testers` adds to the first.
            for (std::string uid; std::getline(list, uid, ',');) settings.testers.insert(uid);
        } else
            return false;
    }
    if (!data.empty()) settings.file = "data://players.db";
    // `--port 7710` alone gives 7711, and `--port 0` leaves both ports open to choice. A play port
    // that was given wins, even 0.
    settings.playPort = playPort >= 0 ? playPort : settings.port > 0 ? settings.port + 1 : 0;
    settings.places = static_cast<size_t>(places);
    // Has to come before `obstacle`, which looks for the records and makes the players' folder
    // under these roots.
    files::setRoots({packageAround(words[0]), data});
    // Port 65535 alone is refused too, for its play port would be 65536. A certificate needs its
    // key and the other way round.
    return settings.port < 65536 && settings.playPort < 65536 &&
           wishes.certificate.empty() == wishes.key.empty();
}

// Empty, or what keeps the server from starting as it was asked to.
std::string obstacle(Wishes& wishes) {
    ServerSettings& settings = wishes.settings;
    if (!settings.file.empty())
        if (const std::string error = files::makeFolderOf(settings.file); !error.empty())
            return files::roots().data + ": " + error;
    // One kind of record stands for the whole package: without clubs it counts as missing.
    if (records::idsOf("club").empty())
        return "There are no records in \"" + files::roots().package +
               "\": the package is missing, or not whole.";
    // These two mean every address of the machine. One can listen on them, but they tell a game
    // nothing about where to call.
    if (settings.address.empty() && (settings.host == "0.0.0.0" || settings.host == "::"))
        return "Games can't call " + settings.host + ": say with --address where they find this machine.";
    // Never in the clear when it was asked not to.
    std::string refusal;
    // `readIdentity` gives nothing when it fails and says why in `refusal`. Otherwise the identity
    // stays in the settings, where the server and `main` find it.
    if (!wishes.certificate.empty() &&
        !(settings.identity = readIdentity(wishes.certificate, wishes.key, refusal)))
        return refusal + ": " + wishes.certificate + ", " + wishes.key;
    return "";
}

// Games talk to nobody whose certificate has ended.
void warnOfEnd(const Identity& identity) {
    constexpr double soon = 30 * 86400;
    const double end = endOf(identity), now = app().wallTime();
    // With 31 days left it says nothing; with 29 it warns, and again with each day's call from
    // `main`.
    if (end > now + soon) return;
    const auto moment = static_cast<std::time_t>(end);
    char date[40] = "";
    std::strftime(date, sizeof date, "%Y-%m-%d %H:%M UTC", std::gmtime(&moment));
    print(Category::DEFAULT, Level::WARN,
          end < now ? "The certificate has ended: " : "The certificate ends soon: ", date,
          ". After that no game comes in. Start the server with a new one.");
}

} // namespace

// Gives 2 for options it can't read, 1 when the server can't start or loses its players, and 0
// when a signal has ended it.
int main(int count, char** words) {
    Wishes wishes;
    if (!read(count, words, wishes)) {
        std::fputs(usage, stderr);
        return 2;
    }
    // The handler does no more than set the flag. The loop then ends after its frame, and server,
    // log and app are taken down in the reverse order of their making.
    for (const int signal : {SIGTERM, SIGINT}) std::signal(signal, [](int) { asked = 1; });
    const auto refuse = [](const std::string& why) {
        std::fprintf(stderr, "The server can't start. %s\n", why.c_str());
        return 1;
    };
    if (const std::string why = obstacle(wishes); !why.empty()) return refuse(why);

    makeRoom();
    App app;
    // Else each start would deal the same opponents, breaks and chests again. Anew each minute, for what is drawn tells who
    // calculates long enough what will be.
    std::random_device chance;
    // Two draws of 32 bits make one seed of 64, the first in its upper half.
    const auto shake = [&] { app.random = Random(uint64_t{chance()} << 32 | chance()); };
    shake();
    const Handle shaken = app.root()->onTimer(60, shake);
    LogManager log(Level::WARN);
    ServerSettings& settings = wishes.settings;
    settings.threads = true;
    isClockGuarded = true;
    GameServer server(settings);
    House house(server);
    // What `begin` finds wrong stops the program before `start` is called.
    if (const std::string fault = house.begin(); !fault.empty()) return refuse(fault);
    if (const std::string error = server.start(); !error.empty()) return refuse(error);
    house.keepClock(wishes.today); // before the first frame
    // Declared out here so that the handle lives as long as the loop, not just to the end of the
    // `if`.
    Handle days;
    if (settings.identity) {
        warnOfEnd(*settings.identity);
        days = app.root()->onTimer(86400, [&] { warnOfEnd(*settings.identity); });
    }
    // Asks the server for its ports rather than the settings, where a 0 may still stand for any
    // free one.
    std::printf("Listening on %s:%d and %d%s\n", settings.host.c_str(), server.port(), server.playPort(),
                settings.identity ? ", by TLS" : "");
    // Into a pipe or a file, output waits in a buffer. Without this, whoever started the server
    // wouldn't see the line for a long time.
    std::fflush(stdout);

    using Clock = std::chrono::steady_clock;
    // A steady clock, so that no change of the machine's time makes a frame jump or run backwards.
    for (Clock::time_point before = Clock::now(); !asked;) {
        // Leaves the processor to others between frames, which so come at most some 250 times a
        // second.
        std::this_thread::sleep_for(std::chrono::milliseconds(4));
        const Clock::time_point now = Clock::now();
        // The time since the last frame began, with its work and the sleep: a slow frame makes the
        // next one longer, and no time is lost.
        app.frame(std::chrono::duration<double>(now - before).count());
        before = now;
        if (const std::string& error = server.players.error(); !error.empty()) {
            std::fprintf(stderr, "The players can't be read any more: %s\n", error.c_str());
            return 1;
        }
    }
    return 0;
}
