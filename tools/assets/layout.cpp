/*
 * Turns the expanded source of one layout into the nested records of its document, and gathers its
 * names, clips, sounds and nested layouts beside them. compile makes the root's record, children
 * walks the tables within a source, and add hands each to the method of its kind, which makes a
 * record, puts it into its father's room and may walk on into its own children. result_,
 * timelines_ and tag_ fill up during that walk, so the document is put together after it. The
 * result is moved out at the end, so a Nodes object compiles a single layout.
 */
#include "tools/assets/layout.h"

#include "tools/assets/fault.h"
#include "tools/assets/measure.h"
#include "tools/assets/motion.h"
#include "tools/assets/nodes.h"
#include "tools/assets/parts.h"

#include <algorithm>
#include <map>
#include <set>
#include <sstream>

LayoutResult Nodes::compile(const Value& root) {
    const Value& kind = root[1];
    const bool screen = kind.text() == "screen", effect = kind.text() == "effect";
    if (!screen && !effect && kind.text() != "widget")
        throw Fault("a layout is a screen, a widget or an effect, not a " + kind.text(), kind.text());
    // One that grows is as wide as its place.
    const bool grows = !screen && root["grows"].truth();
    // Without w and h a screen is 1136 by 640, a widget or an effect 0 by 0. The two flags say
    // where the room may stretch: both ways for a screen, only across for another root that grows.
    const Room room{root["w"].number(screen ? 1136 : 0), root["h"].number(screen ? 640 : 0), screen || grows,
                    screen};

    const Value node = record("SingleNodeObjectData", root);
    node.set("Size", point("X", room.width, "Y", room.height));
    if (!screen) {
        // A widget hangs from its place's upper left corner, an effect lies on its middle.
        node.set("AnchorPoint",
                 effect ? point("ScaleX", 0.5, "ScaleY", 0.5) : point("ScaleX", 0, "ScaleY", 1));
        node.set("HorizontalEdge", effect || grows ? "BothEdge" : "LeftEdge");
        node.set("VerticalEdge", effect ? "BothEdge" : "TopEdge");
        node.set("PrePosition", point("X", grows ? 0 : 0.5, "Y", 0.5));
        if (grows) node.set("StretchWidthEnable", true);
    }
    if (root["move"].isTable()) addMotion(root, node, {1, 1});
    children(root, node, room);
    // Asked after the walk, when symbols holds the names of the source: a layout that names its
    // own item_space keeps it. Else an empty node with the root's size is added, and record enters
    // its name into symbols.
    if (!screen && !result_.symbols.count("item_space")) {
        const Value space = record("SingleNodeObjectData", Value::of({{"name", "item_space"}}));
        const Span across = grows ? Span{Span::Way::fill} : Span{};
        place(space, across, {}, {room.width, room.height}, room, node);
    }

    result_.frameSounds = root["sounds"];
    result_.music = root["music"];
    // Speed is measured against 60 frames a second: 30 gives 0.5, and a source that says nothing
    // gets 1.
    const double fps = root["fps"].number(60);
    const Value animation = Value::of({{"Speed", fps / 60}, {"Timelines", timelines_}});
    result_.document =
        Value::of({{"Content", Value::of({{"Content", Value::of({{"ObjectData", node},
                                                                 {"Animation", animation},
                                                                 {"AnimationList", clips(root)}})}})}});
    return std::move(result_);
}

