// Two players book over a bad line while their server and they themselves are killed at any moment. Says at the end
// whether anything was lost or doubled. `quorvel-torture orders 10000` lets eight buy that often for money.
#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "game/rules/records.h"
#include "server/game/orders.h"
#include "server/game/package.h"
#include "tools/torture/booker.h"
#include "tools/torture/buyer.h"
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

// Both kinds of server use these. The file lies under the data root that main has set, so a
// restarted server finds what the killed one had saved, and the parent can open it at the end.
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
    // `enough` is asked before each frame, so callers also put their work of each frame into it. A
    // frame is given the time that really went by, so a slow one is followed by a longer step.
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
    // Done again after each start; players that are there already are passed over, so their chips
    // stay as they were.
    torture::prepare(server);
    live(life, [] { return false; });
    return 0;
}

// The book is a file with a line for each thing known, written at once: "3 0" is gift 3, asked for.
int play(int who, int port, int first, const char* book) {
    App life;
    LogManager log(Level::ERROR);
    // Seeded by process, so that a restarted player doesn't simply repeat the waits of the one
    // before.
    life.random = Random(static_cast<uint64_t>(getpid()));
    const int file = open(book, O_WRONLY | O_APPEND | O_CREAT, 0600);
    torture::Booker player(who, "127.0.0.1:" + std::to_string(port), first, [&](int number, int state) {
        const std::string line = std::to_string(number) + " " + std::to_string(state) + "\n";
        // Goes to the system without a buffer of the program's own, so a line once written
        // outlives a SIGKILL right after it.
        if (write(file, line.data(), line.size()) < 0) std::abort();
    });
    live(life, [&] { return life.time() - player.heardAt > 40; });
    return 3; // stuck
}

torture::Book read(const std::string& path) {
    torture::Book book;
    std::ifstream file(path);
    // A later line for the same number replaces the earlier: "3 0" and then "3 1" make gift 3
    // done. Where there is no file yet, the book is empty.
    for (int number, state; file >> number >> state;)
        book.gifts[number] = static_cast<torture::Book::State>(state);
    return book;
}

// This program again, in another role.
struct Process {
    // The words come by value because execv wants pointers to changeable characters, with a null
    // at the end. They point into these strings, which live until the exec.
    void start(std::vector<std::string> words) {
        std::vector<char*> all;
        for (std::string& word : words) all.push_back(word.data());
        all.push_back(nullptr);
        if (id = fork(); id != 0) return;
        // execv comes back just when it has failed. _exit then ends the child without flushing the
        // buffers it has copied from the parent.
        execv(all[0], all.data());
        _exit(127);
    }
    // True when it had ended by itself.
    bool end() {
        // waitpid gives 0 while the child runs. Anything else counts as over, also the -1 for a
        // child already fetched, so a second end kills nothing. After a kill it waits, so that a
        // successor starts when the old process is really gone.
        const bool over = waitpid(id, nullptr, WNOHANG) != 0;
        if (!over) kill(id, SIGKILL), waitpid(id, nullptr, 0);
        return over;
    }
    bool isOver() const {
        // WNOWAIT looks without fetching the child, which is left for end to do. si_pid stays at
        // the 0 set here as long as the child runs.
        siginfo_t info{};
        return waitid(P_PID, static_cast<id_t>(id), &info, WEXITED | WNOHANG | WNOWAIT) == 0 &&
               info.si_pid != 0;
    }
    pid_t id = 0;
};

// The line over which that server is reached, and the server, killed again and again.
class Trouble {
  public:
    // Members are made in the order of their declaration, so the port must be declared before the
    // proxy that is given it. The server starts last, in the body.
    Trouble(std::string program, std::string role, std::string folder)
        : program_(std::move(program)), role_(std::move(role)), folder_(std::move(folder)), port_(freePort()),
          proxy_(port_) {
        start();
    }
    ~Trouble() { server_.end(); }

