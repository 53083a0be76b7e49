// Parts of cues and other things in a bag: a cell of the list, and the chosen one in full.
#pragma once

#include "game/frame/game_view.h"
#include "game/session/equip.h"
#include "game/session/net_props.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

class GameAction;
class Widget_generalStars;

// What a part adds to which property of the cue that wears it.
std::vector<std::pair<CueProperty, double>> bonusesOf(const Equip& equip);
// Such a number as it is written: +5, or +5%.
std::string bonusText(CueProperty key, double bonus);

// Empty until it is filled; it may be filled again with something else. A single-choice list chooses it by itself.
class Widget_cueBagEquip : public GameWidget {
  public:
    explicit Widget_cueBagEquip(gameui::UIBase& father);

    void setEquip(const Equip& equip);
    // With the count and the mark of what is new, if wanted.
    void setProp(const Prop& prop, bool showNew);
    void clearIsNew();

    void selected();
    void setNormal();
    Event<> evTapped;

  private:
    void clear();
    void setStars(int count);

    std::shared_ptr<Widget_generalStars> stars_;
    std::shared_ptr<GameAction> selectAction_; // while it is chosen
};

// The thing, its name, and what it adds to a cue or what is said of it.
class Widget_cueBagEquipInfo : public GameWidget {
  public:
    explicit Widget_cueBagEquipInfo(gameui::UIBase& father);

    void setInfo(const Equip& equip);
    void setPropsInfo(const Prop& prop);
    // Says that there is nothing, or what else belongs there.
    void clear(const std::string& words = "${CUE_NOTHING_WORN}");

  private:
    void show(const std::string& name, const std::string& words);

    const std::shared_ptr<Widget_cueBagEquip> icon_;
};
