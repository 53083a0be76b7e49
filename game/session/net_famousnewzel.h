// The campaign against the famous players: scenes, passed stages, lives.
//
// Rewards and totals of its replies are booked here; see booked.h.
#pragma once

#include "game/frame/data.h"
#include "game/frame/game_net.h"

#include <array>
#include <string>

class Net_famousNewZel : public GameNet {
  public:
    static constexpr int maxScene = 8, maxLevel = 8, maxLife = 14;
    static std::string sceneID(int scene);            // "10903017"
    static std::string stageID(int scene, int level); // "10903004"

    void getInfo(Callback callback);
    // Only lives and how often some were bought. Quietly when the player isn't waiting for it.
    void getLifeFromSevers(Callback callback, bool isQuiet = false);
    // Whether there are so many. Before there are too few the server is asked: some may have come back meanwhile.
    void hasLives(int wanted, std::function<void(bool)> tell);

    int getLastCity() const; // the last scene that is open, from 1
    void setLastCity(const std::string& sceneId) { lastCity_ = sceneId; }
    int getCurCity() const { return curCity_; } // the one that the player looks at
    void setCurCity(int scene) { curCity_ = scene; }
    // The stage that comes next in it, from 1; the boss again once all are passed.
    int getCurLevel() const;
    int getSelectedCityLevelProgress(const std::string& sceneId) const; // passed stages

    // What is shown; more than the most are kept, and used up first.
    int getLife() const;
    void setLife(int lives) { life_ = lives; }
    double nextLife() const; // when one comes back by itself; 0: there are enough
    void addLife(int lives);
    int getBuyLifeTimes() const { return buyLifeTimes_; }
    void setBuyLifeTimes(int times) { buyLifeTimes_ = times; }
    int getRefreshTimes() const { return restartTimes_; }
    // Whether the tip before that stage has paid.
    bool checkGetCDReward(const std::string& stageId) const { return introRewards_[stageId].truth(); }
    void setGotCDReward(const std::string& stageId) { introRewards_.set(stageId, true); }

    // Each gives the reply's data, or the whole reply where it says so.
    void startGame(const std::string& stageId, Callback callback);
    void startGameBoss(const std::string& bossId, Callback callback); // the whole: the start of a match
    // The whole; asks for the progress anew before it calls back, so that lives aren't counted twice. Quietly when the
    // player isn't waiting for it.
    void finishGame(const std::string& stageId, const Value& shots, Callback callback, bool isQuiet = false);
    void introReward(const std::string& stageId, Callback callback);
    void answerQuestion(const std::string& stageId, const Value& questionId, int answer, Callback callback);
    void isCanGetFamousBoxRewards(const std::string& bossId, Callback callback);

    Event<int> evGetLife; // some were added, or have come back; the count with those above the most

  private:
    void takeLives(const Value& progress);

    std::string lastCity_ = "10901017";
    std::array<int, maxScene> passed_{}; // stages, by scene
    int curCity_ = 0;                    // none before the first load
    int life_ = 0, buyLifeTimes_ = 0, restartTimes_ = 0;
    double lifeTime_ = 0; // since when the next one is awaited
    Value introRewards_ = Value::of();
};

// Records of the campaign.
class Config_famousZel : public GameConfig {
  public:
    static const Value& getStageData(const std::string& id) {
        return readData("famousStage.famousStage_" + id);
    }
    static const Value& getSceneData(const std::string& id) { return readData("famous.famous_" + id); }
    static const Value& getBossData(const std::string& id) { return readData("npc.npc_" + id); }
};
