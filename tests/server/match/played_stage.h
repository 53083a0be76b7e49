// Stages of the campaign as a phone plays them: step by step, with a record of all that the hand did.
#pragma once

#include "engine/core/random.h"
#include "game/rules/stage_score.h"
#include "pool/ai_layout.h"
#include "pool/rules.h"

#include <cmath>
#include <string>

// A hand that plays what looks easy, as hard and with as much spin as it comes, and misses by so much (radians). Until
// the table is empty; now and then the time runs out.
class PlayedStage {
  public:
    // One entry for each thing done, in order, with its type and args: freeball, hit or timeout.
    Value shots = Value::list(); // as the phone sends them
    // Counts hits alone; a turn that timed out is in shots but not here.
    int strokes = 0;
    double score = 0;

    PlayedStage() = default;
    // Plays the whole stage at once and leaves the result in the three public fields. The points
    // are told of each pot before the end of the shot, in the order in which the balls fell.
    PlayedStage(const std::string& stageId, const CueState& cue, double error, Random& random) {
        using namespace pool;
        const StageRecord& stage = record<StageRecord>(stageId);
        const MapRecord& map = record<MapRecord>(stage.mapId);
        StageScore points(stage, cue);
        Physics table;
        table.init(map.spots, map.off);
        bool isInHand = true;
        // Bit 0, the cue ball's, is set by hand so that it doesn't matter where that ball is; the
        // loop ends when the other fifteen are set. Turns that time out raise times as well.
        for (int times = 1; (table.getMapFlag() | 1) != 0xffff; ++times) {
            if (isInHand) lay(table, random);
            // Set before the time can run out, because continue skips the judging below: after a
            // timeout the ball is laid anew. After a stroke the foul decides.
            isInHand = true;
            if (random.unit() < 0.05) {
                add("timeout", {0, 0, 0, 0, 0}, cue.id, times);
                points.endTime();
                continue;
            }
            const Hit hit = stroke(table, cue, error, random);
            ++strokes;
            add("hit", hit, cue.id, times);
            table.hit(hit);
            Contacts shot, step;
            // The contacts of all steps are gathered first, since points and foul are judged on
            // the shot as a whole.
            for (bool runs = true; runs;) {
                runs = table.update(step);
                shot.insert(shot.end(), step.begin(), step.end());
            }
            for (const Contact& contact : shot)
                if (contact.kind == Contact::pocket) points.pot(contact.a);
            points.endShot(shot);
            isInHand = stageFoul(shot) != StageFoul::none;
        }
        score = points.total();
    }

    void add(const char* type, const pool::Hit& hit, const std::string& cueId, int times) {
        add(type, Value::of({{"cueID", cueId},
                             {"vigor", hit.force},
                             {"rx", hit.ax},
                             {"ry", hit.ay},
                             {"tx", hit.sx},
                             {"ty", hit.sy},
                             {"times", times}}));
    }

  private:
    void add(const char* type, const Value& args) { shots.add(Value::of({{"type", type}, {"args", args}})); }

    void lay(pool::Physics& table, Random& random) {
        pool::Spot spot;
        // Draws x from -50000 to -30000 and y from -20000 to 20000 until the table accepts the
        // spot, so refused ones never get into the record.
        do
            spot = {-30000 - static_cast<int>(random.whole(0, 20000)),
                    static_cast<int>(random.whole(-20000, 20000))};
        while (!table.freeBall(spot.x, spot.y, 0));
        add("freeball", Value::of({{"x", spot.x}, {"y", spot.y}}));
    }

    static pool::Hit stroke(const pool::Physics& table, const CueState& cue, double error, Random& random) {
        const pool::Layout layout(table);
        const auto pots = layout.pots(layout.at(0), pool::ballsOf(pool::Group::open));
        // Takes the first pot offered, off by at most error to either side, or any direction at
        // all when there is none.
        const double aim =
            pots.empty() ? random.randomf(-M_PI, M_PI) : pots.front().aim + random.randomf(-error, error);
        // Length and direction are drawn apart, so the spin stays within 0.99 of what the cue can
        // give. Two sides drawn each up to the limit could add up to 1.41 times as much.
        const double spin = pool::ONE * cue.pscSpin() * random.randomf(0, 0.99),
                     way = random.randomf(-M_PI, M_PI);
        const auto whole = [](double value) { return static_cast<int>(std::lround(value)); };
        // From a fifth of the cue's full force up to all of it.
        return {whole(pool::T_PHYSICS.HIT_MAX * cue.pscForce() * random.randomf(0.2, 1)),
                whole(std::cos(aim) * pool::ONE), whole(std::sin(aim) * pool::ONE),
                whole(spin * std::cos(way)), whole(spin * std::sin(way))};
    }
};
