/*
 * Lets the host speak one line at a time. Both setDesc methods silence the old voice and replace
 * the waiting delay, so only the newest line comes up; speak then swaps the words. isShown_ tells
 * whether words are standing and so whether they must leave before new ones appear.
 */
#include "game/general/guide_bubble.h"

#include "game/frame/pictures.h"
#include "game/general/config_dialog.h"
#include "game/general/widgets.h"

void Action_guideGeneral::setDescAndSound(const Value& guide, double delay, std::function<void()> over) {
    voice_.stopOnceMusic();
    delay_.cancel();
    // The lambda carries its own Value, since the caller's `guide` may be gone when the delay
    // ends.
    delay_ = rtAgent->after(delay, [this, basic = guide["basicData"], over = std::move(over)] {
        voice_.playMusicOnce(basic["sound"].text(), over);
        speak(basic["tips"], nullptr);
    });
}

void Action_guideGeneral::setDescNoSound(const Value& guide, double delay, std::function<void()> shown,
                                         bool isSpecial) {
    // One of the two faces shows at a time; the special one is filled from the record before the
    // delay starts.
    symbols()["spi_gameGuide_npc"].setVisible(!isSpecial);
    gameui::UIBase& special = symbols()["cont_gameGuide_famousNpc"];
    special.setVisible(isSpecial);
    if (isSpecial) showPictures(special, {&guide["textureData"]["iconBg"], &guide["textureData"]["icon"]});
    voice_.stopOnceMusic();
    delay_.cancel();
    delay_ = rtAgent->after(
        delay, [this, tips = guide["basicData"]["tips"], shown = std::move(shown)] { speak(tips, shown); });
}

void Action_guideGeneral::speak(const Value& tips, std::function<void()> shown) {
    const auto appear = [this, tips, shown = std::move(shown)] {
        fillTip(symbols(), "s9_gameGuide_npcTalk", "txt_gameGuide_npcTalk_2", Tip::of(tips));
        playAction("act_gameGuide_appear", [shown] {
            if (shown) shown();
        });
    };
    // The new text is filled in by `appear`, after the old words have left, so that it never
    // replaces them while they can still be read.
    if (std::exchange(isShown_, true))
        playAction("act_gameGuide_dissappear", appear);
    else
        appear();
}

void Action_guideGeneral::hideWords() {
    if (std::exchange(isShown_, false)) playAction("act_gameGuide_dissappear");
}

void Action_guideGeneral::guideHide(std::function<void()> gone) {
    delay_.cancel();
    // Cleared at once, so that a later speak doesn't play the leaving clip for words already gone.
    isShown_ = false;
    playAction("act_gameGuide_dissappear", [this, gone = std::move(gone)] {
        voice_.stopOnceMusic();
        playAction("act_gameGuide_out", [gone] {
            if (gone) gone();
        });
    });
}

// Whoever waited for the line may have begun a clip, which would show the host again.
void Action_guideGeneral::guideHideWithoutAct() {
    // A line still waiting would bring the host back after it was hidden.
    delay_.cancel();
    voice_.stopOnceMusic();
    isShown_ = false;
    action().cancel();
    hide();
}

void Action_guideGeneral::release() {
    voice_.stopOnceMusic();
    GameAction::release();
}
