#include "game/cueshow/widget_cuepropertyrow.h"

#include "framework/gameui/plain_widgets.h"
#include "framework/motion/transition.h"
#include "game/frame/action.h"

#include <cmath>
#include <cstdlib>

using gameui::Label;

const CuePropertyKind cuePropertyDebug = {"slt_cueProperty",
                                          "txt_cueProperty_title",
                                          "fnt_cueProperty_num",
                                          "cont_cueProperty_act_addNum",
                                          &Config_newCue::getDebugPropertyIdx,
                                          true};
const CuePropertyKind cuePropertyNormal = {"slt_cuePropertySecond",
                                           "txt_cuePropertySecond_title",
                                           "fnt_cuePropertySecond_num",
                                           "cont_cuePropertySecond_act_addNum",
                                           &Config_newCue::getNormalPropertyIdx,
                                           false};

// Floats up beside a number.
class Action_newCueAddNum : public GameAction {
  public:
    explicit Action_newCueAddNum(gameui::UIBase& father) : GameAction("act_addNum", father) {}

    void addNumByNum(const std::string& text) {
        symbols().get<Label>("fnt_addNum").setText(text);
        play("act_addNum", [this] { hide(); });
    }
};

Widget_cuePropertyRow::Widget_cuePropertyRow(gameui::UIBase& father, const CuePropertyKind& kind,
                                             size_t place)
    : GameWidget(kind.layout, father), kind_(kind), key_(kind.keys()[place - 1]),
      change_(make<Action_newCueAddNum>(get(kind.change))) {
    get<Label>(kind.title).setText(Config_newCue::getCuePropertyNameList()[key_]);
    if (!kind.isTuned) return;
    Config_newCue::createDebugPropertyBg(get("cont_cueProperty_bg"), static_cast<int>(place));
    Config_newCue::createDebugPropertyIcon(get("cont_cueProperty_type_icon"), static_cast<int>(place));
    get("nbar_cueProperty").getNode()->setMaskColor(cueColor(key_));
}

void Widget_cuePropertyRow::write(double value) {
    const auto whole = static_cast<int>(std::floor(value));
    get<Label>(kind_.number).setText(std::to_string(whole) + Config_newCue::getExchangeList()[key_]);
    if (!kind_.isTuned) rootNode().setAlpha(whole ? 1 : 0.55);
}

// Properties have no upper end, so a bar is never quite full.
void Widget_cuePropertyRow::fill(double value) {
    constexpr double half = 30;
    shown_ = value;
    if (kind_.isTuned) get<gameui::LoadingBar>("nbar_cueProperty").setPercent(value / (value + half));
}

void Widget_cuePropertyRow::setInfo(const Cue& cue) {
    change_->hide();
    property_ = cueValue(cue, key_, mode_);
    write(*property_);
    counting_.cancel();
    counting_ =
        transition::change(rtAgent, cueGlideTime, shown_, *property_, [this](double now) { fill(now); });
}

bool Widget_cuePropertyRow::update(const Cue& cue) {
    const int value = cueValue(cue, key_, mode_);
    if (!property_ || *property_ == value) return false;
    const int change = value - *property_;
    property_ = value;
    counting_.cancel();
    counting_ = transition::change(rtAgent, countTime, shown_, value, [this](double now) {
        write(now);
        fill(now);
    });
    change_->addNumByNum((change > 0 ? "+" : "-") + std::to_string(std::abs(change)) +
                         Config_newCue::getExchangeList()[key_]);
    return true;
}
