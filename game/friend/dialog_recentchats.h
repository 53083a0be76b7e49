// The friends whom the player has talked with this evening. No screen opens it.
#pragma once

#include "game/frame/dialog.h"
#include "game/session/net_friend.h"

#include <memory>
#include <string>

class Widget_chatFriend;

class Dialog_recentChats : public GameDialog {
  public:
    Dialog_recentChats();

  private:
    void refresh();
    std::shared_ptr<Widget_chatFriend> addRow(gameui::UIBase& father);
    void talk(const std::string& uid);

    Net_friend::Friends list_;
    std::string open_; // whose talk lies over this
};

class Widget_chatFriend : public GameWidget {
  public:
    explicit Widget_chatFriend(gameui::UIBase& father);

    // The record as Net_friend has it.
    void update(const Value& player);
    const std::string& uid() const { return uid_; }
    gameui::Switch& getSwitch() const { return get<gameui::Switch>("ckb_friendList"); }

    Event<> evTapped;

  private:
    std::string uid_;
};
