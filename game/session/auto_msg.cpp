/*
 * Holds four counts and turns them into badges and events. A push replaces all of them, while
 * decreaseAmt() and refreshMailNums() work on the one they mean; Counter::tell() then passes on
 * whether something is left.
 */
#include "game/session/auto_msg.h"

#include "game/session/badges.h"

#include <algorithm>

constexpr int mostCounted = 1000000; // whatever the server says

// The order matters: the push fills the counters by index, and refreshMailNums() takes the first
// one for the mails. "Task" has no badge of its own; a watcher of "tasks" sees either of the two
// before it.
Logic_autoMsg::Logic_autoMsg()
    : counters_{{"Mail", "mail", evMail},
                {"MTask", "tasks.main", evMTask},
                {"DTask", "tasks.daily", evDTask},
                {"Task", nullptr, evTask}} {
    onPush("push.push", [this](const Value& message) {
        const Value& head = message["head"];
        const auto count = [&head](const char* key) { return std::clamp(head[key].whole(), 0, mostCounted); };
        // Both are clamped already, so their sum can't overflow.
        const int main = count("finishMainTaskNum"), daily = count("finishDailyTaskNum");
        const int amounts[] = {count("isReadMailNum"), main, daily, main + daily};
        for (size_t i = 0; i < std::size(amounts); ++i) counters_[i].amount = amounts[i];
        updateStateByHand();
    });
}

// One that was counted down too far stays silent until the server tells again.
void Logic_autoMsg::Counter::tell() const {
    if (amount < 0) return;
    if (badge) badges().set(badge, amount > 0);
    event(amount > 0);
}

// Only the named count falls; an unknown name changes nothing. From 1, taking 1 puts the point
// out, taking 2 leaves -1 and tells nothing.
void Logic_autoMsg::decreaseAmt(std::string_view name, int amount) {
    for (Counter& one : counters_)
        if (one.name == name) {
            one.amount -= amount;
            one.tell();
        }
}

void Logic_autoMsg::refreshMailNums(int count) {
    counters_[0].amount = count;
    counters_[0].tell();
}

void Logic_autoMsg::updateStateByHand() {
    for (const Counter& one : counters_) one.tell();
}
