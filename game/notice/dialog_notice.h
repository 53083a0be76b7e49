// The board in the lobby: what is on, and the house's notices.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/functions.h"
#include "game/notice/net_notice.h"

#include <optional>
#include <vector>

// Events are still to come: until then it opens on the notices.
class Dialog_notice : public GameDialog {
  public:
    Dialog_notice();

  private:
    enum Tab { events = 1, news = 2 };

    void openTab(int tab);
    void loadNews();
    void fetchPictures();
    void showList();
    void showNotice(int place);
    void showNothing(bool isEmpty);

    std::vector<Value> notices_;
    int curSelected_ = 0;
    std::optional<publicFuncs::addSwitch> tabs_, entries_;
};
