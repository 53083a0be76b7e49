// The mailbox.
#pragma once

#include "game/frame/dialog.h"

#include <functional>
#include <vector>

class Dialog_mail : public GameDialog {
  public:
    Dialog_mail();

  private:
    void update();
    void show(const std::vector<Value>& mails);

    std::vector<Value> mails_; // as the server has them
};

class Widget_mail : public GameWidget {
  public:
    explicit Widget_mail(gameui::UIBase& father);

    void setMail(const Value& mail);
    Event<const Value&> evOpen;

  private:
    Value mail_;
};

// One mail, with what lies in it. `taken` is told when that has become the player's, and the dialog has gone.
class Dialog_mailDetalls : public GameDialog {
  public:
    Dialog_mailDetalls(const Value& mail, std::function<void()> taken);
};
