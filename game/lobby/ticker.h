// The glass over the lobby's table, through which the news scroll.
#pragma once

#include "framework/gameui/built.h"
#include "game/frame/game_object.h"

#include <deque>
#include <memory>
#include <string>

class GameAction;

// One line after the other, in the order in which they came; between two of them the glass stays.
class Ticker : public GameObject {
  public:
    // Works on the widgets of layer_mainui in its owner's layout.
    explicit Ticker(const gameui::Symbols& symbols);

    void showBroadCast(const std::string& line);

  private:
    void next();
    void scroll(const std::string& line);
    void leave();
    void show(bool visible);

    const gameui::Symbols symbols_;
    const std::shared_ptr<GameAction> glass_;
    std::deque<std::string> waiting_;
    bool isIn_ = false, isScrolling_ = false;
};
