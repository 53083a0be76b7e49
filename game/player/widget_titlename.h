// A player's title: two words on a ribbon, the third on its plate.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <array>
#include <functional>
#include <memory>
#include <string>

// A title is a list of four ids: the words a, b and c, or a fourth that stands alone. They may come from another
// player's record; what is no id shows nothing.
class Widget_titleName : public GameWidget {
  public:
    Widget_titleName(gameui::UIBase& father, const Value& title);

    // The words that differ give way one after the other. Told once the last one is there; never when none differs.
    void titleNameChange(const Value& title, std::function<void()> over = nullptr);

  private:
    enum Slot { c, b, a, slots };
    using Words = std::array<std::string, slots>; // an empty one isn't there

    static Words wordsOf(const Value& title);
    void draw(const Words& words, const char* layer);
    void play(const std::vector<Slot>& changed, size_t next, const std::function<void()>& over);

    const Words words_;
    std::array<std::shared_ptr<GameAction>, slots> actions_;
    const std::shared_ptr<GameAction> light_;
};
