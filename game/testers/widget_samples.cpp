/*
 * Builds one page of the room, with a section of the stage for each kind of widget or touch
 * handling. The constructor runs the sections in a row; the first adds widgets read from the table
 * text, which the code then finds by name in the page's symbols. Later sections make panels, icons
 * and touch areas straight on the stage or on the page's root. What happens is mostly reported
 * through one label, which therefore has to exist before a callback speaks. The callbacks hold the
 * page by plain pointer, so it has to stay at one address while its widgets live.
 */
#include "engine/core/tabletext.h"
#include "engine/view/animation.h"
#include "engine/view/particle.h"
#include "framework/gameui/button.h"
#include "framework/gameui/item_list.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/older/descriptions.h"
#include "framework/older/scrolling.h"
#include "framework/older/simple_widgets.h"
#include "framework/touch/tree.h"
#include "game/testers/widget_page.h"

#include <algorithm>

namespace {
// Widgets as a data file lists them.
constexpr const char* listed = R"(return {
    {type="gameui.Label", name="olderTold", data={x=480, y=42, pssData={text={type="text", text="-"}}}},
    {type="gameui.Button", name="olderPress", data={x=70, y=120, width=80, height=80, touchEnable=true,
        downScale=0.7, color_disabled={1, 0.3, 0.3}, pssData={normal={
            type="sprite", sets="res://ani/asset/general/spi/general_01.plist", action="ic_bag.png"}}}},
    {type="gameui.BarView", name="olderStar", data={x=160, y=120, vertical=true, colorContainer={1, 1, 1},
        sets="res://ani/asset/general/spi/general_01.plist",
        bar="img_general_star.png", container="img_general_star_bg.png"}},
    {type="gameui.Group", name="olderStrict", data={x=250, y=120}, childs={
        {type="gameui.ButtonSwitch_vemmo", name="olderFirst", data={
            sets="res://ani/asset/general/spi/general_01.plist", normal_on="ic_check.png",
            normal_off="ic_minus.png"}},
        {type="gameui.ButtonSwitch_vemmo", name="olderSecond", data={x=80,
            sets="res://ani/asset/general/spi/general_01.plist", normal_on="ic_check.png",
            normal_off="ic_minus.png"}}}}})";

// A numbered tile of a list.
struct Tile {
    // The tile makes a node of its own under the father's node, so moving the tile moves the cell
    // and its number together.
    Tile(Removable& owner, gameui::UIBase& father, Size whole, int number)
        : size(whole), node(father.getNode()->createNode()) {
        // The cell is 4 shorter than the tile both ways, so tiles laid edge to edge still show a
        // gap: a tile of 180 by 60 holds a cell of 176 by 56.
        testers::newCell(owner, node, {0, 0, size.width - 4, size.height - 4}, std::to_string(number));
    }
    // Gives the whole tile, gap included. With the size of the cell instead, tiles laid out by it
    // would touch.
    Size getSize() const { return size; }
    void setPosition(double x, double y) const { node->setPosition(x, y); }
    void remove() const { node->remove(); }

    const Size size;
    const NodePtr node;
};

// By its left top corner.
gameui::Description panelAt(const char* type, const char* name, Box place) {
    // Turns a box into a description: {20, 190, 200, 430} becomes x 20, y 190, width 180 and
    // height 240. The anchors of -0.5 make x and y mean the corner and not the middle. Clipping is
    // on by default, so a caller that wants none has to turn it off afterwards.
    gameui::Description d;
    d.type = type, d.name = name;
    d.x = place.left, d.y = place.top, d.width = place.width(), d.height = place.height();
    d.anchorx = d.anchory = d.relateAnchory = -0.5;
    d.clipAble = true;
    return d;
}
} // namespace

struct SamplePage : testers::WidgetPage {
    explicit SamplePage(WidgetRoom& room)
        : WidgetPage(room), sheet(Animation::newWithPlist("res://ani/asset/general/spi/general_01.plist", {},
                                                          Animation::Actions::single)) {
        // Needed by the two things in showDrops, which can be dragged at the same time.
        ui::touches().setMaxTouchPoint(2);
        cell(20, 20, "Next page", [] { leaveFor("olderWidgets4"); });
        // Goes first because it adds the label that tell looks up, and the list after it already
        // reports through tell.
        showListed();
        showList();
        showGrid();
        showView();
        showFrames();
        showDrops();
        showPins();
    }
    // The limit belongs to the touch system and not to the page, so it would outlast the page if
    // it weren't set here. It becomes a fixed 1, not a remembered value.
    ~SamplePage() { ui::touches().setMaxTouchPoint(1); }

