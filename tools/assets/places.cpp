/*
 * Translates places from edges and shifts into docking, margins and anchors. A source becomes one
 * span for each axis, which within can move for a father whose picture is larger than its box, and
 * place writes the record and hangs it into the father. The room that place returns is what
 * placing the children takes, so a father comes before them. A stretching room has no fixed length
 * to compute with, so a centred node there hangs on a helper node, while elsewhere its start is
 * simply worked out.
 */
#include "tools/assets/places.h"

#include "tools/assets/fault.h"

#include <sstream>
#include <string>

Value point(const char* x, double first, const char* y, double second) {
    return Value::of({{x, first}, {y, second}});
}

namespace {
// A room of 1000, a part of 0.5, a size of 200 and a shift of 10 give a start of 500 - 100 + 10 =
// 410. In a room that stretches this would hold for one length only, so the span is left centred.
void settle(Span& span, double size, double room, bool stretches) {
    if (stretches) return;
    if (span.way == Span::Way::centre)
        span = {Span::Way::start, room * span.part - size / 2 + span.from, 0, 0.5};
}

void append(const Value& father, const Value& child) {
    // Made with the first child, so a node without children has no such field.
    if (!father["Children"].isTable()) father.set("Children", Value::list());
    father["Children"].add(child);
}

// Writes one axis of a place. Anchors and parts count from the left and the bottom there.
void edge(const Value& node, bool across, const Span& span, std::optional<double> wanted, double room,
          const Value& part, const Value& anchors) {
    const char* const name = across ? "HorizontalEdge" : "VerticalEdge";
    const char* const first = across ? "LeftMargin" : "TopMargin";
    const char* const last = across ? "RightMargin" : "BottomMargin";
    double at = span.part, anchor = wanted.value_or(0.5);
    switch (span.way) {
    case Span::Way::start:
        node.set(name, across ? "LeftEdge" : "TopEdge");
        node.set(first, span.from);
        break;
    case Span::Way::end:
        node.set(name, across ? "RightEdge" : "BottomEdge");
        node.set(last, span.to);
        break;
    case Span::Way::centre:
        node.set(name, "BothEdge");
        break;
    case Span::Way::fill:
        node.set(name, "BothEdge");
        node.set(across ? "StretchWidthEnable" : "StretchHeightEnable", true);
        node.set(first, span.from);
        node.set(last, span.to);
        // Margins of 30 and 10 give 30 / 40 = 0.75: the point at three quarters of the node then
        // lies at three quarters of the father, whatever its length. Margins that sum to zero
        // can't be divided by and take the middle. A wanted anchor is turned into a part of the
        // present room instead: 0 with a margin of 20 in a room of 200 is 0.1.
        if (!wanted)
            // It stands on its anchor, which divides it as the margins divide what is left.
            at = anchor = span.from + span.to == 0 ? 0.5 : span.from / (span.from + span.to);
        else
            at = room > 0 ? (span.from + anchor * (room - span.from - span.to)) / room : anchor;
    }
    part.set(across ? "X" : "Y", across ? at : 1 - at);
    anchors.set(across ? "ScaleX" : "ScaleY", across ? anchor : 1 - anchor);
}
} // namespace

std::pair<Span, Span> spansOf(const Value& source) {
    Span across, down;
    bool left = false, right = false, top = false, bottom = false, middle = false;
    std::istringstream words(source["at"].text());
    for (std::string word; words >> word;) {
        if (word == "left")
            left = true;
        else if (word == "right")
            right = true;
        else if (word == "top")
            top = true;
        else if (word == "bottom")
            bottom = true;
        else if (word == "center")
            middle = true;
        else if (word == "fill")
            left = right = top = bottom = true;
        else
            throw Fault("at takes left, right, top, bottom, center and fill", word);
    }
    // With both edges named, the shift is the margin on either side unless that side has its own;
    // with the far edge alone, it counts inwards from there. An axis that the words leave out is
    // centred, so "top" means the middle of the top edge. Without words and without px or py, x
    // and y count from the left and the top.
    const auto span = [&](bool start, bool end, const char* shift, const char* first, const char* last,
                          const char* part) {
        Span one;
        const double by = source[shift].number();
        if (start && end)
            one = {Span::Way::fill, source[first].number(by), source[last].number(by), 0.5};
        else if (end)
            one = {Span::Way::end, 0, by, 0.5};
        else if (!start && (middle || left || right || top || bottom || source[part].isNumber()))
            one = {Span::Way::centre, by, 0, source[part].number(0.5)};
        else
            one.from = by;
        return one;
    };
    across = span(left, right, "x", "l", "r", "px");
    down = span(top, bottom, "y", "t", "b", "py");
    return {across, down};
}

