// A text of a layout that is a pattern, "%d left", to be filled again and again.
#pragma once

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"

#include <algorithm>
#include <string>
#include <vector>

class Pattern {
  public:
    explicit Pattern(gameui::Label& label) : label_(label), text_(label.getText()) {}

    void fill(const std::vector<FormatArg>& values) {
        label_.setText(format(text_, values));
        label_.show();
    }

  private:
    gameui::Label& label_;
    const std::string text_;
};

// Whole days, or the hours of the last one; the last hour is one, too.
inline std::string timeLeft(double hours) {
    return hours >= 24 ? format("${CARD_DAYS}", {static_cast<int>(hours / 24)})
                       : format("${CARD_HOURS}", {std::max(1, static_cast<int>(hours))});
}
