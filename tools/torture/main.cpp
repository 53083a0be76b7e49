// Two players book over a bad line while their server and they themselves are killed at any moment. Says at the end
// whether anything was lost or doubled.
#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "tools/torture/booker.h"
#include "tools/torture/proxy.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace {

ServerSettings settingsOf(int port) {
    ServerSettings settings;
    settings.port = port;
    settings.file = "data://players.db";
    settings.threads = true;
    return settings;
}

// Frames in real time until the function says that it is enough.
template <class Enough> void live(App& life, Enough enough) {
    using Clock = std::chrono::steady_clock;
    for (Clock::time_point before = Clock::now(); !enough();) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        const Clock::time_point now = Clock::now();
        life.frame(std::chrono::duration<double>(now - before).count());
        before = now;
    }
}

int serve(int port) {
    App life;
    LogManager log(Level::WARN);
    GameServer server(settingsOf(port));
    if (const std::string error = server.start(); !error.empty()) {
        std::fprintf(stderr, "server: %s\n", error.c_str());
        return 1;
    }
    torture::prepare(server);
    live(life, [] { return false; });
    return 0;
}

// The book is a file with a line for each thing known, written at once: "3 0" is gift 3, asked for.
int play(int who, int port, int first, const char* book) {
    App life;
    LogManager log(Level::ERROR);
    life.random = Random(static_cast<uint64_t>(getpid()));
    const int file = open(book, O_WRONLY | O_APPEND | O_CREAT, 0600);
    torture::Booker player(who, "127.0.0.1:" + std::to_string(port), first, [&](int number, int state) {
        const std::string line = std::to_string(number) + " " + std::to_string(state) + "\n";
        if (write(file, line.data(), line.size()) < 0) std::abort();
    });
    live(life, [&] { return life.time() - player.heardAt > 40; });
    return 3; // stuck
}

torture::Book read(const std::string& path) {
    torture::Book book;
    std::ifstream file(path);
    for (int number, state; file >> number >> state;)
        book.gifts[number] = static_cast<torture::Book::State>(state);
    return book;
}

// This program again, in another role.
struct Process {
    void start(std::vector<std::string> words) {
        std::vector<char*> all;
        for (std::string& word : words) all.push_back(word.data());
        all.push_back(nullptr);
        if (id = fork(); id != 0) return;
        execv(all[0], all.data());
        _exit(127);
    }
    // True when it had ended by itself.
    bool end() {
        const bool over = waitpid(id, nullptr, WNOHANG) != 0;
        if (!over) kill(id, SIGKILL), waitpid(id, nullptr, 0);
        return over;
    }
    bool isOver() const {
        siginfo_t info{};
        return waitid(P_PID, static_cast<id_t>(id), &info, WEXITED | WNOHANG | WNOWAIT) == 0 &&
               info.si_pid != 0;
    }
    pid_t id = 0;
};

} // namespace

int main(int count, char** words) {
    if (count == 4 && words[1] == std::string("serve")) {
        files::setRoots({"", words[2]});
        return serve(std::atoi(words[3]));
    }
    if (count == 6 && words[1] == std::string("play"))
        return play(std::atoi(words[2]), std::atoi(words[3]), std::atoi(words[4]), words[5]);

    const double seconds = count > 1 ? std::atof(words[1]) : 120;
    const std::string folder =
        std::filesystem::temp_directory_path() / ("torture-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    files::setRoots({"", folder});

    int serverKills = 0, playerKills = 0, stuck = 0;
    std::string error;
    const std::string books[2] = {folder + "/ann", folder + "/ben"};
    const int port = network().listen("127.0.0.1", 0, error)->port(); // free again at once

    App life;
    LogManager log(Level::ERROR);
    Proxy proxy(port);
    Process server, players[2];
    const auto startServer = [&] { server.start({words[0], "serve", folder, std::to_string(port)}); };
    const auto startPlayer = [&](int who) {
        const torture::Book book = read(books[who]);
        const int next = book.gifts.empty() ? 1 : book.gifts.rbegin()->first + 1;
        players[who].start({words[0], "play", std::to_string(who), std::to_string(proxy.port()),
                            std::to_string(next), books[who]});
    };
    startServer();
    for (const int who : {0, 1}) startPlayer(who);
    double nextServer = 3, nextPlayer = 5;
    live(life, [&] {
        proxy.step();
        if (server.isOver())
            std::fprintf(stderr, "the server has ended by itself\n"), server.end(), startServer();
        if (life.time() > nextServer) {
            server.end();
            startServer();
            ++serverKills;
            nextServer = life.time() + 0.5 + life.random.unit() * 8;
        }
        for (const int who : {0, 1})
            if (players[who].isOver()) players[who].end(), startPlayer(who), ++stuck;
        if (life.time() > nextPlayer) {
            const int who = static_cast<int>(life.random.whole(0, 1));
            players[who].end();
            startPlayer(who);
            ++playerKills;
            nextPlayer = life.time() + 1 + life.random.unit() * 8;
        }
        return life.time() > seconds;
    });
    for (Process& player : players) player.end();
    server.end();

    Players kept("data://players.db");
    const torture::Book both[2] = {read(books[0]), read(books[1])};
    int done = 0, open = 0;
    for (const torture::Book& book : both)
        for (const auto& [number, state] : book.gifts) ++(state == torture::Book::done ? done : open);
    std::printf("%d bookings done, %d of unknown end; %d kills of the server, %d of players; %d lines, %d "
                "cut, %d pieces "
                "repeated; %d players stuck\n",
                done, open, serverKills, playerKills, proxy.lines, proxy.cuts, proxy.repeats, stuck);
    const std::string wrong = kept.error().empty() ? torture::compare(kept, both) : kept.error();
    std::printf("%s\n", wrong.empty() ? "Nothing was lost, nothing doubled." : ("WRONG:" + wrong).c_str());
    if (wrong.empty()) std::filesystem::remove_all(folder);
    return wrong.empty() ? 0 : 1;
}
