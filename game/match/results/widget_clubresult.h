// How a match between two players ended: both of them side by side, and the praise that they earned.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <array>
#include <functional>
#include <memory>
#include <string>

class Logic_chipParticleFly;

// The laurel round a winner's head, the night round a loser's.
class Action_winOrLose : public GameAction {
  public:
    Action_winOrLose(gameui::UIBase& father, bool isWin, std::function<void()> shown = nullptr);
};

// One of the two. Its counter begins at 0.
class Widget_clubResultRole : public GameWidget {
  public:
    explicit Widget_clubResultRole(gameui::UIBase& father) : GameWidget("unit_resultClubRole", father) {}

    // `nickname`, `head`, `headImgUrl`, and `vipLv`: without one there is no badge.
    void initInfo(const Value& player);
    void setChips(double chips);
    double getChips() const { return chips_; }
    void isShowChip(bool flag);
    void winOrLose(bool isWin) {
        badge_ = make<Action_winOrLose>(get("cont_resultClubRole_ani_resultClubWin"), isWin);
    }
    // What the player says to another match.
    void showReplayTips(bool isWanted);

  private:
    double chips_ = 0;
    std::shared_ptr<Action_winOrLose> badge_;
    std::shared_ptr<GameObject> bubble_;
};

// Counts both players' praise, and the chips that it brings, in a mode's panel; `of` is in the names of its parts. Pairs
// are the player's own value and the other one's.
class PraiseTally : public GameObject {
  public:
    using Chips = std::array<double, 2>;
    using Levels = std::array<std::array<int, 4>, 2>; // praises of level 1 to 4

    PraiseTally(const gameui::Symbols& symbols, std::string of);

    void update(const Levels& praises, const Chips& chips, std::function<void()> done);
    // Nobody has told what it brings.
    void hideChips();

  private:
    void showIcon(int level, std::function<void()> done);
    void draw(const Levels& praises, double part);

    const gameui::Symbols symbols_;
    const std::string of_;
    Handle count_;
};

// Pairs are the player's own value and the other one's.
class Widget_clubResult : public GameWidget {
  public:
    using Chips = PraiseTally::Chips;
    using Levels = PraiseTally::Levels;

    explicit Widget_clubResult(gameui::UIBase& father)
        : Widget_clubResult(father, "resultClub", "cont_resultClub_Unit_resultClubRole_player",
                            "cont_resultClub_Unit_resultClubRole_enemy") {}

    const std::shared_ptr<Widget_clubResultRole> playerInfo, enemyInfo;

    const std::shared_ptr<PraiseTally> praise;

    // Counts, then calls back.
    void updateRoleChips(const Chips& amounts, std::function<void()> done);
    // Chips fly from the praise to who has earned some, until the next count ends.
    void showChipParticle(const Chips& amounts);

  protected:
    // The same in a layout of another name, with the places of its two cards.
    Widget_clubResult(gameui::UIBase& father, const std::string& name, const char* playerPlace,
                      const char* enemyPlace);

  private:
    const std::string name_; // in those of its widgets
    std::array<std::shared_ptr<Logic_chipParticleFly>, 2> streams_;
    Handle count_;
};
