// Sources of layouts name the parts that they repeat; here these are put in.
#pragma once

#include "engine/core/value.h"

#include <string_view>
#include <vector>

// A node is a table: its list begins with its kind, then maybe its main content as a text, then its children;
// its fields say the rest. A part is a table of defaults around one node. In that node "$word" stands for
// what the user of the part gave under that name, and {"children"} for the children that he gave.
class Parts {
  public:
    // The tables `parts` and `styles` of a file of parts.
    void add(const Value& file);

    // The node with all parts and styles put in: only kinds that the compiler itself knows are left.
    Value expand(const Value& node) const;

  private:
    Value use(const Value& part, const Value& node) const;
    Value expand(const Value& node, int depth) const;

    Value parts_ = Value::of(), styles_ = Value::of();
};

// Fields that place a node: whoever uses a part gives them to the part's own node.
bool isPlace(std::string_view field);
