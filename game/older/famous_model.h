// The older campaign: cities of sixteen levels, with a box for every four. One progress, as the server tells it, and
// three ways to read it that followed each other.
#pragma once

#include "game/frame/game_net.h"
#include "game/rules/famous_box.h"

#include <string>
#include <vector>

namespace older {
enum class BoxState { undone, done, received };

// What the three have in common. Each command says that it means this campaign, and not the live one.
class FamousRequests : public GameNet {
  public:
    void getInfo(Callback callback);    // both the levels and the boxes
    void getBoxInfo(Callback callback); // only these
    void reset(Callback callback);
    void openFamousBox(const std::string& boxId,
                       Callback callback);                         // the reply's data; its rewards are booked
    void startGame(const std::string& levelId, Callback callback); // the reply's data
    void refresh(const std::string& levelId, const Value& shots,
                 Callback callback); // the same, to begin again
    void finishGame(const std::string& levelId, const Value& shots, Callback callback); // the whole reply
    void buyLife(Callback callback);
    // For the tip before a level, once; a reset doesn't change that.
    void introReward(const std::string& levelId, Callback callback);
    bool checkGetCDReward(const std::string& levelId) const {
        return progress()["introLevelRewards"][levelId].truth();
    }

    virtual int getLife() const { return progress()["life"].whole(); }
    void setLife(int lives) { progress().set("life", lives); }
    int getBuyLifeTimes() const { return progress()["buyLifeTimes"].whole(); }
    int getRefreshTimes() const { return progress()["restartTimes"].whole(); }
    int getResetTimes() const { return progress()["resetFamousGameChance"].whole(); }
    bool checkIsReset() const { return getResetTimes() > 0; }
    std::string getLastCityID() const { return progress()["lastCity"].text(""); }
    int getLastCity() const;

    // Of all faces; gone with the session.
    static Value& progress();
    static Value& boxes();                  // what the open ones have reached, by their ids
    static const Value& levelsOf(int city); // the passed ones

  private:
    void send(Callback callback, const char* command, const Value& args = Value::of());
    // Progress, then boxes.
    void ask(Callback callback, const char* command);
};

// By the city that is looked at.
class Net_famous : public FamousRequests {
  public:
    int getCurCity() const { return city_ ? city_ : getLastCity(); }
    void setCurCity(int city) { city_ = city; }
    // A chapter's last level stays the current one until its box is open, and the sixteenth for ever.
    int getCurLevel() const;
    int getCurCpt() const { return (getCurLevel() + FamousBox::ofBox - 1) / FamousBox::ofBox; }
    double getLevelScore(int level) const;

    int getBoxLight() const; // boxes that are open
    int getCurBox() const;   // the first that isn't, or the last one
    const std::string& getCurBoxID() const { return FamousBox::idOf(getCurCity(), getCurBox()); }
    double getBoxScore() const;
    int getBoxLevel() const { return boxLevel(record<FamousBox>(getCurBoxID()), getBoxScore()); }
    BoxState checkIsCanGetBox() const;

    // Here a box begins at level 1.
    static int boxLevel(const FamousBox& box, double score);
    // Where the bar of that level begins, and how long it is.
    static double getBoxLastLvScore(const FamousBox& box, int level);
    static double getBoxBaseScore(const FamousBox& box, int level);

  private:
    int city_ = 0;
};

// The levels of a city, as the later face reads them.
struct Config_famousTest {
    Value boxScores = Value::of(), cities = Value::of();
    std::string lastCityID;
    int curCity = 1;

    int lastCity() const;
    std::string curCityID() const { return records::idOf(109, curCity, 17); }
    int curLevel() const; // 17 when the last box is open
    std::string curLevelID() const { return records::idOf(109, curCity, curLevel()); }
    int curBox() const;
    const std::string& curBoxID() const { return FamousBox::idOf(curCity, curBox()); }
    double getLevelScore(int level) const;
    double boxExp() const;
    bool isBoxGet() const { return boxScores[curBoxID()].isNumber(); }
    bool isPassCity() const { return curLevel() >= FamousBox::levels; }
    BoxState boxState() const;
    std::vector<double> getBoxScoreList() const; // of the boxes before the last one
    double getBoxScore() const;                  // what the last one gathers

  private:
    int passed() const { return cities[curCityID()]["levelProgress"].size(); }
};

// A box that fills.
struct Config_box {
    std::string id;
    double exp = 0, score = 0; // points of its levels, and of the boxes before it

    int lv() const { return goals().level(exp, score); }
    double lastMaxExp() const;
    double maxExp() const; // what the next level needs beyond that
    double curLvExp() const { return exp - lastMaxExp(); }
    void updateExp(double delta) { exp += delta; }
    void updateScore(double delta) { score += delta; }

  private:
    const FamousBox& goals() const { return record<FamousBox>(id); }
};

class Net_famousTest : public FamousRequests {
  public:
    int getLife() const override; // as many as can be shown
    Config_famousTest getLevelData() const;
    Config_box getBoxData() const;
    void setCurCity(int city) { city_ = city; }

  private:
    int city_ = 0;
};

// The earliest: one city that was chosen.
class Net_famous_1 : public FamousRequests {
  public:
    int getSelectCity() const { return city_; }
    void setSelectCity(int city) { city_ = city; }
    int getSelectLevel() const;

  private:
    int city_ = 1;
};
} // namespace older
