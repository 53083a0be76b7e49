#include "game/loading/preload.h"

#include "engine/core/app.h"
#include "engine/view/animation.h"
#include "framework/gameui/gameui.h"
#include "framework/log/log_manager.h"
#include "framework/media/loading.h"
#include "game/base/config.h"
#include "game/frame/director.h"
#include "game/rules/records.h"

#include <algorithm>
#include <map>
#include <set>

namespace {
constexpr int perFrame = 4; // layouts and sheets: most take half a millisecond, and the screen keeps moving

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
    {{"main"}, {"lobby"}}, // the way back from each match is short
    {{"guideMasterReady", "famousReady", "masterReady", "clubReady", "ladderReady", "chestBox", "leagueReady",
      "grandReady", "phoneFeeReady"},
     {"main", "general"}},
    {{"cueList"}, {"cue", "general"}},
    {{"famousGameNormal", "famousGameSpecial", "famousGameBoss"}, {"game", "famous", "general"}},
    {{"masterNormal", "masterImposedGuide", "masterKBall"}, {"game", "master", "general"}},
};

// The build makes a group of what lies in the folders of its name; a feature that has none yet has no group.
const Value& readGroup(const std::string& name) {
    auto& known = records::made([] { return std::map<std::string, Value>(); });
    const auto [it, fresh] = known.try_emplace(name);
    std::string none;
    if (fresh) it->second = dataModule("data.templateData.loading.loading_" + name, none);
    return it->second;
}

std::vector<std::string> getLoadingList(const std::string& moduleKey) {
    for (const Row& row : rows)
        if (std::find(row.modules.begin(), row.modules.end(), moduleKey) != row.modules.end())
            return row.groups;
    return {};
}

// The layouts that all features share also show cities, clubs and lessons. Those are for rooms: a match has none.
bool isForRooms(const std::string& uri) {
    return uri.starts_with("res://ani/") && !uri.starts_with("res://ani/asset/general/");
}

const std::vector<Value>& listOf(const Value& list) {
    static const std::vector<Value> none;
    return list.isTable() ? list.table()->list() : none;
}

// Converted layouts and the lists of sheets are kept for the whole run; their pictures come and go.
std::set<std::string> readBefore;
} // namespace

Preload::Preload(const std::string& moduleKey) {
    std::vector<std::string> resources;
    const auto step = [this](const std::string& uri, std::function<void()> read) {
        if (readBefore.contains(uri)) return;
        steps_.push_back([uri, read = std::move(read)] {
            read();
            readBefore.insert(uri);
        });
    };
    const std::vector<std::string> names = getLoadingList(moduleKey);
    const bool isMatch = std::find(names.begin(), names.end(), "game") != names.end();
    for (const std::string& name : names) {
        const Value& group = readGroup(name);
        for (const Value& uri : listOf(group["resList"]))
            if (!isMatch || name != "general" || !isForRooms(uri.text())) resources.push_back(uri.text());
        for (const Value& uri : listOf(group["ccsList"]))
            step(uri.text(), [uri] { gameui::loadFromCache(uri.text()); });
        for (const Value& sheet : listOf(group["aniList"]))
            step(sheet[1].text(), [sheet] {
                Animation::newWithPlist(sheet[1].text(), {sheet[2].number(), {}});
            });
    }
    total_ = GDirector().loading().addLoad(resources) + static_cast<int>(steps_.size());
}

void Preload::start(std::function<void(int count)> progress, std::function<void()> done) {
    progress_ = std::move(progress);
    done_ = std::move(done);
    own(GDirector().loading().checkLoaded(bound([this] { end(); }),
                                          bound([this](const MediaResource&) { loaded(); })));
    frames_ = own(app().root()->onFrame([this](double, double) {
        if (next_ == steps_.size()) {
            frames_.cancel();
            return end();
        }
        for (int i = 0; i < perFrame && next_ < steps_.size(); ++i) {
            steps_[next_++]();
            loaded();
        }
    }));
}

void Preload::loaded() {
    progress_(++count_);
}

void Preload::end() {
    if (--branches_ > 0) return;
    print(Category::LOGIC, Level::DEBUG, "loadingEnd!!!!");
    done_();
}
