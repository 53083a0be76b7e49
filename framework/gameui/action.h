// Plays the clips of a layout file.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/removable.h"
#include "framework/gameui/built.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace gameui {
// Who waits for a clip. A function without arguments is called only when the clip was played to its end; one
// that takes a bool is always called, once: with true then, and with false when the clip was cut short,
// replaced or is missing.
class ClipEnd {
  public:
    ClipEnd() = default;
    template <class F, std::enable_if_t<std::is_invocable_v<F&, bool>, int> = 0> ClipEnd(F f)
        : f_(std::move(f)) {}
    template <class F, std::enable_if_t<std::is_invocable_v<F&> && !std::is_invocable_v<F&, bool>, char> = 0>
    ClipEnd(F f)
        : f_([f = std::move(f)](bool played) mutable {
              if (played) f();
          }) {}
    // An empty one waits for nothing.
    ClipEnd(std::function<void()> f) {
        if (f) *this = ClipEnd([f = std::move(f)] { f(); });
    }

    void operator()(bool played) {
        if (const auto f = std::exchange(f_, nullptr)) f(played);
    }

  private:
    std::function<void(bool)> f_;
};

// One player plays one clip at a time: the next replaces it. Its end comes with its agent, or earlier by
// `remove`.
class Action : public Removable {
  public:
    // Moves the widgets that the clips name; those that the symbols lack are left out.
    Action(const Agent& agent, std::shared_ptr<const ActionData> data, const Symbols& symbols);
    static std::unique_ptr<Action> newWithCCSJson(const Agent& agent, const std::string& uri,
                                                  const Symbols& symbols);
    ~Action() override;

    // Shows the clip's first frame at once. A clip that the file lacks is reported, and its waiter told on
    // the next frame. A clip that moves nothing ends at once.
    void playAction(std::string_view name, ClipEnd ended = {});
    // So many times, or without end. `onOncePlayOver` is told 1 before the first run and one more after each.
    // The waiter is told after the last run, or when the repeat is cut.
    void repeatAction(std::string_view name, std::optional<int> times = {}, ClipEnd ended = {},
                      std::function<void(int)> onOncePlayOver = {});

    // Both cut the clip: the widgets jump to its last frame, or stay where they are. Its frames are still
    // told in their time.
    void finish();
    void cancel();
    // Cuts the clip and shows any frame of the file.
    void setCurrentFrame(double frame);

    // Calls back once the clip, or the run of a repeat, has reached its last frame; on the next frame when
    // none runs. Of one that is removed nobody hears more than that: it tells false.
    void waitFinish(ClipEnd ended);
    // The rest of the clip, or of a repeat's run, goes so many times faster.
    void hurry(double times);

    // Every frame from the clip's first to its last, once each, as its time comes.
    Event<int> evFrame;

    void pause() { agent_->pause(); }
    void resume() { agent_->resume(); }
    // For the clips that start from now on; the file's own speed at first.
    void setFps(double fps) { fps_ = fps; }

  protected:
    void onRemove() override;

  private:
    struct Track {
        const Timeline* line;
        UIPtr widget;
        const Keyframe* texture = nullptr; // the one that shows
    };
    struct Repeat;

    bool start(std::string_view name, ClipEnd ended, double origin);
    void repeat(const std::shared_ptr<Repeat>& repeat, double origin);
    void cut();
    void wake();
    void step(double time);
    void tellFrames(double frame);
    void show(double frame);
    static void show(Track& track, double frame);

    const std::shared_ptr<const ActionData> data_;
    const Agent agent_;
    double fps_;
    std::vector<Track> tracks_;
    Handle frames_;

    Clip clip_;
    double origin_ = 0;    // when the clip's first frame was
    double haste_ = 1;     // of the clip that runs
    int told_ = 0;         // the last frame told by evFrame
    bool running_ = false; // the widgets move
    int clips_ = 0;        // started so far
    ClipEnd ended_;
    std::vector<ClipEnd> waiting_;
};
} // namespace gameui