Value Nodes::clips(const Value& root) {
    const Value list = Value::list(), source = Value::of();
    if (std::istringstream names(root["inout"].text()); !names.str().empty()) {
        // One word is the beginning of both names, two are the names themselves.
        std::string in, out;
        names >> in;
        // The second name is built before the first changes: "pop" gives "pop_out" and "pop_in".
        // The other way round it would give "pop_in_out".
        if (!(names >> out)) out = in + "_out", in += "_in";
        source.set(in, "0-22");
        source.set(out, "25-36");
    }
    if (root["clips"].isTable())
        for (const auto& [name, range] : root["clips"].table()->fields()) source.set(name, range);
    for (const auto& [name, range] : source.table()->fields()) {
        int from = 0, to = 0;
        char dash = 0;
        std::istringstream text(range.text());
        // "25-36" reads as 25, the dash and 36. A clip of one frame, such as "5-5", passes; one
        // that runs backwards doesn't.
        if (!(text >> from >> dash >> to) || dash != '-' || to < from)
            throw Fault("a clip is written \"first-last\"", name.text());
        list.add(Value::of({{"Name", name.text()}, {"StartIndex", from}, {"EndIndex", to}}));
        result_.clips.insert(name.text());
    }
    return list;
}

// A field that nothing reads is a slip of the pen, which would be left out without a word.
static void checkFields(const Value& source) {
    // A new field must be entered here as well as read by its kind, else the sources that use it
    // are refused. The list is one for all kinds and doesn't say which kind reads which field.
    static const std::set<std::string, std::less<>> known = {
        "add",   "align",   "alpha", "also",     "at",     "b",          "back",   "ball",      "bar",
        "clip",  "clips",   "color", "disabled", "fill",   "filled",     "fit",    "flip",      "font",
        "fps",   "gap",     "grows", "h",        "hidden", "inout",      "l",      "mark",      "markoff",
        "move",  "music",   "name",  "normal",   "off",    "offpressed", "on",     "onpressed", "outline",
        "pivot", "pressed", "px",    "py",       "r",      "refused",    "rotate", "screen",    "shown",
        "sink",  "size",    "sound", "sounds",   "stroke", "style",      "sx",     "sy",        "t",
        "touch", "valign",  "value", "w",        "way",    "x",          "y"};
    for (const auto& [key, value] : source.table()->fields())
        if (!known.contains(key.text())) throw Fault("no kind takes " + key.text(), key.text());
}

Value Nodes::record(const char* ctype, const Value& source) {
    checkFields(source);
    // A text where a number belongs would count as 0.
    for (const char* field :
         {"x",  "y",  "l",   "t",    "r",     "b",      "px",    "py",      "w",      "h",
          "sx", "sy", "gap", "size", "alpha", "rotate", "value", "outline", "filled", "sink"})
        if (const std::string& text = source[field].text(); !text.empty() && text != "rest")
            throw Fault(std::string(field) + " is a number, not " + text, text);

    const Value node = Value::of({{"ctype", ctype}});
    if (const std::string& name = source["name"].text(); !name.empty()) {
        if (!result_.symbols.insert(name).second) throw Fault("the name " + name + " is there twice", name);
        node.set("Name", name);
    }
    if (source["hidden"].truth()) node.set("VisibleForFrame", false);
    if (source["touch"].truth()) node.set("TouchEnable", true);
    if (source["clip"].truth()) node.set("ClipAble", true);
    // Sources count alpha from 0 to 1, records from 0 to 255, so 0.5 becomes 127.5.
    if (source["alpha"].isNumber()) node.set("Alpha", source["alpha"].number() * 255);
    if (source["rotate"].isNumber()) node.set("Rotation", source["rotate"].number());
    if (source["fill"].isText()) {
        node.set("ComboBoxIndex", 1);
        node.set("SingleColor", colour(source["fill"].text()));
        node.set("BackColorAlpha", source["filled"].number(1) * 255);
    }
    if (source["add"].truth()) node.set("BlendFunc", Value::of({{"Src", 1}, {"Dst", 1}}));
    return node;
}

Extent Nodes::sizeOf(const Value& source) const {
    return measured(source, pictures_);
}

Room Nodes::put(const Value& source, const Value& node, const Place& at, Bleed bleed, Anchor anchor,
                Extent scale) {
    const Room room = place(node, at.across, at.down, sizeOf(source), at.room, at.father, bleed, anchor);
    if (source["move"].isTable()) addMotion(source, node, scale);
    return room;
}

