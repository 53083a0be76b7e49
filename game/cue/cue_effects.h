// Small helps for the cue screens' effects.
#pragma once

#include "game/frame/action.h"

#include <functional>
#include <memory>
#include <string>

// An effect that goes on in a place of the layout, as long as it is wanted.
class CueHint : public GameObject {
  public:
    // Its clip is called like its layout, if not otherwise.
    CueHint(gameui::UIBase& in, std::string layout, std::string clip = "")
        : GameObject(in.getRtAgent()), in_(in), layout_(std::move(layout)),
          clip_(clip.empty() ? layout_ : std::move(clip)) {}

    void show(bool wanted) {
        if (wanted == (effect_ != nullptr)) return;
        if (!wanted) return std::exchange(effect_, nullptr)->remove();
        effect_ = make<GameAction>(layout_, in_);
        effect_->repeatAction(clip_);
    }

  private:
    gameui::UIBase& in_;
    const std::string layout_, clip_;
    std::shared_ptr<GameAction> effect_;
};

// Calls back when all clips that it was given to have ended, each in its own way:
//     const AllOf all(bound([this] { rest(); }));
//     list_->playAction("cueList_in", all.one());
//     panel_->enter(all.one());
class AllOf {
  public:
    explicit AllOf(std::function<void()> done)
        : last_(nullptr, [done = std::move(done)](void*) {
              if (done) done();
          }) {}

    // For a clip, or for whoever calls back without arguments.
    auto one() const {
        return [last = last_](auto&&...) mutable { last.reset(); };
    }

  private:
    std::shared_ptr<void> last_; // whoever lets go of it last, calls
};
