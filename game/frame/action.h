// Plays the clips of a layout, with the sounds that belong to their frames.
#pragma once

#include "framework/gameui/action.h"
#include "framework/gameui/gameui.h"
#include "game/frame/game_object.h"

#include <optional>
#include <string>

// It runs on its owner's time, and ends with the owner at the latest.
class GameAction : public GameObject {
  public:
    // Over widgets that are there already: those of the layout itself, or others with the same names.
    GameAction(const std::string& key, const gameui::Symbols& symbols);
    // With widgets of its own, in a widget of the owner. They are seen from the first clip on.
    GameAction(const std::string& key, gameui::UIBase& father);

    // See gameui::ClipEnd for who is told what.
    void playAction(std::string_view clip, gameui::ClipEnd ended = {}) {
        show();
        action_->playAction(clip, std::move(ended));
    }
    void repeatAction(std::string_view clip, std::optional<int> times = {}, gameui::ClipEnd ended = {}) {
        show();
        action_->repeatAction(clip, times, std::move(ended));
    }
    void finish() { action_->finish(); }
    void setCurrentFrame(double frame) {
        show();
        action_->setCurrentFrame(frame);
    }
    // For what stirs on a screen all the time: from now on it stands still while a dialog lies over it, since each
    // frame would be painted anew for it.
    void restBehindDialogs();

    // Of an action with widgets of its own; without them these do nothing.
    void show() { setVisible(true); }
    void hide() { setVisible(false); }
    void setPosition(double x, double y);
    void setScale(double both);
    const gameui::Symbols& symbols() const { return ui_.symbols; }

    gameui::Action& action() { return *action_; }

    // Logs all that live, each by its layout and the number that it got: "act_starFX_12".
    static void printActionList();

  protected:
    void release() override;

  private:
    void start(const std::string& key, const gameui::Symbols& symbols);
    void setVisible(bool visible);

    gameui::Built ui_; // its own widgets
    std::unique_ptr<gameui::Action> action_;
    int number_ = 0;
};
