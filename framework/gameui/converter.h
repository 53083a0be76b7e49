// Inside the conversion of layout documents.
#pragma once

#include "engine/core/value.h"
#include "framework/gameui/layout.h"

#include <map>
#include <string>
#include <vector>

namespace gameui {
// The first error ends the conversion: every step after it does nothing of use and its result is dropped.
class Converter {
  public:
    explicit Converter(std::string_view extension) : extension_(extension) {}

    Conversion convert(const Value& document);

  private:
    // What timelines need of the node that they move.
    struct Tagged {
        std::string name;
        bool placed = false;             // has a Position
        double editorX = 0, editorY = 0; // that Position
        double x = 0, y = 0;             // what became of it
    };

    void fail(const std::string& what);
    const Value& need(const Value& record, const char* key);

    Description node(const Value& record);
    void place(const Value& record, Description& d);
    void dock(const Value& record, Description& d);
    void stretch(const Value& record, Description& d);
    void look(const Value& record, Description& d);
    void extra(const Value& record, Description& d);
    void picture(const Value& record, const char* key, const char* role, double z, Description& d,
                 bool nineSlice = true);
    void text(const Value& record, const char* key, double z, Description& d);

    void actions(const Value& content, ActionData& data);
    void timeline(const Value& record, ActionData& data);
    Keyframe keyframe(const Value& record, Property property, const Tagged& target);

    const std::string_view extension_;
    std::string error_;
    std::vector<std::string> warnings_;
    std::vector<std::string> path_; // names of the nodes down to the one being read
    int nodes_ = 0, keyframes_ = 0;
    std::map<double, Tagged> tagged_;
};

// Finite numbers only: what isn't one counts as `otherwise`.
double number(const Value& value, double otherwise = 0);
// Parts of 0..255; a missing one is full.
Color rgb(const Value& value);
// Parts of 0..1 in a list, with or without an alpha; nothing when it is no list.
std::optional<Color> colorOf(const Value& list);
// Left, top, right and bottom in a list; nothing when it is no list.
std::optional<Box> boxOf(const Value& list);
// Nothing when the file reference is of no known type.
std::optional<std::variant<ImageRecord, SpriteRecord>> file(const Value& reference);
} // namespace gameui
