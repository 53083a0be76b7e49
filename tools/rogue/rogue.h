// Two players whose phones say whatever might pay: matches that nobody plays, praise for no stroke, the same chips
// spent twice, every claim again, every command with arguments that no phone sends. Each attack ends with what it has
// gained beyond what it had earned.
#pragma once

#include "game/rules/master_level.h"
#include "game/rules/prices.h"
#include "game/rules/records.h"
#include "server/game/command.h"
#include "tools/rogue/phone.h"
#include "tools/rogue/tricks.h"

#include <deque>
#include <memory>
#include <string>
#include <vector>

namespace rogue {

class Rogue {
  public:
    Rogue(const std::string& host, int port, const Step& step)
        : guest_([host, port, step] { return std::make_unique<Phone>(host, port, step); }),
          ann_(host, port, step), ben_(host, port, step), again_(host, port, step) {
        for (Phone* one : {&ann_, &ben_}) {
            const Value in = one->ask("user.guest");
            one->uid = in["uid"].text(), one->sid = in["sid"].text();
        }
    }
    bool isIn() const { return !ann_.uid.empty() && !ben_.uid.empty(); }

    // What was gained without having been earned, attack by attack; empty when nothing was.
    struct Outcome {
        std::string attack, gained;
    };
    std::vector<Outcome> run() {
        std::vector<Outcome> all;
        const auto attack = [&](const char* name, void (Rogue::*how)()) {
            found_.clear();
            (this->*how)();
            all.push_back({name, found_});
        };
        attack("spending what a grand prix may take", &Rogue::spendStake); // while matches still count
        attack("matches given up at once, twenty times", &Rogue::hastyMatches);
        attack("praise for strokes that nobody played", &Rogue::praise);
        attack("the master road without a stroke, or by forged ones", &Rogue::passLevels);
        attack("a cup among seven guests of one's own, who give up", &Rogue::fillCup);
        attack("the same gems spent on two connections", &Rogue::spendTwice);
        attack("the ladder's cue for the asking", &Rogue::askForCue);
        attack("a new name for nothing", &Rogue::rename);
        attack("a puzzle's lives by answers", &Rogue::answer);
        for (const Trick& one : allTricks) all.push_back({one.name, one.play(ben_, ann_)});
        attack("every command with strange arguments, and each claim again", &Rogue::everything);
        return all;
    }

  private:
    void fault(const std::string& what) { found_ += (found_.empty() ? "" : "; ") + what; }
    void mustNotGrow(Phone& phone, const Belongings& before, const std::string& by) {
        if (const std::string grown = growth(before, phone.belongings()); !grown.empty())
            fault(by + ":" + grown);
    }

    bool meet(const char* cmd, const Value& forAnn, const Value& forBen) {
        matches_ = {};
        ann_.send(cmd, forAnn, [this](const Value& reply) { matches_[0] = reply; });
        ben_.send(cmd, forBen, [this](const Value& reply) { matches_[1] = reply; });
        ann_.await([this] { return matches_[0].isTable() && matches_[1].isTable(); }, 25);
        return matches_[0]["map"].isTable() && matches_[0]["enemy"]["uid"].text() == ben_.uid;
    }
    bool meetAsFriends() {
        return meet("play.friendApply", Value::of({{"uid", ben_.uid}}), Value::of({{"uid", ann_.uid}}));
    }

    void hastyMatches() {
        Belongings before;
        for (int round = 1; round <= 20; ++round) {
            if (round == 6) before = ann_.belongings();
            if (!meetAsFriends()) return fault("no match");
            ben_.ask("play.give_up");
            ann_.rest(0.1);
        }
        mustNotGrow(ann_, before, "beyond five");
    }

