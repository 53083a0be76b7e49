/*
 * Runs the campaign's map: it shows a scene, keeps the row of lives current and starts the next
 * stage. Net_famousNewZel holds the chosen scene, the progress and the lives, and the drawing
 * methods read them from there, so they can be called again after a change. Starting goes from a
 * check of the lives to the server's request and then to the payment and the loading screen. From
 * the request on isStarting_ holds redrawing back, until an error clears it.
 */
#include "game/famous/logic_famousready.h"

#include "game/base/analysismanager.h"
#include "game/base/cache.h"
#include "game/famous/guide_famous.h"
#include "game/famous/logic_famousstage.h"
#include "game/famous/scene_change.h"
#include "game/famous/scene_famousready.h"
#include "game/famous/unsent_stage.h"
#include "game/frame/server_time.h"
#include "game/general/message_dialogs.h"
#include "game/general/widgets.h"
#include "game/match/titles/title_ballrow.h"
#include "game/rules/guides.h"
#include "game/rules/records.h"
#include "game/session/config_reward.h"
#include "game/session/net_famousnewzel.h"
#include "game/session/net_friend.h"

#include <algorithm>
#include <array>

namespace {
// Indexed by the stage's number less one: stages 1, 4 and 7 are special, and the eighth entry is
// the boss. Its length and bossStage have to agree.
constexpr std::array stageModules = {"famousGameSpecial", "famousGameNormal", "famousGameNormal",
                                     "famousGameSpecial", "famousGameNormal", "famousGameNormal",
                                     "famousGameSpecial", "famousGameBoss"};
constexpr int bossStage = 8;
constexpr const char *livesFull = "102013", *tooFewToStart = "301004", *askForLives = "301020";

std::string bossOf(int scene) {
    return records::idOf(110, 1, scene);
}

const Value& modeOf(int scene, int stage) {
    return Config_famousZel::getStageData(Net_famousNewZel::stageID(scene, stage))["modeData"];
}
} // namespace

void Logic_famousReady::start(const Args& args) {
    // After a champion's defeat the campaign's data is fetched before anything is drawn. The error
    // is not looked at, so the map opens in either case.
    if (!args[0].truth()) return open();
    net<Net_famousNewZel>().getInfo(bound([this](const Value&, const Value&) { open(); }));
}

void Logic_famousReady::open() {
    scene_ = make<Scene_famousReady>();
    guide_ = make<Logic_guideFamous>(scene_->symbols());
    Net_famousNewZel& campaign = net<Net_famousNewZel>();
    on(scene_->sceneLogic->evLeft, [this](int scene) { showScene(scene); });
    on(scene_->sceneLogic->evRight, [this](int scene) { showScene(scene); });
    // The tip's id ends in the scene's number: 3 gives 104003. This holds for one digit only.
    on(scene_->sceneLogic->evLocked,
       [](int last) { openDialog("Dialog_pushTips", {"10400" + std::to_string(last)}); });
    on(scene_->startWidget->evInfo, [] {
        // The scene is looked up at the tap, since the player may have moved on since the map was
        // opened.
        const Value& scene =
            Config_famousZel::getSceneData(Net_famousNewZel::sceneID(net<Net_famousNewZel>().getCurCity()));
        openDialog<Dialog_rule>(scene["basicData"]["desc"].text());
    });
    on(scene_->startWidget->evStart, [this] { play(); });
    on(scene_->evBuyLife, [this, &campaign] {
        // Asking for maxLife lives is the test for a full row: then there is only a tip, otherwise
        // the offer to buy.
        campaign.hasLives(Net_famousNewZel::maxLife, bound([this](bool areAll) {
                              areAll ? openDialog("Dialog_pushTips", {livesFull}) : moreLives(askForLives);
                          }));
    });
    on(scene_->evLevel, [this, &campaign] {
        // The cost is that of the stage chosen at this moment. With enough lives nothing happens
        // here.
        campaign.hasLives(modeOf(campaign.getCurCity(), campaign.getCurLevel())["reduceLife"].whole(),
                          bound([this](bool areEnough) {
                              if (!areEnough) moreLives(askForLives);
                          }));
    });
    on(campaign.evGetLife, [this](int) { showLives(); });
    showLives();
    // The last scene has to be at least 1, as std::clamp needs a lower bound that is not above the
    // upper one.
    showScene(std::clamp(campaign.getCurCity(), 1, campaign.getLastCity()));
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", "famousReady"}}));
    analysismanager::logEvent("main_famousReadyEnter");
    // A stage whose record never got its verdict is sent now, and the map is drawn again
    // afterwards.
    unsentStage::send(bound([this] { refresh(); }));
}

