// The game server as a program, for play on this machine.
#include "engine/core/app.h"
#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "game/rules/records.h"
#include "server/game/package.h"
#include "server/game/server.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <sstream>
#include <sys/resource.h>
#include <thread>

namespace {

constexpr const char* usage = R"(quorvel-server [OPTION VALUE ...]
  --port N        port of the gate (7710); 0 takes any free one
  --host ADDRESS  address to listen on, which clients are told too (127.0.0.1)
  --data FOLDER   where accounts and players are kept, as players.db; without it they end with the program
  --grown 1       new accounts start as players of some months
  --stores 1      takes a client's word for a store's login
  --testers UID,UID
                  accounts that may ask for money, progress and letters to everybody
  --certificate FILE, --key FILE
                  speaks TLS, with this certificate (PEM, with those above it) and its key; without, in the clear
)";

volatile std::sig_atomic_t asked = 0;

// Each player takes a file. Many machines let a program have a thousand, unless it asks for more.
void makeRoom() {
    rlimit files{};
    if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

// The clients show it as it is written, in whatever language they speak.
Value welcome() {
    const Value notice =
        Value::of({{"title", "Welcome! 欢迎！"},
                   {"content", "This server runs on your own machine. Whoever starts the game here "
                               "meets on the same tables.\n\n"
                               "这台服务器就在你的电脑上。在这里打开游戏的人，都在同一张球桌上相遇。"}});
    return Value::list({Value::of({{"notice", notice}, {"postedBy", "Quorvel"}})});
}

Value news() {
    const Value friends = Value::of(
        {{"tag", "Play a friend 好友对战"},
         {"title", "A table for two 双人球桌"},
         {"content",
          "Open a second game on this machine, make friends by name, and invite each other. Or open a room "
          "and tell its number.\n\n"
          "在这台电脑上再打开一个游戏，互加好友，就能邀请对方。也可以开一个房间，把房间号告诉朋友。"}});
    return Value::list({Value::of({{"notice", friends}})});
}

// Without a file there are none; a broken one is told of, and ends the program.
std::string readCodes(Value& codes) {
    std::string text, error;
    if (!files::read("data://codes.table", text)) return "";
    codes = evalTable(text, error);
    return error.empty() ? "" : "codes.table: " + error;
}

struct Papers {
    std::string certificate, key;
};

bool read(int count, char** words, ServerSettings& settings, Papers& papers) {
    std::string data;
    for (int i = 1; i < count; i += 2) {
        const std::string option = words[i];
        if (i + 1 == count) return false;
        const char* value = words[i + 1];
        if (option == "--port")
            settings.port = std::atoi(value);
        else if (option == "--host")
            settings.host = value;
        else if (option == "--data") {
            data = value;
            settings.file = "data://players.db";
        } else if (option == "--grown")
            settings.grown = std::atoi(value) != 0;
        else if (option == "--stores")
            settings.trustStores = std::atoi(value) != 0;
        else if (option == "--testers") {
            std::istringstream list(value);
            for (std::string uid; std::getline(list, uid, ',');) settings.testers.insert(uid);
        } else if (option == "--certificate")
            papers.certificate = value;
        else if (option == "--key")
            papers.key = value;
        else
            return false;
    }
    files::setRoots({packageAround(words[0]), data});
    return settings.port >= 0 && settings.port < 65536 && papers.certificate.empty() == papers.key.empty();
}

} // namespace

int main(int count, char** words) {
    ServerSettings settings;
    settings.threads = true;
    Papers papers;
    if (!read(count, words, settings, papers)) {
        std::fputs(usage, stderr);
        return 2;
    }
    for (const int signal : {SIGTERM, SIGINT}) std::signal(signal, [](int) { asked = 1; });

    const std::string noFolder = settings.file.empty() ? "" : files::makeFolderOf(settings.file);
    if (!noFolder.empty()) {
        std::fprintf(stderr, "%s\n", noFolder.c_str());
        return 1;
    }

    if (records::idsOf("club").empty()) {
        std::fprintf(stderr, "There are no records in %s: the package is empty, or not whole.\n",
                     files::roots().package.c_str());
        return 1;
    }
    // Never in the clear when it was asked not to.
    std::string refusal;
    if (!papers.certificate.empty() &&
        !(settings.identity = readIdentity(papers.certificate, papers.key, refusal))) {
        std::fprintf(stderr, "%s: %s, %s\n", refusal.c_str(), papers.certificate.c_str(), papers.key.c_str());
        return 1;
    }
    if (const std::string error = readCodes(settings.codes); !error.empty()) {
        std::fprintf(stderr, "%s\n", error.c_str());
        return 1;
    }

    makeRoom();
    App app;
    // Else each start would deal the same opponents, breaks and chests again.
    std::random_device chance;
    app.random = Random(uint64_t{chance()} << 32 | chance());
    LogManager log(Level::WARN);
    GameServer server(settings);
    server.notices = welcome();
    server.news = news();
    if (const std::string error = server.start(); !error.empty()) {
        std::fprintf(stderr, "The server can't start: %s\n", error.c_str());
        return 1;
    }
    std::printf("Listening on %s:%d%s\n", settings.host.c_str(), server.port(),
                settings.identity ? ", by TLS" : "");
    std::fflush(stdout);

    using Clock = std::chrono::steady_clock;
    for (Clock::time_point before = Clock::now(); !asked;) {
        std::this_thread::sleep_for(std::chrono::milliseconds(4));
        const Clock::time_point now = Clock::now();
        app.frame(std::chrono::duration<double>(now - before).count());
        before = now;
        if (const std::string& error = server.players.error(); !error.empty()) {
            std::fprintf(stderr, "The players can't be read any more: %s\n", error.c_str());
            return 1;
        }
    }
    return 0;
}