// Each moving node takes the next tag, in either branch below, since the node and its timelines
// both carry it. A made-up name ends in the tag: a nameless second mover of "pop_update" becomes
// "pop_update_moved_2". Such names don't enter symbols.
void Nodes::addMotion(const Value& source, const Value& node, Extent scale) {
    // Timelines find their node by its name.
    if (node["Name"].isNothing())
        node.set("Name", key_ + "_moved_" + std::to_string(++tag_));
    else
        ++tag_;
    node.set("ActionTag", tag_);
    for (const Value& line : timelinesOf(source["move"], tag_, scale)) timelines_.add(line);
}

void Nodes::children(const Value& source, const Value& node, const Room& room, Bleed bleed) {
    const bool hasStates = source[1].text() == "check" || source[1].text() == "switch";
    for (const Value& child : source.table()->list()) {
        if (!child.isTable()) continue;
        // flow shares out the rest itself and calls add directly, so a rest that arrives here has
        // nobody to work it out.
        if (isRest(child, true) || isRest(child, false))
            throw Fault("only rows and columns have a rest to give", "rest");
        auto [across, down] = spansOf(child);
        // Children stand within the frame, not within its shadow.
        Room inner = room;
        // The room grows by the shadow and the children's spans move in by as much. With 10 on the
        // left and on the right, a width of 200 becomes 220, and the children keep to the 200 in
        // between.
        if (bleed.left || bleed.top || bleed.right || bleed.bottom) {
            inner.width += bleed.left + bleed.right, inner.height += bleed.top + bleed.bottom;
            across = within(across, bleed.left, bleed.right);
            down = within(down, bleed.top, bleed.bottom);
        }
        add(child, {node, inner, across, down});
        const std::string& state = child["shown"].text();
        if (state.empty()) continue;
        if (state != "on" && state != "off") throw Fault("shown is on or off", state);
        if (!hasStates) throw Fault("only a check or a switch has children that are shown on or off", state);
        // add has just appended the child's record, so the last entry is the one to mark. Before
        // add it would be the brother's.
        node["Children"][node["Children"].size()].set("ShownFor", state);
    }
}

void Nodes::add(const Value& source, const Place& place) {
    const std::string& kind = source[1].text();
    // Words that share a method are told apart later: flow asks whether it is a row, and measuring
    // takes the largest child of a pile where it would add up those of a row.
    static const std::map<std::string, void (Nodes::*)(const Value&, const Place&), std::less<>> kinds = {
        {"box", &Nodes::box},       {"pile", &Nodes::box},     {"picture", &Nodes::picture},
        {"frame", &Nodes::frame},   {"text", &Nodes::text},    {"push", &Nodes::push},
        {"check", &Nodes::check},   {"switch", &Nodes::check}, {"bar", &Nodes::bar},
        {"slider", &Nodes::slider}, {"list", &Nodes::list},    {"file", &Nodes::file},
        {"row", &Nodes::flow},      {"column", &Nodes::flow},  {"particles", &Nodes::particles},
    };
    const auto found = kinds.find(kind);
    if (found == kinds.end()) throw Fault("there is no kind or part " + kind, kind);
    (this->*found->second)(source, place);
}

namespace {
// What code resizes ("grows") is to its children like a screen.
Room grown(const Value& source, Room room) {
    if (source["grows"].truth()) room.wide = room.high = true;
    return room;
}

// The edges from which a node turns and grows; the middle where none is named.
Anchor pivotOf(const Value& source) {
    if (source["pivot"].text().empty()) return {};
    const auto part = [](const Span& span) -> std::optional<double> {
        if (span.way == Span::Way::centre) return std::nullopt;
        return span.way == Span::Way::end ? 1 : 0;
    };
    // A pivot is written like a place, so it is read as the "at" of a table made for it. The start
    // edge gives 0, the end edge 1, and the middle gives no value.
    const auto [across, down] = spansOf(Value::of({{"at", source["pivot"]}}));
    return {part(across), part(down)};
}
} // namespace

