// The board in the lobby: what is on, and the house's notices.
#pragma once

#include "game/frame/by_key.h"
#include "game/frame/dialog.h"
#include "game/frame/functions.h"
#include "game/notice/net_notice.h"

#include <optional>
#include <vector>

class EventPage;

class Dialog_notice : public GameDialog {
  public:
    // The tab: 1 for the events, 2 for the notices.
    explicit Dialog_notice(const Args& args);

  private:
    enum Tab { events = 1, news = 2 };

    void openTab(int tab);
    void loadNews();
    void fetchPictures();
    void showList();
    void showNotice(int place);

    std::shared_ptr<EventPage> events_; // while its tab is open
    std::vector<Value> notices_;
    int curSelected_ = 0;
    std::optional<publicFuncs::addSwitch> tabs_, entries_;
};
