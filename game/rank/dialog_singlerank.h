// One of the general leaderboards, with all its hundred places. No screen opens it.
#pragma once

#include "game/frame/dialog.h"

#include <map>

class Dialog_singleRank : public GameDialog {
  public:
    // The board's place among the tabs of Dialog_rank, from 1.
    explicit Dialog_singleRank(const Args& args);

  private:
    void showRows(const std::map<int, Value>& rows);

    const int tab_;
};