    // Looks the label up anew at each call. The name has to match the one in the listed text.
    void tell(const std::string& text) { tables.symbols.get<gameui::Label>("olderTold").setPlainText(text); }
    // The position counts in the parent's coordinates: the stage for the chest and the things to
    // drag, the moving strip for the pictures.
    NodePtr icon(const NodePtr& parent, double x, double y, const char* frame) {
        const auto shown = newImageRectWithAni(parent, sheet, frame);
        shown->setPosition(x, y);
        return shown;
    }

    // The button fills the star, and rests for a second whenever that is full.
    void showListed() {
        std::string error;
        // Each widget is added under the name it has in the text, and the lookups below rely on
        // those names and on the types they ask for.
        for (gameui::Description& one : older::readDescriptions(evalTable(listed, error), {}, error))
            add(std::move(one));
        auto& button = tables.symbols.get<gameui::Button>("olderPress");
        auto& star = tables.symbols.get<older::BarView>("olderStar");
        // Capturing these references by reference binds the widgets themselves and not the local
        // names, so the callback may run long after this method has returned, as long as the
        // widgets are there.
        owner.on(button.evTapped, [this, &button, &star](const gameui::Press&) {
            // A quarter is exact in binary, so four presses from 0 make exactly 1 and the
            // comparison below needs no tolerance.
            star.setValue(star.getValue() + 0.25);
            if (star.getValue() < 1) return;
            button.setEnabled(false);
            // The button is given the timer to own, since the callback reaches back into the
            // button. The star is emptied only now, so it stays full while the button rests.
            button.own(agent->after(1, [&button, &star] {
                button.setEnabled(true);
                star.setValue(0);
            }));
        });
        auto& group = tables.symbols.get<older::Group>("olderStrict");
        group.setStrict(true);
        // The child is named as in the listed text, so the page opens with the first switch
        // chosen.
        group.select("olderFirst");
    }

    // Filled one by one; a mark shows how far it is pulled beyond its ends.
    void showList() {
        const Box place{20, 190, 200, 430};
        gameui::Description d = panelAt("gameui.ListViewPanel2", "olderRows", place);
        d.list.vertical = d.list.isBounceEnabled = true;
        // The cast isn't checked at run time: the type named in the description and the class here
        // have to be changed together. The same goes for the grid, the view and the bar.
        const auto list = std::static_pointer_cast<gameui::ListViewPanel2>(add(d));
        // A plain pointer, so the cell below, which keeps a copy of this function, doesn't keep
        // the list alive. The page's root holds the list.
        const auto fill = [this, list = list.get()] {
            list->fillSlowly(
                std::vector<int>{1, 2, 3, 4, 5, 6, 7, 8},
                [this](gameui::UIBase& father, int number) {
                    // The tile is as wide as the panel, 200 - 20 = 180. Eight of them at 60 are
                    // 480 high in a panel of 240, so there is something to scroll.
                    return std::make_shared<Tile>(owner, father, Size{180, 60}, number);
                },
                [this] { tell("Filled"); });
        };
        fill();
        cell(20, 440, "Fill", fill);

        // One unit high, so that the vertical scale set below is its height in units.
        const auto mark = newRectWithSize(stage, 60, 1);
        mark->hide();
        // The mark is 60 wide and placed by its middle, so it is kept 30 away from both sides: its
        // middle stays between 50 and 170, and it never reaches past the panel's 20 to 200.
        list->touchMask.add([mark, place](double across, double beyond, int end) {
            mark->show();
            mark->setPosition(place.left + std::clamp(across, 30.0, place.width() - 30),
                              end == 1 ? place.top : place.bottom);
            // An eighth of the pull: 40 beyond the end makes the mark 5 high.
            mark->setScale(1, beyond / 8);
        });
        list->uiNode().evScrollEnd.add([mark](ui::Node&, int) { mark->hide(); });
    }

    void showGrid() {
        gameui::Description d = panelAt("gameui.WaterflowLayoutPanel", "olderGrid", {230, 190, 490, 430});
        d.scroll = {gameui::ScrollData::Direction::vertical, 0, 0, true};
        const auto grid = std::static_pointer_cast<gameui::WaterflowLayoutPanel>(add(d));
        // Three tiles of 70 fit into the width of 260, and with gaps of 10 they still take only
        // 230. What is left over gives the alignment room to show.
        grid->fill(10, [this](gameui::UIBase& father, int number) {
            return std::make_shared<Tile>(owner, father, Size{70, 60}, number);
        });
        // The step lives in the function itself, hence mutable. Taps give gaps of 10 with
        // alignment 0, then 1, then 2, and the fourth goes back to no gaps and alignment 0.
        cell(230, 440, "Gaps", [grid = grid.get(), step = 0]() mutable {
            step = (step + 1) % 4;
            grid->setRowAndLineWidth(step == 0 ? 0 : 10, step == 0 ? 0 : 10);
            grid->setAlignment(step == 0 ? 0 : step - 1);
        });
    }

