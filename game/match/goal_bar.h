// A score on its way to three goals, in the title bar: a star lights up at each, and goes out when points are taken off.
#pragma once

#include "game/frame/game_view.h"
#include "game/match/score_flight.h"

#include <array>
#include <functional>
#include <memory>
#include <string>

class FrameAction;

// Parts of the whole are from 0 to 1, the last goal's.
class GoalBar : public GameWidget, public ScoreBar {
  public:
    // What differs between the bars.
    struct Look {
        const char *key, *of;             // of the layout, and in the names of its widgets
        double lightLength;               // of the strip of light at the last goal
        const char* signs;                // sheet of the stars
        std::array<const char*, 3> kinds; // how their motions begin
    };
    GoalBar(gameui::UIBase& father, const Look& look);

    Point getScreenPos() const override;
    void update(double part, std::function<void()> done) override;
    void initScoreBar(double part); // at once
    // Shows what was taken off. Waits until the bar has grown, as the next growth waits for this.
    void updateAfterDeduct(double part, int points, std::function<void()> done);

  protected:
    // The token at the bar's start, as a score reaches it.
    virtual void playToken();

    const std::shared_ptr<FrameAction> token_;

  private:
    struct Star {
        std::shared_ptr<FrameAction> sign;
        bool isLit = false;
    };
    gameui::UIBase& widget(const char* before, const char* after = "") const;
    std::string motion(size_t star, const char* what) const;
    void fill(double part, bool isPlayed);
    void light(size_t star, bool isLit, bool isPlayed);
    void move(double part, double way, std::function<void()> done);
    void ended();

    const Look look_;
    const std::shared_ptr<Action_scoreFX> flash_;
    std::shared_ptr<Action_deductScore> deduction_; // once some were taken off
    std::array<Star, 3> stars_;
    const Point glowRest_;
    double glowWay_ = 0; // where the last sweep has left it
    double part_ = 0;    // as it is seen
    enum class Runs { nothing, growth, deduction } runs_ = Runs::nothing;
    std::function<void()> waiting_;
    Handle growth_, sweep_;
};
