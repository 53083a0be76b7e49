/*
 * Runs two loading logics on top of Preload and Scene_loading. Logic_generalLoading loads for one
 * module and enters it at once when there is nothing to wait for. FirstLoading has two jobs under
 * way together, the preload for the lobby and the pull of the player's data; both end in loaded(),
 * which lets only the later one through. It then asks the server about a running match, and
 * route() picks the next module.
 */
#include "game/loading/logic_loading.h"

#include "engine/host/native.h"
#include "engine/view/textkeys.h"
#include "game/base/analysismanager.h"
#include "game/base/config.h"
#include "game/frame/by_key.h"
#include "game/frame/director.h"
#include "game/loading/inner_user.h"
#include "game/rules/guides.h"
#include "game/session/net_guide.h"
#include "game/session/player_data.h"
#include "game/session/reward_queue.h"
#include "game/session/role_report.h"
#include "game/session/user_info.h"

namespace {
constexpr const char* notPlayable = "102032"; // a match of a kind that this game doesn't know
constexpr double fullTime = 0.1;              // seconds that the bar is seen full
} // namespace

void Logic_generalLoading::start(const Args& args) {
    const std::string target = args.empty() ? "" : args[0].text();
    const Args rest(args.begin() + (args.empty() ? 0 : 1), args.end());
    // This may run many frames after start() has returned, so it holds copies of the target and
    // its arguments, not references to `args`.
    const auto enter = [this, target, rest] {
        remove();
        GDirector().moudle(target, rest);
    };
    if (!config().debugcfg["isLoading"].truth()) return enter();
    preload_.emplace(target);
    const int total = preload_->total();
    if (total == 0) return enter();
    quiet_ = net<RewardQueue>().hold(); // a prize would lie over the match
    const auto scene = make<Scene_loading>();
    preload_->start(
        bound([scene, total](int count) { scene->setProgress(static_cast<double>(count) / total); }),
        bound([scene, enter] { scene->rtAgent->after(fullTime, enter); }));
}

void FirstLoading::start(const Args& args) {
    if (!args.empty()) target_ = args[0].text(), arguments_.assign(args.begin() + 1, args.end());
    scene_ = make<Scene_loading>();
    // With loading switched off this half counts as done from the start, preload_ stays empty and
    // progress() does nothing.
    isLoaded_ = !config().debugcfg["isLoading"].truth();
    if (!isLoaded_) {
        preload_.emplace("main");
        preload_->start(bound([this](int count) {
                            count_ = count;
                            progress();
                        }),
                        bound([this] {
                            isLoaded_ = true;
                            analysismanager::logEvent("login_loadingFin");
                            loaded();
                        }));
    }
    // On failure pulled() isn't called, so loaded() never gets past its check; whatever the answer
    // to the message, the game quits.
    net<PlayerData>().pull(bound([this](const Value& error, const Value&) {
        if (!error.truth()) return pulled();
        native::confirm(textkeys::replace("${LOADING_FAILED}"), textkeys::replace("${LOADING_FAILED_TITLE}"),
                        {textkeys::replace("${LOADING_FAILED_OK}")}, [](int) { native::quit(); });
    }));
}

// The player's data is one item more: only with it the number reaches 100.
void FirstLoading::progress() {
    // With 9 things to load, the last of them gives 9 / 10 and the data the rest. The added one
    // also keeps the divisor above 0 when there is nothing to load.
    if (preload_)
        scene_->setProgress(static_cast<double>(count_ + (isPulled_ ? 1 : 0)) / (preload_->total() + 1));
}

void FirstLoading::pulled() {
    isPulled_ = true;
    progress();
    reportRole(RoleMoment::entered);
    uploadLogOfInnerUser();
    loaded();
}

void FirstLoading::loaded() {
    if (!isPulled_ || !isLoaded_) return;
    net<PlayerData>().sendRequest(bound([this](const Value&, const Value& reply) { route(reply["data"]); }),
                                  "play.getIsGamingStatus");
}

// The modules take their arguments in different orders: `info` comes first for some and `stake`
// for others, and famousGameBoss has two empty places before both.
bool FirstLoading::resume(const Value& match) {
    const std::string& type = match["pvpType"].text();
    const Value &info = match["info"], &stake = match["pvpTypeId"];
    if (type == "grand") return leaveThroughLoading("grandGame", {info, stake});
    if (type == "phonefee") return leaveThroughLoading("phoneFeeGame", {info, stake});
    if (type == "club") return leaveThroughLoading("clubGame", {stake, info});
    if (type == "friend") return leaveThroughLoading("friendGame", {stake, info});
    if (type == "ladder") return leaveThroughLoading("ladderGame", {info});
    if (type == "famous") return leaveThroughLoading("famousGameBoss", {Value(), Value(), stake, info});
    if (type == "room") return leaveThroughLoading("wechatBattleReady", {stake});
    if (type == "league") return leaveThroughLoading("leagueReady", {true});
    return false;
}

// A match that can be resumed goes before everything, even a given target. After that the first
// that fits wins: without a target, a player with a nickname who hasn't ended firstStroke gets
// guideHitBall, not the lobby.
void FirstLoading::route(const Value& match) {
    if (match["isGaming"].truth() && resume(match)) return;
    if (preload_) net<Net_guide>().finishGuide(guides::firstLoading);
    const std::string next = !target_.empty()                                 ? target_
                             : userInfo().getNickname().empty()               ? "createRole"
                             : !userInfo().getIsGuideEnd(guides::firstStroke) ? "guideHitBall"
                                                                              : "main";
    remove();
    // A dialog opens over the lobby.
    if (hasDialog(next)) {
        GDirector().moudle("main");
        return openDialog(next, arguments_);
    }
    GDirector().moudle(next, arguments_);
    // Still gaming here means that resume() knew no module for this type.
    if (match["isGaming"].truth()) openDialog("Dialog_pushTips", {notPlayable});
}
