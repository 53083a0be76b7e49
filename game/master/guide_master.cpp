/*
 * Leads the player from one city of the road to the next: the ring that was won, the last word of
 * the old city, the first word of the new one, then the cue. checkFinalAndGetRing() starts this
 * chain of callbacks, and a step with nothing to do passes straight on. Guides are marked as they
 * are used, so they aren't repeated. lock_ is held during requests, locking lines and the ring's
 * flight, and is cancelled before the chain goes on.
 */
#include "game/master/guide_master.h"

#include "game/base/analysismanager.h"
#include "game/frame/by_key.h"
#include "game/general/config_guide.h"
#include "game/general/config_master.h"
#include "game/general/guide_bubble.h"
#include "game/master/master_ring.h"
#include "game/master/scene_masterready.h"
#include "game/rules/first_cue.h"
#include "game/session/net_guide.h"
#include "game/session/net_master.h"
#include "game/session/user_info.h"

namespace {
constexpr const char* lastCue = "10402004";

// The place is a city's number for the ring and stage lists; the cue's list is read at 1.
const std::string& guideOf(const char* list, int place) {
    return Config_guide::getMasterGuideIDList()[list][place].text();
}
} // namespace

Logic_guideMaster::Logic_guideMaster(Scene_masterReady& scene)
    : GameObject(scene.rtAgent), scene_(scene),
      host_(make<Action_guideGeneral>(scene.symbols()["cont_mainMaster_unit_gameGuide"])) {}

void Logic_guideMaster::hide() {
    host_->guideHideWithoutAct();
}

void Logic_guideMaster::checkFinalAndGetRing(int city, Done ringChanged, Done toCurrentCity) {
    // Stored before anything else, because closeCity() and openCity() call it later in the chain.
    toCurrentCity_ = std::move(toCurrentCity);
    const auto speak = [this] { closeCity([this] { openCity([this] { giveCue(); }); }); };
    // State 0 is the one that leads to fetching the ring; with any other the words begin at once.
    if (net<Net_master>().getRingState(city) != 0) return speak();
    receiveRing(city, [ringChanged = std::move(ringChanged), speak] {
        ringChanged();
        speak();
    });
}

void Logic_guideMaster::receiveRing(int city, Done done) {
    lock_ = ui::filter();
    net<Net_master>().receiveRing(
        city, bound([this, city, done = std::move(done)](const Value& error, const Value& data) {
            lock_.cancel();
            // A failed request doesn't stop the chain: no ring is put on, no guide is marked, and
            // the words follow.
            if (error.truth()) return done();
            const Value& ring = Config_master::getRingdata(data["ring"]["ringID"].text());
            const std::string &worn = userInfo().getCurRing(), &won = ring["basicData"]["id"].text();
            // The new ring is put on over the plain one or one with a lower ID; a higher one stays
            // on. The IDs are compared as text, which agrees with the order of numbers as long as
            // they are equally long.
            if (worn == plainRing || worn < won) userInfo().set("ring", won);
            mark(guideOf("ring", city));
            analysismanager::logEvent("master_masterRingGet",
                                      Value::of({{"城市ID", Net_master::cityID(city)}}));
            // The first lock ended with the answer; this one lasts until the host has finished
            // speaking.
            lock_ = ui::filter();
            host_->setDescAndSound(Config_guide::getGuideData(guideOf("ring", city)), 0,
                                   bound([this, city, &ring, done] {
                                       lock_.cancel();
                                       showRing(city, ring, done);
                                   }));
        }));
}

void Logic_guideMaster::showRing(int city, const Value& ring, Done done) {
    hide();
    const gameui::Symbols& symbols = scene_.symbols();
    const Value& picture = ring["textureData"]["icon"];
    const auto card = make<Widget_masterRingPop>(
        symbols["cont_act_getCueFX"],
        Config_master::getCityData(Net_master::cityID(city))["basicData"]["cityName"].text(),
        ring["basicData"]["name"].text());
    // A slot that both handlers share: the ring is made at evContinue, but the handler of evClose
    // is set up before that. evContinue has to come first, as evClose uses what lies in the slot.
    const auto flying = std::make_shared<std::shared_ptr<Widget_masterRingAct>>();
    on(card->evContinue, [this, &symbols, &picture, flying] {
        *flying = make<Widget_masterRingAct>(symbols["cont_titleGeneral_cont"], picture);
    });
    on(card->evClose, [this, &symbols, flying, done = std::move(done)] {
        lock_ = ui::filter();
        // The head and the flying ring have different parents, so the target goes through screen
        // coordinates into those of the ring's container.
        const Point head = symbols["cont_titleGeneral_player_head"].getNode()->localToScreen({0, 0});
        const auto won = *flying;
        won->flyToHead(symbols["cont_titleGeneral_cont"].getNode()->screenToLocal(head), [this, won, done] {
            won->remove();
            lock_.cancel();
            done();
        });
    });
}

// The city before has its last word when the player first comes to the next one.
void Logic_guideMaster::closeCity(Done next) {
    const Net_master& road = net<Net_master>();
    // Needs a city before this one and a player at its first level. In city 3, level 1, the last
    // word is that of city 2.
    if (road.getCurCity() == 1 || road.getCurLevel() != 1) return next();
    const std::string& guide = guideOf("lastStage", road.getCurCity() - 1);
    if (userInfo().getIsGuideEnd(guide)) return next();
    // The view moves on after the words here, so the old city is still in sight while they are
    // said.
    say(guide, true, [this, next = std::move(next)] {
        toCurrentCity_();
        next();
    });
}

void Logic_guideMaster::openCity(Done next) {
    const Net_master& road = net<Net_master>();
    const std::string& guide = guideOf("firstStage", road.getCurCity());
    if (road.getCurLevel() != 1 || userInfo().getIsGuideEnd(guide)) return next();
    // Here the view moves first, as the words are about the new city. When closeCity() has spoken
    // in the same chain, this is the second call, so the callback must bear being called twice.
    toCurrentCity_();
    say(guide, false, [this, next = std::move(next)] {
        host_->guideHide();
        next();
    });
}

void Logic_guideMaster::say(const std::string& guide, bool isLocking, Done done) {
    // Marked before it is said, so a line that is broken off doesn't come again.
    mark(guide);
    if (isLocking) lock_ = ui::filter();
    host_->setDescAndSound(Config_guide::getGuideData(guide), 0, bound([this, done = std::move(done)] {
                               lock_.cancel();
                               done();
                           }));
}

// Whoever doesn't get it is offered it again.
void Logic_guideMaster::giveCue() {
    // Needs both: the guide isn't ended, and Net_master says that the cue can be had.
    const std::string& guide = guideOf("cue", 1);
    if (userInfo().getIsGuideEnd(guide) || !net<Net_master>().checkIsCanGetCue()) return;
    // Marks the guide when the answer is true; with any other it stays open for the next time. The
    // callback has its own copy of the guide's ID and holds nothing of this object, so the answer
    // may come after the object has gone.
    openDialog("Dialog_getCueFX", {lastCue, "master"}, [guide](const Value& answer) {
        if (answer != true) return;
        mark(guide);
        analysismanager::logEvent("master_queenCueGet");
    });
}
