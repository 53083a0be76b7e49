// Tables for friends who meet by a number: one opens a room, the other types where it is.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/game_net.h"

#include <string>

class Dialog_frameInput;

class Net_wechatBattle : public GameNet {
  public:
    // Gives the room's number, as a text of digits: that of the player's room as long as there is one.
    using Number = std::function<void(const Value& error, const std::string& number)>;
    void createRoom(Number callback);
    // The same, unasked.
    void keepRoom(Number callback);
    void deleteRoom(const std::string& number, Callback callback = nullptr);
    // Gives the `uid` of who waits there.
    void enterRoom(const std::string& number, Callback callback);
};

class Dialog_wechatPK : public GameDialog {
  public:
    Dialog_wechatPK();

  private:
    void create();
    void askNumber();
    void join(const std::string& number, Dialog_frameInput& box);

    bool isAsking_ = false; // one request at a time
};
