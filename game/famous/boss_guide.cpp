/*
 * Decides whether the boss has something to say, and plays it. setType makes words ready; isCanUp
 * collects those that are due, draws a line by chance and has a widget roll in, talk and roll out.
 * When it is gone, over() drops the widget, runs the callbacks that waited and goes on with the
 * rehearsal, if there is one. A set boss_ is also the sign that somebody is speaking.
 */
#include "game/famous/boss_guide.h"

#include "engine/core/app.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/general/config_talk.h"
#include "game/general/talk_bubble.h"
#include "game/match/scene_game.h"
#include "game/session/net_famousnewzel.h"

Widget_famousBossGuide::Widget_famousBossGuide(gameui::UIBase& father, const Value& boss)
    : GameWidget("act_famousNpcGuide", father), action_(make<GameAction>("act_famousNpcGuide", symbols())),
      bubble_(make<Widget_talkEnemy>(get("cont_famousNpcGuide_unit_talkEnemy"))) {
    showPicture(get("cont_famousNpcGuide_boss_img"), boss["textureData"]["icon"]);
}

void Widget_famousBossGuide::talk(const Value& phrase, std::function<void()> gone) {
    gone_ = std::move(gone);
    action_->playAction("act_boss_in", [this, phrase] {
        bubble_->showTips(phrase["tips"], phrase["time"].number(4), [this] { leave(); });
    });
}

// Reached from the bubble's own end and from makeWay. Taking gone_ out turns a second call into
// nothing, so the boss rolls off once and over() runs once.
void Widget_famousBossGuide::leave() {
    if (!gone_) return;
    bubble_->hide();
    action_->playAction("act_boss_out", std::exchange(gone_, nullptr));
}

BossWords::BossWords(const Groups& groups) {
    for (const auto& names : groups) {
        groups_.emplace_back();
        for (const std::string& name : names) groups_.back().push_back({name});
    }
}

void BossWords::setType(const std::string& name) {
    for (auto& group : groups_)
        for (Word& word : group)
            if (word.name == name && word.state == Word::State::armed) word.state = Word::State::ready;
}

std::vector<std::string> BossWords::due() {
    std::vector<std::string> names;
    for (auto& group : groups_) {
        const auto first = std::find_if(group.begin(), group.end(),
                                        [](const Word& word) { return word.state == Word::State::ready; });
        if (first == group.end()) continue;
        // This runs over the second places of all groups, and before the word found is marked as
        // said, or a second word that is itself due would end up armed. With {A, B} and {C, D} all
        // ready, A and C are due, B and D armed again. With only A and D ready, A alone is due.
        for (auto& other : groups_)
            if (other.size() > 1 && other[1].state == Word::State::ready) other[1].state = Word::State::armed;
        first->state = Word::State::said;
        names.push_back(first->name);
    }
    return names;
}

Logic_famousBossGuide::Logic_famousBossGuide(Scene_game& scene, const std::string& stageId,
                                             const BossWords::Groups& groups)
    : GameObject(scene.rtAgent), scene_(scene), stageId_(stageId), words_(groups) {}

// A line by its chance; none, when chance falls beyond them.
std::string Logic_famousBossGuide::lineOf(const std::string& name) const {
    const Value& lines = Config_famousZel::getStageData(stageId_)["per"][name];
    // Each row holds a line and its chance, which is taken off the draw until it falls below zero.
    // With chances 0.3 and 0.5, a draw of 0.6 gives the second line, and one of 0.9 gives none.
    double chance = app().random.unit();
    for (int i = 1; i <= lines.size(); ++i)
        if ((chance -= lines[i][2].number()) < 0) return lines[i][1].text("");
    return "";
}

// The words count as said even while the boss is speaking or when chance gives them no line.
// `done` runs at once if nobody speaks and no line was drawn; otherwise it waits for over().
void Logic_famousBossGuide::isCanUp(std::function<void()> done) {
    std::string line;
    // Who is speaking isn't interrupted, nor by themselves.
    for (const std::string& name : words_.due())
        if (line.empty() && !boss_) line = lineOf(name);
    if (!boss_ && line.empty()) {
        if (done) done();
        return;
    }
    if (done) waiting_.push_back(std::move(done));
    if (!boss_) speak(line);
}

void Logic_famousBossGuide::makeWay() {
    if (boss_) boss_->leave();
}

// Characters 3 and 4 of the stage id complete the boss's id: "07" there asks for "12301107".
void Logic_famousBossGuide::speak(const std::string& line) {
    boss_ = make<Widget_famousBossGuide>(scene_.symbols()["cont_tableGame_famousTips"],
                                         Config_famousZel::getBossData("123011" + stageId_.substr(3, 2)));
    boss_->talk(Config_talk::getSoundData(line)["basicData"], [this] { over(); });
}

void Logic_famousBossGuide::over() {
    // boss_ is emptied first, so that a callback may call isCanUp and have the next line spoken.
    // What that adds to waiting_ stays for the end of that line, since the loop runs over the list
    // taken out.
    std::exchange(boss_, nullptr)->remove();
    for (const auto& done : std::exchange(waiting_, {})) done();
    rehearse();
}

void Logic_famousBossGuide::playAll() {
    const Value& words = Config_famousZel::getStageData(stageId_)["per"];
    for (const Value::Field& word : words.table()->fields())
        for (int i = 1; i <= word.value.size(); ++i) rehearsed_.push_back(word.value[i][1].text(""));
    rehearse();
}

// over() comes back here after each line, which keeps the chain going until the list is empty.
// Lines are taken from the end, so the last one collected is heard first.
void Logic_famousBossGuide::rehearse() {
    if (boss_ || rehearsed_.empty()) return;
    const std::string line = rehearsed_.back();
    rehearsed_.pop_back();
    speak(line);
}
