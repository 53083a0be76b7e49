// The general leaderboards: the first ten of each, and the player's own place.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/functions.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class Widget_rankInfo;

class Dialog_rank : public GameDialog {
  public:
    Dialog_rank();

  private:
    void addTabs();
    void addRules();
    void openBoard();
    void ask();
    void showRows(const std::map<int, Value>& rows);
    void showOwn(const Value& own);
    const Value& form() const; // how the open board writes its values

    std::vector<std::string> boards_; // by tab
    std::vector<std::shared_ptr<Widget_rankInfo>> rows_;
    std::optional<publicFuncs::addSwitch> tabs_;
};

class Widget_rankType : public GameWidget {
  public:
    Widget_rankType(gameui::UIBase& father, const Value& board);
    gameui::Switch& getSwitch() const { return get<gameui::Switch>("ckb_rankList"); }
};

// A place that nobody holds is empty.
class Widget_rankInfo : public GameWidget {
  public:
    Widget_rankInfo(gameui::UIBase& father, int place);

    void setInfo(const Value& entry, const Value& form);
    void clear() { hide(); }
};
