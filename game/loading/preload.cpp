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

// Pictures that not every match, or not every room, shows, by a word in their names.
const std::vector<std::string> ofSomeMatches = {"famous", "grand", "master", "score_effect"},
                               ofSomeRooms = {"general/ani/", "host_", "coach_", "grand"};

struct Row {
    std::vector<std::string> modules, groups;
    std::vector<std::string> own = {}; // words of what it shows beside what all show
};

// On every table. No layout names them: they are wound around what rolls.
constexpr const char* balls = "res://ani/asset/game/img/balls.png";

const std::vector<Row> rows = {
    {{"createRole"}, {"createrole", "guide", "lobby", "game", "general"}},
    {{"guideHitBall"}, {"guide", "lobby", "game", "general"}},
    {{"guideClubGame", "clubGame", "ladderGame", "leagueGame", "wechatBattleReady", "friendGame"},
     {"game", "club", "general"}},
    {{"grandGame", "phoneFeeGame"}, {"game", "club", "general"}, {"grand"}},
    {{"guideMasterGame"}, {"game", "club", "general"}, {"master", "score_effect"}},
    {{"main"}, {"lobby"}}, // the way back from each match is short
    {{"guideClub", "clubReady"}, {"main", "general"}, {"club", "matching"}},
    {{"ladderReady"}, {"main", "general"}, {"ladder", "matching", "main_01"}},
    {{"leagueReady"}, {"main", "general"}, {"league", "grand_01.png"}},
    {{"grandReady", "phoneFeeReady"}, {"main", "general"}, {"grand", "lobby_", "matching"}},
    {{"famousReady"}, {"main", "general", "famous"}, {"famous", "main_01", "game_01"}},
    {{"masterReady", "guideMasterReady"},
     {"main", "general"},
     {"master", "Master", "study", "coach", "createrole", "main_01"}},
    {{"chestBox"}, {"main", "general"}, {"chestBox", "strongroom", "daily"}},
    {{"cueList"}, {"cue", "general"}},
    {{"famousGameNormal"}, {"game", "famous", "general"}, {"famous", "master", "score_effect"}},
    {{"famousGameSpecial", "famousGameBoss"}, {"game", "famous", "general"}, {"famous"}},
    {{"masterNormal", "masterImposedGuide", "masterKBall"},
     {"game", "master", "general"},
     {"master", "score_effect"}},
};

// The build makes a group of what lies in the folders of its name; a feature that has none yet has no group.
const Value& readGroup(const std::string& name) {
    auto& known = records::made([] { return std::map<std::string, Value>(); });
    const auto [it, fresh] = known.try_emplace(name);
    std::string none;
    if (fresh) it->second = dataModule("data.templateData.loading.loading_" + name, none);
    return it->second;
}

bool has(const std::vector<std::string>& all, const std::string& one) {
    return std::find(all.begin(), all.end(), one) != all.end();
}

const Row& rowOf(const std::string& moduleKey) {
    static const Row none;
    for (const Row& row : rows)
        if (has(row.modules, moduleKey)) return row;
    return none;
}

// The layouts that all features share also show cities, clubs and lessons, the search for an opponent and the
// hostess. Those are for rooms: a match has none.
bool isForRooms(const std::string& uri) {
    return !uri.starts_with("res://ani/asset/general/") || uri.find("/ani_matching") != uri.npos ||
           uri.find("/host_") != uri.npos;
}

bool isShown(const std::string& uri, const Row& row, const std::string& group) {
    const auto isNamed = [&](const std::string& word) { return uri.find(word) != uri.npos; };
    if (!uri.starts_with("res://ani/") || std::any_of(row.own.begin(), row.own.end(), isNamed)) return true;
    if (has(row.groups, "game")) {
        if (group == "general" && isForRooms(uri)) return false;
        return std::none_of(ofSomeMatches.begin(), ofSomeMatches.end(), isNamed);
    }
    // The folder of the rooms has those of all of them: 150 MB, of which one shows 20.
    return !has(row.groups, "main") || (uri.starts_with("res://ani/asset/general/") &&
                                        std::none_of(ofSomeRooms.begin(), ofSomeRooms.end(), isNamed));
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
    const Row& row = rowOf(moduleKey);
    if (has(row.groups, "game")) resources.push_back(balls);
    for (const std::string& name : row.groups) {
        const Value& group = readGroup(name);
        for (const Value& uri : listOf(group["resList"]))
            if (isShown(uri.text(), row, name)) resources.push_back(uri.text());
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
