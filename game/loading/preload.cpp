#include "game/loading/preload.h"

#include "engine/core/app.h"
#include "framework/gameui/gameui.h"
#include "game/base/config.h"
#include "game/frame/director.h"

#include <algorithm>
#include <map>
#include <set>

namespace {
struct Row {
    std::vector<std::string> modules, groups;
};
const std::vector<Row> rows = {
    {{"createRole"}, {"createrole", "guide", "main", "game", "general"}},
    {{"guideHitBall"}, {"guide", "main", "game", "general"}},
    {{"guideClub"}, {"main"}},
    {{"guideClubGame", "guideMasterGame", "clubGame", "ladderGame", "leagueGame", "grandGame", "phoneFeeGame",
      "wechatBattleReady", "friendGame"},
     {"game", "club", "general"}},
    {{"guideMasterReady", "main", "famousReady", "masterReady", "clubReady", "ladderReady", "chestBox",
      "leagueReady", "grandReady", "phoneFeeReady"},
     {"main", "general"}},
    {{"cueList"}, {"cue", "general"}},
    {{"famousGameNormal", "famousGameSpecial", "famousGameBoss"}, {"game", "famous", "general"}},
    {{"masterNormal", "masterImposedGuide", "masterKBall"}, {"game", "master", "general"}},
};

// A group holds what the layouts of a folder show; one without layouts is empty.
const Value& readGroup(const std::string& name) {
    static std::map<std::string, Value> known;
    const auto [it, fresh] = known.try_emplace(name);
    std::string none;
    if (fresh) it->second = dataModule("data.templateData.loading.loading_" + name, none);
    return it->second;
}

// Converted layouts are kept for the whole run.
std::set<std::string> converted;
} // namespace

Preload::Preload(const std::string& moduleKey) {
    std::vector<std::string> resources;
    for (const Row& row : rows) {
        if (std::find(row.modules.begin(), row.modules.end(), moduleKey) == row.modules.end()) continue;
        for (const std::string& group : row.groups) {
            const Value &pictures = readGroup(group)["resList"], &layouts = readGroup(group)["ccsList"];
            for (int i = 1; i <= pictures.size(); ++i) resources.push_back(pictures[i].text());
            for (int i = 1; i <= layouts.size(); ++i)
                if (!converted.contains(layouts[i].text())) layouts_.push_back(layouts[i].text());
        }
    }
    total_ = GDirector().loading.addLoad(resources) + static_cast<int>(layouts_.size());
}

void Preload::start(std::function<void(int count)> progress, std::function<void()> done) {
    progress_ = std::move(progress);
    done_ = std::move(done);
    own(GDirector().loading.checkLoaded(bound([this] { end(); }),
                                        bound([this](const MediaResource&) { loaded(); })));
    // One a frame, so that the screen keeps moving.
    frames_ = own(app().root()->onFrame([this](double, double) {
        if (layouts_.empty()) {
            frames_.cancel();
            return end();
        }
        gameui::loadFromCache(layouts_.back());
        converted.insert(layouts_.back());
        layouts_.pop_back();
        loaded();
    }));
}

void Preload::loaded() {
    progress_(++count_);
}

void Preload::end() {
    if (--branches_ == 0) done_();
}
