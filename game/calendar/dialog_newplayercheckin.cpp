/*
 * Shows the server's board of the first week as a row of cells and lets the player claim today's
 * reward. A board arrives from the opener, from ask or from a claim, and setBoard stores it
 * together with the dialog's answer and the button's state. showBoard then builds the cells anew,
 * except after a successful claim: there the old cells stay, so that the claimed one can play its
 * finish once the rewards have been shown. The cells only report the finger's touches; the dialog
 * owns the single tip.
 */
#include "game/calendar/dialog_newplayercheckin.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/item_list.h"
#include "framework/touch/node.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/frame/server_time.h"
#include "game/general/widgets.h"
#include "game/session/config_reward.h"
#include "game/session/net_signin.h"
#include "game/session/reward_queue.h"
#include "game/calendar/config_signin.h"

#include <algorithm>

using gameui::Button;
using gameui::Label;

namespace {
constexpr const char* dates = "res://ani/asset/main/spi/main_03.plist";
constexpr double fingerRoom = 24; // between it and a tip
} // namespace

// A day of the week. The last one is larger, and has a light behind it until it is claimed.
class Widget_signInReward : public GameWidget {
  public:
    enum class State { upcoming, open, missed, claimed };

    // The last day takes the layout "02", the others "01". This number is part of the names of the
    // symbols and actions used below.
    Widget_signInReward(gameui::UIBase& father, const Value& record, int day, State state)
        : Widget_signInReward(father, record, day, state, day == weekDays ? "02" : "01") {}

    Event<Point> evTipsShow; // where the finger is, on the screen
    Event<> evTipsHide;

    // It is taken before the player's eyes.
    void playFinish() {
        action_->playAction("act_signIn7Reward_" + no_ + "_finish");
        stopFX();
    }

  private:
    Widget_signInReward(gameui::UIBase& father, const Value& record, int day, State state,
                        const std::string& no)
        : GameWidget("slt_signIn7Reward_" + no, father), no_(no),
          action_(make<GameAction>("slt_signIn7Reward_" + no, symbols())) {
        showFrame(get("spi_signIn7Reward_" + no + "_date"), dates,
                  "icon_signIn_0" + std::to_string(day) + ".png");
        showPicture(get("spi_signIn7Reward_" + no + "_reward"), record["textureData"]["icon"]);
        get<Label>("txt_signIn7Reward_reward_" + no + "_num").setText(Config_signIn::captionOf(record));
        // The node's touches are used rather than the button's tap, since the tip has to appear
        // when the finger goes down and leave when it lifts.
        ui::Node& touched = get("btn_signIn7Reward_" + no).uiNode();
        on(touched.evTouchDown, [this](ui::Node&, ui::TouchEvent& touch) { evTipsShow({touch.x, touch.y}); });
        on(touched.evTouchUp, [this](ui::Node&, ui::TouchEvent&) { evTipsHide(); });

        if (no == "02" && (state == State::upcoming || state == State::open)) {
            const char* key = "act_signIn_seventhDayFX";
            light_ = make<GameAction>(key, get("cont_signIn7Reward_02_act_signIn_seventhDayFX"));
            light_->repeatAction(key);
        }
        // The claimed pose is spelled `_finish_saty` for "01" and `_finish_stay` for "02". Actions
        // are found by these names, so they can't be made alike here alone. Upcoming and missed
        // days share one still frame.
        if (state == State::open)
            action_->repeatAction("act_signIn7Reward_" + no + "_stay_2");
        else if (state == State::claimed)
            action_->playAction("act_signIn7Reward_" + no + (no == "01" ? "_finish_saty" : "_finish_stay"));
        else
            action_->setCurrentFrame(atRest);
    }

    void stopFX() {
        // The pointer is emptied as the light is removed, so a second call finds nothing to do.
        if (light_) std::exchange(light_, nullptr)->remove();
    }

    static constexpr int atRest = 180;
    const std::string no_;
    const std::shared_ptr<GameAction> action_;
    std::shared_ptr<GameAction> light_;
};

Dialog_newPlayerCheckIn::Dialog_newPlayerCheckIn(const Args& args)
    : GameDialog("pop_signIn", {"act_signIn7_in", "act_signIn7_out"}) {
    listen({{"btn_pop_7sign_close_evTapped", [this] { dialogHide(); }},
            {"btn_signIn7_general_sign_evTapped", [this] { claim(); }}});
    // The board has to be stored first, as showBoard reads it from board_.
    setBoard(args[0]);
    showBoard();
    own(everyDay(rtAgent, [this] { ask(); }));
}

