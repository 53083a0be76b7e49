// The rows of an event's page.
#pragma once

#include "engine/host/textview.h"
#include "game/frame/game_view.h"
#include "game/session/net_activity.h"

#include <vector>

// When it is open, or what it is about: the text grows upwards, and the row with it.
class Widget_eventGeneral : public GameWidget {
  public:
    Widget_eventGeneral(gameui::UIBase& father, const activityData& activity, const Value& row);
};

// A picture; events of certain hours have their times written on it.
class Widget_eventImage : public GameWidget {
  public:
    Widget_eventImage(gameui::UIBase& father, const activityData& activity, const Value& row);
};

// One thing that a step brings or takes.
class Widget_eventRwardIcon : public GameWidget {
  public:
    // `owned`: how many the player has; -1 doesn't say.
    Widget_eventRwardIcon(gameui::UIBase& father, const ActivityThing& thing, int owned = -1);

    void setNum(int owned);

  private:
    const int count_;
};

// A step with what it brings, and the button to collect that.
class Widget_eventCondition : public GameWidget {
  public:
    Widget_eventCondition(gameui::UIBase& father, const activityData& activity, int step);

    // What the server says of the step; nothing for one that it doesn't know.
    void setStatu(const Value& entry);

    Event<int> evGetReward; // the step

  private:
    struct Price {
        std::shared_ptr<Widget_eventRwardIcon> icon;
        std::string indexType;
    };

    const activityData activity_;
    const int step_;
    std::vector<Price> prices_;
};

// Where a gift code is typed.
class Widget_eventCDK : public GameWidget {
  public:
    explicit Widget_eventCDK(gameui::UIBase& father);

  private:
    void exchange();
    void tell(int code);
    void release() override;

    TextViewPtr field_;
    bool isAsking_ = false;
};