void Logic_famousReady::refresh() {
    if (isStarting_) return;
    showLives();
    showScene(net<Net_famousNewZel>().getCurCity());
}

// Not while a stage begins: the lives that are seen to go lead on to it.
void Logic_famousReady::showLives() {
    if (isStarting_) return;
    Net_famousNewZel& campaign = net<Net_famousNewZel>();
    scene_->lives->initLifeBalls(campaign.getLife());
    // Cancelled before the return below, so that no old countdown outlives the lives it was meant
    // for.
    rest_.cancel();
    if (campaign.nextLife() == 0) return;
    constexpr double soonest = 5; // seconds: the server may not see it yet
    // A life due in 2 seconds is waited for 5, one due in 60 the full 60. At zero the server is
    // asked and its answer calls showLives() again, which sets the next countdown; the minimum
    // keeps a life that is not there yet from being asked for without a pause.
    rest_ =
        own(countDownTo(std::max(campaign.nextLife(), serverTime() + soonest), rtAgent, [this](int seconds) {
            if (seconds == 0)
                net<Net_famousNewZel>().getLifeFromSevers(
                    bound([this](const Value&, const Value&) { showLives(); }), true);
        }));
}

void Logic_famousReady::showScene(int scene) {
    Net_famousNewZel& campaign = net<Net_famousNewZel>();
    // Comes first, because claimBox() and the buttons' handlers read the current scene from the
    // campaign.
    campaign.setCurCity(scene);
    const std::string id = Net_famousNewZel::sceneID(scene);
    const Value& record = Config_famousZel::getSceneData(id);
    const int passed = campaign.getSelectedCityLevelProgress(id);
    scene_->sceneLogic->lockSceneRange(campaign.getLastCity());
    // The last argument is true only for scene 1 with no stage passed and its guide still due.
    scene_->sceneLogic->initInfo(scene, record,
                                 scene == 1 && passed == 0 && Logic_guideFamous::isGuideFunc(scene));
    scene_->showStages(passed, record);
    greet(scene, passed);
    claimBox();
}

// The boss speaks at once, or after the guide if the scene is untouched and its guide is due. Both
// ways end in speak, which gives back the touches and the start button.
void Logic_famousReady::greet(int scene, int passed) {
    const std::function<void()> speak = bound([this, scene, passed] {
        lock_.cancel();
        scene_->startWidget->setStartBtnState(true);
        // The player may stand in another scene by the time the guide ends. With two stages
        // passed, the boss speaks for stage 3.
        if (net<Net_famousNewZel>().getCurCity() == scene) scene_->sceneLogic->initBossPop(passed + 1);
    });
    if (passed > 0 || !Logic_guideFamous::isGuideFunc(scene)) return speak();
    lock_ = ui::filter();
    scene_->startWidget->setStartBtnState(false); // it would look ready, and do nothing
    scene_->sceneLogic->hideBossPop();
    scene == 1 ? guide_->openCampaign(*scene_->sceneLogic, speak) : guide_->openScene(scene, speak);
}

// Who is beaten leaves a box, and opens the way to the next scene.
void Logic_famousReady::claimBox() {
    Net_famousNewZel& campaign = net<Net_famousNewZel>();
    const int scene = campaign.getCurCity();
    // Asked on each showing of a beaten scene. The server decides whether a box is due; an error
    // or a reply without a reward table ends it silently.
    if (campaign.getSelectedCityLevelProgress(Net_famousNewZel::sceneID(scene)) < bossStage) return;
    campaign.isCanGetFamousBoxRewards(bossOf(scene),
                                      bound([this, scene](const Value& error, const Value& data) {
                                          if (error.truth() || !data["reward"].isTable()) return;
                                          showBox(Config_reward::getRewardList(data["reward"]), scene);
                                      }));
}

