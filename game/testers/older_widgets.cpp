/*
 * Builds a screen that tries out the widgets of the older toolkit: mask, switches, scrolling,
 * lists, motion, a converted document and a dialog. The helpers at the top write descriptions in
 * code, and the page turns these into widgets with add and finds some again by name through its
 * tables. The constructor calls one function for each group. Light, action and dialog are kept as
 * members because later taps or the end of the page need them. newOlderPage opens the toolkit
 * before it makes the page.
 */
#include "framework/gameui/plain_widgets.h"
#include "framework/older/converters.h"
#include "framework/older/dialogs.h"
#include "framework/older/scroll_map.h"
#include "framework/older/scrolling.h"
#include "framework/older/sequence.h"
#include "framework/older/simple_widgets.h"
#include "framework/older/sprite_ex.h"
#include "game/frame/pictures.h"
#include "game/older/new_guide.h"
#include "game/testers/widget_page.h"

#include <cmath>

namespace {
constexpr const char* sheet = "res://ani/asset/general/spi/general_01.plist";

// A document of the older editor: two icons, of which the first lies above, particles, and a layer that pops up.
constexpr const char* document =
    R"(<?xml version="1.0" encoding="UTF-8"?><!DOCTYPE plist SYSTEM "PropertyList-1.0.dtd"><plist><dict>
<key>fileVersion</key><integer>1</integer>
<key>stageWidth</key><integer>300</integer><key>stageHeight</key><integer>120</integer>
<key>nodeGraph</key><dict><key>class</key><string>ZTNode</string><key>properties</key><dict/><key>children</key><array>
<dict><key>class</key><string>ZTSprite</string><key>properties</key><dict>
  <key>position</key><array><integer>40</integer><integer>60</integer></array><key>zOrder</key><integer>2</integer>
  <key>isRelativeAnchorPoint</key><true/><key>anchorPoint</key><array><real>0.5</real><real>0.5</real></array>
  <key>spriteFramesFile</key><string>res://ani/asset/general/spi/general_01.plist</string>
  <key>spriteFile</key><string>ic_home.png</string></dict></dict>
<dict><key>class</key><string>ZTSprite</string><key>properties</key><dict>
  <key>position</key><array><integer>70</integer><integer>60</integer></array><key>zOrder</key><integer>1</integer>
  <key>isRelativeAnchorPoint</key><true/><key>anchorPoint</key><array><real>0.5</real><real>0.5</real></array>
  <key>spriteFramesFile</key><string>res://ani/asset/general/spi/general_01.plist</string>
  <key>spriteFile</key><string>ic_player.png</string></dict></dict>
<dict><key>class</key><string>ZTParticleSystem</string><key>properties</key><dict>
  <key>position</key><array><integer>150</integer><integer>20</integer></array>
  <key>totalParticles</key><integer>40</integer><key>duration</key><integer>-1</integer>
  <key>life</key><integer>1</integer><key>angle</key><integer>90</integer><key>angleVar</key><integer>25</integer>
  <key>speed</key><integer>90</integer><key>speedVar</key><integer>30</integer>
  <key>startSize</key><integer>16</integer><key>endSize</key><integer>4</integer>
  <key>startColor</key><array><real>1</real><real>0.8</real><real>0.4</real><real>1</real></array>
  <key>endColor</key><array><real>1</real><real>0.3</real><real>0.1</real><real>0</real></array>
  <key>blendFunc</key><array><integer>770</integer><integer>1</integer></array>
  <key>spriteFile</key><string>res://ani/asset/general/ptc/star_spread.png</string></dict></dict>
<dict><key>class</key><string>ZTPopupLayer</string><key>properties</key><dict>
  <key>memberVarAssignmentName</key><string>olderPopup</string>
  <key>position</key><array><integer>240</integer><integer>60</integer></array></dict><key>children</key><array>
  <dict><key>class</key><string>ZTLabelTTF</string><key>properties</key><dict>
    <key>string</key><string>Popped up</string></dict></dict></array></dict>
</array></dict></dict></plist>)";

