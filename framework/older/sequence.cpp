/*
 * Turns a hand-written frame table into timelines for the gameui player and plays them as a single
 * clip. Each entry names a node; `framesOf` makes a sorted list of keyframes for each kind of
 * value the entry has, and `sequence` gathers these lists and measures the clip. `Action` keeps
 * that data, hands it to its player and starts it looped or once.
 */
#include "framework/older/sequence.h"

#include <algorithm>
#include <limits>
#include <numbers>

namespace older {
namespace {
using gameui::Keyframe;
using gameui::Property;

constexpr const char* clip = "sequence";

// Percentages become shares and angles become radians: scale 50 gives 0.5, and rotation {1, 90}
// gives 450 degrees, about 7.85. Whole turns are kept, so a tween can spin more than once.
Keyframe frameOf(Property property, const Value& value) {
    Keyframe frame;
    const double x = value[1].number(), y = value[2].number();
    if (property == Property::position)
        frame.x = x, frame.y = y;
    else if (property == Property::scale)
        frame.x = x / 100, frame.y = y / 100;
    else if (property == Property::rotation)
        frame.x = (x * 360 + y) * std::numbers::pi / 180;
    else if (property == Property::alpha)
        frame.x = value.number() / 100;
    else
        frame.x = value.truth();
    return frame;
}

std::vector<Keyframe> framesOf(Property property, const Value& table) {
    std::vector<Keyframe> frames;
    const bool isFilled = !table[0].isNothing() && property != Property::visible;
    const auto enter = [&](double number, const Value& value) {
        // Negative keys and empty values make no keyframe.
        if (number < 0 || value.isNothing()) return;
        frames.push_back(frameOf(property, value));
        frames.back().frame = number;
        frames.back().tween = isFilled;
    };
    if (!table.table()) return frames;
    for (int i = 1; i <= table.size(); ++i) enter(i, table[i]);
    for (const Value::Field& field : table.table()->fields())
        if (field.key.isNumber()) enter(field.key.number(), field.value);
    // `frames[0]` below and `frames.back()` in `sequence` count on this order.
    std::sort(frames.begin(), frames.end(),
              [](const Keyframe& a, const Keyframe& b) { return a.frame < b.frame; });
    // Until the first value the widget keeps what it has.
    if (!frames.empty() && frames[0].frame > 0) {
        frames.insert(frames.begin(), Keyframe());
        // Nothing may blend out of the NaN, which stands for no value. A table that starts at
        // frame 10 gets this keyframe at 0 and jumps at 10.
        frames[0].tween = false;
        frames[0].x = std::numeric_limits<double>::quiet_NaN();
    }
    return frames;
}
} // namespace

std::shared_ptr<const gameui::ActionData> sequence(const Value& description) {
    static constexpr std::pair<const char*, Property> kinds[] = {{"position", Property::position},
                                                                 {"scale", Property::scale},
                                                                 {"rotation", Property::rotation},
                                                                 {"setAlpha", Property::alpha},
                                                                 {"show", Property::visible}};
    auto data = std::make_shared<gameui::ActionData>();
    data->fps = description["fps"].number(60);
    double end = 0;
    for (int i = 1; i <= description.size(); ++i)
        for (const auto& [name, property] : kinds) {
            std::vector<Keyframe> frames = framesOf(property, description[i][name]);
            if (frames.empty()) continue;
            // Has to be read before the list is moved into its timeline.
            end = std::max(end, frames.back().frame);
            data->timelines.push_back({description[i]["nodename"].text(), property, std::move(frames)});
        }
    // With last keys at 30 and 20 the clip runs from 0 to 31; with no keyframes at all, from 0 to
    // 1.
    data->trailers[clip] = {0, static_cast<int>(end) + 1}; // the last frame is seen as long as the others
    return data;
}

// `player_` and `last_` are made from `data_`, so it must stay declared before them.
Action::Action(const Agent& agent, const gameui::Symbols& symbols, const Value& description)
    : data_(sequence(description)), player_(agent, data_, symbols), isLoop_(description["loop"].truth()),
      last_(data_->trailers.at(clip).end) {}

void Action::play(std::function<void()> callback) {
    // The callback is dropped here, as a loop has no end to report.
    if (isLoop_)
        player_.repeatAction(clip);
    else
        player_.playAction(clip, std::move(callback));
}
} // namespace older
