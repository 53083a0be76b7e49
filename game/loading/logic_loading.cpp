#include "game/loading/logic_loading.h"

#include "engine/host/native.h"
#include "framework/base/async.h"
#include "framework/log/log_manager.h"
#include "game/base/config.h"
#include "game/base/net_login.h"
#include "game/frame/director.h"
#include "game/loading/preload.h"
#include "game/session/session.h"

void Logic_generalLoading::start(const Args& args) {
    const std::string target = args.empty() ? "" : args[0].text();
    const Args rest(args.begin() + (args.empty() ? 0 : 1), args.end());
    const auto enter = [this, target, rest] {
        remove();
        GDirector().moudle(target, rest);
    };
    if (!config().debugcfg["isLoading"].truth()) return enter();
    const auto scene = make<Scene_loading>();
    seriesLoad(
        *this, loadingGroups(target),
        [scene](int count, int total) { scene->setProgress(static_cast<double>(count) / total); }, enter);
}

void Logic_firstLoading::start(const Args& args) {
    if (!args.empty()) target_ = args[0].text();
    scene_ = make<Scene_loading>();
    isLoaded_ = !config().debugcfg["isLoading"].truth();
    if (!isLoaded_)
        seriesLoad(
            *this, loadingGroups("main"),
            [this](int count, int total) {
                count_ = count;
                total_ = total;
                progress();
            },
            [this] {
                isLoaded_ = true;
                loaded();
            });
    std::vector<async::Task> tasks;
    for (const GameSession::Pull& pull : session().pulls) tasks.push_back(pull.task);
    async::series(std::move(tasks), bound([this](const Value& error, const Value&) {
                      if (error.truth()) return failed();
                      isPulled_ = true;
                      progress();
                      loaded();
                  }));
}

// The player's data is one item more: only with it the number reaches 100.
void Logic_firstLoading::progress() {
    scene_->setProgress(static_cast<double>(count_ + (isPulled_ ? 1 : 0)) / (total_ + 1));
}

void Logic_firstLoading::failed() {
    native::confirm("Failed to pull player information, Please restart the game and relogin!", "notice",
                    {"confrim"}, [](int) { native::quit(); });
}

void Logic_firstLoading::loaded() {
    if (!isPulled_ || !isLoaded_) return;
    session().sendRequest(bound([this](const Value&, const Value& reply) { route(reply["data"]); }),
                          "play.getIsGamingStatus");
}

void Logic_firstLoading::route(const Value& match) {
    const std::string& type = match["pvpType"].text();
    const char* running = !match["isGaming"].truth() ? nullptr
                          : type == "grand"          ? "grandGame"
                          : type == "phonefee"       ? "phoneFeeGame"
                                                     : nullptr;
    if (running) {
        remove();
        GDirector().moudle(running, {match["info"], match["pvpTypeId"]});
        return;
    }
    session().guide.finishGuide("17001001");
    const std::string next = !target_.empty()                            ? target_
                             : session().user.getNickname().empty()      ? "createRole"
                             : !session().user.getIsGuideEnd("17098003") ? "guideHitBall"
                                                                         : "main";
    remove();
    GDirector().moudle(next);
}
