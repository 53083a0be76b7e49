/*
 * Takes dialogs from their opening clip to their removal, and keeps those that are open. open()
 * finds or makes one, enters it and calls dialogShow; dialogHide plays the closing clip and then
 * removes it, and release() tells evGone a tick later. isOpening_, isHiding_ and isClosed_ mark
 * how far it has come; a removal from elsewhere leaves isClosed_ false, and the answer is then
 * nothing.
 */
#include "game/frame/dialog.h"

#include "engine/host/host.h"
#include "engine/view/display.h"
#include "game/frame/action.h"
#include "game/frame/director.h"

// session_ is the global agent whatever the layer is: evGone has to be told even when a change of
// screens has cut the dialog.
GameDialog::GameDialog(const std::string& key, Clips clips, const char* layer)
    : GameView(GDirector().getRtAgent(layer), key, "audio.sound_dialog_bt"), clips_(clips),
      isGlobal_(std::string(layer) == "globalDialog"), session_(GDirector().getRtAgent("globalDialog")) {
    built(gameui::newCCSLayer(rtAgent, ccsUri(key)));
    rootNode().hide();
    action_ = make<GameAction>(key, symbols());
}

void GameDialog::dialogShow() {
    if (coversFields) {
        cover_ = host().textEntry.cover();
        lock_ = ui::filter();
    }
    action_->playAction(clips_.in, bound([this](bool) {
                            isOpening_ = false;
                            if (isHiding_) return; // the closing clip has cut it
                            lock_.cancel();
                            if (clips_.stay) action_->repeatAction(clips_.stay);
                            onShown();
                            evShown();
                        }));
    // The clip's first frame is in place by then.
    rtAgent->nextTick([this] { rootNode().show(); });
}

void GameDialog::dialogHide(std::function<void()> callback) {
    // Marked before the closing clip starts, since that cuts the opening one, whose end looks at
    // isHiding_. The callback of a second call is dropped.
    if (isRemoved() || std::exchange(isHiding_, true)) return;
    onHiding();
    if (coversFields) lock_ = ui::filter();
    action_->playAction(clips_.out, bound([this, callback = std::move(callback)](bool) {
                            lock_.cancel();
                            isClosed_ = true;
                            remove();
                            if (callback) callback();
                        }));
}

void GameDialog::goBack() {
    if (isHiding() || isOpening_ || ui::touches().isLocked()) return; // what takes no touch takes no key
    gameui::Button *cross = nullptr, *plain = nullptr, *only = nullptr;
    int count = 0;
    for (const auto& [name, widget] : symbols().all()) {
        auto* const button = dynamic_cast<gameui::Button*>(widget.get());
        if (!button || !button->isEnabled() || !button->getNode()->isShown()) continue;
        only = button;
        ++count;
        for (const char* word : {"_clos", "_exit", "_cancel"})
            if (name.find(word) != std::string::npos) cross = button;
        // Some dialogs call it by their own name: btn_giftCard beside btn_giftCard_buy.
        if (name.find('_') == name.rfind('_')) plain = button;
    }
    // In this order: a closing word in the name, then a plain name, then a lone button. Two
    // buttons with neither leave the dialog open.
    if (!cross) cross = plain ? plain : count == 1 ? only : nullptr;
    const ui::Tap asTouched; // with its click
    if (cross) cross->evTapped({*cross, &asTouched});
}

void GameDialog::raise() {
    DisplayNode& stage = *rootNode().getNode()->stage();
    display().raiseStage(std::static_pointer_cast<Stage2D>(stage.shared_from_this()));
}

// Somebody may hold the removed dialog for long.
void GameDialog::release() {
    // A dialog removed in the middle of a clip can't count on the clip's end to give the lock
    // back.
    lock_.cancel();
    cover_.cancel();
    GameView::release();
    // Whoever waits may open the next one, and mustn't do so in the middle of a change of screens.
    if (!evGone.empty())
        session_->nextTick([self = shared_from_this(), this] { evGone(isClosed_ ? answer_ : Value()); });
}

void DialogManager::enter(std::shared_ptr<GameDialog> dialog) {
    // Removed dialogs stay listed until the next enter or clearDialogs, so the searches test
    // isRemoved themselves.
    std::erase_if(open_, [](const auto& one) { return one->isRemoved(); });
    const GameDialog& made = *dialog;
    dialog->rtAgent->owner = typeid(made).name();
    open_.push_back(std::move(dialog));
    // The new dialog's stage would cover the tips, so they are raised above it again, in the order
    // in which they came.
    for (const auto& one : open_)
        if (!one->coversFields) one->raise();
}

bool DialogManager::goBack() {
    const auto top = std::find_if(open_.rbegin(), open_.rend(),
                                  [](const auto& one) { return !one->isRemoved() && one->coversFields; });
    if (top == open_.rend()) return false;
    // The copy keeps the dialog alive and needs no iterator, since a tap's handlers may change
    // open_. The key counts as used even if the dialog stays.
    std::shared_ptr(*top)->goBack();
    return true;
}

void DialogManager::clearDialogs(Which which) {
    for (const auto& dialog : std::vector(open_))
        if (!dialog->isGlobal_ && (which == all || !dialog->showsPrize)) dialog->remove();
    std::erase_if(open_, [](const auto& one) { return one->isRemoved(); });
}

std::shared_ptr<GameDialog> DialogManager::find(const std::string& key) const {
    const auto place = byKey_.find(key);
    const auto dialog = place == byKey_.end() ? nullptr : place->second.lock();
    return dialog && !dialog->isHiding() ? dialog : nullptr;
}

bool DialogManager::isAnyOpen() const {
    return std::any_of(open_.begin(), open_.end(), [](const auto& one) { return !one->isRemoved(); });
}

bool DialogManager::isAnyCovering() const {
    return std::any_of(open_.begin(), open_.end(),
                       [](const auto& one) { return !one->isRemoved() && one->coversFields; });
}

void DialogManager::open(const std::string& key, const Args& args, DialogEnd closed,
                         std::function<void()> shown) {
    const auto old = find(key);
    const bool goesOn = old && old->reopen(args);
    const auto dialog = goesOn ? old : GDirector().modules().makeDialog(key, args);
    if (!dialog) {
        tellMissing(key);
        // A tick later, as for a real dialog, so `closed` doesn't run inside the caller's own
        // call.
        if (closed) GDirector().getRtAgent("globalDialog")->nextTick([closed] { closed({}); });
        return;
    }
    // On a dialog that goes on, this joins the handlers of earlier openers, and they hear the same
    // answer.
    if (closed) dialog->evGone.add(std::move(closed));
    if (goesOn) {
        if (shown) shown();
        return;
    }
    if (shown) dialog->evShown.add(std::move(shown));
    // Tested again, for making the new one may already have closed the old.
    if (old && !old->isHiding()) old->remove();
    byKey_[key] = dialog;
    enter(dialog);
    dialog->dialogShow();
}

DialogManager& dialogManager() {
    return GDirector().dialogs;
}
