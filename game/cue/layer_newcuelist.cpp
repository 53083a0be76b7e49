/*
 * Lays out the cues in a row that scrolls sideways and keeps one of them chosen. The scroller
 * reads and writes position_ through place(), which moves the shelf and hides far boxes; when it
 * stops, rest() turns the position into an index and choose() announces it. Boxes are built over
 * several frames, so chosen_ and curCue() rest on cues_ alone, and a box may lag behind. The list
 * must hold at least one cue, since create() chooses the first at once.
 */
#include "game/cue/layer_newcuelist.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/cue/widget_newcuebox.h"
#include "game/general/effects.h"
#include "game/session/user_info.h"

#include <algorithm>
#include <cmath>

using gameui::Button;

namespace {
constexpr double boxGap = 150;     // from one cue to the next
constexpr double glideSpeed = 900; // to a cue that was tapped

struct Stream {
    const char *place, *particles;
};
constexpr Stream pouringStreams[] = {{"cont_cueList_ptc_cue_pieceFly", "cue_pieceFly"},
                                     {"cont_cueList_ptc_cue_cueExpAdd", "cue_cueExpAdd"},
                                     {"cont_cueList_ptc_cue_absorbChips", "cue_absorbChips"}};
} // namespace

Layer_newCueList::Layer_newCueList(const gameui::Symbols& symbols)
    : GameObject(symbols["CSD_cueList"].getRtAgent()), symbols_(symbols), strip_(symbols["slide_cueList"]),
      listAction_(make<GameAction>("layer_cueList", symbols)) {
    for (const Stream& one : pouringStreams) {
        // The streams are made once and kept stopped; setPouring() merely starts and stops them.
        streams_.push_back(make<Particle>(symbols_[one.place], one.particles, true));
        streams_.back()->stop();
    }
    on(symbols_.get<Button>("btn_cueList_game_equip").evTapped, [this](const gameui::Press&) { evUseCue(); });
}

void Layer_newCueList::create(const std::vector<CuePtr>& cues) {
    cues_ = cues;
    building_ = rtAgent->onFrame([this](double, double) {
        gameui::UIBase& shelf = symbols_["cont_cueList_slt_cueBox"];
        // The number of boxes so far is the index of the next cue. With two built, this makes the
        // box for cues_[2], which goes to 300.
        boxes_.push_back(newBox(shelf, cues_[boxes_.size()]));
        boxes_.back()->setPosition(boxGap * static_cast<double>(boxes_.size() - 1), 0);
        // The new box needs its visibility set even if nobody scrolls.
        place(position_);
        if (boxes_.size() == cues_.size()) building_.cancel();
    });
    catchScroll();
    choose(0);
}

std::shared_ptr<Widget_newCueBox> Layer_newCueList::newBox(gameui::UIBase& shelf, const CuePtr& cue) {
    return make<Widget_newCueBox>(shelf, cue);
}

// Null means that the box for this place isn't built yet.
Widget_newCueBox* Layer_newCueList::box(size_t place) const {
    return place < boxes_.size() ? boxes_[place].get() : nullptr;
}

void Layer_newCueList::catchScroll() {
    ui::Scrolling how;
    how.rtAgent = rtAgent;
    how.getPosition = [this] { return position_; };
    how.setPosition = [this](double position) { place(position); };
    // The last cue is the farthest stop: four cues give pins at 0, 150, 300 and 450.
    how.maxValue = boxGap * static_cast<double>(cues_.size() - 1);
    how.friction = 300;
    how.maxVelocity = 1500;
    how.elasticBound = 100;
    for (size_t i = 0; i < cues_.size(); ++i) how.pinlist.push_back(boxGap * static_cast<double>(i));

    ui::Node& touch = strip_.uiNode();
    touch.withShape(strip_.getLocalRect()).catchScroll(std::move(how));
    on(strip_.evResized, [this](Size) { strip_.uiNode().withShape(strip_.getLocalRect()); });
    on(touch.evScroll, [this](ui::Node& node, double) {
        // A tapped glide already holds a lock against all touches; replacing it would let a finger
        // grab the strip on the way.
        if (!gliding_) gliding_ = ui::filter({node.weak_from_this()});
    });
    on(touch.evScrollEnd, [this](ui::Node&, int) { rest(); });
    touch.catchTap();
    on(touch.evTapped, [this](ui::Node& node, const ui::Tap& tap) {
        // The shelf moves with the scrolling, so x in its own frame needs no correction by
        // position_. An x of 320 gives place 2, the third cue, and scrollTo() gets 3.
        const double x = symbols_["cont_cueList_slt_cueBox"].getNode()->screenToLocal({tap.rawx, tap.rawy}).x;
        const double place = std::floor(x / boxGap);
        if (place < 0 || place >= static_cast<double>(cues_.size())) return;
        gliding_ = ui::filter();
        node.scrollTo(rtAgent, static_cast<int>(place) + 1, glideSpeed);
    });
}

// Boxes outside the view cost nothing.
void Layer_newCueList::place(double position) {
    position_ = position;
    symbols_["cont_cueList_slt_cueBox"].setPosition(-position);
    const double width = strip_.getSize().width;
    double x = -position;
    for (const auto& one : boxes_) {
        // At position 400 the first box lies at -400 and is hidden, while the second at -250 still
        // shows. The margin of two gaps keeps a box until it is well past the left edge.
        one->rootNode().setVisible(x > -2 * boxGap && x < width);
        x += boxGap;
    }
}

void Layer_newCueList::rest() {
    gliding_.cancel();
    const double last = static_cast<double>(cues_.size() - 1);
    // The strip can be pulled past its ends. At -100 the rounding gives -1, which the clamp turns
    // into 0 before the cast to an unsigned type.
    const size_t place = static_cast<size_t>(std::clamp(std::round(position_ / boxGap), 0.0, last));
    // Coming back to the same cue fires no event.
    if (place != chosen_) choose(place);
}

void Layer_newCueList::showUse() {
    const bool isUsable = curCue()->isOwned && curCue()->id != userInfo().getCurCue();
    symbols_.get<Button>("btn_cueList_game_equip").setEnabled(isUsable);
}

void Layer_newCueList::choose(size_t place) {
    // This goes first, because showUse() and those who hear evChooseCue ask curCue() for the new
    // cue.
    chosen_ = place;
    showUse();
    evChooseCue();
}

void Layer_newCueList::updateCurCue() {
    showUse();
    if (Widget_newCueBox* chosen = box(chosen_)) chosen->update();
}

void Layer_newCueList::update() {
    showUse();
    for (const auto& one : boxes_) one->update();
}

void Layer_newCueList::setPieceAmount(double pieces) {
    symbols_.get<gameui::Label>("fnt_cueList_piece_num").setText(format("%'d", {pieces}));
}

void Layer_newCueList::buyCueFX() {
    if (Widget_newCueBox* chosen = box(chosen_)) chosen->buyCueSuc();
}

void Layer_newCueList::setPouring(bool pouring) {
    for (const auto& one : streams_) pouring ? one->start() : one->stop();
}
