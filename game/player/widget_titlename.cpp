#include "game/player/widget_titlename.h"

#include "game/frame/pictures.h"

#include <algorithm>

namespace {
constexpr const char* crown = "19001001"; // the title that stands alone

std::string titleWord(const Value& id) {
    const std::string& text = id.text();
    const bool isId = text.size() == 8 && std::all_of(text.begin(), text.end(),
                                                      [](char one) { return one >= '0' && one <= '9'; });
    return isId ? text : "";
}

void showTitlePart(gameui::UIBase& in, const char* part, const std::string& id) {
    if (id.empty()) return hidePicture(in);
    showPicture(in, Value::of({{"path", "res://ani/asset/dynamic/img/img_titleName/"},
                               {"image", ""},
                               {"sprite", Value::list({"img_titlename_" + (part + ("_" + id)) + ".png"})}}));
}
} // namespace

Widget_titleName::Widget_titleName(gameui::UIBase& father, const Value& title)
    : GameWidget("unit_titlename_c", father),
      words_(wordsOf(title)), actions_{make<GameAction>("unit_titlename_c", symbols()),
                                       make<GameAction>("act_titlename_b", get("cont_titlename_txt_b")),
                                       make<GameAction>("act_titlename_a", get("cont_titlename_txt_a"))},
      light_(make<GameAction>("act_titleName_generalFX", rootNode())) {
    for (const auto& action : actions_) action->setCurrentFrame(0);
    draw(words_, "1");
}

Widget_titleName::Words Widget_titleName::wordsOf(const Value& title) {
    if (title[4].text() == crown) return {crown, "", ""};
    return {titleWord(title[3]), titleWord(title[2]), titleWord(title[1])};
}

// Layer 1 is what was, layer 2 what comes.
void Widget_titleName::draw(const Words& words, const char* layer) {
    const auto place = [&](Slot slot, const std::string& name) -> gameui::UIBase& {
        return actions_[slot]->symbols()[name + layer];
    };
    if (!words[a].empty()) showTitlePart(place(a, "cont_titlename_txt_a_"), "a", words[a]);
    if (!words[b].empty()) showTitlePart(place(b, "cont_titlename_txt_b_"), "b", words[b]);
    if (words[c].empty()) return;
    const bool isAlone = words[c] == crown;
    showTitlePart(get(std::string("cont_titlename_txt_c_") + layer), "c", words[c]);
    showTitlePart(get(std::string("cont_titlename_c2_bg_") + layer), "c2", words[c]);
    showTitlePart(get(std::string("cont_titlename_diamond_c3_") + layer), "c3", isAlone ? "" : words[c]);
    for (const char* name : {"cont_titlename_txt_a", "cont_titlename_txt_b", "nod_titlename_diamond_c3_FX"})
        get(name).setVisible(!isAlone);
}

void Widget_titleName::titleNameChange(const Value& title, std::function<void()> over) {
    Words coming = wordsOf(title);
    std::vector<Slot> changed;
    for (const Slot slot : {a, b, c}) {
        if (coming[slot] == words_[slot]) coming[slot].clear();
        if (!coming[slot].empty()) changed.push_back(slot);
    }
    draw(coming, "2");
    if (!changed.empty()) play(changed, 0, over);
}

void Widget_titleName::play(const std::vector<Slot>& changed, size_t next,
                            const std::function<void()>& over) {
    static constexpr std::array<const char*, slots> clips = {"act_titlename_c", "act_titlename_b",
                                                             "act_titlename_a"};
    const Slot slot = changed[next];
    if (next + 1 < changed.size())
        return actions_[slot]->playAction(clips[slot],
                                          [this, changed, next, over] { play(changed, next + 1, over); });
    actions_[slot]->playAction(clips[slot]);
    // The light lasts longer than any word.
    light_->playAction("act_titlename_generalFX", [this, over] {
        light_->hide();
        if (over) over();
    });
}
