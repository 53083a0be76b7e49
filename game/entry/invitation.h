// A friend who calls for a battle, wherever the player is in the game.
#pragma once

#include "engine/core/event.h"
#include "engine/core/removable.h"
#include "engine/core/value.h"

#include <memory>

class Dialog_frameIcon;

class Invitation : public Removable {
  public:
    Invitation();

  private:
    void ask(const Value& inviter);
    void open();
    void wasCut(const Value& inviter);
    void accept();
    void refuse();
    void failed(const Value& inviter, const Value& error);
    void withdraw();

    Value inviter_;                       // of the last invitation; nothing once it was refused or taken back
    std::weak_ptr<Dialog_frameIcon> box_; // none once it is answered, or a new screen has taken it away
    Handle settling_;                     // while the new screen opens
};
