/*
 * Shows a changed title in two ways: as one action that swaps words in place, and as a dialog with
 * a still picture of the new words and a burst of light. Both split the title with wordsOf into a,
 * b and c, and both treat a crown in c as a title of a single word. The action remembers its words
 * between changes; the dialog builds its panel once and starts the light when it is shown.
 */
#include "game/player/title_change.h"

#include "framework/gameui/plain_widgets.h"
#include "game/base/cache.h"
#include "game/general/ladder_match_fx.h"

using Title = Widget_titleName;

Action_titleName::Action_titleName(gameui::UIBase& father, const Value& title)
    : GameAction("act_titleName", father), words_(Title::wordsOf(title)),
      light_(make<GameAction>("act_titleName_generalFX", father)) {
    setCurrentFrame(0);
    draw(words_, "1");
}

// `layer` is the ending of the containers' names, "1" for the old words and "2" for the new. The
// light of c3 has no such ending, so the last call decides whether it shows.
void Action_titleName::draw(const Title::Words& words, const char* layer) {
    const auto show = [&](const char* name, const char* part, const std::string& word) {
        showTitlePart(symbols()[name + std::string(layer)], part, word);
    };
    // A crown gets no c3 picture and no light.
    const bool isPlain = !words[Title::c].empty() && words[Title::c] != Title::crown;
    show("cont_titlename_txt_a_", "a", words[Title::a]);
    show("cont_titlename_txt_b_", "b", words[Title::b]);
    show("cont_titlename_txt_c_", "c", words[Title::c]);
    show("cont_titlename_c2_bg_", "c2", words[Title::c]);
    show("cont_titlename_diamond_c3_", "c3", isPlain ? words[Title::c] : "");
    symbols()["nod_titlename_diamond_c3_FX"].setVisible(isPlain);
}

// Each clip shows the second layer of all words that come before its own: those that stay lie on both.
void Action_titleName::titleNameChange(const Value& title, std::function<void()> over) {
    const Title::Words before = std::exchange(words_, Title::wordsOf(title));
    TitleClips changed;
    for (const auto& [slot, clip] : {std::pair{Title::a, "act_titlename_a"},
                                     {Title::b, "act_titlename_b"},
                                     {Title::c, "act_titlename_c"}}) {
        // An empty new word means that the old one stays, except beside a crown, which stands
        // alone. From a1, b1, c1 to an empty a, b2 and c1, a1 is kept and only the clip of b
        // plays.
        if (words_[slot].empty() && words_[Title::c] != Title::crown) words_[slot] = before[slot];
        if (!words_[slot].empty() && words_[slot] != before[slot]) changed.emplace_back(this, clip);
    }
    // With no word changed nothing is drawn or played, and `over` is not called.
    if (changed.empty()) return;
    draw(before, "1");
    draw(words_, "2");
    playTitleClips(changed, *light_, over);
}

Widget_titleNameChange::Widget_titleNameChange(gameui::UIBase& father, const Value& title)
    : GameWidget("unit_titleName", father) {
    const Title::Words words = Title::wordsOf(title);
    gameui::UIBase &first = get("cont_titleNameChange_tltle_1"), &plate = get("cont_titleNameChange_plate");
    showTitlePart(plate, "c2", words[Title::c]);
    // The crown takes the first place, moved with its plate to where the light bursts; the other
    // two places get no word.
    if (words[Title::c] == Title::crown) {
        const double middle = get("cont_titleNameChange_act_FX").getPosition().x;
        for (gameui::UIBase* one : {&first, &plate}) one->setPosition(middle);
        showTitlePart(first, "c", Title::crown);
        return;
    }
    showTitlePart(first, "a", words[Title::a]);
    showTitlePart(get("cont_titleNameChange_tltle_2"), "b", words[Title::b]);
    showTitlePart(get("cont_titleNameChange_tltle_3"), "c", words[Title::c]);
}

void Widget_titleNameChange::fxShow() {
    make<Action_ladderMatchFX>(get("cont_titleNameChange_act_FX"))->fxShow();
}

static Value titleOf(const Args& args) {
    if (args.empty()) return cache::getData("titleName");
    const Value title = Value::of();
    // The title's keys count from 1 and the arguments from 0, so args[0] goes to key 1.
    for (int i = 0; i < 3; ++i) title.set(i + 1, args[static_cast<size_t>(i)]);
    if (args[0].text() == Title::crown) title.set(4, args[0]);
    return title;
}

Dialog_titleNameChange::Dialog_titleNameChange(const Args& args)
    : GameDialog("pop_gameFrame", {"gameFrame_in", "gameFrame_out"}),
      panel_(make<Widget_titleNameChange>(get("cont_gameFrame_unit"), titleOf(args))) {
    get("btn_gameFrame_contiune").hide();
    get<gameui::Label>("txt_gameFrame_title").setText("${TITLE_CHANGED}");
    listen({{"btn_gameFrame_evTapped", [this] { dialogHide(); }}});
}

void Dialog_titleNameChange::onShown() {
    panel_->fxShow();
}
