/*
 * Runs a round in which six pieces are dragged onto six name places. The constructor makes a place
 * and a piece for each number and then starts the clock. Each drop is tested against the places: a
 * miss or a wrong name sends the piece back, while the right one locks it there and plays a clip.
 * The ends of those clips are counted, and the sixth reports the stars.
 */
#include "game/practice/widget_minigamecueequip.h"

#include "game/practice/config_signin.h"
#include "game/practice/widget_minigameballfx.h"
#include "game/frame/pictures.h"

namespace practice {
// The place of a part, with its name.
class Widget_minigameCueEquipChoose : public GameWidget {
  public:
    Widget_minigameCueEquipChoose(gameui::UIBase& father, gameui::UIBase& above, int number)
        : GameWidget("unit_miniGame_cueEquip_choose", father),
          effect_(make<GameAction>("act_minigame_cueEquip_FX", above)) {
        gameui::UIBase& name = get("cont_miniGame_cueEquip_act");
        showFrame(name, "res://ani/asset/game/spi/game_02.plist",
                  "img_equip_partname_" + std::to_string(number) + ".png");
        // The effect hangs under another node than the name, so the name's origin goes through
        // screen coordinates into that node's own.
        const Point at = above.getNode()->screenToLocal(name.getNode()->localToScreen({}));
        effect_->setPosition(at.x, at.y);
    }

    bool test(Point onScreen) const {
        const Point at = rootNode().getNode()->screenToLocal(onScreen);
        // These are half sizes around the middle, edges excluded: (61, -70) hits, (62, 0) does
        // not.
        return std::abs(at.x) < 62 && std::abs(at.y) < 71;
    }
    void playCorrectAct(gameui::ClipEnd over) { effect_->playAction("act_equip_correctFX", std::move(over)); }
    void playFalseAct() { effect_->playAction("act_equip_falseaFX"); }

  private:
    const std::shared_ptr<GameAction> effect_;
};

namespace {
constexpr int parts = 6;
constexpr Point socket = {0, -14}; // of a place, from its middle
constexpr double falseTime = 0.5;  // a part lies on a wrong name
constexpr ui::Shape grip = Box{-64, -64, 64, 64};
} // namespace

Widget_minigameCueEquip::Widget_minigameCueEquip(gameui::UIBase& father, const Value& game,
                                                 Logic_gameCountDown& clock)
    : Minigame("unit_miniGame_cueEquip", father, clock), level_(Config_signIn::getRandomLevelData(game)) {
    for (int part = 1; part <= parts; ++part) {
        gameui::UIBase& top = get("cont_miniGame_cueEquip_top_" + std::to_string(part));
        slots_.push_back(make<Widget_minigameCueEquipChoose>(top, get("nod_miniGame_cueEquip_above"), part));
        offer(part);
    }
    clock_.start(level_["modeData"]["totalTime"].number());
}

void Widget_minigameCueEquip::offer(int part) {
    gameui::UIBase& place = get("cont_miniGame_cueEquip_" + std::to_string(part));
    const auto piece = make<Widget_minigameBallFX>(place, false);
    const Value& pictures = level_["textureData"]["equip"];
    showPicture(piece->picture(),
                Value::of({{"path", pictures["path"]}, {"image", ""}, {"sprite", pictures["image"]}}), part);
    piece->addDrag(grip);
    on(piece->evTouchDown, [this, &place] { // it lies over all other parts
        const NodePtr column = place.getNode()->parent()->shared_from_this();
        column->parent()->add(column, get("nod_miniGame_cueEquip_above").getNode().get());
    });
    // The handler gets a plain pointer, because a shared one kept in the piece's own event would
    // hold the piece alive for good.
    on(piece->evDrop, [this, part, piece = piece.get()](Point at) { drop(*piece, part, at); });
}

void Widget_minigameCueEquip::drop(Widget_minigameBallFX& piece, int part, Point at) {
    const auto slot =
        std::find_if(slots_.rbegin(), slots_.rend(), [&](const auto& one) { return one->test(at); });
    if (slot == slots_.rend()) return piece.goBack();
    // Counting from the reverse end gives the place's number from 1: with six places the last one
    // yields 6 and the first 1.
    const int number = static_cast<int>(slots_.rend() - slot);
    // The level's entry for a part is the number of the place that accepts it.
    if (number != level_["modeData"]["isCorrect"][part].whole()) {
        (*slot)->playFalseAct();
        return piece.goBack(falseTime);
    }
    // A fitted piece must not be dropped again, or it would be counted twice.
    piece.stopDrag();
    piece.moveTo((*slot)->rootNode().getNode()->localToScreen(socket));
    (*slot)->playCorrectAct(bound([this](bool) { fitted(); })); // also when another part cuts it short
}

void Widget_minigameCueEquip::fitted() {
    // Clip ends 1 to 5 return here, so the result waits until the last piece's clip is over.
    if (++fitted_ < parts) return;
    const Value& times = level_["modeData"]["resultTime"];
    report(starsOfTime(times[1].number(), times[2].number()));
}
} // namespace practice
