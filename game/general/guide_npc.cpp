/*
 * Runs one visit of the host as a chain: the appearing clip, then the bubble with its voice, then
 * leave, which plays the last clip and hands over to the caller's `gone`.
 */
#include "game/general/guide_npc.h"

#include "engine/core/value.h"
#include "game/frame/action.h"
#include "game/general/talk_bubble.h"

Widget_guideNPC::Widget_guideNPC(gameui::UIBase& father, bool isMirrored)
    : GameWidget("act_npcGuide", father), action_(make<GameAction>("act_npcGuide", symbols())),
      bubble_(make<Widget_talkEnemy>(get("cont_npcGuide_talk"), isMirrored)) {
    bubble_->symbols()["spi_talkEnemy_tail"].hide();
    bubble_->symbols()["spi_talkEnemy_tail_side"].show();
    if (isMirrored) rootNode().setScale(-1, 1);
    hide();
}

void Widget_guideNPC::talkShow(const Value& guide, std::function<void()> gone) {
    const Value& line = guide["basicData"];
    gone_ = std::move(gone);
    show();
    // `line` is held by reference until the voice starts, so the guide's record must outlive the
    // appearing clip.
    action_->playAction("act_npcGuide_appear", bound([this, &line] {
                            bubble_->showTips(line["tips"], 0, bound([this] { leave(); }), [this, &line] {
                                return voice_.playMusicOnce(line["sound"].text());
                            });
                        }));
}

void Widget_guideNPC::leave() {
    // Emptying gone_ first makes leaving happen once: if the caller cuts her short, the bubble's
    // own end finds nothing more to do. Without a `gone` no leaving clip plays.
    if (const auto gone = std::exchange(gone_, nullptr)) action_->playAction("act_npcGuide_disappear", gone);
}

void Widget_guideNPC::release() {
    voice_.stopOnceMusic();
    GameWidget::release();
}