    // It rolls far, its upper edge is cut off, and its bar can be seized from beside.
    void showView() {
        gameui::Description d = panelAt("gameui.ScrollView", "olderView", {510, 190, 640, 430});
        // The panel's own clipping is off, as the view gets a scissor of its own at the end.
        d.clipAble = false;
        const auto view = std::static_pointer_cast<older::ScrollView>(add(d));
        for (int i = 0; i < 20; ++i)
            testers::newCell(owner, view->container().getNode(), {0, 60.0 * i, 126, 60.0 * i + 56},
                             std::to_string(i + 1));
        // Has to agree with the cells above: 20 rows of 60 make 1200, of which the view is 240
        // high. The width of 130 is the view's own, so nothing is left to scroll sideways.
        view->setContentSize(130, 20 * 60);
        view->setCustomizedArgs([](ui::Scrolling& how) { how.friction = 500; });
        // The bar is 16 wide and stands 6 to the right of the view, over the same height. Its
        // touch width of 60 reaches well past what is drawn.
        gameui::Description bar = panelAt("gameui.ScrollBar", "olderThumb", {646, 190, 662, 430});
        bar.clipAble = false;
        bar.own = Value::of({{"texContainer", "res://ani/asset/game/img/chalk.png"},
                             {"insetContainer", Value::list({5, 5, 11, 11})},
                             {"touchWidth", 60}});
        // The bar hangs on the page's root beside the view and not inside it, so this call is what
        // joins the two.
        view->setScrollBar(std::static_pointer_cast<older::ScrollBar>(add(bar)));
        view->setScissor({}, 20, {}, 220);
    }

    // A still frame in its four positions, and icons that fly as particles.
    void showFrames() {
        const auto still = newImageRectWithAni(stage, sheet, "ic_hand.png");
        still->setPosition(450, 120);
        cell(500, 98, "Mirror", [still, step = 0]() mutable {
            ++step;
            // The lowest two bits of the step are the two flags: 1 sets the first, 2 the second, 3
            // both, and 4 neither again.
            still->setFlip(step % 2 == 1, step / 2 % 2 == 1);
        });

        const auto definition = std::make_shared<ParticleDefinition>(
            ParticleDefinition::of(Value::of({{"maxParticles", 12},
                                              {"particleLifespan", 2},
                                              {"angle", 90},
                                              {"angleVariance", 40},
                                              {"speed", 160},
                                              {"gravityy", -120},
                                              {"startParticleSize", 64},
                                              {"startParticleSizeVariance", 0},
                                              {"finishParticleSize", 20},
                                              {"rotationEnd", 180},
                                              {"finishColorRed", 1},
                                              {"finishColorGreen", 1},
                                              {"finishColorBlue", 1},
                                              {"blendFuncSource", 770},
                                              {"blendFuncDestination", 771}})));
        const auto emitter = newParticleEmit(stage, definition, agent);
        emitter->setPosition(820, 200);
        emitter->setPresentation(
            [this, made = 0]() mutable {
                constexpr const char* icons[] = {"ic_chip.png", "ic_gem.png", "ic_star.png"};
                // The count goes up before it is used, so the first particle is a gem, then come a
                // star and a chip, and round again.
                return std::make_shared<SheetImage>(sheet, icons[++made % 3]);
            },
            63);
    }

