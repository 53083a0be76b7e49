// Plays some hundred shots and some matches, and sums up all that a game hears of them and how they are ruled. Both
// players of a match see the same shot only if every compiler and processor comes to the same sum.
//
//   shots FILE    fails when the sum isn't the one in the file
//   shots         prints it
#include "pool/rules.h"

#include <cinttypes>
#include <cstdio>

using namespace pool;

namespace {

class Sum {
  public:
    void add(int value) {
        for (int shift = 0; shift < 32; shift += 8) {
            sum ^= static_cast<uint32_t>(value) >> shift & 0xff;
            sum *= 0x100000001b3u;
        }
    }
    uint64_t sum = 0xcbf29ce484222325u;
};

// A generator of our own: the library's distributions differ from one to the other.
class Chance {
  public:
    int upTo(int most) {
        state = state * 6364136223846793005u + 1442695040888963407u;
        return static_cast<int>((state >> 33) % static_cast<uint32_t>(2 * most + 1)) - most;
    }

  private:
    uint64_t state = 7;
};

// Every third ball touches the last one.
void scatter(Physics& table, Chance& chance, int balls) {
    table.updateMapFlag(0xffff);
    for (int i = 0; i < balls; ++i) {
        const Position last = table.getPosition(i - 1);
        bool placed = i % 3 == 2 && table.freeBall(last.x, last.y + 2 * 1770, i);
        while (!placed) {
            const int x = chance.upTo(57000);
            placed = table.freeBall(x, chance.upTo(27000), i);
        }
    }
}

void rack(Physics& table) {
    std::array<int, 2 * BALLS> spots{-29491, 0};
    int ball = 1;
    for (int row = 0; row < 5; ++row)
        for (int i = 0; i <= row; ++i, ++ball) {
            spots[ball * 2] = 29491 + row * 3080;
            spots[ball * 2 + 1] = (2 * i - row) * 1776;
        }
    table.init(spots);
}

void play(Physics& table, Chance& chance, Sum& sum, int force) {
    // One call a line: compilers differ in which argument they work out first.
    const int ax = chance.upTo(ONE);
    const int ay = chance.upTo(ONE);
    const int sx = chance.upTo(ONE / 2);
    const int sy = chance.upTo(ONE / 2);
    const Sight sight = table.sight(ax, ay);
    for (const int value : {sight.cx, sight.cy, sight.cvx, sight.cvy, sight.id, sight.tvx, sight.tvy})
        sum.add(value);
    table.hit(force, ax, ay, sx, sy);
    Contacts contacts;
    for (int step = 0; table.update(contacts); ++step) {
        for (const Contact& c : contacts)
            for (const int value : {static_cast<int>(c.kind), c.a, c.b, c.speed, step}) sum.add(value);
    }
    for (int i = 0; i < BALLS; ++i) {
        const Position p = table.getPosition(i);
        const Quaternion q = table.getRotate(i);
        for (const int value : {p.x, p.y, q.w, q.x, q.y, q.z}) sum.add(value);
    }
    sum.add(static_cast<int>(table.getMapFlag()));
}

void add(Sum& sum, const Ruling& ruling) {
    const Match& next = ruling.next;
    for (const int value :
         {static_cast<int>(ruling.reason), static_cast<int>(ruling.spotted), next.player, next.winner,
          next.fouls[0], next.fouls[1], static_cast<int>(next.off), static_cast<int>(next.hand),
          static_cast<int>(next.groups[0]), static_cast<int>(next.groups[1]),
          static_cast<int>(next.untouched), static_cast<int>(next.opening)})
        sum.add(value);
}

// Both aim at the middle of whatever they may meet first.
void playMatch(Chance& chance, Sum& sum) {
    Physics table;
    table.init(pool::rack([&] { return static_cast<uint64_t>(chance.upTo(ONE) + ONE); }));
    Match match;
    for (int shot = 0; shot < 60 && match.winner < 0; ++shot) {
        for (bool isPlaced = match.hand == Hand::none; !isPlaced;) {
            const int x = chance.upTo(57000);
            const int y = chance.upTo(27000);
            isPlaced = isAllowed(match.hand, {x, y}) && table.freeBall(x, y, 0);
        }
        int aim = chance.upTo(7) + 8;
        while (!(target(match) & 1u << aim)) aim = aim % 15 + 1;
        const Position from = table.getPosition(0), to = table.getPosition(aim);
        table.hit(40000 + chance.upTo(12000), to.x - from.x, to.y - from.y, 0, 0);
        Contacts contacts;
        table.run(contacts);
        const Ruling ruling = shot % 9 == 8 ? judgeTimeOut(match) : judge(match, contacts, {.maxFouls = 5});
        putBack(table, ruling.spotted);
        add(sum, ruling);
        match = ruling.next;
    }
}

uint64_t playAll() {
    Sum sum;
    Chance chance;
    Physics table;
    for (int shot = 0; shot < 120; ++shot) {
        if (shot % 10 == 0) {
            rack(table);
            table.hit(52429, ONE, chance.upTo(900), 0, 0);
            Contacts contacts;
            table.run(contacts);
            table.updateMapFlag(table.getMapFlag() & ~1u);
        } else if (shot % 3 == 0 || !table.isOnTable(0)) {
            scatter(table, chance, 2 + shot % 15);
        }
        play(table, chance, sum, 27000 + chance.upTo(25000));
    }
    for (int match = 0; match < 6; ++match) playMatch(chance, sum);
    return sum.sum;
}

} // namespace

int main(int count, char** words) {
    const uint64_t sum = playAll();
    if (count < 2) return std::printf("%016" PRIx64 "\n", sum), 0;
    uint64_t wanted = 0;
    std::FILE* file = std::fopen(words[1], "r");
    const bool read = file && std::fscanf(file, "%" SCNx64, &wanted) == 1;
    if (file) std::fclose(file);
    if (read && wanted == sum) return 0;
    std::printf("The shots sum up to %016" PRIx64 ", not to %016" PRIx64 ".\n"
                "If the physics was meant to change: tools/build dev renew_golden\n",
                sum, wanted);
    return 1;
}
