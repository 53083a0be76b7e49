// The older workbench for a cue.
#pragma once

#include "game/cue/layer_newcuesystem.h"
#include "game/cueshow/widget_cuepropertyrow.h"

namespace older {
// A row of the column. Places are those of getCuePropertyIndex, from 1.
class CuePropertySlt : public Widget_cuePropertyRow {
  public:
    CuePropertySlt(gameui::UIBase& father, int place);

  private:
    void fill(double) override {} // it has no bar
};

// All nine properties of a cue, one below the other.
class Widget_cueColumn : public GameWidget {
  public:
    explicit Widget_cueColumn(gameui::UIBase& father);

    void setCue(const CuePtr& cue);
    // What has changed counts to its new value, one after the other.
    void changeNumeric(const CuePtr& cue, std::function<void()> counted) {
        countFrom(0, cue, std::move(counted));
    }

  private:
    void countFrom(size_t row, const CuePtr& cue, std::function<void()> counted);

    std::vector<std::shared_ptr<CuePropertySlt>> rows_;
};

// The whole cue is shown with that column, and a part with what it adds. A part that arrives meanwhile is pointed out
// at once.
class Layer_cueSystem : public Layer_newCueSystem {
  public:
    Layer_cueSystem(const gameui::Symbols& symbols, const CuePtr& cue);

    void updateCueData() { column_->setCue(cue_); }
    // The cue has risen to the next quality.
    void enterCombine(std::function<void()> shown);

  private:
    void release() override;
    void showPart() override;
    void showStars() override;

    const gameui::Symbols& symbols_; // its scene's
    const CuePtr cue_;
    const std::shared_ptr<Widget_cueColumn> column_;
};
} // namespace older