    // Two things to drag, with two fingers at once. The chest takes them while it is open; whatever is tapped around
    // the clock, and not on it, counts.
    void showDrops() {
        const NodePtr chest = icon(stage, 820, 300, "ic_chest.png");
        const auto target = ui::getOrRegisterNode(chest);
        target->withShape(Box{-50, -50, 50, 50}).catchDrop();
        target->evDropOverBegin.add([chest](ui::Node&, ui::Node&) { chest->setScale(1.3); });
        target->evDropOverEnd.add([chest](ui::Node&, ui::Node&) { chest->setScale(1); });
        target->evDropped.add([this](ui::Node&, ui::Node&) { tell("Dropped"); });
        // Starts as open, to agree with the catchDrop above.
        cell(755, 440, "Chest", [chest, target, isOpen = true]() mutable {
            isOpen = !isOpen;
            isOpen ? target->catchDrop() : target->stopcatchDrop();
            // Closing the chest while something hovers over it would otherwise leave it enlarged,
            // should no end of the hovering be reported.
            chest->setScale(1);
            chest->setAlpha(isOpen ? 1 : 0.4);
        });
        // The things rest 80 to either side of the chest and 90 below it. Their shapes begin at
        // 350, where the chest's ends, so at rest they lie at most edge to edge.
        for (const auto& [frame, x] : {std::pair{"ic_chip.png", 740.0}, {"ic_gem.png", 900.0}}) {
            const NodePtr thing = icon(stage, x, 390, frame);
            const auto touch = ui::getOrRegisterNode(thing);
            touch->withShape(Box{-40, -40, 40, 40}).catchDrag();
            touch->evDragging.add([thing, stage = stage.get()](ui::Node&, ui::TouchEvent& event) {
                // The event counts in screen coordinates, the thing in those of the stage it hangs
                // on. The stage is captured as a plain pointer, so that its own nodes don't keep
                // it alive.
                const Point at = stage->screenToLocal({event.x, event.y});
                thing->setPosition(at.x, at.y);
            });
            // Goes home wherever it was let go, on the chest or not, so it can be dragged again.
            touch->evDragEnd.add([thing, x = x](ui::Node&, ui::TouchEvent&) { thing->setPosition(x, 390); });
        }

        const auto around = ui::getOrRegisterNode(icon(stage, 720, 120, "ic_clock.png"));
        ui::Shape shape = ui::Circle{0, 0, 32};
        // Turned inside out, the circle means everything outside it, without end; the scissor cuts
        // that down to a square of 120. A tap 50 to the right of the middle counts, one at 20 or
        // at 70 doesn't.
        ui::revertShape(shape);
        around->withShape(shape).withScissor(Box{-60, -60, 60, 60}).catchTap();
        around->evTapped.add([this](ui::Node&, const ui::Tap&) { tell("Around the clock"); });
    }

    // A strip that rests on every picture, and tells the one that the finger leads to.
    void showPins() {
        constexpr double step = 120;
        const NodePtr window = stage->createNode();
        window->setPosition(20, 500);
        window->setScissor({0, 0, 640, 110});
        newRectWithSize(window, 640, 110)->setMaskColor(0.1, 0.1, 0.1);
        // The last child is the ground just made. This has to stay before the strip is created, or
        // the strip would be moved instead.
        window->children().back()->setPosition(320, 55);
        const NodePtr strip = window->createNode();
        ui::Scrolling how;
        for (const char* frame : {"ic_cue.png", "ic_crown.png", "ic_heart.png", "ic_key.png", "ic_map.png"}) {
            // The number of pins so far is the index of this picture: the pins become 0, 120, 240,
            // 360 and 480. Picture and pin share the offset, so at its pin a picture stands at
            // 320, the middle of the window.
            const double at = step * static_cast<double>(how.pinlist.size());
            icon(strip, 320 + at, 55, frame);
            how.pinlist.push_back(at);
        }
        how.rtAgent = agent;
        how.maxValue = how.pinlist.back();
        // The strip moves against the scroll position: at 240 it lies at -240, which brings the
        // third picture to the middle. Getter and setter have to turn the sign alike.
        how.getPosition = [strip] { return -strip->getPosition().x; };
        how.setPosition = [strip](double position) { strip->setPosition(-position, 0); };
        // Counts pins from 1. At rest the nearest wins; in motion a tenth of a step is enough to
        // go on. Moving forward at 135 gives 1.125 + 0.9, cut to 2, so pin 3; at 130 it is still
        // pin 2. The 4 is the last index and has to follow the number of pictures.
        how.nearestPin = [](double position, double velocity) {
            const double ahead = position / step + (velocity > 0 ? 0.9 : velocity < 0 ? 0.1 : 0.5);
            return std::clamp(static_cast<int>(ahead), 0, 4) + 1;
        };
        const auto touch = ui::getOrRegisterNode(window);
        touch->withShape(Box{0, 0, 640, 110}).catchScroll(how);
        touch->evScrollPin.add([this](ui::Node&, int pin) { tell("Picture " + std::to_string(pin)); });
    }

    const AnimationPtr sheet;
};

// The pointer hides the type, yet still destroys a SamplePage, since make_shared remembers how.
// The toolkit is opened first because the constructor makes older widgets at once.
std::shared_ptr<void> newSamplePage(WidgetRoom& room) {
    older::openToolkit();
    return std::make_shared<SamplePage>(room);
}
