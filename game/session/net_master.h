// The master road: stars, medals, rings and the ideal shots that the player owns.
//
// Rewards and totals of its replies are booked here; see booked.h.
#pragma once

#include "game/frame/game_net.h"

#include <array>
#include <map>
#include <string>
#include <vector>

struct MasterLevel {
    int star = 0; // to 3
    int score = 0;
    bool perfect = false;
};

class Net_master : public GameNet {
  public:
    static constexpr int maxCity = 7, maxLevel = 21;
    static std::string levelID(int city, int level); // "10801003"
    static std::string cityID(int city);             // of its record, "11301001"
    static int cityOf(const std::string& levelId);
    static int levelOf(const std::string& levelId);

    // A failure is no error: the road asks again when it is entered without data.
    void updateMasterData(Callback callback);
    void updateOwnedMasterVideo(Callback callback);
    bool isLoaded() const { return isLoaded_; }

    // The furthest level that the player may play.
    int getCurCity() const { return city_; }
    int getCurLevel() const { return level_; }
    // By what is passed: a film that is left before its end has passed its level, and has led no further yet.
    void findCurrent();
    // What the road shows; the next level after a won one.
    int getSelectedCity() const { return selectedCity_; }
    int getSelectedLevel() const { return selectedLevel_; }
    void setSelectedCity(int city) { selectedCity_ = city; }
    void setSelectedLevel(int level) { selectedLevel_ = level; }
    void addSelectedLevel(int amount);
    std::string getSelectedLevelID() const { return levelID(selectedCity_, selectedLevel_); }
    std::string getMaxLevelID() const { return levelID(selectedCity_, maxLevel); }

    // The passed levels of each city, in order.
    const std::array<std::vector<MasterLevel>, maxCity>& getLevelsData() const { return cities_; }
    const std::vector<MasterLevel>& levels(int city) const;
    int getCityStars(int city) const;
    int getCityMedals(int city) const;
    bool getLevelIsPerfect(int city, int level) const;
    int checkLevelProgressK(int city) const { return static_cast<int>(levels(city).size()); }
    // The last level of all is passed.
    bool checkIsCanGetCue() const { return checkLevelProgressK(maxCity) == maxLevel; }
    // Whether the last pass was the level's first.
    bool getIsFirstHitLevel() const { return isFirstHit_; }

    // 1 owned, 0 to be received, -1 not won yet.
    int getRingState(int city) const;
    // By city: `ringID` and the `time` at which it was received.
    const std::map<int, Value>& getOwnedRingList() const { return rings_; }

    bool isHavedVideo(const std::string& levelId) const { return videos_[levelId].truth(); }
    bool getIsFirstVideo() const { return videos_.table()->empty(); }

    // The server plays the strokes again, one for each step of the level; those of an ideal shot are known.
    // `data` has `star`, `score`, `perfect` and `reward`. The first view of an ideal shot passes its level,
    // too, and leads no further.
    void passLevel(const std::string& levelId, int score, bool isVideo, const Value& strokes,
                   Callback callback);
    void passLevelVideo(const std::string& levelId, int score, Callback callback);
    void receiveRing(int city, Callback callback);
    // `isFirst` in the data: it is the player's first one.
    void buyMasterVideo(const std::string& levelId, Callback callback);

  private:
    void pass(const std::string& levelId, const Value& args, bool leadsOn, Callback callback);
    void setLevelData(int city, int level, const Value& data);
    void updateRingState(const Value& data);
    void setMasterRing(int city, const Value& ring);
    void advance();

    std::array<std::vector<MasterLevel>, maxCity> cities_;
    std::map<int, Value> rings_;
    std::map<int, bool> receivable_;
    Value videos_ = Value::of(); // 1 by level id
    int city_ = 1, level_ = 1;
    int selectedCity_ = 1, selectedLevel_ = 1;
    bool isLoaded_ = false, isFirstHit_ = false;
};
