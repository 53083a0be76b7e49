// What a player's own card and those of others have in common.
#pragma once

#include "game/frame/dialog.h"

#include <memory>
#include <string>

class Widget_playerDesc;
struct Head;

class PlayerCard : public GameDialog {
  protected:
    PlayerCard();

    void setHeadIcon(const Head& head);
    // `nickname`, `lv`, `exp` and `vipLv`, which may be a flag.
    void setInfo(const Value& player);
    // See Widget_playerDesc::changeDescInfo; from a side panel a button leads back.
    void changePanel(const std::string& panel);

    const std::shared_ptr<Widget_playerDesc> desc_;
};

// Somebody else, as the server tells it; there is nothing to change. Opened with the player's record.
class Dialog_enemyInfo : public PlayerCard {
  public:
    explicit Dialog_enemyInfo(const Args& args);
};
