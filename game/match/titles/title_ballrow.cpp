/*
 * Fills a row of holes with balls or with lives and plays their coming and going. BallRow keeps
 * the state: holeOf_ tells where a ball is, lives_ how many lives there are, and the widgets in
 * holes_ only draw it. Holes must be made before anything is put into them. lives_ changes before
 * the motions begin, and their callbacks lead on to the next step. Filling the row anew cancels
 * both timers first.
 */
#include "game/match/titles/title_ballrow.h"

#include "game/frame/action.h"
#include "game/general/effects.h"

#include <algorithm>
#include <cstdio>

namespace {
constexpr int mostLives = 14;
constexpr double lightTime = 1; // seconds from one hole to the next
constexpr double asyncTime = 1;

// Ball 3 and "wait" give "ball03_wait".
std::string motion(int ball, const char* what) {
    char name[16];
    std::snprintf(name, sizeof name, "ball%02d_%s", ball, what);
    return name;
}
} // namespace

// A hole, with a ball in it or a life; on the last one may stand how many lives there are.
class Widget_titleBall : public GameWidget {
  public:
    explicit Widget_titleBall(gameui::UIBase& father) : GameWidget("slt_titleBall", father) {}

    void showBall(int ball) { show("ani_club_object_ball", motion(ball, "wait")); }
    void loseBall(int ball) {
        sprite_->playAction(motion(ball, "lost"), [this] { clear(); });
    }

    void showLife() { show("ani_famous_life", "wait_all"); }
    void gainLife(std::function<void()> done) {
        show("ani_famous_life", "get_all");
        sprite_->playAction("get_all", [this, done = std::move(done)] {
            sprite_->changeAction("wait_all");
            done();
        });
    }
    // The hole is emptied before done is called, so that done may fill it again.
    void loseLife(std::function<void()> done) {
        sprite_->playAction("loss_all", [this, done = std::move(done)] {
            clear();
            done();
        });
    }

    void showCount(int lives) { countOf(lives).repeatAction("act_famous_addLife_stay"); }
    void changeCount(int lives, std::function<void()> done) {
        countOf(lives).playAction("act_famous_addLife_in", std::move(done));
    }
    // Needs a number that is shown: unlike the two above, it doesn't make one.
    void hideCount(std::function<void()> done) {
        count_->playAction("act_famous_addLife_out", [this, done = std::move(done)] {
            std::exchange(count_, nullptr)->remove();
            done();
        });
    }

    // The light is made once and kept; clear() leaves it alone.
    void shine() {
        if (!light_) light_ = make<GameAction>("act_titleBallFX", get("cont_titleBall_act_titleBallFX"));
        light_->playAction("act_titleBallFX", [this] { light_->hide(); });
    }

    void clear() {
        if (sprite_) std::exchange(sprite_, nullptr)->remove();
        if (count_) std::exchange(count_, nullptr)->remove();
    }

  private:
    void show(const std::string& sheet, const std::string& name) {
        clear();
        sprite_ = make<FrameAction>(get("ani_titleBall"), sheet, name);
    }
    GameAction& countOf(int lives) {
        if (!count_) count_ = make<GameAction>("act_famous_addLife", get("cont_titleBall_act_titleBallFX"));
        count_->symbols().get<gameui::Label>("fnt_famous_addLife").setText(lives);
        return *count_;
    }

    std::shared_ptr<FrameAction> sprite_;
    std::shared_ptr<GameAction> count_, light_;
};

void BallRow::initTargetHoles(int count) {
    clearBalls();
    holes_.clear();
    list_.fill(count, [this](gameui::UIBase& father, int) {
        return holes_.emplace_back(make<Widget_titleBall>(father));
    });
}

// The holes themselves stay. isGroup_ falls back to false, so initTargetBalls() has to set it
// after this call.
void BallRow::clearBalls() {
    light_.cancel();
    later_.cancel();
    holeOf_.clear();
    isGroup_ = false;
    for (const auto& hole : holes_) hole->clear();
}

