// Any calls with any numbers: what a table accepts, it can play.
#include "pool/physics.h"

#include <cstdlib>
#include <cstring>

using namespace pool;

namespace {

// Turns the fuzzer's bytes into calls on one table, and aborts when a table that took a hit can't
// play it out. Each round reads a number that picks the call and two more for its arguments; calls
// that the table refuses are simply passed over. The reader never runs dry: past the end it gives
// zeros.
class Bytes {
  public:
    Bytes(const uint8_t* data, size_t size) : next(data), left(size) {}
    bool empty() const { return left == 0; }
    int number() {
        int value = 0;
        // The last number may have fewer than four bytes; the rest of it stays zero.
        const size_t taken = left < sizeof value ? left : sizeof value;
        std::memcpy(&value, next, taken);
        next += taken;
        left -= taken;
        return value;
    }
    // Mostly of a size that makes sense.
    int place() {
        const int value = number();
        // Odd values pass whole, even ones are cut to less than ONE either way.
        return value & 1 ? value : value % ONE;
    }

  private:
    const uint8_t* next;
    size_t left;
};

void playOn(Physics& table, Contacts& contacts) {
    // Balls that still run after a minute of table time count as never stopping.
    for (int step = 0; table.update(contacts); ++step)
        if (step > 60 * STEPS_PER_SECOND) std::abort();
    for (int i = 0; i < BALLS; ++i) {
        const Position p = table.getPosition(i);
        if (table.isOnTable(i) && !table.isFree(p.x, p.y, i)) std::abort();
    }
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    Bytes bytes(data, size < 400 ? size : 400);
    Physics table;
    Contacts contacts;
    for (int hits = 0; !bytes.empty() && hits < 4;) {
        const int call = bytes.number();
        const int a = bytes.place(), b = bytes.place();
        // The two lowest bits pick the call. A negative number with a remainder falls through to
        // hit, with a negative force.
        if (call % 4 == 0) {
            std::vector<int> spots{a, b};
            // Up to 31 more numbers, so odd and overlong lists are tried too.
            for (int count = call >> 8 & 31; count > 0; --count) spots.push_back(bytes.place());
            call & 4 ? table.impose(spots, static_cast<unsigned>(a))
                     : table.init(spots, static_cast<unsigned>(b));
        } else if (call % 4 == 1) {
            table.freeBall(a, b, call >> 8 & 31);
        } else if (call % 4 == 2) {
            table.updateMapFlag(static_cast<unsigned>(a));
            table.sight(a, b);
        } else if (table.hit(call >> 8, a, b, a ^ b, b >> 1)) {
            ++hits;
            if (call & 4)
                table.run(contacts, a & 63); // the next call comes while balls run
            else
                playOn(table, contacts);
        }
    }
    // The last hit may have been left with balls still running.
    playOn(table, contacts);
    return 0;
}
