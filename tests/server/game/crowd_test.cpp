// An evening with many players, who come and search, change their minds, lose their lines, give up and play on.
//
//     QUORVEL_CROWD=200x180 ./test server/game
//
// lets 200 of them play for 180 minutes.
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "server/game/battles.h"
#include "tests/server/game/bare_phone.h"

#include <doctest/doctest.h>

#include <cmath>
#include <set>

namespace {

struct Guest {
    explicit Guest(double strength) : phone(strength) {}
    BarePhone phone;
    double next = 0;  // when something else is done
    int waited = 0;   // seconds of a search, the line being there
    int patience = 0; // with a match
};

// What the matches have moved from purse to purse, reckoned beside the server's own books.
class Ledger {
  public:
    explicit Ledger(GameServer& server) : server_(server) {}

    void open(const std::string& uid) { purses_[uid] = chips(uid); }
    double chips(const std::string& uid) const { return server_.players.find(uid)->info()["chip"].number(); }
    double expected(const std::string& uid) const { return purses_.at(uid); }

    // A match that begins.
    void begin(const Battle& battle) {
        const Room::Plan& plan = battle.room->plan();
        // The same battle is handed in every second, and by both of its players, so only the first
        // sight of its id may take the fees.
        if (!players_.emplace(plan.id, "").second) return;
        running_.insert(plan.id);
        ++matches;
        const double fee = battle.mode.fee ? battle.mode.fee(battle.stake) : 0;
        // Both fees leave the purses at the start, and settle() reckons from there. An empty seat
        // is the computer's and pays nothing. The last player found is kept as the one through
        // whom follow() looks the battle up again.
        for (int seat = 0; seat < 2; ++seat)
            if (battle.player(seat))
                purses_[plan.seats[seat].uid] -= fee, players_[plan.id] = battle.player(seat)->uid;
    }
    // Those that have ended meanwhile.
    void follow() {
        // The first time a match is seen to be over, its id goes into over_ and it stays among the
        // running ones; the next call finds the id there and settles. A match over at second 10 is
        // thus booked here at second 11, when the server has surely had its frame.
        std::erase_if(running_, [this](const std::string& id) {
            Client nobody;
            const Value args = Value::of({{"serverid", id}});
            const Battle* battle =
                server_.keep<Battles>().find({server_, nobody, server_.players.find(players_[id]), args});
            REQUIRE(battle);
            // What is over is booked a frame later.
            if (!battle->room->isOver() || over_.insert(id).second) return false;
            settle(*battle);
            return true;
        });
    }
    bool isQuiet() const { return running_.empty(); }

    int matches = 0, withComputer = 0;
    double commissions = 0;

  private:
    void settle(const Battle& battle) {
        const int winner = battle.room->winner();
        // The seats are 0 and 1, so the other one is 1 less the winner: 1 - 0 = 1, 1 - 1 = 0.
        // Either pointer may be null, for the computer.
        const Player *won = battle.player(winner), *lost = battle.player(1 - winner);
        withComputer += !won || !lost;
        double prize = 0, loss = 0;
        if (battle.mode.fee) {
            const double fee = battle.mode.fee(battle.stake),
                         commission = battle.mode.commission(battle.stake);
            // The fees were taken in begin(), so both are given back, and nothing is added to the
            // commissions.
            if (!battle.counts) { // one of too many that nobody played
                for (const Player* one : {won, lost})
                    if (one) purses_[one->uid] += fee;
                return;
            }
            // With a fee of 100 and a commission of 10 the winner is paid 190 and ends 90 up,
            // while the loser, whose fee is gone already, is 100 down.
            prize = 2 * fee - commission;
            commissions += commission;
        }
        // A contest's amount is the settlement's, which either player is told.
        const auto told = [&](const Player* player, const char* result) {
            const Value last = player->part("grand")["last"];
            CHECK(last["gameId"].text() == battle.room->plan().id);
            CHECK(last["result"].text() == result);
            return last["settleData"][result]["currency"].number();
        };
        if (std::string_view(battle.mode.name) == "grand") {
            if (won) prize = told(won, "win");
            // The loser is told a negative amount, so the sign is turned to make a loss that can
            // be compared with the prize and taken from the purse below.
            if (lost) loss = -told(lost, "lose");
            if (won && lost) CHECK(prize == loss);
        }
        if (won) purses_[won->uid] += prize;
        if (lost) purses_[lost->uid] -= loss;
    }

    GameServer& server_;
    std::map<std::string, double> purses_;
    std::set<std::string> running_, over_;       // matches, by their ids
    std::map<std::string, std::string> players_; // one of each match that there was
};

class Crowd {
  public:
    Crowd(GameServer& server, int size) : server_(server), ledger(server) {
        for (int i = 1; i <= size; ++i) {
            guests_.push_back(std::make_unique<Guest>(chance(0, 1)));
            if (i == size || i % 100 == 0) app().run(2); // more aren't let in from one house at a time
        }
        // Purses are filled only after the last run above, when each phone has its player on the
        // server; find() is followed here without a look at whether there is one.
        for (const auto& one : guests_) {
            const Value info = server_.players.find(one->phone.uid)->info();
            // The exponent is drawn evenly, not the amount, so poor and rich are both well
            // represented: 10^1.5 gives 31 chips, 10^5 gives 100000. The ledger must be opened
            // after this, or it would start from other sums.
            info.set("chip", std::floor(std::pow(10, chance(1.5, 5))));
            info.set("lv", 50);
            one->phone.thinks = false;
            ledger.open(one->phone.uid);
        }
    }

