// The owner of a room waits at the empty table for the friend who knows its number.
#pragma once

#include "game/base/wechat.h"
#include "game/frame/dialog.h"
#include "game/frame/logic.h"

#include <memory>
#include <string>

class Dialog_wechaInvent;
class Scene_game;

// Entered with the room's number, as a text of digits.
class Logic_wechatBattle : public Logic {
  public:
    void start(const Args& args) override;

  private:
    void release() override;
    void layTable();
    void showNumber(const std::string& number);
    void lookAfterRoom();

    std::shared_ptr<Scene_game> scene_;
    std::shared_ptr<Dialog_wechaInvent> board_;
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