void BallRow::showBall(int hole, int ball) {
    holes_[hole]->showBall(ball);
    holeOf_[ball] = hole;
}

// Solids stand as 1 to 7, stripes as 15 down to 9.
void BallRow::initTargetBalls(pool::Group group) {
    clearBalls();
    for (int hole = 0; hole < std::ssize(holes_); ++hole)
        showBall(hole, group == pool::Group::solids ? hole + 1 : 15 - hole);
    isGroup_ = true;
}

void BallRow::initRadTBalls(const std::vector<int>& balls) {
    initTargetHoles(static_cast<int>(balls.size()));
    for (int hole = 0; hole < std::ssize(balls); ++hole) showBall(hole, balls[hole]);
}

// A ball that isn't in the row is ignored. The eight goes to hole 3, but to hole 2 if the last
// ball is just leaving hole 3, since the end of that motion clears its hole. It isn't entered in
// holeOf_, so it can't be taken out here.
void BallRow::targetBallsInBagAni(int ball) {
    const auto found = holeOf_.find(ball);
    if (found == holeOf_.end()) return;
    const int hole = found->second, middle = 3;
    holes_[hole]->loseBall(ball);
    holeOf_.erase(found);
    if (isGroup_ && holeOf_.empty()) holes_[hole == middle ? middle - 1 : middle]->showBall(8);
}

// Nine lives in seven holes: all seven are filled and the last one bears a 9.
void BallRow::initLifeBalls(int lives) {
    clearBalls();
    lives_ = std::clamp(lives, 0, mostLives);
    const int holes = static_cast<int>(holes_.size());
    for (int life = 0; life < std::min(lives_, holes); ++life) holes_[life]->showLife();
    if (lives_ > holes) holes_.back()->showCount(lives_);
    shining_ = 0;
    light_ = rtAgent->onTimer(lightTime, [this] { shine(); });
}

void BallRow::asyncLifeBalls(int lives) {
    // Cancelled even if the number is right already, so that an older call can't overwrite it.
    later_.cancel();
    if (lives != lives_) later_ = rtAgent->after(asyncTime, [this, lives] { initLifeBalls(lives); });
}

void BallRow::shine() {
    // Counted anew at each tick, because lives may have come or gone since.
    const size_t balls = std::min<size_t>(lives_, holes_.size());
    if (balls == 0) return;
    if (shining_ >= balls) shining_ = 0;
    holes_[shining_++]->shine();
}

// One more than the row can hold is seen as the last one coming again.
void BallRow::addLifeBalls(int count) {
    if (count <= 0) return;
    // With seven holes, six lives and two more, the first fills the last hole and the second puts
    // an 8 on it. At 14 place stays 13, so the number doesn't grow.
    const int holes = static_cast<int>(holes_.size());
    const int place = std::min(lives_, mostLives - 1);
    lives_ = place + 1;
    const auto next = [this, count] { addLifeBalls(count - 1); };
    place < holes ? holes_[place]->gainLife(next) : holes_.back()->changeCount(lives_, next);
}

// Nine lives less four in seven holes: the number goes, then the balls in holes 5 and 6. Ten less
// two only changes the number to 8; no ball leaves, so done is called without one.
void BallRow::loseAnyLifeBalls(int count, std::function<void()> done) {
    const int holes = static_cast<int>(holes_.size());
    const int from = std::exchange(lives_, std::max(0, lives_ - count));
    if (from == lives_) {
        if (done) done();
        return;
    }
    // They leave together; the last one of them tells.
    const int balls = std::max(0, std::min(from, holes) - lives_);
    const auto loseBalls = [this, balls, done = std::move(done)] {
        if (balls == 0 && done) done();
        for (int i = 0; i < balls; ++i)
            holes_[lives_ + i]->loseLife([last = i == balls - 1, done] {
                if (last && done) done();
            });
    };
    if (from <= holes) return loseBalls();
    lives_ > holes ? holes_.back()->changeCount(lives_, loseBalls) : holes_.back()->hideCount(loseBalls);
}
