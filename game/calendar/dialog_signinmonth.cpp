/*
 * Shows the month's rewards in two panels, with a preview of the next one and a button that claims
 * today's, and leads new players to their first week. showBoard builds all the cells from board_,
 * while showToday renews only the button, the titles and the preview, which is all a successful
 * claim needs at first. The week has a path of its own: askWeek fetches it, showWeek updates its
 * button and red point, and openWeek puts its dialog in the calendar's place. When that dialog
 * closes, its last board comes back into week_.
 */
#include "game/calendar/dialog_signinmonth.h"

#include "framework/gameui/item_list.h"
#include "game/frame/pictures.h"
#include "game/frame/server_time.h"
#include "game/general/new_tips.h"
#include "game/session/config_reward.h"
#include "game/session/net_signin.h"
#include "game/session/reward_queue.h"
#include "game/calendar/config_signin.h"
#include "game/calendar/dialog_newplayercheckin.h"

#include <chrono>

using gameui::Button;
using gameui::Label;

namespace {
constexpr int inFirstPanel = 15, inRow = 4;
constexpr Size gap = {85, 85};

// Tomorrow the board begins anew.
bool isLastOfMonth() {
    using namespace std::chrono;
    // today() is taken as a count of days, so the sum is tomorrow's date. On 30 April that is 1
    // May, and the result is true.
    return year_month_day{sys_days(days(today() + 1))}.day() == day(1);
}
} // namespace

// A day of the calendar, or the preview of the next reward.
class Widget_signInRewardMonth : public GameWidget {
  public:
    enum class State { upcoming, open, claimed, preview };

    Widget_signInRewardMonth(gameui::UIBase& father, const Value& record, int day, State state)
        : GameWidget("slt_signin_month", father) {
        showPicture(get("cont_signin_month_chip_icon"), record["textureData"]["icon"]);
        get<Label>("txt_signin_month_number").setText(Config_signIn::captionOf(record));
        get<Label>("fnt_signin_month_date_number").setText(day);
        get("spi_signin_month_date").setVisible(state != State::preview);
        setState(state);
    }

    void setState(State state) {
        get("spi_signin_month_select_1").setVisible(state == State::open);
        get("spi_signin_month_select_2").setVisible(state == State::open);
        get("spi_signin_month_done_ok").setVisible(state == State::claimed);
        // Claimed days and the preview can't be pressed. This also runs on a cell already on the
        // screen, when its day has just been claimed.
        get<Button>("btn_signin_month").setEnabled(state == State::upcoming || state == State::open);
    }
};

namespace {
using State = Widget_signInRewardMonth::State;

// The room at the head of a row that the button below takes.
struct Gap : GameWidget {
    explicit Gap(gameui::UIBase& father) : GameWidget("slt_noticeSpi", father) {
        setSize(gap.width, gap.height);
    }
};
} // namespace

Dialog_signInMonth::Dialog_signInMonth(const Args& args)
    : GameDialog("pop_signin_month", {"act_signIn_month_in", "act_signIn_month_out"}), board_(args[0]) {
    get("btn_signin_month_signin7").hide();
    listen(
        {{"btn_signin_month_close_evTapped", [this] { dialogHide(); }},
         {"btn_signin_month_get_evTapped", [this] { claim(); }},
         {"btn_signin_month_signin7_evTapped", [this] { askWeek(Open::always); }},
         {"btn_signIn7_first_evTapped", [this] { dialogHide([] { openDialog("Dialog_recharge", {2}); }); }}});
    showBoard();
    own(everyDay(rtAgent, [this] { ask(); }));
}

// The week is asked for only now, not in the constructor, because its answer may open another
// dialog over this one.
void Dialog_signInMonth::onShown() {
    askWeek(Open::whenUnclaimed);
}

// The board as it is now: a day has ended, or a claim has failed.
void Dialog_signInMonth::ask() {
    net<Net_signIn>().getMonthCheckInRewardList(bound([this](const Value& error, const Value& board) {
        if (error.truth()) return;
        board_ = board;
        showBoard();
        // The week's button and red point are renewed too, but a change of day or a failed claim
        // must not open the week by itself.
        askWeek(Open::never);
    }));
}

