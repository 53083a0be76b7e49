#include "game/loading/preload.h"

#include "engine/core/app.h"
#include "framework/gameui/gameui.h"
#include "game/frame/data.h"
#include "game/frame/director.h"

#include <algorithm>
#include <memory>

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

void append(std::vector<std::string>& all, const Value& list) {
    for (int i = 1; i <= list.size(); ++i)
        if (std::find(all.begin(), all.end(), list[i].text()) == all.end()) all.push_back(list[i].text());
}
} // namespace

std::vector<std::string> loadingGroups(const std::string& moduleKey) {
    for (const Row& row : rows)
        if (std::find(row.modules.begin(), row.modules.end(), moduleKey) != row.modules.end())
            return row.groups;
    return {};
}

void seriesLoad(Removable& owner, const std::vector<std::string>& groups,
                std::function<void(int count, int total)> progress, std::function<void()> done) {
    struct Work {
        std::vector<std::string> layouts;
        int total = 0, count = 0, branches = 2;
        std::function<void(int, int)> progress;
        std::function<void()> done;
        Handle frames;

        void tell() { progress(++count, total); }
        void end() {
            if (--branches == 0) done();
        }
    };
    auto work = std::make_shared<Work>();
    work->progress = std::move(progress);
    work->done = std::move(done);
    std::vector<std::string> resources;
    for (const std::string& group : groups) {
        const Value& record = GameConfig::readData("loading.loading_" + group);
        append(resources, record["resList"]);
        append(work->layouts, record["ccsList"]);
    }
    work->total = GDirector().loading.addLoad(resources) + static_cast<int>(work->layouts.size());
    owner.own(GDirector().loading.checkLoaded([work] { work->end(); },
                                              [work](const MediaResource&) { work->tell(); }));
    // One a frame, so that the screen keeps moving. Converted files are kept for the whole run.
    work->frames = owner.own(app().root()->onFrame([work](double, double) {
        if (work->layouts.empty()) {
            work->frames.cancel();
            return work->end();
        }
        gameui::loadFromCache(work->layouts.back());
        work->layouts.pop_back();
        work->tell();
    }));
}
