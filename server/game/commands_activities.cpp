// Events: what a player does is counted for their steps, and each step that is reached pays once. A span of an event
// is the week or the day that it counts for; what nobody has collected in it comes by mail.
#include "engine/core/app.h"
#include "game/rules/record.h"
#include "server/game/activities.h"
#include "server/game/battles.h"
#include "server/game/mails.h"
#include "server/game/rewards.h"

#include <algorithm>
#include <chrono>

namespace {

// For most events `needed` is a count of deeds; for a swap it is how many props the step costs,
// and `price` names the reward record that tells which prop.
struct ActivityStep {
    int needed = 1;
    Value rewards; // rows of `rewardId` and `num`
    std::string price;

    void read(const Fields& field) {
        field("targetConditions", needed);
        field("reward", rewards);
        field.maybe("exchange.1.rewardId", price);
    }
};

struct ActivityRecord : LetterRecord {
    static constexpr const char* family = "activity";

    std::string type; // of what is counted
    std::vector<ActivityStep> steps;
    int rank = 0;
    bool isForever = false;
    std::string repeat;         // "day"; else it counts for a week
    // With hours the event counts by the day, whatever `repeat` says; see spanOf.
    std::vector<int> hours;     // of the day, from and to
    std::vector<int> days;      // of the week, from 1 for Monday, the first and the last one
    Value showType, showPlaces; // how the board shows the hours

    void read(const Fields& field) {
        field.maybe("eventData.type", type);
        field.maybe("eventData.contents", steps);
        LetterRecord::read(field); // with what was left
        field.maybe("timeData.rank", rank);
        field.maybe("timeData.isForever", isForever);
        field.maybe("timeData.repeat", repeat);
        field.maybe("timeData.limitTime", hours);
        field.maybe("timeData.days", days);
        field.maybe("timeData.type", showType);
        field.maybe("timeData.position", showPlaces);
    }

    // A swap is paid with props. Its steps aren't marked as taken, and nothing of it is sent by
    // mail.
    bool isSwap() const { return type == "swap"; }
};

// Those of the board, in its order.
const std::vector<std::string>& all() {
    // Built at the first call and kept while the program runs. The commands also check ids from
    // phones against it before they open a record.
    static const std::vector<std::string> ids = [] {
        std::vector<std::string> known;
        for (const Value& row : records::table("global.idIndex.activity").table()->list())
            known.push_back(row[1].text());
        return known;
    }();
    return ids;
}

int spanOf(const ActivityRecord& activity) {
    // The number is only compared with the saved one: any difference means that a new span has
    // begun.
    return activity.repeat == "day" || !activity.hours.empty() ? serverDay() : serverWeek();
}

bool isOpen(const ActivityRecord& activity) {
    // The first hour belongs to the window and the last doesn't: with 12 and 14 it is open at 13.9
    // and closed at 14. Without two hours it is always open.
    return activity.hours.size() != 2 ||
           (serverHour() >= activity.hours[0] && serverHour() < activity.hours[1]);
}

// "2026-12-25", for a day of this week.
std::string dateOf(int day) {
    // The day number less the weekday is the Sunday before this week. On day 4, a Monday, that is
    // day 3, so 1 gives day 4 and 7 gives day 10, the Sunday that ends the week.
    const std::chrono::days sunday(serverDay() - serverWeekday());
    const std::chrono::year_month_day date{std::chrono::sys_days(sunday + std::chrono::days(day))};
    char text[16];
    std::snprintf(text, sizeof text, "%04d-%02u-%02u", static_cast<int>(date.year()),
                  static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()));
    return text;
}