    void step(App& life) {
        proxy_.step();
        // A server that ended by itself is counted apart from those killed below, and is started
        // again even in quiet times.
        if (server_.isOver()) server_.end(), start(), ++deaths;
        if (isQuiet || life.time() <= next_) return;
        server_.end();
        start();
        ++kills;
        next_ = life.time() + 0.5 + life.random.unit() * 8;
    }
    // Players get the proxy's port, which stays the same however often the server behind it is
    // replaced.
    std::string gate() const { return std::to_string(proxy_.port()); }
    const Proxy& line() const { return proxy_; }

    int kills = 0;
    int deaths = 0;       // by itself: it must not
    bool isQuiet = false; // the server is left alone

  private:
    static int freePort() {
        // Port 0 lets the system choose. The number is kept for all later starts, as the proxy is
        // told it once.
        std::string error;
        return network().listen("127.0.0.1", 0, error)->port(); // free again at once
    }
    void start() { server_.start({program_, role_, folder_, std::to_string(port_)}); }

    const std::string program_, role_, folder_;
    const int port_;
    Proxy proxy_;
    Process server_;
    double next_ = 3;
};

// The store's book: a line for each order, "ann 1000001-17 1", written before the phone hears that it was paid. It
// tells the server of all payments, again after each of its starts.
const std::string storeBook = "data://store", deliveryBook = "data://deliveries";

void note(const std::string& uri, const std::string& line) {
    // Append mode puts each line at the end as it is at that moment, since several phones write
    // into the same file.
    const int file = open(files::path(uri).c_str(), O_WRONLY | O_APPEND | O_CREAT, 0600);
    if (::write(file, line.data(), line.size()) < 0) std::abort();
    close(file);
}

int sell(int port) {
    App life;
    LogManager log(Level::ERROR);
    ServerSettings settings = settingsOf(port);
    settings.playMoney = true;
    GameServer server(settings);
    if (!server.start().empty()) return 1;
    for (const char* name : torture::buyers) torture::addBuyer(server, name);
    std::ifstream book;
    // Payments that the server has yet to take. The list lives in memory alone; a new start fills
    // it again from the book's beginning.
    std::vector<std::pair<std::string, std::string>> untold;
    live(life, [&] {
        if (!book.is_open()) book.open(files::path(storeBook));
        std::string name, id;
        for (int isPaid = 0; book >> name >> id >> isPaid;)
            if (isPaid) untold.emplace_back(server.players.named("account", name)->uid, id);
        book.clear(), book.seekg(0, std::ios::cur); // phones' library stays at an end that it has seen
        // The exchange empties the list first, so that orders put back for the next frame don't
        // change the one being walked through. An order is put back when orderPaid says no and the
        // player's orders still have it; without the second test, one that is gone would be tried
        // for ever.
        for (const auto& [uid, order] : std::exchange(untold, {}))
            if (!orderPaid(server, uid, order) && server.players.find(uid)->part("orders")[order].isTable())
                untold.emplace_back(uid, order); // it couldn't be saved
        return false;
    });
    return 0;
}

int buy(const std::string& name, int port, bool isResting) {
    App life;
    LogManager log(Level::ERROR);
    life.random = Random(static_cast<uint64_t>(getpid()));
    // About one order in ten isn't paid, and that is noted too, so a delivery for it shows up as
    // wrong. A phone killed right after the note finds the paid order at its next login.
    const auto pay = [&](const std::string& id) {
        const bool isPaid = life.random.unit() > 0.1;
        note(storeBook, name + " " + id + (isPaid ? " 1\n" : " 0\n"));
        return isPaid;
    };
    torture::Buyer phone(name, "127.0.0.1:" + std::to_string(port), pay,
                         [&](const std::string& id) { note(deliveryBook, name + " " + id + "\n"); });
    // A resting phone still logs in and fetches what is paid, again and again, so it keeps hearing
    // answers and doesn't pass for stuck.
    phone.resting = isResting;
    live(life, [&] { return life.time() - phone.heardAt > 40; });
    return 3; // stuck
}

