/*
 * Fills the bar with a stage's city and number when both are given, and turns a tap on the button
 * into evMasterHit. Speech goes through one bubble at a time: talkShow replaces the bubble that is
 * there, and talkRemove takes it away. speakAside chooses the tail only for bubbles made after it.
 */
#include "game/match/titles/widget_titlemaster.h"

#include "engine/view/textkeys.h"
#include "game/general/talk_bubble.h"

using gameui::Label;

Widget_titleMaster::Widget_titleMaster(gameui::UIBase& father, const std::string& city,
                                       const std::string& level)
    : GameWidget("unit_titleMaster", father) {
    const bool isLevel = !city.empty() && !level.empty();
    get("s9_titleMaster_stage_bg").setVisible(isLevel);
    if (isLevel) {
        Label& name = get<Label>("txt_titleMaster_chapter_name");
        // The layout's text is the pattern and is overwritten by the result, so it can be filled
        // in only once.
        name.setText(format(name.getText(), {textkeys::replace(city)}));
        get<Label>("fnt_titleMaster_stage_num").setText(level);
    }
    isShowMasterHit(!isLevel);
    listen({{"btn_titleMaster_rec_evTapped", [this] { evMasterHit(); }}});
}

void Widget_titleMaster::isShowMasterHit(bool isOwned) {
    get("btn_titleMaster_rec").setVisible(!isOwned);
}

void Widget_titleMaster::talkShow(const Value& tips, double seconds, std::function<void()> over) {
    talkRemove();
    bubble_ = make<Widget_talkEnemy>(get("cont_titleEnemy_talkPlayer"));
    if (isAside_) {
        bubble_->symbols()["spi_talkEnemy_tail"].hide();
        bubble_->symbols()["spi_talkEnemy_tail_side"].show();
    } else
        bubble_->leaveMiddleFree();
    bubble_->showTips(tips, seconds, [this, over = std::move(over)] {
        talkRemove();
        if (over) over();
    });
}

void Widget_titleMaster::speakAside() {
    constexpr double fits = 0.86; // on a narrow phone
    isAside_ = true;
    get("cont_titleEnemy_talkPlayer").setPosition(200, -7);
    get("cont_titleEnemy_talkPlayer").setScale(fits);
}

void Widget_titleMaster::talkRemove() {
    // bubble_ is emptied before remove(), so a call that comes back here during the removal finds
    // nothing to remove twice.
    if (const auto bubble = std::exchange(bubble_, nullptr)) bubble->remove();
}
