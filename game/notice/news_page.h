// The tab "News" of the board in the lobby: the house's notices, with their pictures.
#pragma once

#include "framework/gameui/built.h"
#include "game/frame/functions.h"
#include "game/frame/game_object.h"
#include "game/notice/net_notice.h"

#include <optional>
#include <vector>

// Lives as long as its tab is open: what it has asked for and comes later finds nobody.
class NewsPage : public GameObject {
  public:
    explicit NewsPage(const gameui::Symbols& symbols);

  private:
    void fetchPictures();
    void showList();
    void showNotice(int place);

    const gameui::Symbols symbols_;
    std::vector<Value> notices_;
    std::optional<publicFuncs::addSwitch> entries_;
};
