/*
 * Keeps the campaign's progress and box scores in one shared record, sends the requests that
 * change it, and works out levels and boxes from it. Net_famous and Net_famousTest read the same
 * record by different rules, so a reply to either is seen by both. Neither stores the current
 * level or box: both are counted from the passed levels and from the boxes that have a score. Box
 * ids without a number count as unopened, and that is what holds a player at the end of a box.
 */
#include "game/older/famous_model.h"

#include "game/session/booked.h"
#include "game/session/config_reward.h"

#include <algorithm>
#include <cstdlib>

namespace older {
namespace {
constexpr int mostLives = 14;

struct FamousRecord : GameNet {
    Value progress = Value::of(), boxes = Value::of();
};

// Takes the fourth and fifth characters: "10903017" gives 3. An id of another length gives city 1,
// and so does one without digits there, since atoi returns 0 and the clamp lifts it.
int cityOf(const std::string& id) {
    return id.size() == 8 ? std::clamp(std::atoi(id.substr(3, 2).c_str()), 1, FamousBox::cities) : 1;
}
} // namespace

Value& FamousRequests::progress() {
    return net<FamousRecord>().progress;
}

Value& FamousRequests::boxes() {
    return net<FamousRecord>().boxes;
}

const Value& FamousRequests::levelsOf(int city) {
    return progress()["cities"][records::idOf(109, city, 17)]["levelProgress"];
}

int FamousRequests::getLastCity() const {
    return cityOf(getLastCityID());
}

// Each request here passes through this, so that it carries the older mark. The mark is set on the
// table that the caller handed in.
void FamousRequests::send(Callback callback, const char* command, const Value& args) {
    args.set("older", true);
    sendRequest(std::move(callback), command, args);
}

void FamousRequests::ask(Callback callback, const char* command) {
    send(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            if (error.truth()) return callback(error, {});
            // A reply without a table leaves the known progress in place. The boxes are asked for
            // next, so the callback runs only when both are up to date, or with the error of the
            // request that failed.
            if (const Value& told = reply["data"]["famousLevelProgress"]; told.isTable()) progress() = told;
            getBoxInfo(callback);
        },
        command);
}

void FamousRequests::getInfo(Callback callback) {
    ask(std::move(callback), "famous.getLevelProgress");
}

void FamousRequests::getBoxInfo(Callback callback) {
    send(
        [callback = std::move(callback)](const Value& error, const Value& reply) {
            // A good reply without a table means no boxes and empties the store; an error leaves
            // it as it was.
            if (!error.truth()) boxes() = reply["data"].isTable() ? reply["data"] : Value::of();
            callback(error, {});
        },
        "reward.getFamousBoxProgress");
}

void FamousRequests::reset(Callback callback) {
    ask(std::move(callback), "famous.reset");
}

void FamousRequests::openFamousBox(const std::string& boxId, Callback callback) {
    // Books only the last city. The box itself counts as opened after the next getBoxInfo, which
    // the caller has to ask for.
    send(booked(std::move(callback), [](const Value& data) { progress().set("lastCity", data["lastCity"]); }),
         "reward.openFamousBox", Value::of({{"boxID", boxId}}));
}

void FamousRequests::startGame(const std::string& levelId, Callback callback) {
    send(dataTo(std::move(callback)), "famous.startGame", Value::of({{"levelID", levelId}}));
}

void FamousRequests::refresh(const std::string& levelId, const Value& shots, Callback callback) {
    send(booked(std::move(callback), [this](const Value& data) { setLife(data["life"].whole()); }),
         "famous.restartGame", Value::of({{"levelID", levelId}, {"hitProgress", shots}}));
}

void FamousRequests::finishGame(const std::string& levelId, const Value& shots, Callback callback) {
    send(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            if (error.truth()) return callback(error, {});
            // The result waits until the progress has been loaded again, so that the callback
            // already sees the new level. An error of that loading is dropped, because the game
            // itself was accepted.
            getInfo([callback, reply](const Value&, const Value&) { callback({}, reply); });
        },
        "famous.finishGame", Value::of({{"levelID", levelId}, {"hitProgress", shots}}));
}

void FamousRequests::buyLife(Callback callback) {
    send(booked(std::move(callback),
                [this](const Value& data) {
                    setLife(data["life"].whole());
                    // The reply gives the lives, but the number of purchases is counted on here.
                    progress().set("buyLifeTimes", getBuyLifeTimes() + 1);
                }),
         "shop.buyLife");
}

void FamousRequests::introReward(const std::string& levelId, Callback callback) {
    send(booked(std::move(callback),
                [levelId](const Value& data) {
                    Config_reward::bookReward(Value::list({data}));
                    // The table may be missing before the first such reward, and the mark for the
                    // level needs one to go into.
                    if (!progress()["introLevelRewards"].isTable())
                        progress().set("introLevelRewards", Value::of());
                    progress()["introLevelRewards"].set(levelId, true);
                }),
         "famous.introReward", Value::of({{"levelID", levelId}}));
}

// By the city that is looked at.

int Net_famous::getCurLevel() const {
    const int passed = levelsOf(getCurCity()).size();
    if (passed == FamousBox::levels) return passed;
    // Stays at the end of a box until that box is open. With four levels to a box, 4 passed and
    // none open give 4, and 5 after opening; 0 passed give 1, as 0 < 0 fails.
    return passed % FamousBox::ofBox == 0 && getBoxLight() < passed / FamousBox::ofBox ? passed : passed + 1;
}

double Net_famous::getLevelScore(int level) const {
    return levelsOf(getCurCity())[level]["score"].number();
}

