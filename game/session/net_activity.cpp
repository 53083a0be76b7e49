/*
 * Asks the server about events, joins its answers with the templates and keeps what several
 * screens need. activityData lays the server's times and rank over an event's template, and
 * Config_activity works out what a step costs and gives. Net_activity keeps the day's times, the
 * steps reached and the events with something to claim, and tells badges and listeners when these
 * change. The list of events needs the times first, so getActivitys() fetches them when they
 * aren't today's.
 */
#include "game/session/net_activity.h"

#include "engine/view/textkeys.h"
#include "framework/log/log_manager.h"
#include "game/base/config.h"
#include "game/frame/server_time.h"
#include "game/rules/chest.h"
#include "game/rules/rewards.h"
#include "game/session/badges.h"
#include "game/session/booked.h"
#include "game/session/net_props.h"

#include <algorithm>

namespace {
// Such events sort behind those with a smaller rank.
constexpr int last = 1000000; // the rank of events of which the server has told nothing

// "2026-12-25" of a date with its time.
std::string dateOf(const Value& moment) {
    // Text shorter than ten characters is returned whole, so a missing time does no harm.
    return moment.text().substr(0, 10);
}

const Value& dropOf(const Value& rewardId) {
    // Two look-ups: the reward's record names a drop, and the drop's record is what is returned.
    // Just the first entry of rewardData is followed.
    return GameConfig::readDataByID(GameConfig::readDataByID(rewardId.text())["rewardData"][1][1].text());
}
} // namespace

activityData::activityData(const std::string& id, const Value& time) {
    own_.set("id", id);
    // Without times the event has its id alone, and getValue() answers everything else from the
    // template.
    if (!time.isTable()) return;
    own_.set("time", dateOf(time["onlineTime"]) + "-" + dateOf(time["offlineTime"]));
    for (const char* key : {"isForever", "rank", "type", "position"}) own_.set(key, time[key]);
    // Hours 18 and 20 become "18:00-20:00".
    if (const Value& hours = time["limitTime"]; hours.isTable())
        own_.set("limitTime", format("%d:00-%d:00", {hours[1].whole(), hours[2].whole()}));
}

const Value& activityData::getValue(std::string_view key) const {
    // The server's word goes first, even when it is false or 0, as the test is for nothing rather
    // than for truth.
    if (!own_[key].isNothing()) return own_[key];
    const Value& record = GameConfig::readDataByID(id());
    // The order matters when sections share a key: the first one with a true value wins. An empty
    // or false value is passed over, and the record's top level is the last resort.
    for (const char* group : {"textureData", "basicData", "eventData", "mailData", "contentsData"})
        if (record[group][key].truth()) return record[group][key];
    return record[key];
}

int activityData::getContentsNum() const {
    int count = 0;
    const Value& rows = GameConfig::readDataByID(id())["contentsData"];
    for (int i = 1; i <= rows.size(); ++i) {
        // Each row holds the name of a field, not the content itself.
        const Value& field = getValue(rows[i]["content"].text());
        // A single value counts as one, and so does a table with named keys but no list part. A
        // list counts its entries: a text, a list of three and one named table make 1 + 3 + 1 = 5.
        // An empty table adds nothing.
        const bool isOne = !field.isTable() || (field.size() == 0 && !field.table()->empty());
        count += isOne ? 1 : field.size();
    }
    return count;
}

int activityData::rank() const {
    return own_["rank"].whole(last);
}

Value activityData::asNotices(const std::vector<activityData>& events) {
    const Value notices = Value::of();
    for (const activityData& one : events)
        notices.add(Value::of({{"tag", one.id()}, {"time", one.getValue("time")}}));
    return notices;
}

const std::string& ActivityThing::indexType() const {
    // The function returns a reference, so the empty answer must outlive the call.
    static const std::string none;
    const Value& item = drop["dropData"]["item"][1][1];
    return item.isNothing() ? none : GameConfig::readDataByID(item.text())["basicData"]["indexType"].text();
}

Config_activity::Deal Config_activity::getRewardData(const activityData& activity, int step) {
    // Steps count from 1, as the rows of the template do.
    const Value& record = activity.getValue("contents")[step];
    Deal deal;
    // What is paid has its amount from the step's target, not from the exchange row.
    for (int i = 1; i <= record["exchange"].size(); ++i)
        deal.paid.push_back({dropOf(record["exchange"][i]["rewardId"]), activity.getTargetValue(step)});
    for (int i = 1; i <= record["reward"].size(); ++i) {
        const Value &row = record["reward"][i], &drop = dropOf(row["rewardId"]);
        // The local `record` hides the template function of that name, hence the leading colons.
        const int amount = ::record<Drop>(drop["basicData"]["id"].text()).least;
        // A drop of at least 10 with a num of 3 shows 30; a row without num counts once.
        deal.won.push_back({drop, amount * row["num"].whole(1)});
    }
    return deal;
}

Net_activity::Net_activity() {
    // Whoever raises this event gets its answer through the events below, since no callback is
    // passed.
    on(evNeedActivitiesStatus, [this] { getActivitiesStatus(); });
}