Span within(Span span, double before, double after) {
    if (span.way == Span::Way::centre) {
        // Borders of 10 before and 20 after give 10 * 0.5 - 20 * 0.5 = -5: the middle of the box
        // lies 5 before the middle of the whole picture.
        span.from += before * (1 - span.part) - after * span.part;
    } else {
        span.from += before;
        span.to += after;
    }
    return span;
}

Room place(const Value& node, Span across, Span down, Extent size, const Room& room, const Value& father,
           Bleed bleed, Anchor anchor) {
    // In a father of a fixed length everything can be counted from its start.
    settle(across, size.width, room.width, room.wide);
    settle(down, size.height, room.height, room.high);

    // A shifted middle of a stretching father: an empty node stands there, and the shift counts from it.
    if (across.way == Span::Way::centre || down.way == Span::Way::centre) {
        const Value pin = Value::of({{"ctype", "SingleNodeObjectData"}});
        Room inner = room;
        // An axis that isn't centred fills the father, so the child's margins mean the same within
        // the pin.
        Span pinAcross{Span::Way::fill, 0, 0, 0.5}, pinDown = pinAcross;
        if (across.way == Span::Way::centre) {
            pinAcross = {Span::Way::centre, 0, 0, across.part};
            // The pin has no length here, so half the child's size is taken off the shift: 200
            // wide and shifted by 10, it starts at -90.
            across = {Span::Way::start, across.from - size.width / 2, 0, 0.5};
            inner.width = 0, inner.wide = false;
        }
        if (down.way == Span::Way::centre) {
            pinDown = {Span::Way::centre, 0, 0, down.part};
            down = {Span::Way::start, down.from - size.height / 2, 0, 0.5};
            inner.height = 0, inner.high = false;
        }
        const Value part = Value::of(), anchors = Value::of();
        // A centred axis of the pin is anchored at its start; for a filled one edge finds the
        // anchor from the margins.
        const auto start = [](const Span& span) {
            return span.way == Span::Way::centre ? std::optional(0.0) : std::nullopt;
        };
        edge(pin, true, pinAcross, start(pinAcross), room.width, part, anchors);
        edge(pin, false, pinDown, start(pinDown), room.height, part, anchors);
        pin.set("PrePosition", part);
        pin.set("AnchorPoint", anchors);
        pin.set("Size", point("X", inner.width, "Y", inner.height));
        append(father, pin);
        // Neither axis is centred any more, so this goes one step deep and no further.
        return place(node, across, down, size, inner, pin, bleed, anchor);
    }

    // A filled length comes from the room, whatever size was given. It has to be taken before the
    // bleed changes the margins, as it is the length of the box, which is also what is returned.
    if (across.way == Span::Way::fill) size.width = room.width - across.from - across.to;
    if (down.way == Span::Way::fill) size.height = room.height - down.from - down.to;
    // A bleed of 8 on the left turns a margin of 40 into 32 and makes the record 8 wider, so the
    // box stays where it was.
    across.from -= bleed.left, across.to -= bleed.right;
    down.from -= bleed.top, down.to -= bleed.bottom;
    node.set("Size",
             point("X", size.width + bleed.left + bleed.right, "Y", size.height + bleed.top + bleed.bottom));
    node.set("Position", point("X", 0, "Y", 0));
    const Value part = Value::of(), anchors = Value::of();
    edge(node, true, across, anchor.x, room.width, part, anchors);
    edge(node, false, down, anchor.y, room.height, part, anchors);
    node.set("PrePosition", part);
    node.set("AnchorPoint", anchors);
    append(father, node);
    // Children get a fixed length unless this node fills a father that stretches itself.
    return {size.width, size.height, across.way == Span::Way::fill && room.wide,
            down.way == Span::Way::fill && room.high};
}
