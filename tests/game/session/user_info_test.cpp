#include "game/session/user_info.h"

#include <doctest/doctest.h>

TEST_CASE("totals and amounts are booked by their keys, and told") {
    UserInfo user;
    std::string told;
    const auto listen = [&](Event<double>& event, char name) {
        event.add([&told, name](double now) { told += name + std::to_string(static_cast<int>(now)); });
    };
    listen(user.evChip, 'c'), listen(user.evVipDay, 'd'), listen(user.evVipState, 'v');
    listen(user.evGrandTicket, 't');

    struct Case {
        const char* key;
        double total, amount; // what the server says, then what is earned
        double after;
        const char* told;
    };
    const Case cases[] = {
        {"chip", 100, -130, -30, "c100c-30"}, {"vipDay", 48, 2, 96, "d48d96"}, // hours, and days
        {"vipLv", 3, 1, 1, "v3v1"},           {"coin", 7, 5, 7, ""},           // never earned by amount
        {"masterTicket", 7, 2, 2, "t2"},                                       // never told as a total
        {"grandScore", 10, -30, 0, ""},       {"uid", 7, 7, 0, ""},
    };
    for (const Case& one : cases) {
        CAPTURE(one.key);
        told.clear();
        user.updateUserInfo(Value::of({{one.key, one.total}}));
        user.testAddCurrency(one.key, one.amount);
        CHECK(user.getCurNumByType(one.key) == one.after);
        CHECK(told == one.told);
    }
    user.updateUserInfo(Value::of({{"vipLv", false}}));
    CHECK(!user.getVipState());
}
