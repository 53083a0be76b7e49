// The check-ins: a board for each month, and a new player's first seven days. Days are the server's.
#include "game/rules/days.h"
#include "server/game/rewards.h"

namespace {

// The ids of a board's rewards, in its order.
Value prizes(const char* board) {
    const Value all = Value::of(), &rows = records::table(std::string("global.idIndex.") + board);
    for (int i = 1; i <= rows.size(); ++i) all.add(rows[i][1]);
    return all;
}

// The month's board, which a new month clears.
Value monthOf(const Player& player) {
    const Value board = player.part("monthSignIn");
    const std::string month = serverDate().substr(0, 7);
    if (board["month"].text() != month) {
        board.set("month", month);
        board.set("times", 0);
    }
    return board;
}

// The last day of a long month has nothing left to claim.
Value monthState(const Player& player) {
    const Value board = monthOf(player), list = prizes("monthCheckIn");
    const bool isDone = board["day"].whole() == serverDay() || board["times"].whole() >= list.size();
    return Value::of({{"isCheckIn", isDone}, {"times", board["times"]}, {"gameList", list}});
}

// The week begins when its board is first asked for: whoever is on the way to the lobby at midnight loses no day.
Value weekState(const Player& player) {
    const Value board = player.part("weekSignIn"), claimed = Value::of();
    if (board["start"].whole() == 0) board.set("start", serverDay());
    const int today = serverDay() - board["start"].whole() + 1; // from 1 on
    for (int day = 1; day <= weekDays; ++day) claimed.add(board["claimed"][day].truth());
    const bool isDone = today > weekDays || claimed[today].truth();
    return Value::of({{"isCheckIn", isDone},
                      {"times", std::min(weekDays, isDone ? today : today - 1)},
                      {"statusArr", claimed},
                      {"gameList", prizes("weekCheckIn")},
                      {"nowTime", serverNow()}});
}

// The reply of a claim also tells the board as it then is: midnight may have passed since the client has asked.
Value claimed(const Player& player, const std::string& prize, Value (*state)(const Player& player)) {
    const Value entries = giveReward(player, prize), data = state(player);
    data.set("reward", entries);
    return withData(withTotals(player, data));
}

Value getMonthCheckInInfo(Request& request) {
    return withData(monthState(*request.player));
}

Value monthCheckInConfirm(Request& request) {
    const Player& player = *request.player;
    const Value state = monthState(player), board = monthOf(player);
    if (state["isCheckIn"].truth()) return failed(errors::takenAlready);
    const int place = board["times"].whole() + 1;
    board.set("times", place);
    board.set("day", serverDay());
    player.info().set("isMonthSignIn", true);
    return claimed(player, state["gameList"][place].text(), monthState);
}

Value getWeekCheckInInfo(Request& request) {
    return withData(weekState(*request.player));
}

Value weekCheckInConfirm(Request& request) {
    const Player& player = *request.player;
    const Value state = weekState(player);
    if (state["isCheckIn"].truth()) return failed(errors::takenAlready);
    const int today = state["times"].whole() + 1;
    player.part("weekSignIn")["claimed"].set(today, true);
    player.info().set("isWeekSignIn", true);
    return claimed(player, state["gameList"][today].text(), weekState);
}

Value freshMonth() {
    return Value::of({{"month", ""}, {"times", 0}, {"day", 0}});
}

Value freshWeek() {
    Value claimed = Value::of();
    for (int day = 1; day <= weekDays; ++day) claimed.add(false);
    return Value::of({{"start", 0}, {"claimed", claimed}});
}

// Their first week is long over.
void growWeek(const Player& player) {
    player.part("weekSignIn").set("start", serverDay() - 100);
}

} // namespace

Feature featureOf_calendar() {
    return {
        .commands =
            {
                {"userProfile.getMonthCheckInInfo", getMonthCheckInInfo, Command::asks},
                {"userProfile.monthCheckInConfirm", monthCheckInConfirm},
                {"userProfile.getWeekCheckInInfo", getWeekCheckInInfo, Command::asks},
                {"userProfile.weekCheckInConfirm", weekCheckInConfirm},
            },
        .parts = {{"monthSignIn", freshMonth}, {"weekSignIn", freshWeek, growWeek}},
    };
}
