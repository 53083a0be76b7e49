// The player's own card: who one is, how one plays, and what one has won.
#pragma once

#include "game/player/player_card.h"

#include <memory>
#include <string>

class GameAction;

// After a match with a new title it is opened with that title and the mode's number, 1 to 7; it shows then how the
// player has changed, and after a league match it closes by itself. A third argument says that a tap goes on.
class Dialog_playerInfo : public PlayerCard {
  public:
    explicit Dialog_playerInfo(const Args& args);

  private:
    void onShown() override;
    void onHiding() override;
    void release() override;

    void initPanels();
    void seeRings();
    void changeHead(const std::string& id);
    // From what the card showed last time to what the server says, each as soon as both are there.
    void updateStatInfo();
    void updateTitleName();

    const bool isPassive_; // the game has opened it
    const bool closesItself_;
    std::string headID_;
    Value statistics_; // nothing until they have come
    bool isOpen_ = false, isAnswered_ = false;
    std::shared_ptr<GameAction> prompt_; // that a tap goes on
};
