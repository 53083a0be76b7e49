/*
 * Dresses the table in the skin of a record and fades the area for the cue ball in and out. The
 * twelve pictures are matched to their widgets by order alone, so the list of places and the
 * record's sprite list must stay in step.
 */
#include "game/match/table/logic_gametable.h"

#include "framework/gameui/built.h"
#include "framework/gameui/trailer.h"
#include "game/frame/data.h"
#include "game/frame/pictures.h"

namespace {
// A skin's pictures by their places.
constexpr const char* parts[] = {"1",        "2",        "3",      "4",      "top_1",   "top_2",
                                 "bottom_1", "bottom_2", "left_1", "left_2", "right_1", "right_2"};
constexpr double fadeTime = 0.5;
} // namespace

Logic_gameTable::Logic_gameTable(const Agent& agent, const gameui::Symbols& symbols)
    : GameObject(agent), symbols_(symbols) {
    gameui::UIBase& halo = symbols["cut_tableGame_halo"];
    halo.getNode()->setScissor(halo.getLocalRect());
    halo.uiNode().withScissor(halo.getLocalRect());
}

void Logic_gameTable::setTableByID(const std::string& id) {
    const Value& skin = GameConfig::readDataByID(id)["textureData"]["battle"];
    int place = 0;
    for (const char* part : parts) {
        // The record's list counts from 1, so its fifth entry goes to cont_tableGame_top_1. An
        // empty entry hides its place, or the picture of the skin before would stay there.
        const std::string& picture = skin["sprite"][++place].text();
        gameui::UIBase& in = symbols_[std::string("cont_tableGame_") + part];
        picture.empty() ? hidePicture(in) : showFrame(in, skin["path"].text(), picture);
    }
}

void Logic_gameTable::freeAreaShow() {
    isAreaShown_ = true;
    trailer::uiNodeFadeIn(rtAgent, symbols_["color_tableGame_start"], fadeTime);
}

void Logic_gameTable::freeAreaHide() {
    // Clearing the flag as it is read keeps a second call, or one before freeAreaShow, from
    // starting a fade.
    if (std::exchange(isAreaShown_, false))
        trailer::uiNodeFadeOut(rtAgent, symbols_["color_tableGame_start"], fadeTime);
}
