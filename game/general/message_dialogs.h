// The boxes in which the game speaks to the player. Each shows itself when it is opened:
//
//     const auto box = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301007"));
//     on(box->evClose, [this](bool confirmed) { if (confirmed) leave(); });
//
// and goes away by itself once it is answered. What a box is told while it closes no longer counts.
#pragma once

#include "engine/host/textview.h"
#include "game/frame/dialog.h"
#include "game/general/config_dialog.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

// The toast: goes after 3 seconds, when it is tapped, or when the next one comes.
class Dialog_pushTips : public GameDialog {
  public:
    explicit Dialog_pushTips(const Tip& tip);
    // openDialog("Dialog_pushTips", {"102031"}), for those below this floor.
    explicit Dialog_pushTips(const Args& args)
        : Dialog_pushTips(Config_dialog::getPushTipsData(args[0].text())) {}

    Event<> evClosed;

  private:
    void onShown() override;
    void release() override;
    void close();
};

// A question with two answers.
class Dialog_frameIcon : public GameDialog {
  public:
    explicit Dialog_frameIcon(const Value& record);

    // True for the confirm button.
    Event<bool> evClose;

    // Each writes the question anew, with what belongs into it.
    Dialog_frameIcon& withPrice(const std::string& currency, double amount,
                                double purse = 0); // what the player has
    // Puts a line before it that names what is to be had.
    Dialog_frameIcon& forGoods(const std::string& name);
    // The price of the next purchase, after so many of them; the last price holds for all that follow.
    Dialog_frameIcon& widthTimes(int times = 1);
    Dialog_frameIcon& withFriendName(const std::string& nickname);
    Dialog_frameIcon& withRefreshCardCount(int count);
    // What the rise of a cue costs; the points that it brings to power, spin and aim, and the levels.
    Dialog_frameIcon& withAdvance(int chips, const std::array<int, 3>& points, int levels);
    Dialog_frameIcon& withPhoneNum(const std::string& number);

    // No question of today has room for these.
    Dialog_frameIcon& withCity(int city = 1);
    Dialog_frameIcon& withVipFreeTimes(int times);
    // Free refreshes of the shop that are left; false, and nothing is written, when there are none.
    bool isShopFreeTimes(int times = 0);

  private:
    Dialog_frameIcon& write(const std::vector<FormatArg>& values);
    Dialog_frameIcon& writePrice(int row, int last);
    const Value& prices() const; // rows of a currency and an amount
    void answer(bool confirmed);

    const Value record_;
};

// A notice with one answer.
class Dialog_singleFrame : public GameDialog {
  public:
    // The exit button in place of the confirm button.
    explicit Dialog_singleFrame(const Value& record, bool isCancel = false);

    // With what isCancel was at that moment.
    Event<bool> evClose;

    // Counts the title down; then the record "401007" stands there, with its confirm button.
    void countDown(int seconds);
    void refreshContent(const Value& record, bool isCancel = false);
    // Puts a player's name into the text.
    void withEnemyName(const std::string& nickname);

  private:
    void setTitle(int seconds);

    Value record_;
    bool isCancel_ = false;
    Handle ticks_;
};

// Asks for a text.
class Dialog_frameInput : public GameDialog {
  public:
    // A tap beside the box may cancel it.
    explicit Dialog_frameInput(const Value& record, bool outsideCancels = false);

    // True with what was typed: look at it, then call dialogHide, or showErrorTips and let the player go on.
    // False when it was cancelled.
    Event<bool, const std::string&> evClose;

    void showErrorTips() { setErrorTips(true); }
    void hideErrorTips() { setErrorTips(false); }

  private:
    void onShown() override;
    void onHiding() override { closeField(); }
    void release() override;
    void closeField();
    void setErrorTips(bool visible);

    const Value record_;
    TextViewPtr field_;
};

// A long text to read.
class Dialog_rule : public GameDialog {
  public:
    explicit Dialog_rule(const std::string& text = "");

    // The picture of a record in place of the frame and its text.
    Dialog_rule& withSlotRule(const Value& picture);
};

// From now on errors of the server are shown by these boxes. `recharge` opens the recharge dialog on a tab;
// none while there is no such dialog.
void showServerErrors(std::function<void(int tab)> recharge = nullptr);
