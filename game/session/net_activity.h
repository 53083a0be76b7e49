// The events of the lobby's board: which ones run, how far the player is with their steps, and what these pay.
#pragma once

#include "game/frame/data.h"
#include "game/frame/game_net.h"

#include <functional>
#include <string>
#include <vector>

// An event, as its record and the server tell of it.
class activityData {
  public:
    // `time`: the server's record of when it runs; nothing when it has told none.
    explicit activityData(const std::string& id, const Value& time = {});

    const std::string& id() const { return own_["id"].text(); }
    // A field by its name, wherever it stands: what the server says of the event, then the groups of its record.
    const Value& getValue(std::string_view key) const;

    // Its steps count from 1.
    int getTargetValue(int step) const { return getValue("contents")[step]["targetConditions"].whole(); }
    // The rows of its page: a list of steps has one for each.
    int getContentsNum() const;

    int rank() const;

    // The events as notices, of which read_notices.h knows whether the player has seen them. One that comes back is new.
    static Value asNotices(const std::vector<activityData>& events);

  private:
    Value own_ = Value::of(); // `id`, `time`, `isForever`, `limitTime`, `rank`, `type`, `position`
};

// One thing that a step pays, or takes: a record of the drop table, and how many.
struct ActivityThing {
    Value drop;
    int count = 1;

    // The kind of prop, such as "luckyPieces"; empty for a currency.
    const std::string& indexType() const;
};

class Config_activity : public GameConfig {
  public:
    struct Deal {
        std::vector<ActivityThing> paid, won; // nothing is paid for a step that only wants to be reached
    };
    static Deal getRewardData(const activityData& activity, int step);
};

class Net_activity : public GameNet {
  public:
    enum Status { ahead = -1, reached = 0, collected = 1 }; // of a step

    // By id the list `scheduleArr` of {status, schedule}; and the ids of events with something to collect.
    using Statuses =
        std::function<void(const Value& error, const Value& statuses, const std::vector<std::string>& ids)>;

    Net_activity();

    void getActivitiesStatus(Statuses callback = nullptr);
    // A list of what the server says of each event that runs: `activityId`, `limitTime` ...
    void getOnlineActivitiesTimeDataList(Callback callback = nullptr);
    // Those of the board, in its order.
    void
    getActivitys(std::function<void(const Value& error, const std::vector<activityData>& list)> callback);
    // {eventID, scheduleID}, where steps count from 0. What it pays is booked, see booked.h.
    void activityComplete(const Value& args, Callback callback);
    // What a gift code brings comes by mail.
    void getCDKReward(const std::string& code, Callback callback);
    // By the league's modes whether the week's first cup is still to be won, which pays more.
    void getLeagueActivityCompStatus(Callback callback);
    // A daily window of {eventID} has opened (scheduleID 0) or closed (1).
    void talkToServerTimeActStatusNeedChange(const Value& args, Callback callback);

    // As they were seen last.
    const Value& statuses() const { return statuses_; }
    const std::vector<std::string>& claimable() const { return claimable_; }

    // Whether the sale of chests is on.
    bool getOnSaleActivityStatus() const { return isOnSale_; }

    // After each look at the statuses: whether any step can be collected; and what was seen.
    Event<> evToGetReward, evNoNewReward;
    Event<const std::vector<std::string>&, const Value&> evRedPointTips;
    // For who has bought something that events may count: the statuses are asked for again.
    Event<> evNeedActivitiesStatus;

  private:
    static Value fixFunc(const Value& steps, const std::string& id);

    Value statuses_;
    std::vector<std::string> claimable_;
    Value times_;     // by id, as the server has told last
    int timesOf_ = 0; // the day that they were told on
    bool isOnSale_ = false;
};
