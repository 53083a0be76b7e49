/*
 * Plays what is said when a scene is opened for the first time, and calls `done` at the end.
 * isGuideFunc tells whether a scene's guide is still open, and both openings mark theirs before
 * the first word. The waits are tied to this object through bound and own.
 */
#include "game/famous/guide_famous.h"

#include "game/famous/scene_change.h"
#include "game/general/config_guide.h"
#include "game/general/guide_bubble.h"
#include "game/session/net_guide.h"
#include "game/session/user_info.h"

namespace {
constexpr int firstVisit = 10;  // the champion's line for it
constexpr double wordsStay = 2; // seconds

const std::string& guideOf(const char* list, int place) {
    return Config_guide::getFamousGuideIDList()[list][place].text();
}
} // namespace

Logic_guideFamous::Logic_guideFamous(const gameui::Symbols& symbols)
    : GameObject(symbols["cont_mainFamous_unit_gameGuide"].getRtAgent()),
      host_(make<Action_guideGeneral>(symbols["cont_mainFamous_unit_gameGuide"])) {}

bool Logic_guideFamous::isGuideFunc(int scene) {
    return !userInfo().getIsGuideEnd(guideOf("firstStage", scene));
}

void Logic_guideFamous::openCampaign(Logic_famousSceneChange& scenes, Done done) {
    const std::string& guide = guideOf("firstStage", 1);
    mark(guide);
    // The steps are written from back to front: the host speaks, the champion pops up, two seconds
    // later the scene changes, and `last` brings the host back before `done`. `scenes` is held by
    // reference and has to outlive the whole chain.
    const auto last = [this, done = std::move(done)] {
        host_->setDescAndSound(Config_guide::getGuideData(guideOf("firstFamous", 1)), 0, bound([this, done] {
                                   host_->guideHide();
                                   done();
                               }));
    };
    host_->setDescAndSound(Config_guide::getGuideData(guide), 0, bound([this, &scenes, last] {
                               scenes.initBossPop(firstVisit);
                               own(rtAgent->after(wordsStay, [&scenes, last] { scenes.changeAct(last); }));
                           }));
}

void Logic_guideFamous::openScene(int scene, Done done) {
    const std::string& guide = guideOf("firstStage", scene);
    mark(guide);
    host_->setDescNoSound(Config_guide::getGuideData(guide), 0, nullptr, true);
    // Time alone ends this one: the host gets no callback, and `done` follows two seconds after
    // the text.
    own(rtAgent->after(wordsStay, [this, done = std::move(done)] {
        host_->guideHideWithoutAct();
        done();
    }));
}