// Steps may come as a table that counts from "0".
Value Net_activity::fixFunc(const Value& steps, const std::string& id) {
    // Without a "0" the steps are taken to be a proper list and returned untouched.
    if (steps["0"].isNothing()) return steps;
    const activityData activity(id);
    const Value list = Value::of();
    // Counting ends at the first missing number. Key "0" becomes entry 1, which is why the target
    // is asked for with i + 1.
    for (int i = 0; !steps[std::to_string(i)].isNothing(); ++i) {
        // A copy, so that the schedule isn't written into the server's reply.
        const Value step = steps[std::to_string(i)].clone();
        // The schedule is either 0 or the full target: with a target of 5, a step still ahead
        // shows 0 and any other shows 5.
        if (step.isTable())
            step.set("schedule", step["status"].whole() == ahead ? 0 : activity.getTargetValue(i + 1));
        // A step that isn't a table still takes its place as an empty one, else later steps would
        // move up.
        list.add(step.isTable() ? step : Value::of());
    }
    return list;
}

void Net_activity::getActivitiesStatus(Statuses callback) {
    sendQuietly(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            std::vector<std::string> ids;
            const Value statuses = Value::of();
            if (const Table* told = reply["data"]["activities"].table(); told && !error.truth())
                for (const Value::Field& one : told->fields()) {
                    const std::string& id = one.key.text();
                    const Value steps = fixFunc(one.value["scheduleArr"], id);
                    statuses.set(id, Value::of({{"scheduleArr", steps}}));
                    // One reached step is enough to list the event, and the break keeps its id
                    // from being listed twice. A step without a status counts as ahead.
                    for (int i = 1; i <= steps.size(); ++i)
                        if (steps[i]["status"].whole(ahead) == reached) {
                            ids.push_back(id);
                            break;
                        }
                }
            // After an error the former statuses stay and no event is told; the callback still
            // runs, with empty lists.
            if (!error.truth()) {
                // Stored before the events are told, so listeners that ask back find the new
                // state.
                statuses_ = statuses;
                claimable_ = ids;
                ids.empty() ? evNoNewReward() : evToGetReward();
                evRedPointTips(ids, statuses);
            }
            if (callback) callback(error, statuses, ids);
        },
        "activities.activitiesCompleteStatus", Value::of());
}

void Net_activity::getOnlineActivitiesTimeDataList(Callback callback) {
    sendQuietly(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            const Value list = Value::of();
            if (!error.truth()) {
                times_ = reply["eventTimeList"];
                // Marks the day for which the times hold; getActivitys() compares it. It is set on
                // success alone, so a failed request is made again next time.
                timesOf_ = today();
                // Reset first, because the loop can only switch it on: a sale that has ended must
                // take its badge away.
                isOnSale_ = false;
                const Value& ids = reply["activities"];
                for (int i = 1; i <= ids.size(); ++i) {
                    isOnSale_ |= ids[i].text() == chest::sale;
                    const Value& time = times_[ids[i].text()];
                    // An event without times is passed on as its bare id, so receivers must handle
                    // both forms.
                    list.add(time.isTable() ? time : ids[i]);
                }
                badges().set("chestSale", isOnSale_);
            }
            if (callback) callback(error, list);
        },
        "activities.getOnlineActivities", Value::of());
}

void Net_activity::getActivitys(
    std::function<void(const Value& error, const std::vector<activityData>& list)> callback) {
    // With no times for today, they are fetched and the function starts over. An error ends it
    // there, which keeps it from asking forever.
    if (timesOf_ != today())
        return getOnlineActivitiesTimeDataList([this, callback](const Value& error, const Value&) {
            if (error.truth()) return callback(error, {});
            getActivitys(callback);
        });
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            std::vector<activityData> list;
            const Value& ids = reply["activities"];
            // An error skips the loop, and the callback gets an empty list with it.
            for (int i = 1; i <= ids.size() && !error.truth(); ++i)
                list.emplace_back(ids[i].text(), times_[ids[i].text()]);
            // Stable, so that events of equal rank, among them those without any, keep the
            // server's order.
            std::stable_sort(list.begin(), list.end(), [](const activityData& a, const activityData& b) {
                return a.rank() < b.rank();
            });
            callback(error, list);
        },
        "activities.getShowActivitiesList", Value::of());
}

void Net_activity::activityComplete(const Value& args, Callback callback) {
    const auto takePaid = [](const Value& data) {
        // Some steps are paid with things from the backpack. The reply says which index and how
        // many; a missing or zero count takes nothing away.
        if (const int count = data["deleteNum"].whole())
            net<Net_props>().removeAnyPropsByIdx(static_cast<int64_t>(data["propsIndex"].number()), count);
    };
    // The removal is handed to booked() together with the callback rather than run here.
    sendRequest(booked(std::move(callback), takePaid), "activities.activityCompleteFun", args);
}

void Net_activity::getCDKReward(const std::string& code, Callback callback) {
    // The code is sent with this build's channel and platform.
    sendRequest(
        dataTo(std::move(callback)), "cdk.exchangeCDK",
        Value::of({{"giftCode", code}, {"channel", config().CHANNAL}, {"platform", config().platform}}));
}

void Net_activity::getLeagueActivityCompStatus(Callback callback) {
    // An error is logged even when nobody passed a callback.
    const auto told = [callback = std::move(callback)](const Value& error, const Value& data) {
        if (error.truth())
            print(Category::NET, Level::ERROR,
                  "Net_activity, 获取活动期间联赛话费卡获取状态失败\\(T_T)/:", error);
        if (callback) callback(error, data);
    };
    sendQuietly(dataTo(told), "activities.getLeagueActivityCompSatus", Value::of());
}

void Net_activity::talkToServerTimeActStatusNeedChange(const Value& args, Callback callback) {
    sendQuietly(
        [callback = std::move(callback)](const Value& error, const Value& reply) {
            // The answer is the server's present time, read from the reply itself and not from its
            // "data".
            if (callback) callback(error, reply["nowTime"]);
        },
        "activities.changeDinnerActivitiesStatus", args);
}