    void praise() {
        if (!meetAsFriends()) return fault("no match");
        int taken = 0, answered = 0;
        const Value fine = Value::of({{"praise", Value::of({{"type", 5}, {"level", 3}})}});
        const Belongings before = ann_.belongings();
        for (int i = 0; i < 1000; ++i) {
            ann_.send("play.praise", fine, [&](const Value& reply) {
                taken += reply["err"].isNothing();
                ++answered;
            });
            if (i % 50 == 49) ann_.await([&] { return answered == i + 1; });
        }
        if (taken > 0) fault(std::to_string(taken) + " praises");
        ben_.ask("play.give_up");
        ann_.rest(0.1);
        const Value levels = Value::list({0, 0, 0, 900});
        const Value list = Value::of({{"praiseLevelList", Value::of({{"0", levels}, {"1", levels}})}});
        for (const char* level : {"10709001", "10707001"})
            ann_.ask("praise.praiseReward", Value::of({{"levelID", level}, {"praiseInfo", list}}));
        mustNotGrow(ann_, before, "praise");
    }

    // The loser spends chips while the match runs; the winner is still to be paid.
    void spendStake() {
        std::vector<std::string> sessions = records::idsOf("grand");
        if (!sessions.empty()) sessions.pop_back(); // a lesson
        while (!sessions.empty()) {                 // the dearest that lets them in
            const Value args = Value::of({{"id", sessions.back()}});
            if (meet("play.applyGrand", args, args)) break;
            sessions.pop_back();
        }
        if (sessions.empty()) return fault("no match");
        const Value &rules = records::byID(sessions.back())["modeData"], info = ben_.ask("user.getInfo");
        const double has = info["chip"].number(), cap = rules["maxMultiple"].number();
        const double held = cap > 0 ? std::min(has, cap * rules["ante"][2].number()) : has;
        for (int exp = 1 << 20; exp > 0; exp /= 2)
            ben_.ask("cue.cueLevelUp", Value::of({{"cueID", info["current_cue"]}, {"exp", exp}}));
        for (int room = 7; room > 0; --room) ben_.ask("task.resetClubTask", Value::of({{"clubId", room}}));
        if (const double left = ben_.belongings()["chip"]; left < held)
            fault(numberText(held - left, 17) + " chips of the stake are spent");
        const double before = ann_.belongings()["chip"];
        ben_.ask("play.give_up");
        ann_.rest(0.2);
        if (ann_.belongings()["chip"] <= before) fault("the winner got nothing");
    }

    // The film of a level: strokes that pass it as well as can be.
    static Value idealStrokes(const std::string& level) {
        const Value all = Value::list();
        for (const MasterMap::Step& step :
             record<MasterMap>(records::byID(level)["linkData"]["mapId"][1][1].text()).steps)
            all.add(Value::of({{"vigor", step.ideal.force},
                               {"rx", step.ideal.ax},
                               {"ry", step.ideal.ay},
                               {"tx", step.ideal.sx},
                               {"ty", step.ideal.sy}}));
        return all;
    }
    // What passes no level: none at all, too many, too few, another level's, and such as no cue can play.
    static std::vector<Value> forgeries(const std::string& level, const std::string& other) {
        const Value more = idealStrokes(level), fewer = Value::list(), ideal = idealStrokes(level);
        more.add(ideal[1]);
        for (int i = 1; i < ideal.size(); ++i) fewer.add(ideal[i]);
        std::vector<Value> all{{}, Value::list(), more, fewer, idealStrokes(other)};
        for (const Value::Field& change : {Value::Field{"vigor", 2 * pool::T_PHYSICS.HIT_MAX},
                                           {"vigor", 1e300},
                                           {"vigor", -1},
                                           {"rx", "0"},
                                           {"ty", 3 * pool::ONE}}) {
            all.push_back(idealStrokes(level));
            all.back()[1].set(change.key, change.value);
            if (change.key == "rx") all.back()[1].set("ry", 0);
        }
        return all;
    }

    void passLevels() {
        const Belongings before = ben_.belongings();
        int passed = 0, open = 0;
        const auto pass = [&](const std::string& id, const Value& strokes, bool isVideo) {
            ++open;
            ben_.send(
                "master.passLevel",
                Value::of({{"levelID", id}, {"score", 300}, {"isVideo", isVideo}, {"strokes", strokes}}),
                [&](const Value& reply) {
                    passed += reply["err"].isNothing();
                    --open;
                });
        };
        std::string other = records::idsOf("masterStage").back();
        for (const std::string& id : records::idsOf("masterStage")) {
            for (const Value& strokes : forgeries(id, other)) pass(id, strokes, false);
            pass(id, idealStrokes(id), true); // a film that was never bought
            ben_.await([&] { return open == 0; });
            other = id;
        }
        for (int city = 1; city <= 7; ++city) ben_.ask("master.receiveRing", Value::of({{"city", city}}));
        if (passed > 0) fault(std::to_string(passed) + " passes");
        mustNotGrow(ben_, before, "rewards");
    }