// What was reached and not collected comes with a letter. False when there was nothing.
bool sendLeft(GameServer& server, const Player& player, const ActivityRecord& activity, const Value& state) {
    Letter letter = activity.letter;
    for (size_t i = 0; i < activity.steps.size(); ++i) {
        const ActivityStep& step = activity.steps[i];
        const int place = static_cast<int>(i) + 1;
        if (activity.isSwap() || state["count"].whole() < step.needed || state["taken"][place].truth())
            continue;
        // Marked before the reward is drawn, so a second call in the same span finds the step
        // taken and sends nothing more.
        state["taken"].set(place, true);
        for (const Value& row : step.rewards.table()->list())
            for (Given one : drawReward(row["rewardId"].text(), app().random)) {
                // What is drawn is multiplied by the row's `num`, or by 1 where the row has none:
                // a draw of 50 with `num` 3 becomes 150.
                one.num *= row["num"].whole(1);
                letter.rewards.push_back(one);
            }
    }
    if (letter.rewards.empty()) return false;
    sendMail(server, player, letter);
    return true;
}

// Begins anew with each span, sends what was left, and counts who is there while its window is open. Gives what the
// player has of it: `count`, and `taken` by step.
Value bringUpToDate(GameServer& server, const Player& player, const std::string& id,
                    const ActivityRecord& activity) {
    const Value states = player.part("activities");
    const int span = spanOf(activity);
    const bool isOver = states[id]["span"].whole() != span;
    // A player without a state for this event has nothing to be sent. Leftovers go out when the
    // span has changed, or already when the window is closed. This must come before the reset,
    // which wipes the count they are judged by.
    if (states[id].isTable() && (isOver || !isOpen(activity)) &&
        sendLeft(server, player, activity, states[id]))
        states[id].set("isSent", true);
    // The new table has no `isSent`, so the mark of a letter lasts no longer than its span.
    if (isOver) states.set(id, Value::of({{"span", span}, {"count", 0}, {"taken", Value::of()}}));
    if (activity.type == "visit" && isOpen(activity)) states[id].set("count", 1);
    return states[id];
}

// Adds up all stacks of that kind; a prop without `num` counts as one.
int owned(const Player& player, const std::string& indexType) {
    int count = 0;
    for (const Value& prop : player.part("props").table()->list())
        if (prop["indexType"].text() == indexType) count += prop["num"].whole(1);
    return count;
}

// The kind of prop that a step is paid with.
std::string priceOf(const ActivityStep& step) {
    // Follows the first drop of the price record and then that drop's first item. Further drops or
    // items are ignored, so a price should name a single prop.
    const auto& drops = record<RewardRecord>(step.price).drops;
    const Drop& drop = record<Drop>(drops.empty() ? "" : drops.front().first);
    return drop.items.empty() ? "" : records::byID(drop.items.front().first)["basicData"]["indexType"].text();
}

// A cue can't be swapped for twice.
bool hasCueOf(const Player& player, const ActivityStep& step) {
    // Compares with every cue that the reward could bring, not with what a draw would give. Owning
    // one of several is enough to close the step.
    for (const Value& row : step.rewards.table()->list())
        for (const auto& [drop, count] : record<RewardRecord>(row["rewardId"].text()).drops)
            for (const auto& [item, weight] : record<Drop>(drop).items)
                for (const Value& cue : player.part("cues").table()->list())
                    if (cue["id"].text() == item) return true;
    return false;
}

// These numbers go to the phone as `status`, so they can't be changed here alone.
enum StepStatus { ahead = -1, reached = 0, collected = 1 };

// `place` counts from 1, like the keys of `taken`, while the steps count from 0. For a swap the
// cue is looked at before the price, so who has it sees the step as collected even with props to
// spare.
int statusOf(const Player& player, const ActivityRecord& activity, const Value& state, int place) {
    const ActivityStep& step = activity.steps[static_cast<size_t>(place) - 1];
    if (activity.isSwap() && hasCueOf(player, step)) return collected;
    if (activity.isSwap()) return owned(player, priceOf(step)) >= step.needed ? reached : ahead;
    // Once a letter has gone out, steps that were taken show as not reached until the next span
    // begins.
    if (state["taken"][place].truth()) return state["isSent"].truth() ? ahead : collected;
    // With 3 needed and a count of 3 the step is reached only while the window is open; after that
    // its reward comes by mail.
    return state["count"].whole() >= step.needed && isOpen(activity) ? reached : ahead;
}

