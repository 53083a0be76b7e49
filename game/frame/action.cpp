/*
 * Plays a layout's clips over widgets that are given or built here, and the sounds that a table
 * lists for single frames. Both constructors end in start(), which enters the action in living()
 * under a fresh number; release() takes it out again. Only an action with widgets of its own has a
 * ui_.root, so the setters test it first.
 */
#include "game/frame/action.h"

#include "framework/log/log_manager.h"
#include "game/frame/audio.h"
#include "game/frame/data.h"
#include "game/frame/dialog.h"
#include "game/frame/director.h"
#include "game/frame/game_view.h"

#include <map>

// That of its widgets, which are all their view's.
static const Agent& agentOf(const gameui::Symbols& symbols) {
    // One widget can speak for all. Without any there is no begin() to read, so the director's
    // agent "action" steps in.
    const auto& all = symbols.all();
    return all.empty() ? GDirector().getRtAgent("action") : all.begin()->second->getRtAgent();
}

// The keys of those that live, by their numbers.
static std::map<int, std::string>& living() {
    static std::map<int, std::string> all;
    return all;
}

GameAction::GameAction(const std::string& key, const gameui::Symbols& symbols)
    : GameObject(agentOf(symbols)) {
    start(key, symbols);
}

GameAction::GameAction(const std::string& key, gameui::UIBase& father)
    : GameObject(father.getRtAgent()) {
    ui_ = gameui::newCCSNode(rtAgent, father, ccsUri(key));
    hide();
    start(key, ui_.symbols);
}

void GameAction::start(const std::string& key, const gameui::Symbols& symbols) {
    static int made = 0;
    // The count runs over all keys, so two actions of one layout still get entries of their own.
    living()[number_ = ++made] = key;
    action_ = gameui::Action::newWithCCSJson(rtAgent, ccsUri(key), symbols);
    const Value& sounds = programData("audio.sound_action_frame")[key];
    if (!sounds.isTable()) return;
    on(action_->evFrame, [&sounds](int frame) {
        if (const Value& file = sounds.table()->get(Value(frame)); file.isText())
            GameAudio::playOneSound(file.text());
    });
}

void GameAction::restBehindDialogs() {
    // A paused agent can't be relied on to wake itself, so the scene's agent does the watching.
    own(GDirector().getRtAgent("scene")->onFrame([this](double, double) {
        if (dialogManager().isAnyCovering())
            rtAgent->pause();
        else
            rtAgent->resume();
    }));
}

void GameAction::setVisible(bool visible) {
    if (ui_.root) ui_.root->setVisible(visible);
}

void GameAction::setPosition(double x, double y) {
    if (ui_.root) ui_.root->setPosition(x, y);
}

void GameAction::setScale(double both) {
    if (ui_.root) ui_.root->setScale(both);
}

void GameAction::printActionList() {
    for (const auto& [number, key] : living()) print(Category::ACTION, Level::MARK, key, "_", number);
}

void GameAction::release() {
    living().erase(number_);
    action_->remove();
    ui_.remove();
}
