/*
 * Shows the host's portrait, passes on taps, and lets her speak through a bubble that is made for
 * the first words and used again for the next. The bubble is given the words, the callback and a
 * function that starts the voice.
 */
#include "game/general/main_master.h"

#include "game/general/talk_bubble.h"

namespace {
constexpr double wordSize = 18;
}

Widget_mainMaster::Widget_mainMaster(gameui::UIBase& father, bool showBg)
    : GameWidget("unit_mainNpc", father) {
    if (showBg) get("s9_mainNpc_marivelBg").show();
    listen({{"btn_mainNpc_marivel_evTapped", [this] { evMainNPC(); }}});
}

void Widget_mainMaster::talkShow(const Value& guide, std::function<void()> over) {
    voice_.stopOnceMusic();
    // Also true after talkRemove, which drops the bubble; size and tail are set once for each new
    // one.
    if (!bubble_) {
        bubble_ = make<Widget_talkEnemy>(get("cont_mainNpc_tips"));
        bubble_->setFontSize(wordSize);
        // It hangs above her.
        bubble_->symbols()["spi_talkEnemy_tail"].hide();
        bubble_->symbols()["spi_talkEnemy_tail_low"].show();
    }
    const Value& basic = guide["basicData"];
    // The sound's name is copied, so the voice doesn't depend on `guide`.
    bubble_->showTips(basic["tips"], 0, std::move(over),
                      [this, line = basic["sound"].text()] { return voice_.playMusicOnce(line); });
}

void Widget_mainMaster::talkRemove() {
    voice_.stopOnceMusic();
    if (const auto bubble = std::exchange(bubble_, nullptr)) bubble->remove();
}

void Widget_mainMaster::release() {
    voice_.stopOnceMusic();
    GameWidget::release();
}