// Describes a widget of the given type and name at a point; what leaves out width and height
// passes 0 for both. Callers add pictures, children or settings before the widget is made from it.
gameui::Description at(const char* type, const char* name, double x, double y, double width = 0,
                       double height = 0) {
    gameui::Description d;
    d.type = type, d.name = name;
    d.x = x, d.y = y, d.width = width, d.height = height;
    d.relateAnchory = -0.5;
    return d;
}

// Adds a picture from the sheet under the role that the widget knows it by, such as "normal" for
// the button or "nodeDisable" for a switch.
void show(gameui::Description& d, const char* role, const char* frame) {
    d.pssData.push_back({role, gameui::SpriteRecord{sheet, frame, {}}, 10, 1});
}

gameui::Description switchAt(const char* name, double x, double y) {
    gameui::Description one = at("gameui.ButtonSwitch_vemmo", name, x, y);
    show(one, "nodeNormal", "ic_check.png");
    show(one, "nodeDisable", "ic_minus.png");
    return one;
}

// Dark, with a round hole in the middle.
TexturePtr newHole() {
    constexpr int side = 64;
    std::vector<uint8_t> pixels; // brightness and alpha
    for (int i = 0; i < side * side; ++i) {
        // The distance of the pixel's middle from the middle of the picture, where 1 is the edge
        // of the circle that just fits in. The halves make the hole lie evenly around the centre.
        const double away =
            std::hypot(i % side + 0.5 - side / 2.0, i / side + 0.5 - side / 2.0) / (side / 2.0);
        // Alpha is 0 up to a distance of 0.5 and grows to 200 at 0.9: at 0.7 it is 0.2 * 2.5 * 200
        // = 100. The corners lie beyond 1 and stay at 200, so the dark is never quite opaque.
        pixels.insert(pixels.end(),
                      {0, static_cast<uint8_t>(200 * std::clamp((away - 0.5) * 2.5, 0.0, 1.0))});
    }
    const auto texture = std::make_shared<Texture>(side, side);
    texture->update(0, 0, side, side, pixels.data());
    return texture;
}
} // namespace

// What lies below the widgets.
struct OlderGround {
    explicit OlderGround(const Agent& agent)
        : map(older::ScrollMap::newWithData(
              Value::list({Value::list({Value::list({"res://launcher/img/hall.jpg", 30, -1})})}))),
          ground(map->createStage(agent)) {}
    ~OlderGround() {
        display().removeStage(ground);
        ground->remove();
    }

    // Declared before ground, because ground is made by a call on it and members are initialized
    // in this order.
    std::unique_ptr<older::ScrollMap> map;
    StagePtr ground;
};

// OlderGround is the first base, so the picture is there before the page is built and goes after
// the page has been taken down.
struct OlderPage : OlderGround, testers::WidgetPage {
    explicit OlderPage(WidgetRoom& room) : OlderGround(room.rtAgent), WidgetPage(room, true) {
        showMask();
        showSwitches();
        showScrolling();
        showList();
        showMotion();
        showDocument();
        showDialog();
        cell(800, 540, "Next page", [] { leaveFor("olderWidgets2"); });
        owner.make<Widget_masterNewGuide>(*add(at("gameui.Node", "older_newGuide", 0, 475)),
                                          [] { leaveFor("main"); });
    }
    ~OlderPage() {
        if (dialog) dialog->remove();
    }