// Counts from the first box up to the first one without a number, so an opened box behind a gap
// isn't counted.
int Net_famous::getBoxLight() const {
    int open = 0;
    while (open < FamousBox::boxes && boxes()[FamousBox::idOf(getCurCity(), open + 1)].isNumber()) ++open;
    return open;
}

int Net_famous::getCurBox() const {
    return std::min(getBoxLight() + 1, FamousBox::boxes);
}

double Net_famous::getBoxScore() const {
    double score = 0;
    // Box 2 adds up levels 5 to 8, with four levels to a box.
    for (int i = 1; i <= FamousBox::ofBox; ++i)
        score += getLevelScore((getCurBox() - 1) * FamousBox::ofBox + i);
    // The box's own levels can't bring more than goals[2]. Level 4 needs goals[3] on top, which
    // only the earlier boxes can add, and only when the whole city is passed.
    score = std::min(score, record<FamousBox>(getCurBoxID()).goals[2]);
    if (levelsOf(getCurCity()).size() < FamousBox::levels) return score;
    for (int box = 1; box <= getBoxLight(); ++box)
        score += boxes()[FamousBox::idOf(getCurCity(), box)].number();
    return score;
}

BoxState Net_famous::checkIsCanGetBox() const {
    // Received means that all boxes of the city are open. After an earlier one getCurBox moves on,
    // and the state falls back to undone: 4 passed levels are fewer than the 8 for box 2.
    if (getBoxLight() == FamousBox::boxes) return BoxState::received;
    return levelsOf(getCurCity()).size() >= getCurBox() * FamousBox::ofBox ? BoxState::done
                                                                           : BoxState::undone;
}

int Net_famous::boxLevel(const FamousBox& box, double score) {
    // goals[3] counts from goals[2], not from 0: with 300 and 400, level 4 starts at 700. Below
    // that the level is at least 1, even without points.
    if (score >= box.goals[2] + box.goals[3]) return 4;
    return std::max(1, box.level(score, 0));
}

double Net_famous::getBoxLastLvScore(const FamousBox& box, int level) {
    return level <= 1 ? 0 : box.goals[level == 2 ? 1 : 2];
}

// Together with getBoxLastLvScore this gives the bar. With goals[2] at 300 and goals[3] at 400, a
// score of 500 at level 3 is (500 - 300) / 400 = 0.5.
double Net_famous::getBoxBaseScore(const FamousBox& box, int level) {
    return level <= 1 ? box.goals[1] : level == 2 ? box.goals[2] - box.goals[1] : box.goals[3];
}

// The later face.

int Config_famousTest::lastCity() const {
    return cityOf(lastCityID);
}

int Config_famousTest::curLevel() const {
    const int box = passed() / FamousBox::ofBox;
    // Without the test for 0, an untouched city would look for a box 0. After the last box the
    // result is 17, which callers have to limit.
    const bool isWaiting = passed() > 0 && passed() % FamousBox::ofBox == 0 &&
                           !boxScores[FamousBox::idOf(curCity, box)].isNumber();
    return passed() + (isWaiting ? 0 : 1);
}

int Config_famousTest::curBox() const {
    return std::min((curLevel() + FamousBox::ofBox - 1) / FamousBox::ofBox, FamousBox::boxes);
}

double Config_famousTest::getLevelScore(int level) const {
    return cities[curCityID()]["levelProgress"][level]["score"].number();
}

// Unlike Net_famous::getBoxScore, this sum has no upper limit and leaves out the earlier boxes.
double Config_famousTest::boxExp() const {
    double exp = 0;
    for (int i = 1; i <= FamousBox::ofBox; ++i) exp += getLevelScore((curBox() - 1) * FamousBox::ofBox + i);
    return exp;
}

BoxState Config_famousTest::boxState() const {
    if (isBoxGet()) return BoxState::received;
    // Level 4 is current both before it is played and while its box waits, so the passed levels
    // decide: 3 give undone, 4 give done.
    return curLevel() % FamousBox::ofBox == 0 && passed() >= curLevel() ? BoxState::done : BoxState::undone;
}

std::vector<double> Config_famousTest::getBoxScoreList() const {
    std::vector<double> scores;
    for (int box = 1; box < FamousBox::boxes; ++box)
        scores.push_back(boxScores[FamousBox::idOf(curCity, box)].number());
    return scores;
}

double Config_famousTest::getBoxScore() const {
    // The earlier boxes count only towards the last one, once the city is passed.
    if (!isPassCity() || boxState() == BoxState::undone) return 0;
    double sum = 0;
    for (const double score : getBoxScoreList()) sum += score;
    return sum;
}

double Config_box::lastMaxExp() const {
    const int level = lv();
    // Levels start at 0 here. That one has no goal before it, and the index would wrap round
    // without this case.
    return level == 0 || level == 4 ? 0 : goals().goals[static_cast<size_t>(level) - 1];
}

double Config_box::maxExp() const {
    const int level = lv();
    return level >= 3 ? goals().goals[3] : goals().goals[static_cast<size_t>(level)] - lastMaxExp();
}

int Net_famousTest::getLife() const {
    return std::clamp(FamousRequests::getLife(), 0, mostLives);
}

Config_famousTest Net_famousTest::getLevelData() const {
    // A city_ of 0 means that none is chosen, and the last city is taken.
    return {boxes(), progress()["cities"], getLastCityID(), city_ ? city_ : getLastCity()};
}

Config_box Net_famousTest::getBoxData() const {
    const Config_famousTest levels = getLevelData();
    return {levels.curBoxID(), levels.boxExp(), levels.getBoxScore()};
}

int Net_famous_1::getSelectLevel() const {
    // Takes no notice of a waiting box: 4 passed levels give 5 at once.
    return std::min(levelsOf(city_).size() + 1, FamousBox::levels);
}
} // namespace older
