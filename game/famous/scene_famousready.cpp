/*
 * Draws the campaign's scene: the road with the next stages, the lives, and the box that opens on
 * it. Taps on a stage or on the button for lives go out as events, and the landscape with its
 * champion is left to sceneLogic.
 */
#include "game/famous/scene_famousready.h"

#include "framework/gameui/trailer.h"
#include "framework/gameui/widgets.h"
#include "game/famous/scene_change.h"
#include "game/famous/widget_famouslevel.h"
#include "game/frame/by_key.h"
#include "game/general/treasure_box.h"
#include "game/match/titles/title_ballrow.h"

#include <algorithm>

using gameui::ListViewPanel2;

namespace {
constexpr int plainStages = 7, shownAtOnce = 3, bossInSight = 5, lifeHoles = 7;
constexpr double fadeTime = 0.25; // seconds
} // namespace

Scene_famousReady::Scene_famousReady()
    : ReadyScene("scene_mainFamous", "cont_mainFamous_unit_readyStart"),
      sceneLogic(make<Logic_famousSceneChange>(symbols())),
      lives(make<BallRow>(get<ListViewPanel2>("hor_mainFamous_slt_titleBall"))) {
    lives->initTargetHoles(lifeHoles);
    listen({{"btn_mainFamous_buyFamousLife_evTapped", [this] { evBuyLife(); }}});
}

void Scene_famousReady::showStages(int passed, const Value& scene) {
    ListViewPanel2& road = get<ListViewPanel2>("hor_mainFamous_slt_famous");
    // Numbers go on from what is passed: after 4, places 1 to 3 are stages 5, 6 and 7.
    road.fill(std::min(shownAtOnce, plainStages - passed), [this, passed](gameui::UIBase& father, int place) {
        const auto stage = make<Widget_famousLevel>(father, passed + place, place == 1);
        on(stage->evSelect, [this] { evLevel(); });
        return stage;
    });
    // With 5 passed, two plain stages are left and the boss takes the third place; with all 7
    // passed he stands alone.
    if (passed >= bossInSight) road.addItem(make<Widget_famousLevelBoss>(road.container(), scene));
}

// It stands where the boss has stood. Nothing is touched meanwhile but the dialog with the rewards.
void Scene_famousReady::openTheBox(const Value& rewards, std::function<void()> done) {
    const auto box = make<Action_famousBox>(get("cont_league_act_boxOpen"), 0);
    gameui::UIBase& road = get("hor_mainFamous_slt_famous");
    // The lock is held twice, while the box opens and while it closes, and given back in between,
    // or the dialog with the rewards couldn't be touched.
    lock_ = ui::filter();
    trailer::uiNodeFadeOut(rtAgent, road, fadeTime);
    box->dropAndOpen([this, box, &road, rewards, done = std::move(done)] {
        lock_.cancel();
        openDialog("Dialog_ladderRewardPop", {rewards}, bound([this, box, &road, done] {
                       lock_ = ui::filter();
                       box->closeBox([this, box, &road, done] {
                           lock_.cancel();
                           box->remove();
                           // `done` follows as soon as the road begins to fade in; it doesn't wait
                           // for the end.
                           trailer::uiNodeFadeIn(rtAgent, road, fadeTime);
                           done();
                       });
                   }));
    });
}
