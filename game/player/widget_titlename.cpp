/*
 * Turns a title into up to three word pictures and plays the change to another title. A title is
 * reduced to strings indexed by Slot, where an empty one means there is nothing to draw. The
 * constructor draws the present words on layer 1; titleNameChange() draws the differing ones on
 * layer 2, then runs their clips in a chain that ends under the light. words_ is set once, so a
 * change is measured against the title given at construction.
 */
#include "game/player/widget_titlename.h"

#include "game/frame/pictures.h"

#include <algorithm>

namespace {
// Lets through exactly eight digits, since the text becomes part of a file name: "19001001" stays,
// "1900100" or "1900100x" becomes empty.
std::string titleWord(const Value& id) {
    const std::string& text = id.text();
    const bool isId = text.size() == 8 && std::all_of(text.begin(), text.end(),
                                                      [](char one) { return one >= '0' && one <= '9'; });
    return isId ? text : "";
}
} // namespace

void showTitlePart(gameui::UIBase& in, const char* part, const std::string& id) {
    // This is also how draw() takes away the c3 stone when the crown stands alone.
    if (id.empty()) return hidePicture(in);
    // Part "a" with id "19001001" gives img_titlename_a_19001001.png. "_" + id is joined first,
    // because part is a bare char pointer and needs a std::string to be added to.
    showPicture(in, Value::of({{"path", "res://ani/asset/dynamic/img/img_titleName/"},
                               {"image", ""},
                               {"sprite", Value::list({"img_titlename_" + (part + ("_" + id)) + ".png"})}}));
}

// Plays clips[next] and calls itself from that clip's end. `clips` must not be empty, as the entry
// is read unchecked. The callback copies the list because the caller's own is gone by then;
// `light` is held by reference and has to outlive the chain.
void playTitleClips(const TitleClips& clips, GameAction& light, const std::function<void()>& over,
                    size_t next) {
    const auto [action, clip] = clips[next];
    if (next + 1 < clips.size())
        return action->playAction(
            clip, [clips, &light, over, next] { playTitleClips(clips, light, over, next + 1); });
    // The last word gets no callback: the light starts together with it, and the light's end is
    // what calls `over`.
    action->playAction(clip);
    // The light lasts longer than any word.
    light.playAction("act_titlename_generalFX", [&light, over] {
        light.hide();
        if (over) over();
    });
}

Widget_titleName::Widget_titleName(gameui::UIBase& father, const Value& title)
    : GameWidget("unit_titlename_c", father),
      words_(wordsOf(title)), actions_{make<GameAction>("unit_titlename_c", symbols()),
                                       make<GameAction>("act_titlename_b", get("cont_titlename_txt_b")),
                                       make<GameAction>("act_titlename_a", get("cont_titlename_txt_a"))},
      light_(make<GameAction>("act_titleName_generalFX", rootNode())) {
    // Held at the first frame, so that layer 1 is what is seen until a clip plays.
    for (const auto& action : actions_) action->setCurrentFrame(0);
    draw(words_, "1");
}

// The list counts from 1 as a, b, c, while Slot counts c, b, a, hence the reversed order. A fourth
// entry other than the crown is ignored.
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
    // Without a word c, the plate and the visibility of a and b stay as they are.
    if (words[c].empty()) return;
    const bool isAlone = words[c] == crown;
    showTitlePart(get(std::string("cont_titlename_txt_c_") + layer), "c", words[c]);
    showTitlePart(get(std::string("cont_titlename_c2_bg_") + layer), "c2", words[c]);
    showTitlePart(get(std::string("cont_titlename_diamond_c3_") + layer), "c3", isAlone ? "" : words[c]);
    for (const char* name : {"cont_titlename_txt_a", "cont_titlename_txt_b", "nod_titlename_diamond_c3_FX"})
        get(name).setVisible(!isAlone);
}

void Widget_titleName::titleNameChange(const Value& title, std::function<void()> over) {
    static constexpr std::array<const char*, slots> clips = {"act_titlename_c", "act_titlename_b",
                                                             "act_titlename_a"};
    Words coming = wordsOf(title);
    TitleClips changed;
    for (const Slot slot : {a, b, c}) {
        // A word that stays is cleared, so draw() skips it and it gets no clip: with only b new,
        // `changed` holds one pair.
        if (coming[slot] == words_[slot]) coming[slot].clear();
        if (!coming[slot].empty()) changed.emplace_back(actions_[slot].get(), clips[slot]);
    }
    draw(coming, "2");
    if (!changed.empty()) playTitleClips(changed, *light_, over);
}
