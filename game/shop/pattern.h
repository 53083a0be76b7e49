// A text of a layout that is a pattern, "%d left", to be filled again and again.
#pragma once

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"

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
