// A level on the road's shelf, or one of a city's exams.
#pragma once

#include "game/frame/game_view.h"
#include "game/session/net_master.h"

#include <array>
#include <memory>

class GameAction;

class Widget_level : public GameWidget {
  public:
    Widget_level(gameui::UIBase& father, bool isExam);

    // `passed` is nothing for a level without a star.
    void showLevel(int city, int level, bool isLocked, const MasterLevel* passed);
    void selected();
    void setNormal();
    int level() const { return level_; }

    Event<int> evSelected; // the level, also of a locked one

  private:
    // The names of their parts.
    struct Look {
        const char *key, *button, *picture, *frame, *light, *stars, *clip;
    };
    static const Look small, exam;

    const Look& look_;
    std::array<std::shared_ptr<GameAction>, 3> stars_;
    std::shared_ptr<GameAction> light_;
    int city_ = 0, level_ = 0;
};
