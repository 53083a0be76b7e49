// Sources of layouts name the parts that they repeat; here these are put in.
#pragma once

#include "engine/core/value.h"

#include <array>
#include <string_view>

// The shapes of screens, by the width of their content: less than 1120, less than 1300, and the rest.
inline constexpr std::array<std::string_view, 3> screens = {"narrow", "middle", "wide"};

// A node is a table: its list begins with its kind, then maybe its main content as a text, then its children;
// its fields say the rest. A part is a table of defaults around one node. In that node these stand for what
// the user of the part gave:
//
//   "$word"                    the value itself: a text, a number, a switch, or a whole node to put in
//   "s9_$(kind)_on"            spelled out within a text; "card$_state" is "card_lit" for "lit", and "card"
//                              for an empty word
//   "$w-5*$value"              a number, computed from left to right; it begins with a word
//   {"children"}               the children that he gave
//   when="$word"               the node is there unless the word is empty or false;
//   when="$size!=132"          so are nodes with "=" and "!=", as they compare
//
// Anywhere, screen="narrow middle" keeps a node to screens of these shapes. Texts and pictures that have
// neither content nor name are left out.
class Parts {
  public:
    // The tables `parts` and `styles` of a file of parts.
    void add(const Value& file);

    // The node with all parts and styles put in, as it is on screens of one shape: only kinds that the
    // compiler itself knows are left.
    Value expand(const Value& node, std::string_view screen) const { return expand(node, screen, 0); }

  private:
    Value use(const Value& part, const Value& node) const;
    Value expand(const Value& node, std::string_view screen, int depth) const;

    Value parts_ = Value::of(), styles_ = Value::of();
};

// Fields that place a node: whoever uses a part gives them to the part's own node.
bool isPlace(std::string_view field);
