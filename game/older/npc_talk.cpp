/*
 * Shows the coach's bubble, has him speak one line and takes him away again. isShown_ changes
 * before each animation starts, so a repeated call is answered at once, even halfway through.
 */
#include "game/older/npc_talk.h"

#include "framework/gameui/widget.h"

#include <string>

Action_guideNPCTalk::Action_guideNPCTalk(gameui::UIBase& father) : GameAction("act_npcPop", father) {
    hide();
}

void Action_guideNPCTalk::appear(int line, std::function<void()> done) {
    if (std::exchange(isShown_, true)) {
        if (done) done();
        return;
    }
    for (int i = 1; i <= lines; ++i) symbols()["text_0" + std::to_string(i)].setVisible(i == line);
    playAction("act_npcPop_appear", bound([this, line, done = std::move(done)](bool hasCome) {
                   // When the animation is broken off, the line isn't spoken, but the caller still
                   // hears back.
                   if (hasCome)
                       voice_.playMusicOnce("sound_guide_basic_0" + std::to_string(line) + ".ogg", done);
                   else if (done)
                       done();
               }));
}

void Action_guideNPCTalk::disappear(std::function<void()> done) {
    if (!std::exchange(isShown_, false)) {
        if (done) done();
        return;
    }
    voice_.stopOnceMusic();
    playAction("act_npcPop_disappear", bound([this, done = std::move(done)](bool hasGone) {
                   if (hasGone) hide(); // he may be back
                   if (done) done();
               }));
}

void Action_guideNPCTalk::release() {
    voice_.stopOnceMusic();
    GameAction::release();
}
