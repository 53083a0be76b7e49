/*
 * Holds small widgets used by several screens: tooltips, the start panel with its speaking host,
 * and a changing line of text. Tooltip and other frames get their size and text fit from the same
 * function. The panel passes its buttons on as events and makes the host only when she has
 * something to say, letting go of her as soon as she is sent off.
 */
#include "game/general/widgets.h"

#include "engine/core/app.h"
#include "engine/view/display.h"
#include "engine/view/text.h"
#include "framework/gameui/button.h"
#include "game/general/guide_bubble.h"

#include <algorithm>
#include <cmath>

using gameui::Label;

void fillTip(const gameui::Symbols& symbols, const char* frame, const char* text, const Tip& tip,
             double margin) {
    symbols[frame].setSize(tip.width, tip.height);
    Label& label = symbols.get<Label>(text);
    // The margin counts on both sides: a tip of 300 by 100 with margin 18 leaves the text 264 by
    // 92.
    label.text().setFit(Text::Fit::wrap, tip.width - 2 * margin, tip.height - 8);
    label.setText(tip.text);
}

Widget_itemTips::Widget_itemTips(gameui::UIBase& father, const Tip& tip)
    : GameWidget("unit_itemTips", father), size_{tip.width, tip.height} {
    fillTip(symbols(), "s9_itemTips_bg", "txt_itemTips_content", tip);
}

// Works in screen coordinates first, then turns the corner into those of the father, so the widget
// must already hang there.
void Widget_itemTips::standOn(Point foot) {
    static constexpr double edge = 12;
    const Size screen = display().getContentSize();
    const auto clear = [](double from, double length, double room) {
        // On a screen 1000 wide, a tip of 200 that would start at 950 starts at 788, and one at
        // -30 starts at 12. For a tip too long for the screen the near edge wins.
        return std::max(edge, std::min(from, room - edge - length));
    };
    const DisplayNode& place = *rootNode().father()->getNode();
    const Point corner = place.worldToLocal({clear(foot.x - size_.width / 2, size_.width, screen.width),
                                             clear(foot.y - size_.height, size_.height, screen.height)});
    // The length of the father's unit step on the screen is its scale. At 0.5 the tip is scaled by
    // 2 and looks as large as elsewhere; hypot keeps this right under rotation, too.
    const Point origin = place.localToWorld({}), aside = place.localToWorld({1, 0});
    setScale(1 / std::hypot(aside.x - origin.x, aside.y - origin.y));
    setPosition(corner.x, corner.y);
}

Widget_readyStart::Widget_readyStart(gameui::UIBase& father) : GameWidget("unit_readyStart", father) {
    listen({{"btn_readyStart_info_evTapped", [this] { evInfo(); }},
            {"btn_readyStart_start_evTapped", [this] { evStart(); }},
            {"btn_readyStart_rank_evTapped", [this] { evRank(); }}});
}

void Widget_readyStart::setIsHaveOLNum(bool visible) {
    get("spi_readyStart_ol_num_icon").setVisible(visible);
    get("txt_readyStart_ol_num_text").setVisible(visible);
}

void Widget_readyStart::setClubCountOL(int count) {
    Label& text = get<Label>("txt_readyStart_ol_num_text");
    // Kept at the first call, because setText overwrites the pattern that later counts need.
    if (format_.empty()) format_ = text.getText();
    text.setText(format(format_, {count}));
}

void Widget_readyStart::setStartBtnState(bool enabled) {
    get<gameui::Button>("btn_readyStart_start").setEnabled(enabled);
}

void Widget_readyStart::showMasterTips(const Value& guide, std::function<void()> over) {
    // A host who is still there goes on with the new guide; no second one is made.
    if (!host_) host_ = make<Action_guideGeneral>(get("cont_readyStart_unit_gameGuide"));
    host_->setDescAndSound(guide, 0, std::move(over));
}

void Widget_readyStart::hideMasterTips(std::function<void()> gone) {
    // Without a host `gone` isn't called.
    if (!host_) return;
    // host_ is emptied at once, while the lambda keeps her alive until she has left. A
    // showMasterTips in the meantime therefore makes a new host.
    host_->guideHide([host = std::exchange(host_, nullptr), gone = std::move(gone)] {
        host->remove();
        if (gone) gone();
    });
}

void Widget_readyStart::greet(const Value& guide) {
    static constexpr double bubbleStays = 0.5; // seconds
    showMasterTips(guide, bound([this] { rtAgent->after(bubbleStays, [this] { hideMasterTips(); }); }));
}

NoticeTips::NoticeTips(Label& text, const Value& tips)
    : GameObject(text.getRtAgent()), text_(text), texts_(tips["desc"]) {
    // The first text comes now, not after the first delay.
    next();
    rtAgent->onTimer(tips["delayTime"].number(4), [this] { next(); });
}

void NoticeTips::next() {
    // Texts count from 1, and the same one may come twice in a row. An empty list leaves the label
    // as it was.
    if (texts_.size() > 0)
        text_.setText(texts_[static_cast<int>(app().random.whole(1, texts_.size()))].text());
}
