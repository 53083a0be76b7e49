// A friend who calls for a battle, wherever the player is in the game.
#pragma once

#include "engine/core/removable.h"
#include "engine/core/value.h"

#include <memory>

class Dialog_frameIcon;

class Invitation : public Removable {
  public:
    Invitation();

  private:
    void ask(const Value& inviter);
    void open(const Value& inviter);
    void accept(const Value& inviter);
    void failed(const Value& inviter, const Value& error);
    void withdraw();

    Value inviter_;                       // of the last invitation; nothing once it was taken back
    std::weak_ptr<Dialog_frameIcon> box_; // none once it is answered, or a new screen has taken it away
};