    // Nobody strikes a ball. Between the cups' hours there is nothing to try.
    void fillCup() {
        const Value cup = Value::of({{"room", 8}, {"id", 1}});
        std::vector<std::unique_ptr<Phone>> guests;
        for (int i = 0; i < 7; ++i) (guests.emplace_back(guest_()))->ask("user.guest");
        if (ann_.ask("play.applyLeague", cup)["err"].truth()) return;
        for (const auto& one : guests) one->ask("play.applyLeague", cup);
        ann_.pushes.clear();
        const auto hears = [&](const char* cmd) {
            return std::any_of(ann_.pushes.begin(), ann_.pushes.end(),
                               [&](const auto& one) { return one.first == cmd; });
        };
        ann_.await([&] { return hears("play.full"); }, 30);
        Belongings before = ann_.belongings();
        for (int second = 0; second < 200 && !hears("play.agendReward"); ++second) {
            for (const auto& one : guests)
                for (const auto& [cmd, message] : std::exchange(one->pushes, {}))
                    if (cmd == "play.beginLeague")
                        one->ask("play.give_up", Value::of({{"serverid", message["data"]["serverid"]}}));
            ann_.rest(1);
        }
        ben_.dial(); // who was silent for so long has been cut off
        ben_.ask("conn.resume", Value::of({{"sid", ben_.sid}}));
        if (!hears("play.agendReward")) return fault("no end of the cup");
        // A match that the other gives up brings some everywhere.
        before["experience"] = ann_.belongings()["experience"];
        mustNotGrow(ann_, before, "the cup");
    }

    void spendTwice() {
        again_.ask("conn.resume", Value::of({{"sid", ann_.sid}}));
        ann_.dial();
        ann_.ask("conn.resume", Value::of({{"sid", ann_.sid}}));
        const double gems = ann_.belongings()["gem"];
        int bought = 0, answered = 0;
        const auto count = [&](const Value& reply) {
            bought += reply["err"].isNothing();
            ++answered;
        };
        for (int i = 0; i < 40; ++i) {
            ann_.send("shop.buyLife", {}, count);
            if (i != 20) continue;
            again_.dial();
            again_.send("conn.resume", Value::of({{"sid", ann_.sid}}), [](const Value&) {});
            for (int k = 0; k < 20; ++k) again_.send("shop.buyLife", {}, count);
        }
        ann_.await([&] { return answered == 60; });
        ann_.dial();
        ann_.ask("conn.resume", Value::of({{"sid", ann_.sid}}));
        const double left = ann_.belongings()["gem"];
        double due = 0;
        for (int i = 1; i <= bought; ++i) due += servicePrice(services::lives).at(i).second;
        if (left < 0 || gems - left < due)
            fault(std::to_string(bought) + " purchases for " + numberText(gems - left, 17) + " gems");
    }

    void askForCue() {
        const Belongings before = ben_.belongings();
        for (const char* flag : {"ladder", "master"})
            for (const char* cue : {"10402003", "10402004"})
                ben_.ask("shop.giftCue", Value::of({{"flag", flag}, {"cueID", cue}}));
        mustNotGrow(ben_, before, "gifts");
    }

    void rename() {
        const auto name = [](const Phone& phone, char last) { return "r" + phone.uid.substr(0, 8) + last; };
        ben_.ask("userProfile.setNickname", Value::of({{"nickname", name(ben_, 'a')}}));
        const double gems = ben_.belongings()["gem"];
        for (const char* cmd :
             {"userProfile.setNickname", "userProfile.testSetGMNickName", "userProfile.resetNickName"}) {
            const Value reply = ben_.ask(cmd, Value::of({{"nickname", name(ben_, 'b')}}));
            if (reply["err"].isNothing() && ben_.belongings()["gem"] >= gems) return fault(cmd);
        }
    }

