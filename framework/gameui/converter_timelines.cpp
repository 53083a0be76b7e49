#include "framework/gameui/converter.h"

#include <algorithm>
#include <array>
#include <numbers>

namespace gameui {
namespace {
constexpr int maxKeyframes = 200000;

constexpr std::array<std::pair<std::string_view, Property>, 7> properties{{
    {"Position", Property::position},
    {"Scale", Property::scale},
    {"RotationSkew", Property::rotation},
    {"AnchorPoint", Property::anchor},
    {"Alpha", Property::alpha},
    {"VisibleForFrame", Property::visible},
    {"FileData", Property::texture},
}};
} // namespace

void Converter::actions(const Value& content, ActionData& data) {
    const Value& animation = need(content, "Animation");
    data.fps = number(need(animation, "Speed")) * 60;
    if (const Table* timelines = need(animation, "Timelines").table())
        for (const Value& record : timelines->list()) timeline(record, data);
    if (const Table* clips = need(content, "AnimationList").table())
        for (const Value& clip : clips->list())
            data.trailers[clip["Name"].text()] = {clip["StartIndex"].whole(), clip["EndIndex"].whole()};
}

void Converter::timeline(const Value& record, ActionData& data) {
    const std::string& name = record["Property"].text();
    const auto target = tagged_.find(number(record["ActionTag"], -1));
    const Table* frames = record["Frames"].table();
    if (target == tagged_.end() || !frames || frames->list().empty()) return;
    const auto property = std::find_if(properties.begin(), properties.end(),
                                       [&](const auto& one) { return one.first == name; });
    path_ = {target->second.name};
    if (property == properties.end())
        return warnings_.push_back("Action Property:" + name + " not supported yet.");
    if (property->second == Property::position && !target->second.placed)
        return fail("a timeline of its Position, and it has none");
    if ((keyframes_ += static_cast<int>(frames->list().size())) > maxKeyframes)
        return fail("too many keyframes");

    Timeline line{target->second.name, property->second, {}};
    for (const Value& frame : frames->list())
        line.frames.push_back(keyframe(frame, line.property, target->second));
    std::stable_sort(line.frames.begin(), line.frames.end(),
                     [](const Keyframe& a, const Keyframe& b) { return a.frame < b.frame; });
    data.timelines.push_back(std::move(line));
}

Keyframe Converter::keyframe(const Value& record, Property property, const Tagged& target) {
    Keyframe key;
    key.frame = number(record["FrameIndex"]);
    key.tween = record["Tween"].isNothing() || record["Tween"].truth();
    key.easing = record["EasingData"]["Type"].whole();
    const double missing = property == Property::scale ? 1 : 0;
    const double x = number(record["X"], missing), y = number(record["Y"], missing);
    switch (property) {
    case Property::position:
        key.x = target.x + (x - target.editorX), key.y = target.y - (y - target.editorY);
        break;
    case Property::scale:
        key.x = x, key.y = y;
        break;
    case Property::rotation:
        key.x = x * std::numbers::pi / 180;
        break;
    case Property::anchor:
        key.x = x - 0.5, key.y = 0.5 - y;
        break;
    case Property::alpha:
        key.x = number(record["Value"], 255) / 255;
        break;
    case Property::visible:
        key.x = record["Value"].truth();
        break;
    case Property::texture:
        if (auto found = file(record["TextureFile"]))
            std::visit([&](auto& what) { key.texture = {"default", std::move(what), 10, 1}; }, *found);
        break;
    }
    return key;
}
} // namespace gameui
