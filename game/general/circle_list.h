// A carousel: things in a row without end, the chosen one in the middle.
#pragma once

#include "framework/gameui/widget.h"
#include "game/frame/game_object.h"

#include <functional>
#include <vector>

// They follow the finger, and come to rest with one of them in the middle. They shrink and darken on both
// sides of it, and those that leave at one end come back at the other.
//
//     const auto pack = [this](int place) { return createPack(place); };
//     list_ = make<TestCircleList>(get("cont_packs"), get("slide_packs"), 5, pack,
//                                  TestCircleList::Settings{70, TestCircleList::Axis::x, 0, 0.5});
class TestCircleList : public GameObject {
  public:
    enum class Axis { x, y };
    struct Settings {
        double interval; // design pixels from one to the next
        Axis axis = Axis::x;
        double scale = 0.1, bright = 0.1; // what is lost with each place from the middle
    };

    // `create` makes the one at a place from 1, in the father; `strip` is where fingers move them.
    TestCircleList(gameui::UIBase& father, gameui::UIBase& strip, int amount,
                   const std::function<NodePtr(int place)>& create, const Settings& settings);

    int getSelected() const { return current_; }
    // Goes on from the first one by so many, at once and without the event: 2 brings the third to the middle.
    void setStartPosition(int steps);

    // They have come to rest, with that one in the middle.
    Event<int> evMoveEnd;

  protected:
    virtual void touchDown(const ui::TouchEvent& touch);
    virtual void touching(const ui::TouchEvent& touch);
    virtual void touchUp();

    double middle_ = 0; // how many places the first one has gone, to the right or down
    bool isTouched_ = false;

  private:
    void place(double offset);
    double along(const ui::TouchEvent& touch) const;

    const Settings settings_;
    std::vector<NodePtr> items_;
    std::weak_ptr<ui::Node> strip_;
    int current_ = 1;
    double from_ = 0; // the same when the touch began
    double start_ = 0, last_ = 0, lastTime_ = 0, velocity_ = 0;
    Handle snap_;
};
