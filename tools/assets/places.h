// Where nodes lie: in the sources by edges and distances, in the documents by docking, margins and anchors.
#pragma once

#include "engine/core/value.h"

#include <optional>
#include <utility>

// Where a node lies along one axis of its father.
struct Span {
    enum class Way { start, centre, end, fill } way = Way::start;
    double from = 0, to = 0; // distances from the father's edges; of a centred one `from` is its shift
    double part = 0.5;       // of the father's length, where a centred one stands
};

// A father whose length changes with the screen's can't be computed with.
struct Room {
    double width = 0, height = 0;
    bool wide = false, high = false; // it stretches
};

struct Extent {
    double width = 0, height = 0;
};

// How far a picture reaches beyond the box that a node is placed by.
struct Bleed {
    double left = 0, top = 0, right = 0, bottom = 0;
};

// The point of a node, as a part of its box from the left and the top, by which it is placed, turns and grows.
// By itself that is the middle; of what stretches it may be any that keeps the margins.
struct Anchor {
    std::optional<double> x, y;
};

// The two axes of a source's place: `at`, and the distances x, y, l, t, r, b, px, py.
std::pair<Span, Span> spansOf(const Value& source);

// The place of a child within a father whose picture reaches beyond its box.
Span within(Span span, double before, double after);

// Puts a record of the given size into its father. Returns the room that it offers to its children.
Room place(const Value& node, Span across, Span down, Extent size, const Room& room, const Value& father,
           Bleed bleed = {}, Anchor anchor = {});

// {x = first, y = second}, as the documents write points.
Value point(const char* x, double first, const char* y, double second);
