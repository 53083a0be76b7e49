// The talk with one friend, as long as the game has run.
#pragma once

#include "engine/host/textview.h"
#include "game/frame/dialog.h"

#include <string>

// With the `uid` of a friend; without, with who has waited longest for an answer.
class Dialog_chatFriend : public GameDialog {
  public:
    explicit Dialog_chatFriend(const Args& args);

  private:
    void onShown() override;
    void onHiding() override { closeField(); }
    void release() override;
    void closeField();

    void showWho(const Value& who);
    void showStatus(const Value& status);
    void addLines();
    void send();

    const std::string uid_;
    int shown_ = 0; // lines
    TextViewPtr field_;
    bool isSending_ = false;
};

// A line, in its speaker's colour.
class Widget_chatText : public GameWidget {
  public:
    Widget_chatText(gameui::UIBase& father, const Value& line, double width);
};
