/*
 * Keeps a copy of the campaign's progress: the last open scene, the stages passed in each, the
 * lives and the tips that have paid. getInfo fills all of it, and the other replies change only
 * their part. curCity_ stays 0 until getInfo or setCurCity sets it, and until then getCurLevel
 * gives 1. Finishing a stage books its reward first, then loads the progress anew, and only then
 * tells the caller.
 */
#include "game/session/net_famousnewzel.h"

#include "game/rules/records.h"
#include "game/rules/stages.h"
#include "game/session/booked.h"
#include "game/session/config_reward.h"
#include "game/session/user_info.h"

#include <algorithm>

// The 17 stands where a stage has its level. Levels end at maxLevel, 8, so no stage shares its id
// with a scene.
std::string Net_famousNewZel::sceneID(int scene) {
    return records::idOf(109, scene, 17);
}

std::string Net_famousNewZel::stageID(int scene, int level) {
    return records::idOf(109, scene, level);
}

void Net_famousNewZel::getInfo(Callback callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            if (!error.truth()) {
                const Value& progress = reply["data"]["famousLevelProgress"];
                // A reply without the scene keeps the one known so far.
                lastCity_ = progress["lastCity"].text(lastCity_);
                takeLives(progress);
                restartTimes_ = progress["restartTimes"].whole();
                // This has to stay a table even when the server sends none, since setGotCDReward
                // writes into it.
                introRewards_ =
                    progress["introLevelRewards"].isTable() ? progress["introLevelRewards"] : Value::of();
                // Scenes count from 1, passed_ from 0. A scene's passed stages are the number of
                // its entries: three of them make the fourth stage the next one.
                for (int scene = 1; scene <= maxScene; ++scene)
                    passed_[static_cast<size_t>(scene) - 1] =
                        progress["cities"][sceneID(scene)]["levelProgress"].size();
                // Only the first load chooses the scene. Later ones, such as after a finished
                // stage, leave the player where they are looking.
                if (!curCity_) curCity_ = getLastCity();
            }
            if (callback) callback(error, {});
        },
        "famous.getLevelProgress", Value::of());
}

void Net_famousNewZel::takeLives(const Value& progress) {
    life_ = progress["life"].whole(life_);
    buyLifeTimes_ = progress["buyLifeTimes"].whole();
    // The server's time is divided by 1000 here, so that nextLife can add lifeRest to it.
    lifeTime_ = progress["lastTime"].number() / 1000;
}

void Net_famousNewZel::getLifeFromSevers(Callback callback, bool isQuiet) {
    const auto send = isQuiet ? &GameNet::sendQuietly : &GameNet::sendRequest;
    (this->*send)(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            // The count is compared so that evGetLife is raised only for a real change. After an
            // error it stays as it was, and the callback is still called.
            const int before = life_;
            if (!error.truth()) takeLives(reply["data"]["famousLevelProgress"]);
            if (life_ != before) evGetLife(life_);
            if (callback) callback(error, {});
        },
        "famous.getLevelProgress", Value::of());
}

void Net_famousNewZel::hasLives(int wanted, std::function<void(bool)> tell) {
    // getLife never gives more than maxLife, so asking for 15 is answered with false even when
    // more are kept. With enough lives the answer comes at once, before this returns; otherwise
    // after the server's reply, from the old count if that failed.
    if (getLife() >= wanted) return tell(true);
    getLifeFromSevers(
        [this, wanted, tell = std::move(tell)](const Value&, const Value&) { tell(getLife() >= wanted); });
}

double Net_famousNewZel::nextLife() const {
    return life_ < restedLives ? lifeTime_ + lifeRest : 0;
}

int Net_famousNewZel::getLastCity() const {
    // The fourth and fifth digits are the scene: "10903017" gives "03", so 3. An id of another
    // length gives 1, and the clamp keeps a number outside 1 to 8 from reaching the callers.
    const int scene = lastCity_.size() == 8 ? std::atoi(lastCity_.substr(3, 2).c_str()) : 1;
    return std::clamp(scene, 1, maxScene);
}

int Net_famousNewZel::getCurLevel() const {
    // With three stages passed this is 4. With all eight passed it would be 9, and is held at 8,
    // the boss.
    return std::min(getSelectedCityLevelProgress(sceneID(curCity_)) + 1, maxLevel);
}

int Net_famousNewZel::getSelectedCityLevelProgress(const std::string& sceneId) const {
    for (int scene = 1; scene <= maxScene; ++scene)
        if (sceneID(scene) == sceneId) return passed_[static_cast<size_t>(scene) - 1];
    // An id that belongs to no scene counts as nothing passed.
    return 0;
}

int Net_famousNewZel::getLife() const {
    // Only what is shown is limited, not life_ itself: with 16 kept, 14 are shown, and still 14
    // after one is lost.
    return std::clamp(life_, 0, maxLife);
}

void Net_famousNewZel::addLife(int lives) {
    life_ += lives;
    evGetLife(life_);
}

void Net_famousNewZel::startGame(const std::string& stageId, Callback callback) {
    sendRequest(dataTo(std::move(callback)), "famous.startGame", Value::of({{"levelID", stageId}}));
}

void Net_famousNewZel::startGameBoss(const std::string& bossId, Callback callback) {
    sendRequest(std::move(callback), "famous.applyFamous", Value::of({{"levelID", bossId}}));
}

void Net_famousNewZel::finishGame(const std::string& stageId, const Value& shots, Callback callback,
                                  bool isQuiet) {
    const auto send = isQuiet ? &GameNet::sendQuietly : &GameNet::sendRequest;
    (this->*send)(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            // A failed finish books nothing and leaves the lives and the progress as they were.
            if (error.truth()) {
                if (callback) callback(error, {});
                return;
            }
            Config_reward::bookReward(reply["reward"]);
            userInfo().updateUserInfo(reply);
            // Here `life` is the new total, so it replaces the count. The load that follows sets
            // it again and doesn't add to it.
            life_ = reply["life"].whole(life_);
            // A progress that can't be had holds no result back.
            getInfo([callback, reply](const Value&, const Value&) {
                if (callback) callback({}, reply);
            });
        },
        "famous.finishGame", Value::of({{"levelID", stageId}, {"hitProgress", shots}}));
}

void Net_famousNewZel::introReward(const std::string& stageId, Callback callback) {
    sendRequest(booked(std::move(callback),
                       [this, stageId](const Value& data) {
                           // The reply is a single reward, while bookReward takes a list of them.
                           Config_reward::bookReward(Value::list({data}));
                           // Marked here as well, so that checkGetCDReward knows of it without
                           // another load.
                           setGotCDReward(stageId);
                       }),
                "famous.introReward", Value::of({{"levelID", stageId}}));
}

void Net_famousNewZel::answerQuestion(const std::string& stageId, const Value& questionId, int answer,
                                      Callback callback) {
    // Unlike in finishGame, `life` is what the answer has won, and is added to the count.
    sendRequest(booked(std::move(callback), [this](const Value& data) { addLife(data["life"].whole()); }),
                "famous.answerQuestion",
                Value::of({{"levelID", stageId}, {"questionID", questionId}, {"answer", answer}}));
}

void Net_famousNewZel::isCanGetFamousBoxRewards(const std::string& bossId, Callback callback) {
    sendRequest(booked(std::move(callback),
                       [this](const Value& data) {
                           // A newly opened scene moves only lastCity_; curCity_ stays, so the
                           // player isn't taken there by this.
                           if (data["lastCity"].isText()) lastCity_ = data["lastCity"].text();
                       }),
                "famous.takeBossReward", Value::of({{"levelID", bossId}}));
}