std::map<std::string, torture::Orders> readOrders() {
    std::map<std::string, torture::Orders> all;
    std::ifstream store(files::path(storeBook)), deliveries(files::path(deliveryBook));
    std::string name, id;
    // One paid line is enough to make an order paid. Deliveries are counted line by line: two
    // lines for the same order give 2, which compare calls doubled.
    for (int isPaid = 0; store >> name >> id >> isPaid;) all[name].paid[id] |= isPaid != 0;
    while (deliveries >> name >> id) ++all[name].deliveries[id];
    return all;
}

size_t countOf(const std::map<std::string, torture::Orders>& all) {
    size_t count = 0;
    for (const auto& [name, orders] : all) count += orders.paid.size();
    return count;
}

// What is wrong with a run, whatever was lost: nothing counts that hasn't been tried.
std::string failures(int deaths, size_t tried) {
    std::string wrong;
    if (deaths > 0) wrong += " the server has ended by itself, " + std::to_string(deaths) + " times;";
    if (tried == 0) wrong += " nothing was tried;";
    return wrong;
}

int verdict(const std::string& wrong, const char* well) {
    // The joined text lives until the whole printf statement is over, so the pointer into it holds
    // that long.
    std::printf("%s\n", wrong.empty() ? well : ("WRONG:" + wrong).c_str());
    return wrong.empty() ? 0 : 1;
}

int sellMany(const std::string& program, const std::string& folder, size_t most) {
    App life;
    LogManager log(Level::ERROR);
    std::map<std::string, torture::Orders> orders;
    int phoneKills = 0, stuck = 0, kills = 0, deaths = 0, cuts = 0;
    {
        // The block ends the phones and the server before the books and the database are read: a
        // process still running could change them.
        Trouble trouble(program, "sell", folder);
        std::map<std::string, Process> phones;
        const auto startPhone = [&](const std::string& name) {
            // Looks at isQuiet at the moment of the start, so the quiet must be set before the
            // last round of starts, or the phones would go on ordering.
            phones[name].start({program, "buy", folder, name, trouble.gate(), trouble.isQuiet ? "1" : "0"});
        };
        for (const char* name : torture::buyers) startPhone(name);
        double nextKill = 5, nextLook = 10, endsAt = 0;
        live(life, [&] {
            trouble.step(life);
            for (auto& [name, phone] : phones)
                if (phone.isOver()) phone.end(), startPhone(name), ++stuck;
            if (endsAt > 0) return life.time() > endsAt;
            if (life.time() > nextKill) {
                const char* name = torture::buyers[life.random.whole(0, std::size(torture::buyers) - 1)];
                phones[name].end();
                startPhone(name);
                ++phoneKills;
                nextKill = life.time() + 0.5 + life.random.unit() * 4;
            }
            if (life.time() > nextLook) {
                // The books are read whole for each look, hence the 5 seconds between. With `most`
                // at 1000, a look that finds 990 goes on, and the next may find 1040.
                nextLook = life.time() + 5;
                if (countOf(readOrders()) < most) return false;
                // Everybody comes in once more, and fetches what is left.
                trouble.isQuiet = true;
                for (auto& [name, phone] : phones) phone.end(), startPhone(name);
                endsAt = life.time() + 30;
            }
            return false;
        });
        for (auto& [name, phone] : phones) phone.end();
        kills = trouble.kills, deaths = trouble.deaths, cuts = trouble.line().cuts;
    }
    orders = readOrders();
    Players kept("data://players.db");
    std::string wrong = failures(deaths, countOf(orders)) + kept.error();
    int paid = 0;
    for (const auto& [name, book] : orders) {
        // Names without a line in the books aren't compared. Three paid orders must have made (3 +
        // 1) * 60 = 240 gems, as the first counts twice.
        if (kept.error().empty()) wrong += torture::compare(kept, name, book);
        for (const auto& [id, isPaid] : book.paid) paid += isPaid;
    }
    std::printf(
        "%zu orders, %d of them paid; %d kills of the server, %d of phones; %d lines cut; %d phones stuck\n",
        countOf(orders), paid, kills, phoneKills, cuts, stuck);
    return verdict(wrong, "Each paid one came once, and no other.");
}

