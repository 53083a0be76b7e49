// A row of cards under a lamp: one is in its light, its neighbours stand back. For the sessions of all contests.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/game_view.h"

#include <memory>
#include <vector>

// A session, with the button that leads in.
class Widget_contestSession : public GameWidget {
  public:
    Widget_contestSession(const char* key, const std::string& button, gameui::UIBase& father);

    Event<> evStart;
    void setStartBtnState(bool isEnabled);

  private:
    const std::string button_;
};

// Fingers on `strip` move `row`, in which the cards stand; their places count from 1. Below them a lit dot goes so far
// from its first place to its last. Only the card in the light can be entered.
class SessionCarousel : public GameObject {
  public:
    using Cards = std::vector<std::shared_ptr<Widget_contestSession>>;

    SessionCarousel(gameui::UIBase& strip, gameui::UIBase& row, Cards cards, gameui::UIBase& dot,
                    double travel, int current);

    int current() const { return current_; }
    Event<int> evSelect, evStart;

  private:
    void release() override { lock_.cancel(); }
    void place(double value);
    void pinned(int card);

    gameui::UIBase &row_, &dot_;
    const Cards cards_;
    const double width_, travel_;
    double value_ = 0;
    int current_;
    ui::TouchLock lock_; // while it moves
};
