// The base of dialogs.
#pragma once

#include "engine/host/textview.h"
#include "framework/gameui/action.h"
#include "framework/touch/tree.h"
#include "game/frame/by_key.h"
#include "game/frame/game_view.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class GameAction;

// Lies on a stage of its own above all that is there. While its opening or its closing clip plays nothing
// takes touches; that ends with the clip, or with the dialog.
class GameDialog : public GameView {
  public:
    // The names of the layout's clips.
    struct Clips {
        const char *in, *out, *stay = nullptr; // the last goes on and on while it is open
    };

    // Plays the opening clip. Called by openDialog.
    void dialogShow();
    // Plays the closing clip, removes the dialog, then calls back. Only the first call counts.
    void dialogHide(std::function<void()> callback = nullptr);
    bool isHiding() const { return isHiding_ || isRemoved(); }
    // The phone's back key: as if its cross had been tapped, or the only button that it has. One that asks for a
    // choice stays.
    virtual void goBack();

    Event<> evShown; // the opening clip has ended
    // On the frame after it has gone, with its answer: `true` when it has no other, nothing when it was cut.
    Event<const Value&> evGone;

  protected:
    // `layer` names the agent that the dialog hangs on: those of "globalDialog" outlive a change of screens.
    GameDialog(const std::string& key, Clips clips, const char* layer = "dialog");

    virtual void onShown() {}  // the opening clip has ended
    virtual void onHiding() {} // the closing clip begins

    // It is open, and somebody opens it again by its key: true when it goes on with these arguments.
    virtual bool reopen(const Args&) { return false; }
    // What its opener is told once it has gone.
    void setAnswer(Value answer) { answer_ = std::move(answer); }

    // Text fields below it are out of sight meanwhile. One that leaves room for them, as a tip does, stays
    // above the dialogs that come after it, and its clips hold up no touch.
    bool coversFields = true;
    bool showsPrize = false; // what the player has won is seen to its end, also when a friend calls
    void release() override;

  private:
    friend class DialogManager;
    void raise();

    const Clips clips_;
    const bool isGlobal_;
    const Agent session_; // ends with the game
    std::shared_ptr<GameAction> action_;
    ui::TouchLock lock_;
    TextCover cover_;
    Value answer_ = true;
    bool isClosed_ = false; // in the end of its closing clip
    bool isOpening_ = true, isHiding_ = false;
};

// Keeps the open dialogs.
class DialogManager {
  public:
    void enter(std::shared_ptr<GameDialog> dialog);
    // Removes all but the global ones.
    enum Which { all, butPrizes };
    void clearDialogs(Which which = all);

    // See openDialog in game/frame/by_key.h.
    void open(const std::string& key, const Args& args, DialogEnd closed, std::function<void()> shown);
    // The open dialog of that key; none when it is closing already.
    std::shared_ptr<GameDialog> find(const std::string& key) const;
    // The back key closes the uppermost one. False when there is none.
    bool goBack();
    // Whether the player is busy with one, whatever it is.
    bool isAnyOpen() const;
    // Whether one lies over the screen; a tip doesn't.
    bool isAnyCovering() const;

  private:
    std::vector<std::shared_ptr<GameDialog>> open_;
    std::map<std::string, std::weak_ptr<GameDialog>> byKey_;
};

DialogManager& dialogManager();

// auto box = openDialog<Dialog_frameIcon>(record);
template <class T, class... Args> std::shared_ptr<T> openDialog(Args&&... args) {
    auto dialog = std::make_shared<T>(std::forward<Args>(args)...);
    dialogManager().enter(dialog);
    dialog->dialogShow();
    return dialog;
}