void Nodes::box(const Value& source, const Place& place) {
    const Value node = record("SingleNodeObjectData", source);
    const double sx = source["sx"].number(1), sy = source["sy"].number(1);
    if (sx != 1 || sy != 1) node.set("Scale", point("ScaleX", sx, "ScaleY", sy));
    // The scale goes to put as well, because the keys of a scale motion are factors of it: with sx
    // 0.5, a key of 1.2 is written as 0.6 across.
    children(source, node, grown(source, put(source, node, place, {}, pivotOf(source), {sx, sy})));
}

void Nodes::frame(const Value& source, const Place& place) {
    const std::string& name = source[2].text();
    const DrawnPicture& picture = pictures_.get(name);
    const Value node = record("ImageViewObjectData", source);
    sheetFile(node, "FileData", name);
    cutLines(node, picture, name);
    if (source["color"].isText()) node.set("CColor", colour(source["color"].text()));
    const Bleed shadow = shadowOf(picture);
    // put takes the shadow to let the picture reach beyond the box, children takes it to stay
    // inside. Both need the same one, or the children would shift against the frame.
    children(source, node, grown(source, put(source, node, place, shadow, pivotOf(source))), shadow);
}

// Rows place their children side by side, columns one below the other. One that takes the rest parts them;
// else they keep together.
void Nodes::flow(const Value& source, const Place& place) {
    const bool row = source[1].text() == "row";
    const Value node = record("SingleNodeObjectData", source);
    const Room inner = put(source, node, place);
    const double length = row ? inner.width : inner.height, gap = source["gap"].number();
    const bool stretches = row ? inner.wide : inner.high;

    const auto lengthOf = [&](const Value& child) {
        const Extent extent = sizeOf(child);
        return row ? extent.width : extent.height;
    };
    // Starting one gap short makes up for the gap counted before the first child: three children
    // of 50 with a gap of 10 take -10 + 3 * 60 = 170.
    double taken = -gap;
    int takers = 0; // of the rest
    for (const Value& child : source.table()->list()) {
        if (!child.isTable()) continue;
        taken += gap + (isRest(child, row) ? 0 : lengthOf(child));
        takers += isRest(child, row);
    }
    // A taker that stretches is held by fixed distances to both ends, so a second one would have
    // no way to share what the row gains.
    if (stretches && takers > 1) throw Fault("in a row that stretches only one can take the rest", "rest");
    // In a row of 300, two children of 50 and one taker with gaps of 10 have 120 taken, so the
    // taker gets 180. Children longer than the row make free negative, and takers then get 0.
    const double free = length - taken, rest = takers ? std::max(0.0, free / takers) : 0;

    const std::string& align = source["align"].text();
    Span::Way side = Span::Way::start; // which of the row's ends the child keeps to
    double at = 0;
    // A taker uses up what is free, so align counts only without one. No word, or one other than
    // start and end, means the middle. When the row stretches, the children are tied to that end
    // or to the middle, so that they stay aligned as it grows.
    if (!takers && align != "start") {
        at = align == "end" ? free : free / 2;
        if (stretches) side = align == "end" ? Span::Way::end : Span::Way::centre;
    }
    for (const Value& child : source.table()->list()) {
        if (!child.isTable()) continue;
        const bool takes = isRest(child, row);
        const double own = takes ? rest : lengthOf(child);
        // These are the distances to the row's start and to its end; with the child's own length
        // they add up to the whole. The child's x or y shifts it alone, for at leaves it out.
        const double from = at + (row ? child["x"] : child["y"]).number(), to = length - from - own;
        auto [x, y] = spansOf(child);
        Span &main = row ? x : y, &cross = row ? y : x;
        // A centred span holds how far the child's middle lies from the row's. In a row of 300, a
        // child of 50 that begins at 25 ends 225 before the end: (25 - 225) / 2 = -100, so its
        // middle is at 50.
        main = takes                       ? Span{Span::Way::fill, from, to}
               : side == Span::Way::end    ? Span{Span::Way::end, 0, to}
               : side == Span::Way::centre ? Span{Span::Way::centre, (from - to) / 2, 0}
                                           : Span{Span::Way::start, from, 0};
        // A child that names no place is centred across the row but keeps the offset from its own
        // span.
        if (child["at"].isNothing()) cross = {Span::Way::centre, cross.from, 0};
        add(child, {node, inner, x, y});
        at += own + gap;
        // Children behind the taker hold on to the row's end, so they move with it while the taker
        // stretches.
        if (takes && stretches) side = Span::Way::end;
    }
}

