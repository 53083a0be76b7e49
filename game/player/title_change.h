// A title that has changed, for places that have no card to show it on.
#pragma once

#include "game/frame/dialog.h"
#include "game/player/widget_titlename.h"

#include <functional>
#include <memory>

// A whole title in one action.
class Action_titleName : public GameAction {
  public:
    Action_titleName(gameui::UIBase& father, const Value& title);

    // As Widget_titleName does it, but each change begins from what the one before has shown.
    void titleNameChange(const Value& title, std::function<void()> over = nullptr);

  private:
    void draw(const Widget_titleName::Words& words, const char* layer);

    Widget_titleName::Words words_;
    const std::shared_ptr<GameAction> light_;
};

// The words side by side, or the one that stands alone.
class Widget_titleNameChange : public GameWidget {
  public:
    Widget_titleNameChange(gameui::UIBase& father, const Value& title);

    void fxShow(); // a burst of light over them
};

// A new title, under a lamp: openDialog("Dialog_titleNameChange", {a, b, c}) with the ids of its words, or with that of
// the one that stands alone. Without any they are those that the player's card has shown last.
class Dialog_titleNameChange : public GameDialog {
  public:
    explicit Dialog_titleNameChange(const Args& args);

  private:
    void onShown() override;

    const std::shared_ptr<Widget_titleNameChange> panel_;
};
