// Asks for a name: a new one costs a card or gems, the first one nothing.
#pragma once

#include "engine/host/textview.h"
#include "game/frame/data.h"
#include "game/frame/dialog.h"

#include <string>

// Words from which names are made for who can't think of one.
class Config_randomNickName : public GameConfig {
  public:
    // Lists, in their order.
    static const Value& getRandomRuleList() { return readData("global.nickNameRule"); }
    static const Value& getNickNameList() { return readData("global.nickNameList"); }
    static std::string makeName();
};

// It books nothing, and closes once the server has taken the name.
class Dialog_setNickName : public GameDialog {
  public:
    explicit Dialog_setNickName(bool isFirst = false);

    void setTipsInfo(const std::string& text);

  private:
    void onShown() override;
    void onHiding() override { closeField(); }
    void release() override;
    void closeField();

    void showPrice();
    void confirm();
    void send(const std::string& name);
    void answered(const Value& error);
    void refuse(const std::string& verdict);

    const bool isFirst_;
    TextViewPtr field_;
    std::string refused_;   // the last verdict: it is seen until the name deserves another
    bool isAsking_ = false; // one request at a time
};