// Lists show their children, or what code puts into them: rows by "rows", long ones by "recycle", cells side
// by side by "flow".
void Nodes::list(const Value& source, const Place& place) {
    const std::string& from = source[2].text();
    const bool across = source["way"].text() == "across";
    const Value node = record(from == "flow" ? "ScrollViewObjectData" : "ListViewObjectData", source);
    if (from == "flow")
        node.set("ScrollDirectionType", across ? "Horizontal" : "Vertical");
    else if (from == "rows")
        node.set("UserData", "x = ListViewPanel2");
    else if (from == "recycle")
        node.set("UserData", "x = ListViewPanelEx");
    else if (!from.empty())
        throw Fault("a list is filled by rows, recycle or flow, or by its children", from);
    node.set("ClipAble", source["clip"].isNothing() || source["clip"].truth());
    node.set("TouchEnable", true);
    node.set("IsBounceEnabled", true);
    node.set("ItemMargin", source["gap"].number());
    if (!across) node.set("DirectionType", "Vertical");
    if (const std::string& align = source["align"].text(); align == "center" || align == "end") {
        node.set(across ? "VerticalType" : "HorizontalType", align == "center" ? "Align_Center"
                                                             : across          ? "Align_Bottom"
                                                                               : "Align_Right");
    }
    const Room inner = put(source, node, place);
    // When something else fills the list, the children in the source are placed freely like those
    // of a box, not stacked as items.
    if (!from.empty()) return children(source, node, inner); // they lie still
    for (const Value& child : source.table()->list())
        if (child.isTable()) stack(child, node, inner, across);
}

// A list's children follow each other by their sizes. A box in the child's stead holds what has a shadow,
// which would leave gaps, or lies in the middle.
void Nodes::stack(const Value& child, const Value& node, const Room& room, bool across) {
    auto [x, y] = spansOf(child);
    Span &main = across ? x : y, &cross = across ? y : x;
    main = {};
    const std::string& kind = child[1].text();
    if (kind != "frame" && kind != "push" && cross.way != Span::Way::centre)
        return add(child, {node, room, x, y});
    const Value box = record("SingleNodeObjectData", Value::of());
    const Span fill{Span::Way::fill};
    // The box is as long as the child without its shadow, so the next item follows by the list's
    // gap alone. It fills the list the other way, which gives a centred child a width or height to
    // be centred in.
    const Room inner = place(box, across ? main : fill, across ? fill : main, sizeOf(child), room, node);
    add(child, {box, inner, x, y});
}

void Nodes::file(const Value& source, const Place& place) {
    const Value node = record("ProjectNodeObjectData", source);
    const auto found = others_.layouts.find(source[2].text());
    if (found == others_.layouts.end())
        throw Fault("there is no layout " + source[2].text(), source[2].text());
    node.set("FileData", Value::of({{"Type", "Normal"}, {"Path", found->second}}));
    // The record gets the URI, this set the key. A layout that is used several times is in it
    // once.
    result_.nested.insert(found->first);
    put(source, node, place);
}

LayoutResult compileLayout(const std::string& key, const Value& source, const Parts& parts,
                           const Pictures& pictures, const Others& others, std::string_view screen) {
    // Parts are expanded first because add knows only kinds. Nodes holds references to key,
    // pictures and others, so it must not outlive this call.
    return Nodes(key, pictures, others).compile(parts.expand(source, screen));
}
