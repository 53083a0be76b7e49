// The owner of a room waits for the friend who knows its number.
#pragma once

#include "game/base/wechat.h"
#include "game/frame/dialog.h"
#include "game/frame/logic.h"

#include <string>

// Entered with the room's number, as a text of digits.
class Logic_wechatBattle : public Logic {
  public:
    void start(const Args& args) override;

  private:
    void release() override;

    std::string number_;
    bool isMeeting_ = false; // somebody has come in
};

// Shows the number, and sends a picture of it.
class Dialog_wechaInvent : public GameDialog {
  public:
    explicit Dialog_wechaInvent(const std::string& number);

    Event<> evExit;

  private:
    void share(wxshareHelper::Scene scene);
};
