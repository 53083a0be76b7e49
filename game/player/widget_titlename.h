// A player's title: two words on a ribbon, the third on its plate.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// A title is a list of four ids: the words a, b and c, or a fourth that stands alone. They may come from another
// player's record; what is no id shows nothing.
class Widget_titleName : public GameWidget {
  public:
    enum Slot { c, b, a, slots };
    using Words = std::array<std::string, slots>;    // an empty one isn't there
    static constexpr const char* crown = "19001001"; // the word c that stands alone
    static Words wordsOf(const Value& title);

    Widget_titleName(gameui::UIBase& father, const Value& title);

    // The words that differ give way one after the other. Told once the last one is there; never when none differs.
    void titleNameChange(const Value& title, std::function<void()> over = nullptr);

  private:
    void draw(const Words& words, const char* layer);

    const Words words_;
    std::array<std::shared_ptr<GameAction>, slots> actions_;
    const std::shared_ptr<GameAction> light_;
};

// The picture of one word, by the letters of its part: "a", "b", "c"; the plate is "c2", its stone "c3".
void showTitlePart(gameui::UIBase& in, const char* part, const std::string& id);

// Clips of words that change, one after the other; the last of them under the light.
using TitleClips = std::vector<std::pair<GameAction*, const char*>>;
void playTitleClips(const TitleClips& clips, GameAction& light, const std::function<void()>& over,
                    size_t next = 0);