int bookMany(const std::string& program, const std::string& folder, double seconds) {
    int playerKills = 0, stuck = 0, serverKills = 0, deaths = 0, lines = 0, cuts = 0, repeats = 0;
    const std::string books[2] = {folder + "/ann", folder + "/ben"};
    App life;
    LogManager log(Level::ERROR);
    Process players[2];
    {
        Trouble trouble(program, "serve", folder);
        const auto startPlayer = [&](int who) {
            // Goes on after the highest number in the book, even when that one was just asked for:
            // after 41 comes 42. A number used twice would look like a doubled gift.
            const torture::Book book = read(books[who]);
            const int next = book.gifts.empty() ? 1 : book.gifts.rbegin()->first + 1;
            players[who].start(
                {program, "play", std::to_string(who), trouble.gate(), std::to_string(next), books[who]});
        };
        for (const int who : {0, 1}) startPlayer(who);
        double nextPlayer = 5;
        live(life, [&] {
            trouble.step(life);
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
        serverKills = trouble.kills, deaths = trouble.deaths;
        lines = trouble.line().lines, cuts = trouble.line().cuts, repeats = trouble.line().repeats;
    }

    Players kept("data://players.db");
    const torture::Book both[2] = {read(books[0]), read(books[1])};
    int done = 0, open = 0;
    for (const torture::Book& book : both)
        for (const auto& [number, state] : book.gifts) ++(state == torture::Book::done ? done : open);
    std::printf("%d bookings done, %d of unknown end; %d kills of the server, %d of players; %d lines, %d "
                "cut, %d pieces "
                "repeated; %d players stuck\n",
                done, open, serverKills, playerKills, lines, cuts, repeats, stuck);
    std::string wrong = failures(deaths, static_cast<size_t>(done)) + kept.error();
    // compare uses both players without asking whether they exist, so it needs a database that
    // could be read and has seen gifts. If ann gave 5 and ben 3, ann must have 1000000 - 5 + 3 =
    // 999998 chips.
    if (done > 0 && kept.error().empty()) wrong += torture::compare(kept, both);
    return verdict(wrong, "Nothing was lost, nothing doubled.");
}

} // namespace

int main(int count, char** words) {
    const std::string package = packageAround(words[0]);
    if (count == 4 && words[1] == std::string("serve")) {
        files::setRoots({package, words[2]});
        return serve(std::atoi(words[3]));
    }
    // Sets no roots, as its book comes as a path of its own.
    if (count == 6 && words[1] == std::string("play"))
        return play(std::atoi(words[2]), std::atoi(words[3]), std::atoi(words[4]), words[5]);

    if (count == 4 && words[1] == std::string("sell")) {
        files::setRoots({package, words[2]});
        return sell(std::atoi(words[3]));
    }
    if (count == 6 && words[1] == std::string("buy")) {
        files::setRoots({"", words[2]});
        return buy(words[3], std::atoi(words[4]), words[5] == std::string("1"));
    }

    const bool isShop = count > 1 && words[1] == std::string("orders");
    const double seconds = count > 1 ? std::atof(words[1]) : 120;
    const std::string folder =
        std::filesystem::temp_directory_path() / ("torture-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    files::setRoots({package, folder});
    if (records::idsOf("club").empty()) {
        std::fprintf(stderr, "There are no records: build the package first.\n");
        return 1;
    }

    const int result =
        isShop ? sellMany(words[0], folder, count > 2 ? std::strtoul(words[2], nullptr, 10) : 1000)
               : bookMany(words[0], folder, seconds);
    // After a failure the books and the database stay, so that they can be looked into.
    if (result == 0) std::filesystem::remove_all(folder);
    return result;
}