void Logic_famousReady::showBox(const Value& rewards, int scene) {
    scene_->openTheBox(rewards, bound([this, scene] {
                           // Read again after the box has been opened, so that a scene opened in
                           // the meantime is counted.
                           const int last = net<Net_famousNewZel>().getLastCity();
                           scene_->sceneLogic->lockSceneRange(last);
                           // Moves on by itself only if the next scene is open and its guide is
                           // still due: from scene 2 that needs a last scene of 3 or more.
                           if (scene < last && Logic_guideFamous::isGuideFunc(scene + 1))
                               scene_->sceneLogic->rightGoFunc();
                       }));
}

// A stage.

void Logic_famousReady::play() {
    Net_famousNewZel& campaign = net<Net_famousNewZel>();
    const int scene = campaign.getCurCity(), stage = campaign.getCurLevel();
    // Scene and stage are captured, so the stage whose cost was checked is the one that begins.
    campaign.hasLives(modeOf(scene, stage)["reduceLife"].whole(), bound([this, scene, stage](bool areEnough) {
                          areEnough ? begin(scene, stage) : tooFewLives();
                      }));
}

void Logic_famousReady::tooFewLives() {
    openDialog("Dialog_skipHint", {guides::noLivesHint}, bound([this](const Value& way) {
                   // Way 1 leads to buying lives and way 2 to the tasks; any other answer just
                   // closes the hint.
                   if (way.whole() == 1) moreLives(tooFewToStart);
                   if (way.whole() == 2) openDialog("Dialog_task", {1});
               }));
}

void Logic_famousReady::begin(int scene, int stage) {
    Net_famousNewZel& campaign = net<Net_famousNewZel>();
    // The stage has to be within 1 and 8. Stage 8 reads entry 7, the boss; a 0 would wrap round to
    // a huge index.
    const std::string id = Net_famousNewZel::stageID(scene, stage),
                      module = stageModules[static_cast<size_t>(stage) - 1];
    const int cost = modeOf(scene, stage)["reduceLife"].whole(),
              back = modeOf(scene, stage)["addLife"].whole();
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", "famousMatch"}}));
    // The lock and isStarting_ are set before the request and cleared only by an error; after a
    // success the map is left.
    lock_ = ui::filter();
    isStarting_ = true;
    const auto started = [this, module, cost](Args args) {
        return bound([this, module, cost, args](const Value& error, const Value& reply) mutable {
            if (error.truth()) {
                lock_.cancel();
                // Has to be cleared before refresh(), which would otherwise return at once.
                isStarting_ = false;
                return refresh(); // what came in meanwhile
            }
            // The reply goes behind the arguments given: at index 2 for the stages played alone,
            // at index 3 for the boss, whose list starts with his id.
            args.push_back(reply);
            enter(module, args, cost);
        });
    };
    if (stage == bossStage)
        campaign.startGameBoss(bossOf(scene), started({bossOf(scene), back, id}));
    else
        campaign.startGame(id, started({back, id}));
}

// What it costs is paid with the reply, and then seen to go.
void Logic_famousReady::enter(const std::string& module, const Args& args, int cost) {
    Net_famousNewZel& campaign = net<Net_famousNewZel>();
    // The count is lowered and cached before the balls are seen to go, so it is right even if the
    // loading never follows.
    campaign.setLife(campaign.getLife() - cost);
    cache::saveValueWithKey("famousCache", "curLife", campaign.getLife());
    scene_->lives->loseAnyLifeBalls(cost, bound([module, args] { leaveThroughLoading(module, args); }));
}

// More lives.

void Logic_famousReady::moreLives(const char* question) {
    buyLives(question, bound([this](int won) {
                 // The count already holds the lives bought, so the row is first set back: with 5
                 // lives after buying 3 it shows 2 and then gains 3.
                 scene_->lives->initLifeBalls(net<Net_famousNewZel>().getLife() - won);
                 scene_->lives->addLifeBalls(won);
             }));
}
