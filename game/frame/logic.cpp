#include "game/frame/logic.h"

#include "game/frame/director.h"

Logic::Logic() : GameObject(GDirector().getRtAgent("logic")) {}

void Logic::leaveFor(const std::string& key, const Args& args) {
    remove();
    GDirector().refreshStage();
    GDirector().moudle(key, args);
}

void Logic::leaveThroughLoading(const std::string& key, const Args& args) {
    Args all = {key};
    all.insert(all.end(), args.begin(), args.end());
    leaveFor("generalLoading", all);
}

std::shared_ptr<Logic> ModuleList::make(const std::string& key) const {
    const auto maker = makers_.find(key);
    return maker == makers_.end() ? nullptr : maker->second();
}
