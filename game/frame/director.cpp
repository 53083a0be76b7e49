/*
 * Keeps the named layers and the open modules, and lets one screen give way to the next. `moudle`
 * opens a module by its key, replacing one of the same key; the one opened onto nothing is
 * remembered in `screen_`, from which `enterAnew` opens it again after `refreshStage`. Teardown
 * runs from the top down: dialogs, then modules, then the agents and stages they were using.
 * Modules can also leave by themselves, so `open_` is kept right by a listener on each module's
 * agent.
 */
#include "game/frame/director.h"

#include "engine/core/app.h"
#include "engine/view/display.h"
#include "engine/view/glyphs.h"
#include "framework/log/log_manager.h"
#include "framework/media/loading.h"
#include "game/base/sdk.h"
#include "game/frame/game_net.h"

#include <cassert>

namespace {
GameDirector* current = nullptr;

struct LayerRow {
    const char* name;
    bool renewed; // by a refresh
};
// Row i describes `layers_[i]`: the constructor copies the rows in this order, and refreshStage
// walks both with one index.
constexpr LayerRow rows[] = {{"bgColor", false}, {"scene", true},  {"time", true},         {"pool", true},
                             {"action", true},   {"dialog", true}, {"memoryTest", false},  {"UI_GM", true},
                             {"audio", false},   {"logic", true},  {"globalDialog", false}};
} // namespace

GameDirector& GDirector() {
    assert(current && "the launcher makes the director");
    return *current;
}

GameDirector::GameDirector(ModuleList modules)
    : loading_(std::make_unique<Loading>(app())), modules_(std::move(modules)) {
    current = this;
    for (const LayerRow& row : rows) {
        // Compares addresses, not text: the first row alone holds this pointer, so bgColor gets
        // the colour stage and the others a 2D one.
        const StagePtr stage =
            row.name == rows[0].name ? display().newBgColorStage() : display().newStage2D();
        stage->name = row.name;
        layers_.push_back({row.name, stage, app().root()->createAgent()});
    }
}

GameDirector::~GameDirector() {
    remove();
    // A director made after this one has already taken the place and keeps it.
    if (current == this) current = nullptr;
}

const GameDirector::Layer& GameDirector::layer(std::string_view name) const {
    for (const Layer& one : layers_)
        if (one.name == name) return one;
    assert(false && "a layer that does not exist (不存在！)");
    return layers_.front();
}

const StagePtr& GameDirector::getStage(std::string_view name) const {
    return layer(name).stage;
}
const Agent& GameDirector::getRtAgent(std::string_view name) const {
    return layer(name).rtAgent;
}

Logic* GameDirector::moudle(const std::string& key, const Args& args) {
    if (!modules_.has(key)) {
        print(Category::LAUNCHER, Level::FATAL, "GameDirector:无法找到对应的模块名称:", key);
        tellMissing(key);
        return nullptr;
    }
    if (const HostObjectPtr crashes = isUseSDK("BUGLY") ? sdkHelper("BUGLY") : nullptr)
        crashes->call("setUserSceneTag", {key});
    if (const auto old = open_.find(key); old != open_.end()) old->second->remove();
    // With A open, opening B on top leaves `screen_` at A, so enterAnew brings back A and not B.
    if (open_.empty()) screen_ = {key, args};
    const std::shared_ptr<Logic> module = modules_.make(key);
    open_[key] = module;
    // `gone` serves only to compare identity and is never dereferenced.
    module->rtAgent->evRemoved.add([this, key, gone = module.get()] {
        print(Category::LAUNCHER, Level::DEBUG, "===============清除逻辑模块！！！！:", key);
        // A new module of its kind may have been opened meanwhile.
        if (const auto it = open_.find(key); it != open_.end() && it->second.get() == gone) open_.erase(it);
    });
    // Comes after the entry and the listener are in place, because `start` may already leave for
    // another screen and clearModules must then find this module. The local pointer keeps it alive
    // for the question below.
    module->start(args);
    return module->isRemoved() ? nullptr : module.get();
}

void GameDirector::enterAnew() {
    // A copy, since `moudle` assigns to `screen_` while it still reads its own parameters.
    const auto [key, args] = screen_;
    if (key.empty()) return; // the login has none, and couldn't be made anew
    refreshStage();
    moudle(key, args);
}

void GameDirector::clearModules() {
    // Modules may open or close others as they go.
    for (const auto& [key, module] : std::exchange(open_, {})) module->remove();
}

void GameDirector::refreshStage() {
    dialogs.clearDialogs();
    clearModules();
    for (size_t i = 0; i < layers_.size(); ++i) {
        if (!rows[i].renewed) continue;
        layers_[i].rtAgent->remove();
        // A removed agent isn't used again; the layer gets a fresh one for the next screen's
        // objects.
        layers_[i].rtAgent = app().root()->createAgent();
        layers_[i].stage->clear();
    }
    display().glyphs->clear();
}

// What is cut short may still ask for a layer.
void GameDirector::remove() {
    // The flag is set before any work, so the destructor after an explicit call, or a call from
    // within the teardown, returns at once.
    if (std::exchange(isOver_, true)) return;
    dialogs.clearDialogs();
    clearModules();
    for (const Layer& one : layers_) {
        one.rtAgent->remove();
        display().removeStage(one.stage);
    }
    layers_.clear();
    GameNetManager::clearNets();
}
