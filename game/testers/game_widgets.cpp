/*
 * Lays out a screen of player widgets: a row of numbers that can be dragged, two power displays
 * and a title that changes. The constructor builds the three groups and then the cell that leads
 * on. Each group brings its own cells, whose functions change the widgets or report their events
 * as text. The powers are kept in the page, since a later tap needs them again; the title's place
 * in its list lives in its cell's function.
 */
#include "engine/core/app.h"
#include "engine/view/text.h"
#include "game/older/free_list.h"
#include "game/player/player_chart.h"
#include "game/player/title_change.h"
#include "game/testers/widget_page.h"

struct GamePage : testers::WidgetPage {
    explicit GamePage(WidgetRoom& room) : WidgetPage(room) {
        showRow();
        showPowers();
        showTitle();
        cell(800, 560, "Next page", [] { leaveFor("olderWidgets5"); });
    }

    // Numbers that lie where the finger leaves them, once they can be touched.
    void showRow() {
        gameui::UIBase &strip = place(480, 90, 900, 120), &father = place(480, 90);
        // The row calls this for the node of number i. The cell reaches 60 to either side of the
        // node's origin and 40 up and down, so it is 120 by 80 around that point.
        const auto number = [&](int i) {
            const NodePtr node = father.getNode()->createNode();
            testers::newCell(owner, node, {-60, -40, 60, 40}, std::to_string(i));
            return node;
        };
        const auto row = owner.make<TestCircleListOne>(
            father, strip, 7, number, TestCircleList::Settings{130, TestCircleList::Axis::x});
        const auto told = testers::newCell(owner, stage, {170, 170, 300, 214}, "");
        owner.on(row->evMoveDown, [told] { told->setText("down"); });
        owner.on(row->evMoveUp, [told] { told->setText("up"); });
        cell(30, 170, "Touchable", [row = row.get()] { row->setIsCanTouch(!row->getIsCanTouch()); });
    }

    void showPowers() {
        for (int i = 0; i < 2; ++i)
            powers[i] = owner.make<Widget_playerPower>(place(30, 250 + 50.0 * i), i + 1);
        cell(30, 360, "Power", [this] {
            const double next = app().random.whole(0, 100);
            // Both get the same old and new value. power is set after the loop, so that the next
            // change begins where this one ended.
            for (const auto& one : powers) one->setPowerPro(power, next);
            power = next;
        });
    }

    // Its first word changes, then the others, then all give way to the one that stands alone.
    void showTitle() {
        const auto title = [](const char* a, const char* b, const char* c, const char* alone = "") {
            return Value::list({a, b, c, alone});
        };
        const std::vector<Value> titles = {
            title("19002003", "19003007", "19004006"), title("19002004", "19003007", "19004006"),
            title("19002004", "19003002", "19004008"), title("", "", "", Widget_titleName::crown)};
        const auto shown = owner.make<Action_titleName>(place(520, 270), titles[0]);
        // The first title is already shown, so the first tap takes titles[1]; after titles[3]
        // comes titles[0] again. The list is copied into the function because it outlives
        // showTitle.
        cell(590, 360, "Title", [shown = shown.get(), titles, next = size_t(0)]() mutable {
            shown->titleNameChange(titles[next = (next + 1) % titles.size()]);
        });
    }

    std::array<std::shared_ptr<Widget_playerPower>, 2> powers;
    double power = 0;
};

std::shared_ptr<void> newGamePage(WidgetRoom& room) {
    return std::make_shared<GamePage>(room);
}