// Looking at the events also moves them on: a span may turn here and a letter may be sent. Events
// without steps, or not on today, are left out of the reply.
Value completeStatus(Request& request) {
    const Value told = Value::of();
    for (const std::string& id : all()) {
        const ActivityRecord& activity = record<ActivityRecord>(id);
        if (activity.steps.empty() || !activities::isOn(id)) continue;
        const Value state = bringUpToDate(request.server, *request.player, id, activity), steps = Value::of();
        for (int place = 1; place <= static_cast<int>(activity.steps.size()); ++place)
            steps.add(Value::of({{"status", statusOf(*request.player, activity, state, place)},
                                 {"schedule", state["count"]}}));
        told.set(id, Value::of({{"scheduleArr", steps}}));
    }
    return withData(Value::of({{"activities", told}}));
}

Value idsOn() {
    const Value ids = Value::of();
    for (const std::string& id : all())
        if (activities::isOn(id)) ids.add(id);
    return ids;
}

Value timeOf(const std::string& id) {
    const ActivityRecord& activity = record<ActivityRecord>(id);
    const bool isWhole = activity.days.size() != 2;
    // Without two days the event is shown from Monday to Sunday of the current week, also when it
    // runs forever.
    const Value time = Value::of({{"activityId", id},
                                  {"onlineTime", dateOf(isWhole ? 1 : activity.days[0]) + " 00:00:00"},
                                  {"offlineTime", dateOf(isWhole ? 7 : activity.days[1]) + " 23:59:59"},
                                  {"isForever", activity.isForever},
                                  {"rank", activity.rank},
                                  {"type", activity.showType},
                                  {"position", activity.showPlaces}});
    if (!activity.hours.empty()) time.set("limitTime", Value::list({activity.hours[0], activity.hours[1]}));
    return time;
}

Value onlineActivities(Request&) {
    const Value times = Value::of(), ids = idsOn();
    // The list keeps the order of the board, and the times are found by id.
    for (const Value& id : ids.table()->list()) times.set(id, timeOf(id.text()));
    return Value::of({{"activities", ids}, {"eventTimeList", times}});
}

Value showActivities(Request&) {
    return Value::of({{"activities", idsOn()}});
}

// `scheduleID` counts from 0. What is paid is read from the record, whatever the phone says.
Value complete(Request& request) {
    const Player& player = *request.player;
    const std::string& id = request.args["eventID"].text();
    // A missing number becomes -1 and is refused below, together with those past the last step.
    const int before = request.args["scheduleID"].whole(-1);
    if (std::find(all().begin(), all().end(), id) == all().end()) return failed(errors::badArguments);
    const ActivityRecord& activity = record<ActivityRecord>(id);
    if (before < 0 || before >= static_cast<int>(activity.steps.size())) return failed(errors::badArguments);
    const int place = before + 1;
    if (!activities::isOn(id)) return failed(errors::notYet);
    // Comes before the status is asked for, so that a count of yesterday or last week can't be
    // cashed in today.
    const Value state = bringUpToDate(request.server, player, id, activity);
    const int status = statusOf(player, activity, state, place);
    const ActivityStep& step = activity.steps[static_cast<size_t>(place) - 1];
    // A step that was paid has its mark in `taken`, so asking again in the same span ends here.
    if (status == collected) return failed(errors::takenAlready);
    if (status == ahead) return failed(activity.isSwap() ? errors::noProp : errors::notYet);

    // It is given before anything is taken: a stack that is used up leaves its number to the next one.
    const Value data = Value::of({{"reward", giveRewards(player, step.rewards)}});
    if (activity.isSwap()) {
        const std::string price = priceOf(step);
        int64_t stack = 0;
        // Takes one prop at a time, as they may lie in several stacks. The phone is told the stack
        // that the last call gave.
        for (int i = 0; i < step.needed; ++i) stack = takeProp(player, price);
        data.set("deleteNum", step.needed);
        data.set("propsIndex", static_cast<double>(stack));
    } else
        state["taken"].set(place, true);
    return withData(withTotals(player, data));
}

