#include "app/game/keys.h"

#include "engine/core/app.h"
#include "engine/host/host.h"
#include "framework/log/log_manager.h"
#include "game/base/quit.h"
#include "game/base/strings.h"
#include "game/frame/dialog.h"

namespace {
size_t countNodes(const DisplayNode& node) {
    size_t count = 1;
    for (const NodePtr& child : node.children()) count += countNodes(*child);
    return count;
}

void logStages() {
    std::string line;
    size_t total = 0;
    for (const StagePtr& stage : display().getStages()) {
        const size_t count = countNodes(*stage);
        total += count;
        line += " |" + stage->name + ": " + std::to_string(count);
    }
    print(Category::RES, Level::MARK, "StageCount:", display().getStages().size(), line, "| TOTAL:", total,
          "|");
}
} // namespace

Keys::Keys(Strings& strings) : strings_(strings) {
    on(host().evKey, [this](const KeyInput& key) { press(key); });
}

void Keys::press(const KeyInput& key) {
    // A release whose beginning a dialog has taken is none of ours.
    if (key.key == "back" && std::exchange(isBackDown_, key.down) && !key.down && !dialogManager().goBack())
        exitGame();
    if (!key.down) return;
    if (key.key == "L") strings_.load();
    if (key.key == "D") logStages();
    if (key.key == "R") print(Category::RES, Level::MARK, "agents: ", app().root()->count());
}
