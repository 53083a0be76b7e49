/*
 * Shows a cue as nine skin pictures and six parts, and moves it by playing named clips. Longer
 * operations are chains: each step hands the caller's callback to the next, and a step that is cut
 * short ends the chain with false. The open position is not stored here, so callers must pass the
 * right one each time. Exchanges redraw between a clip that takes the old away and one that brings
 * the new.
 */
#include "game/cueshow/action_newcueshow.h"

#include "engine/view/display.h"

#include <iterator>
#include <string>

namespace {
// The order counts: draw() numbers these from 1 to 9 and asks the cue for the picture of that
// number.
constexpr const char* skins[] = {"dalun_01",   "houba_01",   "houba_02",   "houba_03",  "houba_04",
                                 "qianjie_01", "qianjie_02", "qianjie_03", "qianjie_04"};
struct Part {
    const char* word;
    int pictures;
};
// Row position - 1 describes the part at that position, with the number of places its pictures
// fill.
constexpr Part parts[] = {{"dalun", 3},   {"houba", 2},    {"jieya", 2},
                          {"qianjie", 2}, {"xianjiao", 1}, {"pitou", 1}};
constexpr int ferrule = 5; // it and the tip after it leave by clips of their own

// The pictures are three times as fine as a whole cue is shown: without mipmaps it would glitter.
constexpr Sampler smooth{.mipmap = true};

// For example, name "act_cueShow_part_", position 5 and end "_out" give "act_cueShow_part_5_out".
std::string clip(const char* name, int position, const char* end = "") {
    return name + std::to_string(position) + end;
}

// The next step of an operation, taken when the one before was played to its end. Who waits hears either way.
template <class F> gameui::ClipEnd then(gameui::ClipEnd ended, F next) {
    // ended is either moved on into next or called here with false, so one step never does both.
    return [ended = std::move(ended), next = std::move(next)](bool played) mutable {
        if (played)
            next(std::move(ended));
        else
            ended(false);
    };
}
} // namespace

Action_newCueShow::Action_newCueShow(gameui::UIBase& father) : GameAction("act_cueShow", father) {}

void Action_newCueShow::create(const CuePtr& cue) {
    cue_ = cue;
    draw();
    setCurrentFrame(0);
}

void Action_newCueShow::draw() {
    const TexturePtr picture = display().textures.get(cue_->textureData()["show"]["image"].text());
    // Only another cue's picture is unloaded; when the same cue is drawn again, its picture is
    // still needed.
    if (picture_ && picture_ != picture) picture_->unload();
    picture_ = picture;
    picture_->load(smooth.mipmap);
    int place = 0;
    for (const char* skin : skins) {
        gameui::UIBase& in = symbols()[std::string("cont_cueShow_skin_") + skin];
        in.getNode()->setSampler(smooth);
        cue_->createCueImg(in, ++place);
    }
    for (int position = 1; position <= std::ssize(parts); ++position) drawPart(position, *pieceAt(position));
}

// What the cue wears there, or else its back-up piece. draw() uses the result for all six
// positions without a check, so one of the two must exist.
EquipPtr Action_newCueShow::pieceAt(int position) const {
    const EquipPtr worn = cue_->getEquipByPos(position);
    return worn ? worn : cue_->getBackUpEquipByPos(position);
}

void Action_newCueShow::drawPart(int position, const Equip& piece) {
    const Part& part = parts[position - 1];
    for (int place = 1; place <= part.pictures; ++place) {
        gameui::UIBase& in =
            symbols()[std::string("cont_cueShow_equip_") + part.word + "_0" + std::to_string(place)];
        in.getNode()->setSampler(smooth);
        piece.createImg(in, cue_->basicData()["indexType"].text(), place);
    }
}

void Action_newCueShow::release() {
    // The picture is unloaded here, which is why the exchanges below check isRemoved() before they
    // draw again.
    if (picture_) picture_->unload();
    GameAction::release();
}

void Action_newCueShow::openCuePart(int position, End ended) {
    playAction(clip("act_cueShow_open_part_", position), std::move(ended));
}

void Action_newCueShow::closeCuePart(int position, End ended) {
    playAction(clip("act_cueShow_close_part_", position), std::move(ended));
}

void Action_newCueShow::changePartClose(int position, End ended) {
    // Positions 1 to 4 use the ordinary closing clip; 5 and 6 have their own.
    if (position < ferrule) return closeCuePart(position, std::move(ended));
    playAction(clip("act_cueShow_part_", position, "_out"), std::move(ended));
}

void Action_newCueShow::changePartOpen(int position, End ended) {
    if (position < ferrule) return openCuePart(position, std::move(ended));
    playAction(clip("act_cueShow_part_", position, "_in"), std::move(ended));
}

// Goes one position per clip, calling itself until it arrives: from 1 to 4 it plays 1_to_2, 2_to_3
// and 3_to_4, then reports true. From 3 to 1 it counts down in the same way.
void Action_newCueShow::cueMove(int from, int to, End ended) {
    if (from == to) return ended(true);
    const int next = from < to ? from + 1 : from - 1;
    playAction(clip("act_cueShow_", from, "_to_") + std::to_string(next),
               then(std::move(ended), [this, next, to](End end) { cueMove(next, to, std::move(end)); }));
}

void Action_newCueShow::selectCuePart(int from, int to, End ended) {
    // From 2 to 5 this closes part 2, moves through 3 and 4, and opens part 5. With from equal to
    // to, the part closes and opens again.
    closeCuePart(from, then(std::move(ended), [this, from, to](End end) {
                     cueMove(from, to, then(std::move(end), [this, to](End last) {
                                 openCuePart(to, std::move(last));
                             }));
                 }));
}

void Action_newCueShow::packupCue(int position, End ended) {
    closeCuePart(position,
                 then(std::move(ended), [this, position](End end) { cueMove(position, 1, std::move(end)); }));
}

void Action_newCueShow::unfoldCue(int position, End ended) {
    // The move starts at position 1 whatever is on the screen, so the cue must be packed up or
    // newly created.
    cueMove(1, position,
            then(std::move(ended), [this, position](End end) { openCuePart(position, std::move(end)); }));
}

// What replaces an exchange cuts it short, and finds the new pictures in their places all the same.
void Action_newCueShow::changeCue(const CuePtr& cue, End ended) {
    const CuePtr next = cue ? cue : cue_;
    // Asked for before the fade starts, ahead of draw(), which needs the picture when the fade
    // ends.
    display().textures.get(next->textureData()["show"]["image"].text())->prepare();
    cueOut([this, next, ended = std::move(ended)](bool played) mutable {
        if (isRemoved()) return ended(false);
        // Until the fade ends, cue_ is still the old cue. It changes before played is checked, so
        // that a fade cut short still leaves the new cue drawn.
        cue_ = next;
        draw();
        if (!played) return ended(false);
        cueIn(std::move(ended));
    });
}

void Action_newCueShow::changeEquip(int position, End ended) {
    changePartClose(
        position, [this, position, piece = pieceAt(position), ended = std::move(ended)](bool played) mutable {
            if (isRemoved()) return ended(false);
            drawPart(position, *piece);
            if (!played) return ended(false);
            changePartOpen(position, std::move(ended));
        });
}