    // A tap beside the widgets leaves light only there, the next one everywhere.
    void showMask() {
        const auto mask =
            std::static_pointer_cast<older::ScreenMask>(add(at("gameui.ScreenMask", "olderMask", 0, 0)));
        // The tap goes by turns: with no light it makes one at the point touched, with a light it
        // ends that one. A press that is no tap changes nothing.
        mask->evTapped.add([this](const gameui::Press& press) {
            if (!press.tap) return;
            if (light) return endLight();
            light = stage->create<older::SpotLight>(newHole(), Point{press.tap->x, press.tap->y});
            light->setLightScale(5, 5);
        });
        owner.on(display().evContextLost, [this] { endLight(); }); // its texture is gone: all would be black
    }
    // It may be called with no light there, as when the context is lost while everything is lit.
    void endLight() {
        if (light) light->remove();
        light.reset();
    }

    // A button, a group of switches of which one is on, and a bar that fills with every tap of the button.
    void showSwitches() {
        gameui::Description button = at("gameui.Button3State", "olderHome", 80, 80);
        button.own = Value::of({{"enabled", true}});
        show(button, "normal", "ic_home.png");
        add(button);
        gameui::Description group = at("gameui.Group", "older_group", 0, 0);
        // The three stand at 200, 290 and 380. They are children of the group's description, so
        // they are made together with it.
        for (int i = 0; const char* name : {"a", "b", "c"})
            group.childs.push_back(switchAt(name, 200 + 90 * i++, 80));
        // Chosen after the group is made, so that it starts with one switch on.
        std::static_pointer_cast<older::Group>(add(group))->select("a");

        // A copy of the plain bar's description, so it can be given a name and a place here.
        gameui::Description bar = *older::BarView::plain(300, 24);
        bar.name = "older_bar", bar.x = 650, bar.y = 80, bar.relateAnchory = -0.5;
        const auto level = std::static_pointer_cast<older::BarView>(add(bar));
        level->setValue(0.3);
        // The button is found by the name it was described with, so it has to be added before
        // this.
        owner.on(tables.symbols.get<older::Button3State>("olderHome").evTapped,
                 [level = level.get()](const gameui::Press&) {
                     // From 0.3 the first tap gives 0.4, and so on; once the value is no longer
                     // below 1, the next tap empties the bar.
                     level->setValue(level->getValue() < 1 ? level->getValue() + 0.1 : 0);
                 });
    }

    void showScrolling() {
        gameui::Description view = at("gameui.ScrollView", "older_view", 200, 310, 300, 300);
        view.clipAble = true;
        const auto scroll = std::static_pointer_cast<older::ScrollView>(add(view));
        // Each row is 60 high and begins 64 below the one before, which leaves 4 between them. The
        // last one goes from 704 to 764.
        for (int i = 0; i < 12; ++i)
            testers::newCell(owner, scroll->container().getNode(), {0, 64.0 * i, 296, 64.0 * i + 60},
                             std::to_string(i + 1));
        // 12 * 64 = 768 in a view of 300, so 468 of it can be scrolled. A change in the number or
        // height of the rows has to be made here too.
        scroll->setContentSize(300, 12 * 64);
        scroll->setScrollBar(std::static_pointer_cast<older::ScrollBar>(
            add(at("gameui.ScrollBar", "older_scroll", 365, 310, 16, 300))));
    }

    // Of these, two can be on.
    void showList() {
        const auto list =
            std::static_pointer_cast<older::ListView>(add(at("gameui.ListView", "older_list", 780, 340)));
        // The list calls this to make an item. The three numbers are not used, since all items
        // look alike; each is added to the list it belongs to and starts switched off.
        list->createList(6, 3, 2, 0, [this](older::ListView& father, int, int, int) {
            const auto item = std::static_pointer_cast<gameui::Switch>(
                gameui::createNode(std::make_shared<const gameui::Description>(switchAt("", 0, 0))));
            father.add(item, tables, agent);
            item->setState(false);
            return item;
        });
        list->setItemPosition(240, 120);
        list->setMultiChoose({}, 2);
    }