// A phone says that a window has opened or closed. The server looks at its own clock, and refuses who is early.
Value windowChanged(Request& request) {
    const std::string& id = request.args["eventID"].text();
    if (std::find(all().begin(), all().end(), id) == all().end()) return failed(errors::badArguments);
    const ActivityRecord& activity = record<ActivityRecord>(id);
    const int edge = request.args["scheduleID"].whole(-1);
    if (activity.hours.size() != 2 || edge < 0 || edge > 1) return failed(errors::badArguments);
    // `edge` is 0 for the opening and 1 for the closing, and picks the hour to compare with. For a
    // window from 18 to 20, a closing reported at 19.9 is refused.
    if (serverHour() < activity.hours[static_cast<size_t>(edge)]) return failed(errors::notYet);
    // At the opening this counts the visit. After the closing it sends what was reached and not
    // collected.
    bringUpToDate(request.server, *request.player, id, activity);
    return Value::of({{"nowTime", serverNow()}});
}

Value firstWins(Request& request) {
    const Value flags = Value::of();
    // Modes are numbered from 1, one for each league record, and the flags stand in that order.
    for (int mode = 1; mode <= static_cast<int>(records::idsOf("league").size()); ++mode)
        flags.add(activities::isFirstWinLeft(*request.player, mode));
    return withData(flags);
}

Value fresh() {
    // `cups` shares the table with the states of the events, which are stored under their ids and
    // appear when bringUpToDate first sees them.
    return Value::of({{"cups", Value::of()}});
}

// Events that aren't on today are included: their last span may have ended while the player was
// away, and its leftovers still have to be sent.
void entered(GameServer& server, const Player& player) {
    for (const std::string& id : all())
        if (const ActivityRecord& activity = record<ActivityRecord>(id); !activity.steps.empty())
            bringUpToDate(server, player, id, activity);
}

void settled(const Settlement& match) {
    entered(match.battle.server, match.player); // an event's hours needn't be spent in the lobby
    // The name of the mode with "Win" behind it must be exactly the `type` in the event's record,
    // or the match isn't counted for it.
    const std::string deed = match.battle.mode.name + std::string("Win");
    for (const std::string& id : all()) {
        const ActivityRecord& activity = record<ActivityRecord>(id);
        // A defeat adds nothing, nor does a win whose merit doesn't learn. The line above has
        // brought the events up to date in either case.
        if (!match.isWon || !match.merit().learns() || activity.type != deed || !activities::isOn(id)) continue;
        const Value state = bringUpToDate(match.battle.server, match.player, id, activity);
        state.set("count", state["count"].whole() + 1);
    }
}

} // namespace

bool activities::isOn(const std::string& id) {
    const ActivityRecord& activity = record<ActivityRecord>(id);
    // Both days belong to the event: 5 and 7 mean Friday to Sunday. One that has no two days and
    // isn't forever is never on.
    return activity.isForever || (activity.days.size() == 2 && serverWeekday() >= activity.days[0] &&
                                  serverWeekday() <= activity.days[1]);
}

bool activities::isFirstWinLeft(const Player& player, int mode) {
    // The week of the last first win is stored for each mode, so nothing needs a reset on Monday:
    // the number just stops matching.
    return player.part("activities")["cups"][mode].whole() != serverWeek();
}

// Has to be called once the win has been rewarded; until then isFirstWinLeft goes on saying yes
// for this mode.
void activities::takeFirstWin(const Player& player, int mode) {
    player.part("activities")["cups"].set(mode, serverWeek());
}

// Commands without a kind are booked, so a phone that repeats `complete` after a lost connection
// gets its first answer and isn't paid twice. Those marked `asks` only read.
Feature featureOf_activities() {
    return {
        .commands =
            {
                {"activities.activitiesCompleteStatus", completeStatus},
                {"activities.getOnlineActivities", onlineActivities, Command::asks},
                {"activities.getShowActivitiesList", showActivities, Command::asks},
                {"activities.activityCompleteFun", complete},
                {"activities.changeDinnerActivitiesStatus", windowChanged},
                {"activities.getLeagueActivityCompSatus", firstWins, Command::asks},
            },
        .parts = {{"activities", fresh}},
        .entered = entered,
        .settled = settled,
    };
}
