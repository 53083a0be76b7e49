// The tab of the board with the events: their list, and the page of the one that is chosen.
#pragma once

#include "framework/gameui/built.h"
#include "game/frame/functions.h"
#include "game/frame/game_object.h"
#include "game/session/net_activity.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class Widget_eventCondition;
class Widget_notice;

// Works on the widgets of pop_notice, and leaves its lists filled.
class EventPage : public GameObject {
  public:
    explicit EventPage(const gameui::Symbols& symbols);

    // The module that the chosen event leads to; empty for none.
    std::string getSkip() const;

  private:
    void load();
    void showList(const std::vector<activityData>& list);
    void choose(int place);
    void showPage(const activityData& activity);
    void showStatuses(const std::vector<std::string>& ids, const Value& statuses);
    void getReward(const activityData& activity, int step);

    const gameui::Symbols symbols_;
    std::vector<activityData> activityList_;
    std::vector<std::shared_ptr<Widget_notice>> titlGroups_;
    std::vector<std::shared_ptr<Widget_eventCondition>> steps_; // of the chosen one
    std::optional<publicFuncs::addSwitch> entries_;
    int shown_ = 0; // the place of the event whose page is there
};

// The board tells that there is nothing, in place of its lists.
void showNothing(const gameui::Symbols& symbols, bool isEmpty);
