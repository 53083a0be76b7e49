// Clips of shared layouts that need more than GameAction::playAction.
#pragma once

#include "game/frame/action.h"

#include <string>

// A bar or panel that the ready screens have in common, as a part of their own layout: it comes with one clip
// and goes with another.
class Action_general : public GameAction {
  public:
    struct Panel {
        const char *key, *up, *down;
        const char* symbol = nullptr; // seen from the beginning of `up` to the end of `down`
    };

    Action_general(const Panel& panel, const gameui::Symbols& symbols)
        : GameAction(panel.key, symbols), panel_(panel), symbols_(symbols) {}

    void up(gameui::ClipEnd ended = {});
    void down(gameui::ClipEnd ended = {});

  private:
    void show(bool visible);

    const Panel panel_;
    const gameui::Symbols symbols_;
};

// make<Action_general>(generalTitle, symbols())
constexpr Action_general::Panel generalTitle = {"layer_titleGeneral", "titleGeneral_up", "titleGeneral_down"};
constexpr Action_general::Panel generalCitySelect = {"layer_citySelect", "citySelect_up", "citySelect_down"};
constexpr Action_general::Panel generalMatch = {"layer_matching", "matching_up", "matching_down",
                                                "CSD_matching"};

// The light behind a reward.
class Action_rewardIcon : public GameAction {
  public:
    explicit Action_rewardIcon(gameui::UIBase& father) : GameAction("act_generalFX_1", father) {}

    void play(gameui::ClipEnd ended = {}) { playAction("act_generalFX_1", std::move(ended)); }
    void playRepeat();
    void stopRepeat();

  private:
    bool isRepeat_ = false;
};
