/*
 * Turns keys into screens and dialogs, so that callers need no class of another feature.
 * ModuleList runs the maker entered under a key; the leave functions hand modules to the director,
 * and openDialog hands dialogs to their manager. A key without a maker ends in tellMissing.
 */
#include "game/frame/by_key.h"

#include "framework/log/log_manager.h"
#include "game/frame/director.h"

const Value& Args::operator[](size_t index) const {
    static const Value none;
    return index < size() ? at(index) : none;
}

std::vector<std::string> ModuleList::keys() const {
    std::vector<std::string> all;
    for (const auto& [key, maker] : modules_) all.push_back(key);
    return all;
}

std::shared_ptr<Logic> ModuleList::make(const std::string& key) const {
    const auto maker = modules_.find(key);
    if (maker == modules_.end()) return nullptr;
    auto module = maker->second();
    const Logic& made = *module;
    module->rtAgent->owner = typeid(made).name();
    return module;
}

std::shared_ptr<GameDialog> ModuleList::makeDialog(const std::string& key, const Args& args) const {
    const auto maker = dialogs_.find(key);
    return maker == dialogs_.end() ? nullptr : maker->second(args);
}

bool leaveFor(const std::string& key, const Args& args) {
    // Tested before refreshStage, which would already have taken the old screen away.
    if (!GDirector().modules().has(key)) {
        tellMissing(key);
        return false;
    }
    GDirector().refreshStage();
    GDirector().moudle(key, args);
    return true;
}

bool leaveThroughLoading(const std::string& key, const Args& args) {
    // The last line would test only the loading screen's key, so a missing target is caught here,
    // with the usual tip and false.
    if (!GDirector().modules().has(key)) return leaveFor(key);
    // The target leads and its arguments follow: "masterNormal" with {levelId} becomes
    // {"masterNormal", levelId}.
    Args all = {key};
    all.insert(all.end(), args.begin(), args.end());
    return leaveFor("generalLoading", all);
}

void openDialog(const std::string& key, const Args& args, DialogEnd closed, std::function<void()> shown) {
    dialogManager().open(key, args, std::move(closed), std::move(shown));
}

void closeDialog(const std::string& key) {
    if (const auto dialog = dialogManager().find(key)) dialog->dialogHide();
}

bool hasDialog(const std::string& key) {
    return GDirector().modules().hasDialog(key);
}

void tellMissing(const std::string& key) {
    print(Category::LOGIC, Level::WARN, "nothing has the key ", key);
    // If the tip itself were missing, opening it would lead back here without end.
    if (key != "Dialog_pushTips") openDialog("Dialog_pushTips", {"102001"});
}
