// The board in the lobby: what is on, and the house's notices.
#pragma once

#include "game/frame/by_key.h"
#include "game/frame/dialog.h"
#include "game/frame/functions.h"

#include <memory>
#include <optional>

class Action_newTips;
class EventPage;
class NewsPage;

class Dialog_notice : public GameDialog {
  public:
    // The tab: 1 for the events, 2 for the notices.
    explicit Dialog_notice(const Args& args);

  private:
    enum Tab { events = 1, news = 2 };

    void openTab(int tab);

    std::shared_ptr<EventPage> events_; // each while its tab is open
    std::shared_ptr<NewsPage> news_;
    std::shared_ptr<Action_newTips> unread_; // on the tab of the notices, until they are seen
    int curSelected_ = 0;
    std::optional<publicFuncs::addSwitch> tabs_;
};
