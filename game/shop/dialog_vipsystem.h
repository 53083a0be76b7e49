// The inner room: how far the player has come, and what each level of VIP brings, a page for each.
#pragma once

#include "game/frame/dialog.h"

#include <memory>

struct VipLevel;

// What a level brings every day. It can be taken on the own level's page.
class Widget_vipDayReward : public GameWidget {
  public:
    Widget_vipDayReward(gameui::UIBase& father, const VipLevel& shown, int myLevel);

  private:
    void checkButton();
    void claim();

    const bool isMine_;
    bool isClaiming_ = false;
};

class Widget_vipDescScr : public GameWidget {
  public:
    Widget_vipDescScr(gameui::UIBase& father, const VipLevel& shown, int myLevel);

  private:
    void showOnce(const VipLevel& shown);
    void showRights(const VipLevel& shown);
};

class Dialog_vipSystem : public GameDialog {
  public:
    Dialog_vipSystem();

  private:
    void step(int by);
    void showPage();

    int myLevel_ = 0, shown_ = 1;
    std::shared_ptr<Widget_vipDescScr> page_;
};

// A new level of VIP is welcomed, with what comes once with it; that is the player's already. Opened with the level.
class Dialog_vipLevelUpTips : public GameDialog {
  public:
    explicit Dialog_vipLevelUpTips(const Args& args);
};
