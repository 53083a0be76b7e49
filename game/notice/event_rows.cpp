/*
 * Builds the rows of an event's page from the activity's fields. A step's row lays out what is
 * paid and won, reports a tap through evGetReward, and gets its state from outside through
 * setStatu. The row for a gift code does its own asking instead: exchange checks the text, sends
 * it, and hands the outcome to tell, which looks up the words for it.
 */
#include "game/notice/event_rows.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/base/text_view.h"
#include "game/frame/pictures.h"
#include "game/rules/errors.h"
#include "game/session/net_mail.h"
#include "game/session/net_props.h"

#include <algorithm>

using gameui::Label;

namespace {
constexpr int places = 4;     // for things on the row of a step
// In a swap, places 1 and 2 hold what is paid, 3 and 4 what is won.
constexpr int firstWon = 3;   // of them when something is paid
constexpr double arrowRoom = 44; // between the second place and the third
constexpr int redeemed = 1;   // beside the server's errors
constexpr double fieldEdge = 16; // of the frame around the field, as its layout leaves it
constexpr double hintAlpha = 0.6;

struct Verdict {
    int code;
    const char* text;
};
// Codes of the check on the phone, of the server and of success share this table, so they must all
// differ: the search takes the first match.
constexpr Verdict verdicts[] = {
    {codeIsEmpty, "${CDK_EMPTY}"},       {codeHasBlanks, "${CDK_BLANKS}"},
    {errors::wrongCode, "${CDK_WRONG}"}, {errors::redeemedAlready, "${CDK_REDEEMED}"},
    {errors::usedUp, "${CDK_USED}"},     {errors::codeExpired, "${CDK_EXPIRED}"},
    {redeemed, "${CDK_DONE}"},
};

// Place 3 becomes "03" at the end of the name. The zero is fixed, so this suits places of one
// digit only.
std::string numbered(const char* name, int place) {
    return std::string(name) + "0" + std::to_string(place);
}
} // namespace

Widget_eventGeneral::Widget_eventGeneral(gameui::UIBase& father, const activityData& activity, const Value& row)
    : GameWidget(row["ccsName"].text(), father) {
    auto& words = get<Label>("txt_noticeEventDesc_txt");
    const bool isTime = row["ccsName"].text() == "slt_noticeEventTime";
    if (isTime) {
        const bool isForever = activity.getValue("isForever").truth();
        get("txt_noticeEventDesc_txt_forever").setVisible(isForever);
        words.setVisible(!isForever);
    }
    // The label is measured with the layout's text and again with the new one. If it grows from 20
    // to 60, the row gets 40 higher and the label moves by 40. A shorter text gives a negative
    // difference and shrinks the row in the same way.
    const double before = words.getSize().height;
    words.setText(activity.getValue(row["content"].text()).text());
    const double more = words.getSize().height - before;
    if (isTime || more == 0) return;
    setSize(getSize().width, getSize().height + more);
    words.move(0, more);
}

Widget_eventImage::Widget_eventImage(gameui::UIBase& father, const activityData& activity, const Value& row)
    : GameWidget("slt_noticeSpi", father) {
    gameui::UIBase& place = get("cont_noticeSpi_spi");
    showPicture(place, activity.getValue(row["content"].text()));
    // If showPicture has put nothing there, the row keeps the layout's size; otherwise it takes
    // that of the last child.
    if (!place.getNode()->children().empty()) {
        const Size size = place.getNode()->children().back()->getSize();
        setSize(size.width, size.height);
    }
    const Value& at = activity.getValue("position");
    if (activity.getValue("type").text() != "onlyShowTime" || !at.isTable()) return;
    // The table is flat: 1 and 2 are x and y of the first label, 3 and 4 those of the second.
    // Where x is missing, the label stays as the layout has it.
    const auto write = [&](const char* name, int x, const std::string& text) {
        if (at[x].isNothing()) return;
        get<Label>(name).setText(text);
        get(name).setPosition(at[x].number(), at[x + 1].number());
    };
    const bool isForever = activity.getValue("isForever").truth();
    write("fnt_noticeSpi_time_1", 1, isForever ? "${NEWS_FOREVER}" : activity.getValue("time").text());
    write("fnt_noticeSpi_time_2", 3, activity.getValue("limitTime").text());
}

Widget_eventRwardIcon::Widget_eventRwardIcon(gameui::UIBase& father, const ActivityThing& thing, int owned)
    : GameWidget("slt_eventReward", father), count_(thing.count) {
    showPicture(get("cont_eventReward_icon"), thing.drop["textureData"]["icon"]);
    // Zero is a count too and is shown, as in 0/5; only a negative number leaves the count of the
    // thing alone.
    if (owned >= 0)
        setNum(owned);
    else
        get<Label>("fnt_eventReward_goodsNum").setText(format("%'d", {count_}));
}

void Widget_eventRwardIcon::setNum(int owned) {
    get<Label>("fnt_eventReward_Num").setText(format("%d/%d", {owned, count_}));
}