void Dialog_signInMonth::showBoard() {
    rewardList_ = Config_signIn::getSignInRewardList(board_["gameList"]);
    // The first panel is filled before the second and gaps are not added, so day n stays at index
    // n - 1 for claimed.
    rewardWidgetList_.clear();
    const int count = static_cast<int>(rewardList_.size()), times = board_["times"].whole();
    const auto cell = [this, times](gameui::UIBase& in, int day) {
        // With `times` 4 and `isCheckIn` false, days 1 to 4 are claimed, 5 is open and the rest
        // are upcoming. Unlike the week, the month has no missed days.
        const State state = day <= times                                       ? State::claimed
                            : day == times + 1 && !board_["isCheckIn"].truth() ? State::open
                                                                               : State::upcoming;
        rewardWidgetList_.push_back(
            make<Widget_signInRewardMonth>(in, rewardList_[static_cast<size_t>(day) - 1], day, state));
        return rewardWidgetList_.back();
    };
    // 30 rewards are split into 15 and 15, 31 into 15 and 16.
    const int first = std::min(count, inFirstPanel), second = count - first;
    get<gameui::WaterflowLayoutPanel>("scr_signin_month_1").fill(first, cell);
    // The last row begins with a gap.
    const int before = second / inRow * inRow;
    // `before` counts the places in full rows. For 15 rewards it is 12, so 16 places are filled
    // and the 13th is the gap. For 16 it is 16, the rows come out even and no gap is added.
    get<gameui::WaterflowLayoutPanel>("scr_signin_month_2")
        .fill(second + (second > before ? 1 : 0),
              [this, cell, first, before](gameui::UIBase& in, int place) -> gameui::ListItem {
                  if (place == before + 1) return make<Gap>(in);
                  // Places after the gap are one ahead of their rewards. With 30 rewards, place 12
                  // is day 27, place 14 is day 28 and place 16 is day 30.
                  return cell(in, first + place - (place > before ? 1 : 0));
              });
    showToday();
}

void Dialog_signInMonth::showToday() {
    // Kept from going below 0, as it becomes an index into rewardList_ below.
    const int times = std::max(0, board_["times"].whole());
    const bool isOpen = !board_["isCheckIn"].truth();
    get<Button>("btn_signin_month_get").setEnabled(isOpen);
    get<Label>("fnt_signin_month_date_number").setText(times);
    // `next` counts from 0, so `times` itself points at the day after the last claimed one: 12
    // gives day 13. Once the month's last day is claimed it goes back to 0, the first reward.
    const int next = isOpen || !isLastOfMonth() ? times : 0;
    const bool isAny = next < static_cast<int>(rewardList_.size()); // the 31st brings nothing
    get("spi_signin_month_title_1").setVisible(isAny && isOpen);
    get("spi_signin_month_title_2").setVisible(isAny && !isOpen);
    // The old preview leaves before a new one is put into the same place, and also when there is
    // none to follow.
    if (const auto before = std::exchange(preViewWidget_, nullptr)) before->remove();
    if (isAny)
        preViewWidget_ =
            make<Widget_signInRewardMonth>(get("cont_signin_month_reward"),
                                           rewardList_[static_cast<size_t>(next)], next + 1, State::preview);
}

void Dialog_signInMonth::claim() {
    // Taps are ignored once today is claimed or while an answer is awaited.
    if (board_["isCheckIn"].truth() || std::exchange(isClaiming_, true)) return;
    net<Net_signIn>().confirmMonthCheckIn(bound([this](const Value& error, const Value& board) {
        isClaiming_ = false;
        if (error.truth()) return ask();
        claimed(board);
    }));
}

void Dialog_signInMonth::claimed(const Value& board) {
    board_ = board;
    // The button and the preview change at once, but the day's cell is marked only after the
    // rewards have been shown, so showBoard is not called here.
    showToday();
    showRewards(Config_reward::getRewardList(board["reward"]), bound([this, day = board["times"].whole()] {
                    // The day comes from the server, so it is checked before it serves as an
                    // index.
                    if (day >= 1 && day <= static_cast<int>(rewardWidgetList_.size()))
                        rewardWidgetList_[static_cast<size_t>(day) - 1]->setState(State::claimed);
                }));
}

void Dialog_signInMonth::askWeek(Open open) {
    net<Net_signIn>().getNewPlayerCheckInRewardList(
        bound([this, open](const Value& error, const Value& week) {
            if (error.truth()) return;
            week_ = week;
            showWeek();
            // The button and the red point are up to date by now, whatever follows. A calendar on
            // its way out opens nothing, and neither does a week that is over.
            if (isHiding() || week["times"].whole() >= weekDays) return;
            if (open == Open::always || (open == Open::whenUnclaimed && !week["isCheckIn"].truth()))
                openWeek();
        }));
}

void Dialog_signInMonth::showWeek() {
    const bool isOver = week_["times"].whole() >= weekDays;
    get("btn_signin_month_signin7").setVisible(!isOver);
    // The old red point is removed first, so repeated answers don't pile them up, and none is left
    // once the day is claimed or the week is over.
    if (newPlayerCheckInRedPointAct_) std::exchange(newPlayerCheckInRedPointAct_, nullptr)->remove();
    if (isOver || week_["isCheckIn"].truth()) return;
    newPlayerCheckInRedPointAct_ = make<Action_newTips>(get("cont_signin_month_signin7_act_newmsg"));
    newPlayerCheckInRedPointAct_->showNewTips();
}

// The calendar makes way for it meanwhile.
void Dialog_signInMonth::openWeek() {
    const auto week = openDialog<Dialog_newPlayerCheckIn>(Args{week_});
    // The calendar hides only when the week is fully shown, so the screen isn't empty in between.
    on(week->evShown, [this] { hide(); });
    // A plain pointer is enough, since the week itself sends this event. A shared one held by its
    // own event would keep the week alive. Its board is taken over, so a claim made there shows
    // here without asking the server.
    on(week->evClosing, [this, week = week.get()] {
        week_ = week->board();
        showWeek();
        show();
    });
}