    // A second of the evening. After the last call nobody begins anything, and few play to the end.
    void live(bool isLate) {
        app().run(1);
        for (const auto& one : guests_) {
            // Looked at each second and before acting, since the server is asked only for a
            // player's last battle: one that was replaced by another in between would never reach
            // the ledger.
            watch(*one);
            if (app().time() >= one->next) act(*one, isLate);
        }
        ledger.follow();
    }
    bool isQuiet() const {
        // Both halves are needed. A finished match still runs in the ledger until it is settled,
        // and a phone that searches may yet begin one the ledger doesn't know.
        return ledger.isQuiet() && std::none_of(guests_.begin(), guests_.end(), [](const auto& one) {
                   return one->phone.isSearching() || one->phone.isPlaying();
               });
    }
    void checkBooks() {
        for (const auto& one : guests_) {
            CAPTURE(one->phone.uid);
            CHECK(ledger.chips(one->phone.uid) == ledger.expected(one->phone.uid));
            if (one->phone.refused == 0) CHECK(one->phone.differences == 0);
            CHECK(server_.players.find(one->phone.uid)->part("stakes").size() == 0);
        }
    }

  private:
    static double chance(double from, double to) { return app().random.randomf(from, to); }
    static bool dice(double part) { return app().random.unit() < part; }

    void watch(Guest& guest) {
        if (guest.phone.isSearching() && server_.isOnline(guest.phone.uid))
            CHECK_MESSAGE(++guest.waited != 30, guest.phone.uid, " is left waiting");
        const Battle* battle = server_.keep<Battles>().last(guest.phone.uid);
        if (battle) ledger.begin(*battle);
    }

    void act(Guest& guest, bool isLate) {
        guest.next = app().time() + chance(1, 40);
        BarePhone& phone = guest.phone;
        // A lost line takes the place of anything else this time. Long breaks are 0.15 * 0.3, or
        // about one turn in 22.
        if (dice(0.15)) return phone.hangUp(dice(0.3) ? chance(20, 200) : chance(0.2, 12));
        if (phone.isSearching()) {
            if (dice(0.3)) phone.ask("play.cancelApply");
            if (dice(0.1)) search(guest); // something else, at once
        } else if (phone.isPlaying()) {
            // Capped anew at each turn, before the deduction. Late in the evening even a patience
            // of 1000 becomes 3, and the guest gives up at the second turn against the computer
            // (0, -3) or at the fourth against a person (2, 1, 0, -1).
            if (isLate) guest.patience = std::min(guest.patience, 3);
            if ((guest.patience -= phone.match["enemy"]["isAI"].truth() ? 3 : 1) < 0)
                phone.ask("play.give_up");
            if (dice(0.02) && !isLate) search(guest); // an invitation that can't wait
        } else if (!isLate) {
            search(guest);
        }
    }

    void search(Guest& guest) {
        guest.waited = 0;
        const auto oneOf = [](int count) { return static_cast<int>(app().random.whole(1, count)); };
        // Twelve guests share two places, 200 would have 33, which the limits of 7 and 6 below cut
        // down. With more places than that, few would ever meet.
        const int size = static_cast<int>(guests_.size()), open = size / 6; // few play in few places
        guest.patience = dice(0.1) ? 1000 : oneOf(6);
        // Half of all searches go here, 0.5 * 0.7 = 35% to a contest, and the remaining 15% to a
        // friend.
        if (dice(0.5)) return guest.phone.play("play.apply", Value::of({{"id", oneOf(std::min(7, open))}}));
        if (dice(0.7))
            return guest.phone.play(
                "play.applyGrand", Value::of({{"id", "1330100" + std::to_string(oneOf(std::min(6, open)))}}));
        Guest& other = *guests_[static_cast<size_t>(oneOf(size)) - 1];
        const auto meet = [](Guest& one, const Guest& two) {
            one.phone.play("play.friendApply", Value::of({{"level", 9}, {"uid", two.phone.uid}}));
        };
        meet(guest, other);
        // The invitation is out already, so leaving here means that nobody answers it: the guest
        // drew himself, the other is busy, or one in ten just doesn't care to.
        if (&other == &guest || other.phone.isPlaying() || other.phone.isSearching() || dice(0.1)) return;
        // The other begins a search without passing through search(), so his seconds have to be
        // reset here. His patience stays what it was.
        other.waited = 0;
        meet(other, guest);
    }

    GameServer& server_;
    std::vector<std::unique_ptr<Guest>> guests_;

  public:
    Ledger ledger;
};

} // namespace

TEST_CASE("a crowd plays for an evening, and the books agree") {
    int people = 12, minutes = 4;
    // What can't be read keeps its default: "200" alone means 200 people for four minutes.
    if (const char* wanted = std::getenv("QUORVEL_CROWD")) std::sscanf(wanted, "%dx%d", &people, &minutes);
    App app;
    // A fixed seed, set before the crowd draws its first number, so that an evening that goes
    // wrong can be played again.
    app.random = Random(1);
    MemoryNetwork net;
    files::setRoots({"build/package", files::roots().data});
    GameServer server({});
    REQUIRE(server.start() == "");
    Crowd crowd(server, people);
    for (int second = 0; second < minutes * 60; ++second) crowd.live(false);
    // Up to an hour for the matches still going, and it ends as soon as all are settled. The books
    // are compared only then, since a running match has its fees taken and no prize paid.
    for (int second = 0; second < 3600 && !crowd.isQuiet(); ++second) crowd.live(true);
    CHECK(crowd.isQuiet());
    crowd.checkBooks();
    MESSAGE(crowd.ledger.matches, " matches, ", crowd.ledger.withComputer, " of them with the computer, ",
            crowd.ledger.commissions, " chips of commission");
}