Widget_eventCondition::Widget_eventCondition(gameui::UIBase& father, const activityData& activity, int step)
    : GameWidget("slt_noticeEventConditions", father), activity_(activity), step_(step) {
    const Config_activity::Deal deal = Config_activity::getRewardData(activity, step);
    const bool isSwap = !deal.paid.empty();
    get("spi_noticeEventConditions_exchange").setVisible(isSwap);
    const auto put = [this, isSwap](int place, const ActivityThing& thing, int owned = -1) {
        gameui::UIBase &frame = get(numbered("s9_noticeEventConditions_icon_", place)),
                       &box = get(numbered("nod_noticeEventConditions_slt_task_icon_", place));
        frame.show();
        // The gap after place 2 is needed only between the two sides of a swap. Otherwise places 3
        // and 4 move up by it, frame and icon together.
        if (!isSwap && place >= firstWon) frame.move(-arrowRoom, 0), box.move(-arrowRoom, 0);
        return make<Widget_eventRwardIcon>(box, thing, owned);
    };
    int place = 1;
    // Two prices fit: after the second, place is 3 and further ones are left out of the row. The 0
    // stands until setStatu puts in the real count.
    for (const ActivityThing& thing : deal.paid)
        if (place < firstWon) prices_.push_back({put(place++, thing, 0), thing.indexType()});
    // After a single price place is 2, and the jump to 3 keeps what is won on its own side.
    // Without a swap, place is still 1 and all four can be used.
    if (isSwap) place = firstWon;
    for (const ActivityThing& thing : deal.won)
        if (place <= places) put(place++, thing);
    listen({{"btn_noticeEventConditions_get_evTapped", [this] { evGetReward(step_); }}});
    // Has to come after prices_ is filled, since it also writes how many the player owns. The
    // empty entry counts as a step still ahead, so the button starts disabled.
    setStatu({});
}

void Widget_eventCondition::setStatu(const Value& entry) {
    const int status = entry["status"].whole(Net_activity::ahead);
    get<gameui::Button>("btn_noticeEventConditions_get").setEnabled(status == Net_activity::reached);
    get("spi_noticeEventConditions_done_text").setVisible(status == Net_activity::collected);
    get("spi_noticeEventConditions_get_text").setVisible(status != Net_activity::collected);
    // While the step is ahead, the title tells how far the player has come; from then on it tells
    // the target, whatever the schedule says.
    const int number =
        status == Net_activity::ahead ? entry["schedule"].whole() : activity_.getTargetValue(step_);
    get<Label>("txt_noticeEventConditions_title")
        .setText(format(activity_.getValue("contents")[step_]["target"].text(), {number}));
    // Counted anew with each status, because what the player owns may have changed since.
    for (const Price& one : prices_) one.icon->setNum(net<Net_props>().getPropsCount(one.indexType));
}

Widget_eventCDK::Widget_eventCDK(gameui::UIBase& father) : GameWidget("slt_noticeEventCDK", father) {
    const Size frame = get("s9_noticeEventCDK_is").getSize();
    // The edge is taken off on both sides: a frame 300 wide leaves 300 - 2 * 16 = 268 for the
    // field.
    field_ =
        displayTextView(*get("cont_noticeEventCDK_input").getNode(), frame.width - 2 * fieldEdge, frame.height);
    field_->setHint(textkeys::replace("${CDK_HINT}"));
    field_->setHintColor({1, 1, 1, hintAlpha});
    // The verdict belongs to the code that was sent, so it goes as soon as another is being typed.
    whileTyping(rtAgent, field_, [this](const std::string&) { get("txt_noticeEventCDK_desc").hide(); });
    listen({{"btn_noticeEventCDK_exchange_evTapped", [this] { exchange(); }}});
}

void Widget_eventCDK::exchange() {
    // Taps during a request are dropped, so the same code isn't sent twice before the reply.
    if (isAsking_) return;
    const std::string code = typedIn(field_);
    // Zero means that the code passed the check. Any other result is told at once, and nothing is
    // sent.
    if (const int wrong = limitStringForCDK(code)) return tell(wrong);
    isAsking_ = true;
    net<Net_activity>().getCDKReward(code, bound([this](const Value& error, const Value&) {
        isAsking_ = false;
        tell(error.truth() ? error.whole() : redeemed);
        // Only a success has the mails fetched anew; nothing here waits for them, hence the empty
        // callback.
        if (!error.truth()) net<Net_mail>().updateMailList([](const Value&, const std::vector<Value>&) {});
    }));
}

void Widget_eventCDK::tell(int code) {
    const auto* const verdict = std::find_if(std::begin(verdicts), std::end(verdicts),
                                             [code](const Verdict& one) { return one.code == code; });
    auto& words = get<Label>("txt_noticeEventCDK_desc");
    // A code that isn't in the table gets an empty text, which also clears the verdict before it.
    words.setText(verdict == std::end(verdicts) ? "" : verdict->text);
    words.show();
}

void Widget_eventCDK::release() {
    // The field comes from displayTextView and not from the layout, so it is removed here, before
    // the base class releases the widget. field_ is emptied first, so a second release leaves it
    // alone.
    if (const TextViewPtr gone = std::exchange(field_, nullptr)) gone->remove();
    GameWidget::release();
}