    // A picture that goes its way again and again, and one that looks to either side in turn.
    void showMotion() {
        gameui::Description walker = at("gameui.Image", "older_walker", 450, 180);
        show(walker, "default", "ic_player.png");
        add(walker);
        // The walker is named, not passed, so it must have been added before. At 30 frames a
        // second it goes 300 to the right in 60 frames, or 2 seconds, and takes as long to come
        // back. The last key equals the first, so the loop has no jump.
        action = std::make_unique<older::Action>(
            agent, tables.symbols,
            Value::of({{"fps", 30},
                       {"loop", true},
                       {1, Value::of({{"nodename", "older_walker"},
                                      {"position", Value::of({{0, Value::list({450, 180})},
                                                              {60, Value::list({750, 180})},
                                                              {120, Value::list({450, 180})}})}})}}));
        action->play();

        // Two pictures, one for each side: the vector (1, 0) is called "right" and (-1, 0) "left",
        // matching the ends of the names "look_right" and "look_left".
        const AnimationPtr looks =
            Animation::newWithArray(sheet, {{"look_right", {"ic_next.png"}}, {"look_left", {"ic_back.png"}}})
                ->WithDirections({{1, 0, "right"}, {-1, 0, "left"}});
        const auto looker = older::newDSprite(stage, agent, looks, "look");
        looker->setPosition(850, 180);
        // x starts at 1 and changes its sign before it is used, so the first turn, after 2
        // seconds, is to the left.
        agent->onTimer(2, [looker, x = 1]() mutable { looker->setDirection(x = -x, 0); });
    }

    // Converts the document above into a layout, makes the widget from it and places it like any
    // other, so its parts can be found by name in the page's tables.
    void showDocument() {
        const older::Document read = older::convertCCBToDravikUI(document);
        const auto& layout = read.conversion.layout;
        // This pointer aims at the root but shares ownership of the whole layout, so the layout
        // stays as long as the description is in use.
        const auto widget = gameui::createNode(gameui::DescriptionPtr(layout, &layout->root));
        root->add(widget, tables, agent);
        widget->setPosition(430, 330);
        cell(430, 400, "Pop up", [this, isUp = false]() mutable {
            // The name is the one that the document gives under memberVarAssignmentName. isUp
            // starts as false and is turned before it is read, so the first tap pops the layer up.
            auto& popup = tables.symbols.get<older::PopupLayer>("olderPopup");
            (isUp = !isUp) ? popup.popup(0.3) : popup.popdown(0.3);
        });
    }

    void showDialog() {
        cell(570, 400, "Dialog", [this] {
            // The old dialog may still be open or may have closed itself; either way it is removed
            // before its pointer is replaced.
            if (dialog) dialog->remove();
            dialog = std::make_unique<older::Dialog>(agent, "res://ani/data/general/pop_singleFrame.layd",
                                                     older::Dialog::Mask::dark);
            // Text and picture are set before show, so the dialog doesn't appear with those of its
            // file.
            dialog->symbols().get<gameui::Label>("txt_singleFrame_content").setPlainText("An older dialog");
            showFrame(dialog->symbols()["cont_singleFrame_icon_confirm"], sheet, "text_general_ok.png");
            dialog->show();
            // The dialog owns this subscription, so it ends with the dialog and not with the page.
            dialog->own(dialog->symbols()
                            .get<gameui::Button>("btn_singleFrame_confirm")
                            .evTapped.add([this](const gameui::Press&) {
                                // Closing waits for the next tick, so that the dialog isn't closed
                                // while its own button is still telling of the tap.
                                agent->nextTick([this] { dialog->close(); });
                            }));
        });
    }

    std::unique_ptr<older::Action> action;
    std::unique_ptr<older::Dialog> dialog;
    std::shared_ptr<older::SpotLight> light;
};

std::shared_ptr<void> newOlderPage(WidgetRoom& room) {
    // This must come before the page, whose constructor already makes widgets of the older
    // toolkit.
    older::openToolkit();
    return std::make_shared<OlderPage>(room);
}
