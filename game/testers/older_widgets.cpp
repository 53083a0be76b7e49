#include "engine/view/display.h"
#include "framework/gameui/gameui.h"
#include "framework/older/dialogs.h"
#include "framework/older/scroll_map.h"
#include "framework/older/scrolling.h"
#include "framework/older/sequence.h"
#include "framework/older/simple_widgets.h"
#include "game/older/new_guide.h"
#include "game/testers/cells.h"
#include "game/testers/test_screens.h"

namespace {
constexpr const char* sheet = "res://ani/asset/general/spi/general_01.plist";

gameui::Description at(const char* type, const char* name, double x, double y, double width, double height) {
    gameui::Description d;
    d.type = type, d.name = name;
    d.x = x, d.y = y, d.width = width, d.height = height;
    d.relateAnchory = -0.5;
    return d;
}

void show(gameui::Description& d, const char* role, const char* frame) {
    d.pssData.push_back({role, gameui::SpriteRecord{sheet, frame, {}}, 10, 1});
}
} // namespace

struct Logic_olderWidgets::Shown {
    gameui::Tables tables;
    gameui::UIPtr root;
    std::unique_ptr<older::Action> action;
    std::unique_ptr<older::ScrollMap> map;
    StagePtr ground, stage;
};

void Logic_olderWidgets::start(const Args&) {
    older::openToolkit();
    shown_ = std::make_shared<Shown>();
    Shown& shown = *shown_;
    shown.map = older::ScrollMap::newWithData(
        Value::list({Value::list({Value::list({"res://launcher/img/hall.jpg", 30, -1})})}));
    shown.ground = shown.map->createStage(rtAgent);
    shown.stage = display().newStage2D();
    shown.root = gameui::newRoot(shown.stage, rtAgent);
    const auto add = [&](gameui::Description d) {
        const auto widget = gameui::createNode(std::make_shared<const gameui::Description>(std::move(d)));
        shown.root->add(widget, shown.tables, rtAgent);
        return widget;
    };

    // A button, and a group of switches of which one is on.
    gameui::Description button = at("gameui.Button3State", "olderHome", 80, 80, 0, 0);
    button.own = Value::of({{"enabled", true}});
    show(button, "normal", "ic_home.png");
    add(button);
    gameui::Description group = at("gameui.Group", "older_group", 0, 0, 0, 0);
    for (int i = 0; i < 3; ++i) {
        gameui::Description one = at("gameui.ButtonSwitch_vemmo",
                                     i == 0   ? "a"
                                     : i == 1 ? "b"
                                              : "c",
                                     200 + 90 * i, 80, 0, 0);
        show(one, "nodeNormal", "ic_check.png");
        show(one, "nodeDisable", "ic_minus.png");
        group.childs.push_back(one);
    }
    std::static_pointer_cast<older::Group>(add(group))->select("a");

    // A bar that fills with every tap of the button.
    gameui::Description bar = *older::BarView::plain(300, 24);
    bar.name = "older_bar", bar.x = 650, bar.y = 80, bar.relateAnchory = -0.5;
    const auto level = std::static_pointer_cast<older::BarView>(add(bar));
    level->setValue(0.3);
    on(shown.tables.symbols.get<older::Button3State>("olderHome").evTapped,
       [level = level.get()](const gameui::Press&) {
           level->setValue(level->getValue() < 1 ? level->getValue() + 0.1 : 0);
       });

    // A view that scrolls beside its bar.
    gameui::Description view = at("gameui.ScrollView", "older_view", 200, 310, 300, 300);
    view.clipAble = true;
    const auto scroll = std::static_pointer_cast<older::ScrollView>(add(view));
    for (int i = 0; i < 12; ++i)
        testers::newCell(*this, scroll->container().getNode(), {0, 64.0 * i, 296, 64.0 * i + 60},
                         std::to_string(i + 1));
    scroll->setContentSize(300, 12 * 64);
    scroll->setScrollBar(std::static_pointer_cast<older::ScrollBar>(
        add(at("gameui.ScrollBar", "older_scroll", 365, 310, 16, 300))));

    // A picture that goes its way again and again.
    gameui::Description walker = at("gameui.Image", "older_walker", 450, 300, 0, 0);
    show(walker, "default", "ic_player.png");
    add(walker);
    shown.action = std::make_unique<older::Action>(
        rtAgent, shown.tables.symbols,
        Value::of({{"fps", 30},
                   {"loop", true},
                   {1, Value::of({{"nodename", "older_walker"},
                                  {"position", Value::of({{0, Value::list({450, 300})},
                                                          {60, Value::list({850, 300})},
                                                          {120, Value::list({450, 300})}})}})}}));
    shown.action->play();

    make<Widget_masterNewGuide>(*add(at("gameui.Node", "older_newGuide", 0, 475, 0, 0)), [] { leaveFor("main"); });
}

void Logic_olderWidgets::release() {
    for (const StagePtr& stage : {shown_->ground, shown_->stage}) {
        display().removeStage(stage);
        stage->remove();
    }
}
