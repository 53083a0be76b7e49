// quorvel-crowd PEOPLE MINUTES: so many players, two by two, play match after match on the server of this machine.
// `ps -o rss,time -p PID` says what they cost it.
#include "framework/log/log_manager.h"
#include "tests/server/game/bare_phone.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

// Keeps a crowd of simulated players busy in real time until the given minutes are over. Each pass
// moves the app on by the time that went by, adds at most one phone, has idle pairs ask for a
// match, and about once a minute prints the totals. Wrong arguments end it with 2.
int main(int count, char** words) {
    const size_t people = count == 3 ? static_cast<size_t>(std::atoi(words[1])) : 0;
    if (people == 0) {
        std::fputs("quorvel-crowd PEOPLE MINUTES\n", stderr);
        return 2;
    }
    App life;
    LogManager log(Level::ERROR);
    std::vector<std::unique_ptr<BarePhone>> phones;
    using Clock = std::chrono::steady_clock;
    double told = 0;
    int matches = 0;
    for (Clock::time_point before = Clock::now(); life.time() < 60 * std::atof(words[2]);) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        const Clock::time_point now = Clock::now();
        // The sleep may last longer than asked, so the measured time is passed on, not a fixed
        // 0.01.
        life.frame(std::chrono::duration<double>(now - before).count());
        before = now;
        // The server lets in so many from one house at a time.
        const bool isDue = phones.empty() || !phones.back()->uid.empty();
        if (phones.size() < people && isDue) {
            phones.push_back(std::make_unique<BarePhone>());
            phones.back()->thinks = false;
        }
        size_t playing = 0, strokes = 0;
        // Partners stay the same: 0 with 1, 2 with 3. An odd last phone waits.
        for (size_t i = 0; i + 1 < phones.size(); i += 2) {
            BarePhone &one = *phones[i], &other = *phones[i + 1];
            playing += 2 * (one.isPlaying() && other.isPlaying());
            strokes += static_cast<size_t>(one.strokes + other.strokes);
            const auto isIdle = [](const BarePhone& phone) {
                return !phone.uid.empty() && !phone.isPlaying() && !phone.isSearching();
            };
            if (!isIdle(one) || !isIdle(other)) continue;
            ++matches;
            // Each names the other's uid, so both must have one first.
            one.play("play.friendApply", Value::of({{"level", 9}, {"uid", other.uid}}));
            other.play("play.friendApply", Value::of({{"level", 9}, {"uid", one.uid}}));
        }
        // As told begins at 0, the first line comes at once.
        if (life.time() < told) continue;
        told = life.time() + 60;
        std::printf("%.0f min: %zu players, %zu at tables, %zu strokes, %d matches\n", life.time() / 60,
                    phones.size(), playing, strokes, matches);
        std::fflush(stdout);
    }
}
