/*
 * Turns key events into aids for looking into the running game: trees of nodes and agents in the
 * log, the speed of the clock, profiling, and overlays. debugKey is the way in. It first lets
 * runCombination follow which keys are held, then acts on single keys that go down, as far as the
 * settings allow. The trees are printed by recursive functions that indent by level and stop
 * printing at a fixed depth. Between two events, the set of held keys and the memory overlay are
 * kept in function statics.
 */
#include "game/testers/debug_aids.h"

#include "engine/core/app.h"
#include "engine/host/host.h"
#include "engine/view/display.h"
#include "framework/gameui/symbols_area.h"
#include "framework/gameui/widget.h"
#include "framework/log/log_manager.h"
#include "game/base/config.h"
#include "game/frame/action.h"
#include "game/frame/director.h"
#include "game/testers/frames.h"
#include "game/testers/gm_panel.h"
#include "game/testers/memory_test.h"
#include "game/testers/profile.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <cxxabi.h>
#include <map>
#include <memory>
#include <set>
#include <sstream>

namespace {
constexpr int deepest = 20;

template <class... Parts> void note(const Parts&... parts) {
    print(Category::RES, Level::MARK, parts...);
}

// Below the deepest level nothing is printed, but the counting goes on, so the number returned
// covers the whole tree, this node included.
size_t showChildTree(const DisplayNode& node, int level) {
    const auto* widget = static_cast<const gameui::UIBase*>(node.uiObject);
    if (level <= deepest)
        note(std::string(static_cast<size_t>(level) * 4, ' '),
             widget && !widget->name().empty() ? "【" + widget->name() + "】" : "node",
             widget && !widget->isVisible() ? "[hide]" : "");
    size_t count = 1;
    for (const NodePtr& child : node.children()) count += showChildTree(*child, level + 1);
    return count;
}

void showStages() {
    std::string line;
    size_t total = 0;
    for (const StagePtr& stage : display().getStages()) {
        note("【", stage->name, "】");
        const size_t count = showChildTree(*stage, 1);
        total += count;
        line += " |" + stage->name + ": " + std::to_string(count);
    }
    note("StageCount:", display().getStages().size(), line, "| TOTAL:", total, "|");
}

std::string readable(const char* type) {
    int status = 0;
    // The demangled name is allocated by the C library, so it has to be released with free, not
    // delete. If demangling fails, the raw type name is returned.
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(type, nullptr, nullptr, &status), std::free);
    return status == 0 ? name.get() : type;
}

void showAgentTree(const RtAgent& agent, const std::string& name, int level) {
    note(std::string(static_cast<size_t>(level) * 4, ' '), "rtAgent",
         name.empty() ? "" : " 【" + name + "】");
    // The limit is tested after the line is printed: an agent at level 21 still gets its line, but
    // its children don't.
    if (level > deepest) return;
    for (const Agent& child : agent.children()) showAgentTree(*child, readable(child->owner), level + 1);
}

// Those of the layers with their names; the others are the program's own.
void showAgents() {
    std::map<const RtAgent*, std::string> layers;
    for (const char* layer : {"scene", "action", "dialog", "logic", "globalDialog"})
        layers[GDirector().getRtAgent(layer).get()] = layer;
    note("rtAgent");
    for (const Agent& child : app().root()->children()) {
        const auto layer = layers.find(child.get());
        showAgentTree(*child, layer == layers.end() ? readable(child->owner) : layer->second, 1);
    }
    note("Total RtAgent Count:", app().root()->count());
}

// What runs is halted with all of the game, its dialogs included.
void setSpeed(double speed) {
    // From 60, a step up would give 75 and ends at 64; 0 halts the clock.
    host().speed = std::clamp(speed, 0.0, 64.0);
    note("设置时间倍率:", host().speed);
}

// What runs when these keys are held, and no others.
const std::pair<const char*, void (*)()> combinations[] = {
    {"ctrl+r", [] { GDirector().enterAnew(); }},
};

std::string spelt(std::string key) {
    std::transform(key.begin(), key.end(), key.begin(), [](unsigned char c) { return std::tolower(c); });
    return key == "control" ? "ctrl" : key;
}

// The sets must be equal, so the order of pressing doesn't matter and one more held key spoils it:
// "ctrl+r" needs exactly "ctrl" and "r".
bool isHeld(const std::string& combination, const std::set<std::string>& held) {
    std::set<std::string> wanted;
    std::istringstream keys(combination);
    for (std::string key; std::getline(keys, key, '+');) wanted.insert(key);
    return wanted == held;
}

// True when it was one: the last key alone does nothing then.
bool runCombination(const KeyInput& key) {
    static std::set<std::string> held;
    // A release is taken out under the same spelling it was put in with; otherwise the key would
    // count as held from then on.
    if (!key.down) return held.erase(spelt(key.key)), false;
    held.insert(spelt(key.key));
    for (const auto& [keys, run] : combinations)
        if (isHeld(keys, held)) return run(), true;
    return false;
}
} // namespace

void toggleMemory() {
    static std::weak_ptr<MemoryTest> shown;
    static std::shared_ptr<MemoryTest> overlay; // until the game ends, and its layer with it
    // An overlay that was removed, or whose agent was, can't be toggled any more; a new one takes
    // its place.
    if (const auto there = shown.lock(); there && !there->isRemoved() && !there->rtAgent->isRemoved())
        return there->toggle();
    shown = overlay = std::make_shared<MemoryTest>();
}

void debugKey(const KeyInput& input) {
    const Value& settings = config().debugcfg;
    const std::string& key = input.key;
    // This stands before the test for down because runCombination must hear of releases too.
    // Without isUIGM it isn't called and held stays as it is.
    if (settings["isUIGM"].truth() && runCombination(input)) return;
    if (!input.down) return;
    if (key == "M" && settings["isOpenFpsShow"].truth()) toggleMemory();
    if (!settings["isUIGM"].truth()) return;
    if (key == "D") showStages();
    if (key == "A") showAgents(), GameAction::printActionList();
    if (key == "W") gameui::showSymbolsArea();
    if (key == "right" || key == "left") stepFrames(key == "right");
    if (key == "S") profile::start();
    if (key == "F") profile::finish();
    if (key == "114") {
        profile::start();
        app().root()->after(4, [] { profile::finish(); });
    }
    if (key.size() == 1 && key[0] >= '1' && key[0] <= '9') setSpeed(key[0] - '0');
    // Both steps use the same factor: 1 goes to 0.8 and back to 1. From a halt they leave 0 at 0,
    // so it takes space or a digit to go on.
    if (key == "-") setSpeed(host().speed * 0.8);
    if (key == "+" || key == "=") setSpeed(host().speed / 0.8);
    if (key == " " || key == "Space") setSpeed(host().speed > 0 ? 0 : 1);
    if (key == "G") toggleGmPanel();
}
