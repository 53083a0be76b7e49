/*
 * Plays a recorded stage again on a table of its own and gives what it came to, or why the record
 * can't be true. The entries go one by one, in order, through a single Replayed, and the first
 * that can't be ends the replay. A stroke is held against the cue's limits and run through the
 * physics, and the contacts that come of it decide pots, fouls and lives. The ball in hand and the
 * count of shots carry over from entry to entry, so none can be left out or moved.
 */
#include "server/match/stage_replay.h"

#include "game/rules/stage_score.h"
#include "pool/rules.h"
#include "server/match/persona.h"

#include <algorithm>

using namespace pool;

namespace {

constexpr int mostShots = 400; // of a record that is looked at; a poor hand needs a hundred

// One ball is no run.
Value ballsOfRuns(const std::vector<Runs::Run>& runs) {
    const Value told = Value::list();
    for (const Runs::Run& run : runs) {
        if (run.size() < 2) continue;
        const Value balls = Value::list();
        for (const int ball : run) balls.add(ball);
        told.add(balls);
    }
    return told;
}

// The table of a stage, and who may do what on it.
class Replayed {
  public:
    // Members are initialised in the order of their declaration, and this leans on it: costsLives_
    // needs isPuzzle_, stage_ needs costsLives_, and score_ needs stage_. A puzzle costs no lives,
    // even when the rules say lives.
    Replayed(const std::string& stageId, const CueState& cue, StageRules rules)
        : map_(record<MapRecord>(record<StageRecord>(stageId).mapId)), cue_(cue), limits_(limitsOf(cue)),
          isPuzzle_(stageKind(stageId) == StageKind::puzzle),
          costsLives_(rules == StageRules::lives && !isPuzzle_),
          stage_(costsLives_ ? withoutFines(record<StageRecord>(stageId)) : record<StageRecord>(stageId)),
          score_(stage_, cue) {
        // Here the cue ball lies where the map has it. On other stages it must first be put down
        // behind the line, or the first shot is refused.
        if (isPuzzle_ || costsLives_) hand_ = Hand::none;
        isLaid_ = table_.init(map_.spots, map_.off);
    }

    // Why an entry can't be; nothing when it was played.
    const char* play(const Value& entry) {
        if (!isLaid_) return "no such stage";
        if (isOver()) return "goes on after its end";
        const Value& args = entry["args"];
        const std::string type = entry["type"].text("");
        if (type == "freeball") return place({args["x"].whole(), args["y"].whole()});
        // Strokes and timeouts are numbered together from 1, and placing the ball, handled above,
        // takes no number. After two shots the next must say 3: another 2 or a 4 is refused.
        if (args["times"].whole() != ++times_) return "shots are missing";
        if (hand_ != Hand::none) return "the cue ball was never put down";
        if (type == "hit") return strike(args);
        return type == "timeout" && !isPuzzle_ ? timeOut() : "unknown entry";
    }

    // Where lives are at stake a stage may be given up with balls left on the table. It then has a
    // result but isn't passed.
    bool mayEnd() const { return costsLives_ || isOver(); }
    // A puzzle is over after its one shot, solved or not. Elsewhere bit 0, the cue ball's, is set
    // by hand so that it doesn't count: 0xfffe and 0xffff both end the stage.
    bool isOver() const { return isPuzzle_ ? times_ > 0 : (table_.getMapFlag() | 1) == 0xffff; }

    StageReplay result() const {
        StageReplay seen;
        seen.comboShot = ballsOfRuns(score_.runs().shots);
        seen.comboNum = ballsOfRuns(score_.runs().numbers);
        seen.isPassed = isPuzzle_ ? isSolved() : isOver() && score_.stars() > 0;
        seen.stars = isPuzzle_ ? 0 : score_.stars();
        seen.score = isPuzzle_ ? 0 : score_.total();
        seen.livesLost = livesLost_;
        return seen;
    }

  private:
    const char* place(const Spot& spot) {
        if (hand_ == Hand::none) return "no ball in hand";
        if (!isAllowed(hand_, spot) || !table_.freeBall(spot.x, spot.y, 0))
            return "the cue ball can't lie there";
        // One placing uses up the ball in hand, so a second in a row is refused.
        hand_ = Hand::none;
        return nullptr;
    }

    const char* strike(const Value& args) {
        const Hit hit{args["vigor"].whole(), args["rx"].whole(), args["ry"].whole(), args["tx"].whole(),
                      args["ty"].whole()};
        // Comes before the checks of the cue, since a time that ran out is recorded here as a hit
        // without force.
        if (costsLives_ && hit.force == 0) return timeOut();
        if (args["cueID"].text("") != cue_.id) return "another cue";
        // The condition itself strikes the ball, and only when the limits allow the hit.
        if (!canPlay(limits_, hit) || !table_.hit(hit)) return "no cue plays that";
        table_.run(contacts_);
        isOpen_ = true;
        for (const Contact& contact : contacts_)
            if (contact.kind == Contact::pocket) score_.pot(contact.a);
        // The pots have to be counted before the shot is closed.
        score_.endShot(contacts_);
        if (costsLives_) {
            livesLost_ += livesLost(contacts_);
            if (!table_.isOnTable(0)) hand_ = Hand::anywhere;
        } else if (!isPuzzle_ && stageFoul(contacts_) != StageFoul::none)
            hand_ = Hand::anywhere;
        return nullptr;
    }

    const char* timeOut() {
        score_.endTime();
        if (costsLives_) return ++livesLost_, nullptr;
        // Until a stroke has been played the ball goes back behind the line, later anywhere. It
        // must be put down again before the next shot.
        hand_ = isOpen_ ? Hand::anywhere : Hand::behindLine;
        return nullptr;
    }

    bool isSolved() const {
        // Potting the cue ball spoils the solution. A map without targets is never solved; without
        // that check, having none left would pass for success.
        return table_.isOnTable(0) && !map_.target.empty() &&
               std::none_of(map_.target.begin(), map_.target.end(),
                            [this](int ball) { return table_.isOnTable(ball); });
    }

    const MapRecord& map_;
    // Belongs to the caller and has to outlive the replay.
    const CueState& cue_;
    const CueLimits limits_;
    const bool isPuzzle_, costsLives_;
    const StageRecord stage_;
    StageScore score_;
    Physics table_;
    bool isLaid_;
    Contacts contacts_;
    Hand hand_ = Hand::behindLine;
    int times_ = 0, livesLost_ = 0;
    bool isOpen_ = false; // a stroke has been played
};

StageReplay refused(const char* why) {
    StageReplay seen;
    seen.refused = why;
    return seen;
}

} // namespace

StageReplay replayStage(const std::string& stageId, const Value& shots, const CueState& cue,
                        StageRules rules) {
    // Checked before a Replayed is made, as its constructor looks the stage's records up at once.
    if (records::familyOf(stageId) != StageRecord::family || stageKind(stageId) == StageKind::boss)
        return refused("no such stage");
    // Twice the shots, because each may have a placing of the cue ball before it: 800 entries
    // pass, 801 don't.
    if (shots.size() > 2 * mostShots) return refused("too long");
    Replayed stage(stageId, cue, rules);
    for (int i = 1; i <= shots.size(); ++i)
        if (const char* why = stage.play(shots[i])) return refused(why);
    return stage.mayEnd() ? stage.result() : refused("not played to its end");
}
