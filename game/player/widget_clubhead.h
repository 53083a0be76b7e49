// The two places of the matching panel: who plays, and for how much.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>

class Logic_chipParticleFly;

// The plate below a head: name, level, the VIP's badge.
class Action_infoFx : public GameAction {
  public:
    explicit Action_infoFx(gameui::UIBase& father) : GameAction("act_matchingClubFX", father) {}

    // A player's record; without `vipLv` there is no badge.
    void setBaseInfo(const Value& player);
    void wait(gameui::ClipEnd ended = {}) { playAction("act_club_matching_effect_wait", std::move(ended)); }
};

// An opponent is found: a flash over the place.
class Action_matchingFx : public GameAction {
  public:
    explicit Action_matchingFx(gameui::UIBase& father) : GameAction("act_matchingFX", father) { hide(); }

    void fxShow(gameui::ClipEnd ended = {}) { playAction("act_matchingFX", std::move(ended)); }
};

// Empty but for its stake until it is told whom it shows.
class Widget_clubHead : public GameWidget {
  public:
    explicit Widget_clubHead(gameui::UIBase& father);

    void setInfo(const Value& player);
    void setCost(double stake);
    // For matches without a stake.
    void hideChips();
    // The stake flies off and counts down to 0. Told when half of the time has gone by, and at its end.
    void showChips(std::function<void()> half = nullptr, std::function<void()> over = nullptr);

  private:
    void showStake(double stake);

    const std::shared_ptr<Action_infoFx> info_;
    double stake_ = 0;
    std::shared_ptr<Logic_chipParticleFly> chips_;
    Handle half_, countdown_;
};
