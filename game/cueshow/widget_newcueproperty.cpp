/*
 * Keeps a technique ring and nine property rows on the same cue. setCue puts them all on a cue
 * without counting, while updateCue lets the changed rows count one after the other and then calls
 * back with true. A count that is replaced, or ended by setCue or release, calls back with false.
 */
#include "game/cueshow/widget_newcueproperty.h"

#include "game/cueshow/widget_cuepropertyrow.h"
#include "game/cueshow/widget_cuepropertytec.h"

#include <string>

Widget_newCueProperty::Widget_newCueProperty(gameui::UIBase& father, CueValue mode)
    : GameWidget("unit_cueDesc_1", father) {
    tec_ = make<Widget_cuePropertyTec>(get("cont_cueProperty_tec"));
    for (int i = 1; i <= 3; ++i)
        rows_.push_back(make<Widget_cuePropertyDebug>(get("cont_cueProperty_" + std::to_string(i)), i));
    for (int i = 1; i <= 6; ++i)
        rows_.push_back(
            make<Widget_cuePropertyNormal>(get("cont_cuePropertySecond_" + std::to_string(i)), i));
    setMode(mode);
}

// Only stores the mode; the numbers follow with the next setCue or updateCue.
void Widget_newCueProperty::setMode(CueValue mode) {
    tec_->setMode(mode);
    for (const auto& row : rows_) row->setMode(mode);
}

void Widget_newCueProperty::setCue(const CuePtr& cue) {
    next_.cancel();
    // A null pointer means the cue already held, so the first call needs a real one.
    if (cue) cue_ = cue;
    tec_->setInfo(*cue_);
    for (const auto& row : rows_) row->setInfo(*cue_);
    std::exchange(counted_, {})(false);
}

void Widget_newCueProperty::updateCue(const CuePtr& cue, gameui::ClipEnd counted) {
    next_.cancel();
    if (cue) cue_ = cue;
    tec_->setInfo(*cue_);
    gameui::ClipEnd before = std::exchange(counted_, std::move(counted));
    countFrom(0);
    // Called last, when the new count is already in place, so that this call does not overwrite
    // what the former callback may start.
    before(false);
}

void Widget_newCueProperty::countFrom(size_t row) {
    // Rows without a change are passed over and take no time; if none has changed, true is
    // reported at once.
    for (; row < rows_.size(); ++row)
        if (rows_[row]->update(*cue_)) {
            next_ = rtAgent->after(Widget_cuePropertyRow::countTime, [this, row] { countFrom(row + 1); });
            return;
        }
    std::exchange(counted_, {})(true);
}

void Widget_newCueProperty::release() {
    GameWidget::release();
    std::exchange(counted_, {})(false);
}
