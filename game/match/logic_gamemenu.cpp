/*
 * Runs a menu in which one panel at most is open. open_ holds its name, from which the names of
 * its clips and of its node are put together; it is empty when nothing is open. While a clip
 * plays, lock_ holds back touches and makes clubMenuShowOrHide do nothing. The panel's node and
 * the btn_menuGame button are shown before the opening clip and hidden after the closing one.
 */
#include "game/match/logic_gamemenu.h"

#include "framework/gameui/built.h"
#include "framework/gameui/button.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/general/guide_finger.h"
#include "game/match/menu_panels.h"

namespace {
constexpr const char* menuSheet = "res://ani/asset/game/spi/game_01.plist";

struct Icons {
    const char *mode, *left, *right;
};
constexpr Icons icons[] = {{"master", "icon_menu_rec.png", "icon_menu_menu.png"},
                           {"club", "icon_menu_talk.png", "icon_menu_menu.png"},
                           {"famous", "icon_menu_info.png", "icon_menu_menu.png"},
                           {"guide", "icon_menu_rec.png", "icon_menu_skiplevel.png"}};
} // namespace

Logic_gameMenu::Logic_gameMenu(const Agent& agent, const gameui::Symbols& symbols)
    : GameObject(agent), optionWidget(make<Widget_menuOption>(symbols["cont_menuGame_unit_option"])),
      symbols_(symbols), action_(make<GameAction>("layer_menuGame", symbols)) {}

void Logic_gameMenu::setBtIcon(const std::string& mode) {
    for (const Icons& row : icons) {
        // A mode without a row leaves the icons as they are.
        if (mode != row.mode) continue;
        showFrame(symbols_["cont_menuGame_icon_l"], menuSheet, row.left);
        showFrame(symbols_["cont_menuGame_icon_r"], menuSheet, row.right);
    }
}

void Logic_gameMenu::addTalkMenu(const std::vector<std::string>& packs) {
    talkWidget = make<Widget_menuTalk>(symbols_["cont_menuGame_unit_talk"], packs);
}

bool Logic_gameMenu::clubMenuShowOrHide(const std::string& panel) {
    if (lock_) return false;
    // Closes whatever is open, even if another panel was asked for: "talk" while "option" is open
    // only closes "option", and takes a second call after the clip to open.
    if (!open_.empty()) {
        play("menuGame_" + open_ + "_out", false);
        return true;
    }
    if (panel.empty()) return false;
    // Set before play, as the clip's name and the later closing depend on it.
    open_ = panel;
    symbols_["cont_menuGame_unit_" + open_].show();
    symbols_["btn_menuGame"].show();
    play("menuGame_" + open_ + "_in", true);
    return false;
}

void Logic_gameMenu::close() {
    // Without this, a panel that is still opening would refuse to close.
    lock_.cancel();
    clubMenuShowOrHide();
}

void Logic_gameMenu::play(const std::string& clip, bool isOpen) {
    lock_ = ui::filter();
    action_->playAction(clip, [this, isOpen] {
        lock_.cancel();
        if (isOpen) return;
        symbols_["btn_menuGame"].hide();
        // The name is needed up to here, so open_ is cleared last.
        symbols_["cont_menuGame_unit_" + open_].hide();
        open_.clear();
    });
}

void Logic_gameMenu::setLeftBtnState(bool isEnabled) {
    symbols_.get<gameui::Button>("btn_menuGame_l").setEnabled(isEnabled);
}

void Logic_gameMenu::showBtnFX() {
    if (!glow_) glow_ = make<GameAction>("act_masterHlepFX", symbols_["cont_menuGame_act_videoBtnFX"]);
    // The entry clip runs once, then the steady one repeats until stopBtnFX.
    glow_->playAction("act_masterhlepFX_in", [this] { glow_->repeatAction("act_masterhlepFX_stay"); });
}

void Logic_gameMenu::stopBtnFX() {
    if (const auto glow = std::exchange(glow_, nullptr)) glow->remove();
}

void Logic_gameMenu::showTap() {
    const auto finger = make<Action_guideFinger>(symbols_["cont_menuGame_act_videoBtnFX"]);
    finger->tapAllTheTime();
    finger_ = finger;
}
