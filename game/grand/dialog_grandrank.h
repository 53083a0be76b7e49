// The boards of the grand prix: who has the most points of the day, the week and the month, who the most chips.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/functions.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class Widget_grandRankType;

class Dialog_grandRank : public GameDialog {
  public:
    Dialog_grandRank();

  private:
    void select(int tab);
    void showBoard(const std::vector<Value>& rows);
    void showSelf(const Value& own);

    std::vector<std::string> types_; // the boards' ids, by tabs
    std::vector<std::shared_ptr<Widget_grandRankType>> tabs_;
    std::optional<publicFuncs::addSwitch> switches_;
    std::string board_; // the open tab's
};
