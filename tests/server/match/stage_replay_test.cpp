/*
 * Shots recorded from a played stage are handed to replayStage(), whose score, verdict and refusal
 * are then compared with what was played. PlayedStage supplies the record, and solution() builds
 * one for a puzzle out of the stage's own map data. The refusal tests spoil a record that was
 * good, one point at a time, and expect a reason back. All of the tests share one cue, since each
 * shot names the cue it was made with.
 */
#include "server/match/stage_replay.h"

#include "tests/game/rules/packaged.h"
#include "tests/server/match/played_stage.h"

#include <doctest/doctest.h>

#include <cstdlib>
#include <functional>

namespace {

const WornCue& firstCue() {
    static const WornCue cue(Value::of({{"id", "10401001"}, {"lv", 12}, {"quality", 2}}));
    return cue;
}

// Gives the arguments of the first shot of that type, counting from 1, or an empty value when
// there is none. The table is the record's own, so a set() on the result changes the shot that is
// replayed next.
Value argsOf(const PlayedStage& played, const char* type) {
    for (int i = 1; i <= played.shots.size(); ++i)
        if (played.shots[i]["type"].text() == type) return played.shots[i]["args"];
    return {};
}

// A puzzle's stroke as its record keeps it.
PlayedStage solution(const std::string& stageId) {
    // The stage leads to its map, and the first entry of each of the map's stacks describes the
    // stroke that solves it.
    const Value& map = records::byID(record<StageRecord>(stageId).mapId);
    const Value &aim = map["rotationStack"][1], &spin = map["spinStack"][1];
    PlayedStage played;
    // The order matters: power, the two parts of the aim, then the two parts of the spin.
    played.add(
        "hit",
        {map["powerStack"][1].whole(), aim[1].whole(), aim[2].whole(), spin[1].whole(), spin[2].whole()},
        firstCue().id, 1);
    return played;
}

} // namespace

// QUORVEL_STAGES=1000 plays as many.
TEST_CASE_FIXTURE(Packaged, "a stage that is played again ends as it did on the phone") {
    const char* wanted = std::getenv("QUORVEL_STAGES");
    // The seed is fixed, so a stage that fails does so again in the next run.
    Random random(7);
    for (int i = 0, all = wanted ? std::atoi(wanted) : 24; i < all; ++i) {
        // Scenes change fastest: i = 9 gives scene 2 and the digit 3, so 10902003. The default 24
        // rounds reach the digits 2, 3 and 5; the digit 6 begins at i = 24, and after 32 rounds
        // the ids repeat.
        const std::string id = "1090" + std::to_string(1 + i % 8) + "00" + "2356"[i / 8 % 4];
        CAPTURE(id);
        const PlayedStage played(id, firstCue(), random.randomf(0, 0.03), random);
        const StageReplay seen = replayStage(id, played.shots, firstCue());
        // The reason is null for an accepted record. As text, it is printed when the check fails.
        REQUIRE(std::string(seen.refused ? seen.refused : "") == "");
        CHECK(seen.score == played.score);
        CHECK(seen.isPassed == (played.score >= record<StageRecord>(id).targets[0]));
    }
}

TEST_CASE_FIXTURE(Packaged, "a puzzle is solved by its balls, and by nothing else") {
    for (int scene = 1; scene <= 8; ++scene)
        for (const char stage : {'1', '4', '7'}) {
            const std::string id = "1090" + std::to_string(scene) + "00" + stage;
            CAPTURE(id);
            PlayedStage played = solution(id);
            CHECK(replayStage(id, played.shots, firstCue()).isPassed);
            // This weakens the same stroke in place. The replay must accept it as playable and
            // still not pass the stage: a miss is no refusal.
            argsOf(played, "hit").set("vigor", 900);
            const StageReplay missed = replayStage(id, played.shots, firstCue());
            CHECK(!missed.refused);
            CHECK(!missed.isPassed);
        }
}

TEST_CASE_FIXTURE(Packaged, "what no phone can have played is refused") {
    struct Lie {
        const char* what;
        std::function<void(PlayedStage&)> tell;
    };
    // The lambda copies its captures, because the parameters are gone by the time a lie is told.
    const auto change = [](const char* type, const char* field, const Value& value) {
        return [=](PlayedStage& played) { argsOf(played, type).set(field, value); };
    };
    const Lie lies[] = {
        {"too hard", change("hit", "vigor", 90000)},
        {"too much spin", change("hit", "tx", 200000)},
        {"no aim",
         [](PlayedStage& played) { argsOf(played, "hit").set("rx", 0), argsOf(played, "hit").set("ry", 0); }},
        {"another cue", change("hit", "cueID", "10401002")},
        {"a shot left out", change("hit", "times", 2)},
        {"the cue ball before the line", change("freeball", "x", 20000)},
        {"the cue ball beyond the table", change("freeball", "y", 900000)},
        {"no end",
         [](PlayedStage& played) {
             // The first shot puts the cue ball down and the second is a stroke, so this record
             // breaks off there.
             played.shots = Value::list({played.shots[1], played.shots[2]});
         }},
        {"more after the end", [](PlayedStage& played) { played.shots.add(played.shots[2]); }},
        {"never put down", [](PlayedStage& played) { played.shots = Value::list({played.shots[2]}); }},
        {"nothing", [](PlayedStage& played) { played.shots = {}; }},
        {"nonsense",
         [](PlayedStage& played) {
             // None of these entries is a table with a type and arguments.
             played.shots = Value::list({1, "x", Value::list()});
         }},
    };
    for (const Lie& lie : lies) {
        CAPTURE(lie.what);
        // The stage is played anew for each lie, from the same seed, so no lie is left over from
        // the one before.
        Random random(3);
        PlayedStage played("10901002", firstCue(), 0.01, random);
        lie.tell(played);
        CHECK(replayStage("10901002", played.shots, firstCue()).refused);
    }
    const PlayedStage solved = solution("10901001");
    // Here the shots are good and the stage is not. 10401001 is the id of the cue above, and two
    // of the others aren't even numbers.
    for (const char* id : {"10901008", "10901009", "../x", "10401001", ""})
        CHECK(replayStage(id, solved.shots, firstCue()).refused);
}

TEST_CASE_FIXTURE(Packaged, "who lets the time run out before the first stroke stays behind the line") {
    Random random(3);
    PlayedStage played("10901002", firstCue(), 0.01, random);
    // A copy is needed, or the first placing, which stays in the record, would move as well.
    const Value there = played.shots[1].clone();
    there["args"].set("x", 20000);
    played.shots = Value::list({played.shots[1]});
    played.add("timeout", {0, 0, 0, 0, 0}, firstCue().id, 1);
    played.shots.add(there);
    // The reason is compared too, so a refusal on other grounds doesn't count.
    CHECK(std::string(replayStage("10901002", played.shots, firstCue()).refused) == "the cue ball can't lie there");
}
