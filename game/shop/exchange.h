// What master tickets are exchanged for, on a page with these widgets: goods, what was exchanged, and the rules.
#pragma once

#include "game/frame/functions.h"
#include "game/frame/game_object.h"
#include "game/frame/game_view.h"

#include <memory>
#include <optional>
#include <string>

struct Prop;

class GrandExchange : public GameObject {
  public:
    // `inputFrame` asks for the phone of whatever was won; without one the prop says which.
    explicit GrandExchange(const gameui::Symbols& symbols, std::string inputFrame = "");

    // The page is open: its lists are asked for.
    void load();

  private:
    void select(int page);
    void showGoods(const Value& goods);
    void askHistory();
    void exchange(const Value& goods);
    void confirmed(const Value& goods);
    void askPhone(const std::shared_ptr<Prop>& prop);

    const gameui::Symbols& symbols_;
    const std::string inputFrame_;
    std::optional<publicFuncs::addSwitch> pages_;
    bool isAsking_ = false;
};
