/*
 * Runs the match against a scene's champion, from the arguments to another try. start fills the
 * mode and hands it to begin with the match; decided logs the end, celebrate shows the champion
 * when beaten, and more leaves after a win or fetches a new match after a loss. That one goes
 * through loading with the arguments in the places where start looks for them: boss first, stage
 * third, match fourth.
 */
#include "game/famous/logic_famousbosslevelfight.h"

#include "engine/view/textkeys.h"
#include "framework/log/log_manager.h"
#include "game/base/analysismanager.h"
#include "game/famous/logic_famousstage.h"
#include "game/frame/pictures.h"
#include "game/general/widgets.h"
#include "game/match/scene_game.h"
#include "game/rules/stages.h"
#include "game/session/net_famousnewzel.h"

#include <cstdlib>

namespace {
constexpr const char* tooFewForBoss = "301004";
constexpr int lineWhenBeaten = 9;
} // namespace

void Logic_famousBossLevelFight::start(const Args& args) {
    stageId_ = args[2].text("");
    if (records::familyOf(stageId_) != StageRecord::family) {
        print(Category::LOGIC, Level::ERROR, "no champion waits in stage ", args[2]);
        leaveThroughLoading("famousReady");
        return;
    }
    // Characters 3 and 4 of the stage id are the scene's number, so "07" gives 7. It also makes up
    // the champion's id when the first argument has none.
    const int scene = std::atoi(stageId_.substr(3, 2).c_str());
    bossId_ = args[0].text(records::idOf(110, 1, scene));
    const Value& place = Config_famousZel::getSceneData(Net_famousNewZel::sceneID(scene))["basicData"];
    PvpMode mode;
    mode.rules.praise = "famousBossGame";
    mode.rules.aimHelp = BattleRules::AimHelp::grouped;
    mode.level = stageId_;
    mode.system = MatchSystem::famous;
    mode.experience = scene;
    mode.back = "famousReady";
    mode.backWith = {true}; // it asks the server first: lives are back, or the stage is passed
    mode.mustAgree = true;
    mode.keepsScore = true;
    mode.isHost = true;
    mode.presence = Value::of({{"type", "famousGame"}, {"args", Value::list({place["name"]})}});
    // The server doesn't know in which language the player reads.
    const Value match = args[3].isTable() ? args[3].clone() : Value();
    // The name is set in the clone, so the match in the arguments keeps its own. Without a table
    // there, `match` is nothing, this step is passed over, and begin gets it like that.
    if (match["enemy"].isTable())
        match["enemy"].set("nickname", textkeys::replace(place["bossDetail"]["nickname"].text()));
    begin(std::move(mode), match);
}

void Logic_famousBossLevelFight::decided(bool) {
    analysismanager::logEvent("famous_lvBossPass", Value::of({{"关卡ID", stageId_}})); // lost ones, too
}

// Beaten, the champion comes up behind the rail, laughs, and says the line that is kept for this.
void Logic_famousBossLevelFight::celebrate(Scene_game& scene) {
    if (!isWon()) return;
    const int number = std::atoi(stageId_.substr(3, 2).c_str());
    const Value& place = Config_famousZel::getSceneData(Net_famousNewZel::sceneID(number));
    champion_ = make<GameAction>("act_resultBoss", scene.symbols()["cont_resultBg_boss"]);
    const gameui::Symbols& parts = champion_->symbols();
    for (const auto& [name, picture] : {std::pair{"land", "titleBg"}, {"npc", "npc"}, {"laugh", "laugh"}})
        showPicture(parts[std::string("cont_resultBoss_") + name], place["textureData"][picture]);
    fillTip(parts, "s9_resultBoss_talk", "txt_resultBoss_talk",
            Tip::of(place["basicData"]["bossTalk"][lineWhenBeaten]));
    // champion_ is a member because the waiting loop is started from this callback, after
    // celebrate has returned.
    champion_->playAction("act_resultBoss_appear",
                          [this] { champion_->repeatAction("act_resultBoss_wait"); });
}

void Logic_famousBossLevelFight::more() {
    if (isWon()) return leave();
    Net_famousNewZel& famous = net<Net_famousNewZel>();
    // The lives are asked for anew before they are compared with the stage's price. If they fall
    // short, the callback of buyLives runs more() from the top, so buying too few leads back to
    // buying: with a price of 5 and 3 lives, one more makes 4, and the player is asked again.
    famous.getInfo(bound([this](const Value&, const Value&) {
        const StageRecord& stage = ::record<StageRecord>(stageId_);
        if (net<Net_famousNewZel>().getLife() < stage.reduceLife)
            return buyLives(tooFewForBoss, bound([this](int) { more(); }));
        // `stage` goes into the callback by reference, so the record has to outlive the request.
        net<Net_famousNewZel>().startGameBoss(
            bossId_, bound([this, &stage](const Value& error, const Value& match) {
                if (error.truth()) return;
                Net_famousNewZel& lives = net<Net_famousNewZel>();
                // Taken off only once the server has given a match; after an error the count stays
                // as it was. With 6 lives and a price of 5, 1 is left.
                lives.setLife(lives.getLife() - stage.reduceLife);
                leaveThroughLoading("famousGameBoss", {bossId_, stage.addLife, stageId_, match});
            }));
    }));
}
