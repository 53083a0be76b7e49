/*
 * Shows one property as a number, with a bar or a paleness that follows it and the sum of recent
 * changes beside it. For another cue, setInfo writes the number at once and lets only the fill
 * glide there; update counts number and fill together. Either cancels the running transition
 * before it starts its own from filled_, the last value drawn, so an interrupted movement goes on
 * without a jump.
 */
#include "game/cueshow/widget_cuepropertyrow.h"

#include "framework/gameui/plain_widgets.h"
#include "framework/motion/transition.h"
#include "game/frame/action.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

using gameui::Label;

// Rises beside a number and stands there for a while. What comes meanwhile is added to it.
class Action_newCueAddNum : public GameAction {
  public:
    explicit Action_newCueAddNum(gameui::UIBase& father) : GameAction("act_addNum", father) {}

    // Changes that come before the clip has ended are summed: +3 and then -5 reads -2, played with
    // the second clip. The end of the clip sets the sum back to 0 and hides the number.
    void addNumByNum(int change, const std::string& unit) {
        const char* clip = sum_ == 0 ? "act_addNum" : "act_addNum_more";
        sum_ += change;
        symbols().get<Label>("fnt_addNum").setText((sum_ < 0 ? "-" : "+") + std::to_string(std::abs(sum_)) + unit);
        playAction(clip, [this] { clear(); });
    }
    void clear() {
        sum_ = 0;
        hide();
    }

  private:
    int sum_ = 0;
};

Widget_cuePropertyRow::Widget_cuePropertyRow(gameui::UIBase& father, const Layout& layout, CueProperty key)
    : GameWidget(layout.key, father), key_(key), layout_(layout) {
    get<Label>(layout.title).setText(Config_newCue::getCuePropertyNameList()[key]);
}

// A count passes through fractions. Rounded down, 7.9 is written as 7, so a rising number reaches
// its last value only when the count does.
void Widget_cuePropertyRow::write(double value) {
    get<Label>(layout_.number)
        .setText(std::to_string(static_cast<int>(std::floor(value))) +
                 Config_newCue::getExchangeList()[key_]);
}

void Widget_cuePropertyRow::glide(double value) {
    // Kept on each frame, since the next transition starts from here.
    filled_ = value;
    fill(value);
}

void Widget_cuePropertyRow::setInfo(const Cue& cue) {
    // A sum still on show belongs to the cue before and must not run on into changes of this one.
    if (change_) change_->clear();
    property_ = cueValue(cue, key_, mode_);
    write(*property_);
    counting_.cancel();
    counting_ =
        transition::change(rtAgent, cueGlideTime, filled_, *property_, [this](double now) { glide(now); });
}

bool Widget_cuePropertyRow::update(const Cue& cue) {
    const int value = cueValue(cue, key_, mode_);
    // property_ is where the count is going, not what is on the screen. The same value again
    // during a count is therefore no change, and the count goes on undisturbed.
    if (!property_ || *property_ == value) return false;
    const int change = value - *property_;
    property_ = value;
    counting_.cancel();
    counting_ = transition::change(rtAgent, countTime, filled_, value, [this](double now) {
        write(now);
        glide(now);
    });
    if (!change_) change_ = make<Action_newCueAddNum>(get(layout_.change));
    change_->addNumByNum(change, Config_newCue::getExchangeList()[key_]);
    return true;
}

Widget_cuePropertyDebug::Widget_cuePropertyDebug(gameui::UIBase& father, int place)
    : Widget_cuePropertyRow(
          father,
          {"slt_cueProperty", "txt_cueProperty_title", "fnt_cueProperty_num", "cont_cueProperty_act_addNum"},
          Config_newCue::getDebugPropertyIdx()[place - 1]) {
    Config_newCue::createDebugPropertyBg(get("cont_cueProperty_bg"), place);
    Config_newCue::createDebugPropertyIcon(get("cont_cueProperty_type_icon"), place);
    get("nbar_cueProperty").getNode()->setMaskColor(cueColor(key_));
}

// Properties have no upper end, so the bar is never quite full.
void Widget_cuePropertyDebug::fill(double value) {
    // The value at which the bar is half full: 30 gives 30 / 60, and 90 gives 90 / 120, three
    // quarters. Negative values are taken as 0, which also keeps the divisor at 30 or more.
    constexpr double half = 30;
    value = std::max(0.0, value);
    get<gameui::LoadingBar>("nbar_cueProperty").setPercent(value / (value + half));
}

Widget_cuePropertyNormal::Widget_cuePropertyNormal(gameui::UIBase& father, int place)
    : Widget_cuePropertyRow(father,
                            {"slt_cuePropertySecond", "txt_cuePropertySecond_title",
                             "fnt_cuePropertySecond_num", "cont_cuePropertySecond_act_addNum"},
                            Config_newCue::getNormalPropertyIdx()[place - 1]) {}

void Widget_cuePropertyNormal::fill(double value) {
    // Compared with 1 because the value glides through fractions: 0.4 on the way from 0 to 1 is
    // still pale.
    rootNode().setAlpha(value < 1 ? 0.55 : 1);
}