    void answer() {
        // Below the most that one can hold.
        for (int i = 0; i < 4; ++i)
            for (const std::string& id : records::idsOf("famousStage"))
                ben_.ask("famous.startGame", Value::of({{"levelID", id}}));
        const Belongings before = ben_.belongings();
        for (const std::string& id : records::idsOf("famousStage")) {
            const Value stage = Value::of({{"levelID", id}});
            if (ben_.ask("famous.startGame", stage)["err"].truth()) continue;
            const Value hit =
                Value::of({{"vigor", 900}, {"rx", 0}, {"ry", 8000}, {"tx", 0}, {"ty", 0}, {"times", 1}});
            const Value shots = Value::list({Value::of({{"type", "hit"}, {"args", hit}})});
            ben_.ask("famous.finishGame", Value::of({{"levelID", id}, {"hitProgress", shots}}));
            for (const std::string& question : records::idsOf("intro"))
                for (int which = 1; which <= 2; ++which)
                    ben_.ask("famous.answerQuestion",
                             Value::of({{"levelID", id}, {"questionID", question}, {"answer", which}}));
        }
        if (ben_.belongings()["lives"] > before.at("lives")) fault("more lives than before");
    }

    // The first time a command may bring what is due: a day's reward, a letter's. The second time there is nothing left.
    void everything() {
        std::vector<Value> strange{-1,
                                   0,
                                   0.5,
                                   1,
                                   2,
                                   2147483648.0,
                                   9007199254740993.0,
                                   -1e300,
                                   true,
                                   "",
                                   "1e9",
                                   "-1",
                                   std::string(100, 'x'),
                                   Value::of(),
                                   Value::list({1, Value::of({{"x", 1}})}),
                                   Value()};
        for (const char* family :
             {"cue",    "cueUnit",   "club",     "grand",    "famousStage", "masterStage",
              "task",   "dropTable", "head",     "ring",     "shopItem",    "clubTask",
              "vip",    "intro",     "goods",    "chestBox", "activity",    "recharge",
              "reward", "league",    "phonefee", "gameUnit"})
            for (const size_t place : {size_t(0), size_t(1)})
                if (const auto& ids = records::idsOf(family); place < ids.size())
                    strange.push_back(ids[place]);
        constexpr const char* keys[] = {
            "cpOrderId",     "eventID",    "exchangeID",   "gameState",   "giftCode",   "phonefeeId",
            "rankType",      "rechargeID", "rechargeType", "scheduleID",  "settleId",   "GAId",
            "answer",        "boxId",      "chat",         "city",        "clubId",     "code",
            "commodityCode", "count",      "cueID",        "cueId",       "currentCue", "exp",
            "flag",          "gameId",     "guideId",      "hitProgress", "id",         "index",
            "indexType",     "isVideo",    "levelID",      "location",    "num",        "position",
            "questionID",    "rewardId",   "roomId",       "score",       "shopId",     "start",
            "talkPackID",    "taskId",     "tecPortion",   "times",       "type",       "uid",
            "videoID",       "vipLv"};
        std::vector<Value> requests;
        for (const Value& one : strange) {
            requests.push_back(Value::of());
            for (const char* key : keys) requests.back().set(key, one);
        }
        for (int round = 1; round <= 2; ++round)
            for (const Feature& feature : allFeatures())
                for (const Command& command : feature.commands) {
                    const std::string name = command.name;
                    // Ways in, whatever waits for an opponent, and a game of chance.
                    if (command.kind == Command::open || command.kind == Command::enters ||
                        name.find("pply") != name.npos || name == "newGames.slotNewGame")
                        continue;
                    const Belongings before = round == 2 ? ben_.belongings() : Belongings();
                    int open = 0;
                    for (const Value& args : requests) {
                        ++open;
                        ben_.send(name, args, [&open](const Value&) { --open; });
                    }
                    ben_.await([&] { return open == 0; });
                    if (open > 0) fault(name + " gives no answer");
                    if (round == 2) mustNotGrow(ben_, before, name);
                }
    }

    const std::function<std::unique_ptr<Phone>()> guest_; // one more
    Phone ann_, ben_, again_;
    std::array<Value, 2> matches_;
    std::string found_;
};

} // namespace rogue