void Dialog_newPlayerCheckIn::ask() {
    net<Net_signIn>().getNewPlayerCheckInRewardList(bound([this](const Value& error, const Value& board) {
        if (error.truth()) return;
        setBoard(board);
        showBoard();
    }));
}

void Dialog_newPlayerCheckIn::setBoard(const Value& board) {
    board_ = board;
    // The answer is renewed with each board, so it fits the latest one however the dialog is
    // closed.
    setAnswer(board["times"]);
    get<Button>("btn_signIn7_general_sign").setEnabled(!board["isCheckIn"].truth());
}

void Dialog_newPlayerCheckIn::showBoard() {
    using State = Widget_signInReward::State;
    // The cells are about to be replaced, and one that goes while touched might not report the
    // finger's lifting; its tip would stay.
    hideTip();
    // Emptied before the filling, so that the cell of a day stands at index day - 1.
    rewardWidgetList_.clear();
    std::vector<Value> records = Config_signIn::getSignInRewardList(board_["gameList"]);
    if (records.size() > weekDays) records.resize(weekDays);
    const int times = board_["times"].whole();
    get<gameui::WaterflowLayoutPanel>("scr_signIn7_reward")
        .fill(records, [&](gameui::UIBase& in, const Value& record, int day) {
            // Days count from 1, and a claimed status wins over the rest. With `times` 2, only day
            // 1 marked in `statusArr` and `isCheckIn` false, day 1 is claimed, day 2 missed, day 3
            // open and the rest upcoming. Once `isCheckIn` is true no day is open.
            const State state = board_["statusArr"][day].truth()                   ? State::claimed
                                : day <= times                                     ? State::missed
                                : day == times + 1 && !board_["isCheckIn"].truth() ? State::open
                                                                                   : State::upcoming;
            const auto cell = make<Widget_signInReward>(in, record, day, state);
            // The record is captured by value, because the handler runs long after the reference
            // given to this lambda has ended.
            on(cell->evTipsShow, [this, record](Point at) { showTip(record, at); });
            on(cell->evTipsHide, [this] { hideTip(); });
            rewardWidgetList_.push_back(cell);
            return cell;
        });
}

void Dialog_newPlayerCheckIn::claim() {
    // The exchange marks a claim as under way, so a second tap sends nothing until the answer has
    // cleared the mark.
    if (board_["isCheckIn"].truth() || std::exchange(isClaiming_, true)) return;
    net<Net_signIn>().confirmNewPlayerCheckIn(bound([this](const Value& error, const Value& board) {
        isClaiming_ = false;
        // After a failure the board on the screen may be out of date, so it is fetched and drawn
        // again.
        if (error.truth()) return ask();
        setBoard(board);
        // `times` now includes the day just claimed: 3 plays the finish of the cell at index 2.
        // The day is captured at once, as board_ may be replaced while the rewards are on the
        // screen, and its range is checked because `times` comes from the server.
        showRewards(Config_reward::getRewardList(board["reward"]),
                    bound([this, day = board["times"].whole()] {
                        if (day >= 1 && day <= static_cast<int>(rewardWidgetList_.size()))
                            rewardWidgetList_[static_cast<size_t>(day) - 1]->playFinish();
                    }));
    }));
}

void Dialog_newPlayerCheckIn::showTip(const Value& record, Point screen) {
    // The old tip goes first, so there is one at a time.
    hideTip();
    Tip tip = Tip::of(record["basicData"]["tips"]);
    tip.text = format(tip.text, {record["dropData"]["num"][1][1]});
    gameui::UIBase& place = get("cont_signIn7_unit_itemTips");
    tipsWidget_ = make<Widget_itemTips>(place, tip);
    // The touch is given in screen coordinates, so it is turned into the place's own and from
    // there into the world's, where the room for the finger is taken off.
    const Point finger = place.getNode()->localToWorld(place.getNode()->screenToLocal(screen));
    tipsWidget_->standOn({finger.x, finger.y - fingerRoom});
}

void Dialog_newPlayerCheckIn::hideTip() {
    if (tipsWidget_) std::exchange(tipsWidget_, nullptr)->remove();
}
