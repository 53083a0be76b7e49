/*
 * Shows motions on a page of buttons. Each of the first eleven cells makes a fresh picture and
 * starts one motion on it, taken from a table of names and functions; two more roll three large
 * buttons one way or the other, and the last leads to the next page. The page keeps the handle of
 * the latest motion and a flag for the roll, so a tap replaces a motion but can't break into a
 * roll.
 */
#include "framework/gameui/trailer.h"
#include "framework/gameui/trailer_effects.h"
#include "framework/motion/node_transition.h"
#include "game/frame/audio.h"
#include "game/testers/widget_page.h"

namespace {
using gameui::UIBase;
constexpr double motionTime = 1.5, motionWay = 150;

// What moves a picture that is made anew each time.
constexpr struct {
    const char* name;
    // A plain function pointer, so a lambda in the table can't capture anything; what it needs
    // comes in as arguments.
    Handle (*start)(const Agent&, UIBase&);
} motions[] = {
    {"appearIn",
     [](const Agent& a, UIBase& w) { return transition::appearIn(a, w.getNode(), motionTime, 3, 3); }},
    {"appearOut",
     [](const Agent& a, UIBase& w) { return transition::appearOut(a, w.getNode(), motionTime, 3, 3); }},
    {"appearalphaOut",
     [](const Agent& a, UIBase& w) { return transition::appearalphaOut(a, w.getNode(), motionTime, 3, 3); }},
    {"appearMoveIn",
     [](const Agent& a, UIBase& w) {
         // This call takes a point, not a distance like the two below, so the point is worked out
         // from the picture's own place.
         const Point place = w.getNodePosition();
         return transition::appearMoveIn(a, w.getNode(), motionTime, place.x, place.y - motionWay);
     }},
    {"appearMoveOut\nFromDistance",
     [](const Agent& a, UIBase& w) {
         return transition::appearMoveOutFromDistance(a, w.getNode(), motionTime, 0, motionWay);
     }},
    {"moveDistance",
     [](const Agent& a, UIBase& w) {
         return transition::moveDistance(a, w.getNode(), motionTime, 0, motionWay);
     }},
    {"rotation", [](const Agent& a, UIBase& w) { return transition::rotation(a, w.getNode()); }},
    {"scale",
     [](const Agent& a, UIBase& w) { return transition::scale(a, w.getNode(), motionTime, 1, 2, 3, 0.5); }},
    {"scaleIn", [](const Agent& a, UIBase& w) { return transition::scaleIn(a, w.getNode(), motionTime); }},
    {"scaleOut", [](const Agent& a, UIBase& w) { return transition::scaleOut(a, w.getNode(), motionTime); }},
    {"uiNodeAppear\nOutFrom",
     [](const Agent& a, UIBase& w) { return trailer::uiNodeAppearOutFrom(a, w, motionTime, 3, 3, 0.6); }},
};

gameui::Description shownAt(const char* type, double x, double y, gameui::PresentationRecord shown) {
    gameui::Description d;
    d.type = type;
    d.x = x, d.y = y, d.relateAnchory = -0.5;
    d.pssData.push_back(std::move(shown));
    return d;
}

gameui::Description pictureAt(double x, double y, const char* frame) {
    return shownAt(
        "gameui.Node", x, y,
        {"default", gameui::SpriteRecord{"res://ani/asset/general/spi/general_01.plist", frame, {}}});
}
} // namespace

struct MotionPage : testers::WidgetPage {
    explicit MotionPage(WidgetRoom& room) : WidgetPage(room) {
        // Cells fill six to a row in the order of the calls: the last, number 13, lands at 70 +
        // 140 * 1 = 210 and 24 + 54 * 2 = 132.
        int place = 0;
        const auto next = [&](const char* name, std::function<void()> tapped) {
            cell(70 + 140 * (place % 6), 24 + 54 * (place / 6), name, std::move(tapped));
            ++place;
        };
        for (const auto& one : motions)
            next(one.name, [this, start = one.start] {
                // The old motion works on the old picture's node, so it is stopped before that
                // picture goes. There is no picture until the first tap.
                motion.cancel();
                if (picture) picture->remove();
                picture = add(pictureAt(150, 410, "ic_player.png"));
                motion = start(agent, *picture);
            });
        // Gives 300, 415 and 530. The buttons have to be there before the first roll at the end,
        // which gets the whole list.
        for (int i = 0; const char* words : {"First", "Second", "Third"}) addButton(300 + 115 * i++, words);
        next("scorllFlash", [this] { roll(trailer::scorllFlash); });
        next("scorllLeaveFlash", [this] { roll(trailer::scorllLeaveFlash); });
        next("Next page", [] { leaveFor("olderWidgets3"); });
        roll(trailer::scorllFlash);
    }

    void addButton(double y, const char* words) {
        constexpr double middle = 620;
        const gameui::SpriteRecord card{"res://ani/asset/general/spi/frames_01.plist", "s9_card_lit.png",
                                        Box{40, 38, 68, 66}};
        gameui::Description button = shownAt("gameui.Button", middle, y, {"normal", card, 10});
        button.width = 538, button.height = 98, button.touchEnable = true;
        gameui::TextRecord text;
        text.text = words, text.fontHeight = 34, text.title = true;
        // Half of the button's 538 by 98, since a child is placed within its parent.
        gameui::Description label = shownAt("gameui.Label", 269, 49, {"text", text});
        label.width = 300, label.height = 60;
        button.childs.push_back(label);
        const gameui::UIPtr bt = add(button);
        // The label is the button's only child in the description, and front() counts on that. The
        // icon is added to the page and not to the button, so its place is the page's: 620 - 219 =
        // 401.
        buttons.push_back({bt, add(pictureAt(middle - 219, y, "ic_home.png")), bt->getChilds().front()});
    }

    // One after the other: a button can't roll both ways.
    void roll(decltype(trailer::scorllFlash)& way) {
        // exchange() sets the flag and gives its old value: a tap during a roll is dropped, not
        // kept for later. Only the callback at the roll's end clears it.
        if (std::exchange(isRolling, true)) return;
        way(
            agent, buttons, 0.8, [](const std::string& sound) { GameAudio::playOneSound(sound + ".ogg"); },
            [this] { isRolling = false; });
    }

    gameui::UIPtr picture;
    Handle motion;
    std::vector<trailer::ScrollButton> buttons;
    bool isRolling = false;
};

// The room knows the page only as shared_ptr<void>, yet the pointer remembers how to delete a
// MotionPage, so the page's members go with it.
std::shared_ptr<void> newMotionPage(WidgetRoom& room) {
    return std::make_shared<MotionPage>(room);
}
