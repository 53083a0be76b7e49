#include "tools/assets/layout.h"

#include "tools/assets/fault.h"
#include "tools/assets/motion.h"
#include "tools/assets/parts.h"
#include "tools/assets/pictures.h"
#include "tools/assets/places.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <sstream>

namespace {

Value colour(const std::string& text) {
    if (text.size() != 7 || text[0] != '#' ||
        text.find_first_not_of("0123456789abcdefABCDEF", 1) != text.npos)
        throw Fault("a colour is written #RRGGBB", text);
    const int rgb = std::stoi(text.substr(1), nullptr, 16);
    return Value::of({{"R", rgb >> 16}, {"G", rgb >> 8 & 255}, {"B", rgb & 255}});
}

class Compiler {
  public:
    Compiler(const std::string& key, const Pictures& pictures, const Others& others)
        : key_(key), pictures_(pictures), others_(others) {
        result_.buttonSounds = Value::of();
    }

    LayoutResult compile(const Value& root) {
        const Value& kind = root[1];
        const bool screen = kind.text() == "screen", effect = kind.text() == "effect";
        if (!screen && !effect && kind.text() != "widget")
            throw Fault("a layout is a screen, a widget or an effect, not a " + kind.text(), kind.text());
        const Room room{root["w"].number(screen ? 1136 : 0), root["h"].number(screen ? 640 : 0), screen,
                        screen};

        const Value node = record("SingleNodeObjectData", root);
        node.set("Size", point("X", room.width, "Y", room.height));
        if (!screen) {
            // A widget hangs from its place's upper left corner, an effect lies on its middle.
            node.set("AnchorPoint",
                     effect ? point("ScaleX", 0.5, "ScaleY", 0.5) : point("ScaleX", 0, "ScaleY", 1));
            node.set("HorizontalEdge", effect ? "BothEdge" : "LeftEdge");
            node.set("VerticalEdge", effect ? "BothEdge" : "TopEdge");
            node.set("PrePosition", point("X", 0.5, "Y", 0.5));
        }
        if (root["move"].isTable()) addMotion(root, node, 1);
        children(root, node, room);
        if (!screen && !result_.symbols.count("item_space")) {
            const Value space = record("SingleNodeObjectData", Value::of({{"name", "item_space"}}));
            place(space, {}, {}, {room.width, room.height}, room, node);
        }

        result_.frameSounds = root["sounds"];
        result_.music = root["music"];
        const double fps = root["fps"].number(60);
        result_.document = Value::of(
            {{"Content",
              Value::of({{"Content", Value::of({{"ObjectData", node},
                                                {"Animation",
                                                 Value::of({{"Speed", fps / 60}, {"Timelines", timelines_}})},
                                                {"AnimationList", clips(root)}})}})}});
        return std::move(result_);
    }

  private:
    Value clips(const Value& root) {
        const Value list = Value::list(), source = Value::of();
        if (const std::string& name = root["inout"].text(); !name.empty()) {
            source.set(name + "_in", "0-22");
            source.set(name + "_out", "25-36");
        }
        if (root["clips"].isTable())
            for (const auto& [name, range] : root["clips"].table()->fields()) source.set(name, range);
        for (const auto& [name, range] : source.table()->fields()) {
            int from = 0, to = 0;
            char dash = 0;
            std::istringstream text(range.text());
            if (!(text >> from >> dash >> to) || dash != '-' || to < from)
                throw Fault("a clip is written \"first-last\"", name.text());
            list.add(Value::of({{"Name", name.text()}, {"StartIndex", from}, {"EndIndex", to}}));
            result_.clips.insert(name.text());
        }
        return list;
    }

    Value record(const char* ctype, const Value& source) {
        const Value node = Value::of({{"ctype", ctype}});
        if (const std::string& name = source["name"].text(); !name.empty()) {
            if (!result_.symbols.insert(name).second)
                throw Fault("the name " + name + " is there twice", name);
            node.set("Name", name);
        }
        if (source["hidden"].truth()) node.set("VisibleForFrame", false);
        if (source["touch"].truth()) node.set("TouchEnable", true);
        if (source["clip"].truth()) node.set("ClipAble", true);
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

    // What a node takes without being told; 0 when it can't be known.
    Extent natural(const Value& source) const {
        const std::string& kind = source[1].text();
        Extent extent;
        const std::string& looks = kind == "picture"  ? source[2].text()
                                   : kind == "check"  ? source["back"].text()
                                   : kind == "switch" ? source["on"].text()
                                   : kind == "push"   ? source["normal"].text()
                                                      : std::string();
        if (!looks.empty()) {
            const DrawnPicture& picture = pictures_.get(looks);
            extent = {picture.width - picture.left - picture.right,
                      picture.height - picture.top - picture.bottom};
            if (kind == "picture" && source["w"].isNumber() && !source["h"].isNumber())
                extent.height *= source["w"].number() / extent.width;
        } else if (kind == "text") {
            extent.height = std::ceil(source["size"].number(22) * 1.4);
        } else if (kind == "row" || kind == "column") {
            const bool across = kind == "row";
            int count = 0;
            for (const Value& child : source.table()->list()) {
                if (!child.isTable()) continue;
                const Extent one = measured(child);
                (across ? extent.width : extent.height) += across ? one.width : one.height;
                double& other = across ? extent.height : extent.width;
                other = std::max(other, across ? one.height : one.width);
                ++count;
            }
            (across ? extent.width : extent.height) += source["gap"].number() * std::max(0, count - 1);
        }
        return extent;
    }

    Extent measured(const Value& source) const {
        const Extent own = source["w"].isNumber() && source["h"].isNumber() ? Extent{} : natural(source);
        return {source["w"].number(own.width), source["h"].number(own.height)};
    }

    void children(const Value& source, const Value& node, const Room& room, Bleed bleed = {}) {
        for (const Value& child : source.table()->list()) {
            if (!child.isTable()) continue;
            auto [across, down] = spansOf(child);
            // Children stand within the frame, not within its shadow.
            Room inner = room;
            if (bleed.left || bleed.top || bleed.right || bleed.bottom) {
                inner.width += bleed.left + bleed.right, inner.height += bleed.top + bleed.bottom;
                across = within(across, bleed.left, bleed.right);
                down = within(down, bleed.top, bleed.bottom);
            }
            add(child, node, inner, across, down);
        }
    }

    void add(const Value& source, const Value& father, const Room& room, const Span& across,
             const Span& down) {
        const std::string& kind = source[1].text();
        using Make = void (Compiler::*)(const Value&, const Value&, const Room&, const Span&, const Span&);
        static const std::map<std::string, Make, std::less<>> kinds = {
            {"box", &Compiler::box},       {"picture", &Compiler::picture},
            {"frame", &Compiler::frame},   {"text", &Compiler::text},
            {"push", &Compiler::push},     {"check", &Compiler::check},
            {"switch", &Compiler::check},  {"bar", &Compiler::bar},
            {"slider", &Compiler::slider}, {"list", &Compiler::list},
            {"file", &Compiler::file},     {"particles", &Compiler::particles},
            {"row", &Compiler::flow},      {"column", &Compiler::flow},
            {"strip", &Compiler::frame},
        };
        const auto found = kinds.find(kind);
        if (found == kinds.end()) throw Fault("there is no kind or part " + kind, kind);
        (this->*found->second)(source, father, room, across, down);
    }

    // What code resizes ("grows") is to its children like a screen.
    static Room grown(const Value& source, Room room) {
        if (source["grows"].truth()) room.wide = room.high = true;
        return room;
    }

    void box(const Value& source, const Value& father, const Room& room, const Span& across,
             const Span& down) {
        const Value node = record("SingleNodeObjectData", source);
        const double sx = source["sx"].number(1), sy = source["sy"].number(1);
        if (sx != 1 || sy != 1) node.set("Scale", point("ScaleX", sx, "ScaleY", sy));
        // It turns and grows about its middle, or from its left edge.
        const double anchor = source["pivot"].text() == "left" ? 0 : 0.5;
        const Room inner = place(node, across, down, measured(source), room, father, {}, anchor);
        if (source["move"].isTable()) addMotion(source, node, sx);
        children(source, node, grown(source, inner));
    }

    void flow(const Value& source, const Value& father, const Room& room, const Span& across,
              const Span& down) {
        const bool row = source[1].text() == "row";
        const Value node = record("SingleNodeObjectData", source);
        const Extent size = measured(source);
        const Room inner = place(node, across, down, size, room, father);
        if (source["move"].isTable()) addMotion(source, node, 1);
        const Extent content = natural(source);
        const std::string& align = source["align"].text();
        double along = align == "start" ? 0
                       : align == "end"
                           ? (row ? size.width - content.width : size.height - content.height)
                           : (row ? size.width - content.width : size.height - content.height) / 2;
        for (const Value& child : source.table()->list()) {
            if (!child.isTable()) continue;
            const Extent one = measured(child);
            auto [x, y] = spansOf(child);
            Span& main = row ? x : y;
            Span& cross = row ? y : x;
            main = {Span::Way::start, along + (row ? child["x"] : child["y"]).number(), 0, 0.5};
            if (child["at"].isNothing()) cross = {Span::Way::centre, cross.from, 0, 0.5};
            add(child, node, inner, x, y);
            along += (row ? one.width : one.height) + source["gap"].number();
        }
    }

    void sheetFile(const Value& node, const char* key, const std::string& name) {
        const DrawnPicture& picture = pictures_.get(name);
        if (picture.sheet.empty()) {
            node.set(key, Value::of({{"Type", "Normal"}, {"Path", picture.image}}));
        } else {
            node.set(
                key,
                Value::of({{"Type", "PlistSubImage"}, {"Path", name + ".png"}, {"Plist", picture.sheet}}));
        }
    }

    void picture(const Value& source, const Value& father, const Room& room, const Span& across,
                 const Span& down) {
        const DrawnPicture& picture = pictures_.get(source[2].text());
        const Value node = record("SpriteObjectData", source);
        sheetFile(node, "FileData", source[2].text());
        // A sprite draws its frame at the frame's own size, around the node's middle.
        const Extent seen = measured(source);
        const double own = picture.width - picture.left - picture.right,
                     high = picture.height - picture.top - picture.bottom;
        const double sx = seen.width / own, sy = seen.height / high;
        const double turn = source["flip"].truth() ? -1 : 1;
        if (sx != 1 || sy != 1 || turn < 0) node.set("Scale", point("ScaleX", sx * turn, "ScaleY", sy));
        if (source["color"].isText()) node.set("CColor", colour(source["color"].text()));
        // Placed by what is seen, while the record holds the unscaled size with its shadow.
        const double left = (picture.width - seen.width - sx * (picture.right - picture.left)) / 2,
                     top = (picture.height - seen.height - sy * (picture.bottom - picture.top)) / 2;
        const Bleed bleed{left, top, picture.width - seen.width - left, picture.height - seen.height - top};
        Span x = across, y = down;
        if (x.way == Span::Way::fill) x = {Span::Way::centre, 0, 0, 0.5};
        if (y.way == Span::Way::fill) y = {Span::Way::centre, 0, 0, 0.5};
        place(node, x, y, seen, room, father, bleed);
        if (source["move"].isTable()) addMotion(source, node, sx);
    }

    void cutLines(const Value& node, const DrawnPicture& picture, const std::string& name) {
        if (!picture.cut) throw Fault(name + " has no cut lines: it can't stretch", name);
        node.set("Scale9Enable", true);
        node.set("Scale9OriginX", picture.cutLeft);
        node.set("Scale9OriginY", picture.cutTop);
        node.set("Scale9Width", picture.width - picture.cutLeft - picture.cutRight);
        node.set("Scale9Height", picture.height - picture.cutTop - picture.cutBottom);
    }

    static Bleed shadow(const DrawnPicture& picture) {
        return {picture.left, picture.top, picture.right, picture.bottom};
    }

    void frame(const Value& source, const Value& father, const Room& room, const Span& across,
               const Span& down) {
        const std::string& name = source[2].text();
        const DrawnPicture& picture = pictures_.get(name);
        const Value node = record("ImageViewObjectData", source);
        sheetFile(node, "FileData", name);
        cutLines(node, picture, name);
        const Room inner = place(node, across, down, measured(source), room, father, shadow(picture));
        if (source["move"].isTable()) addMotion(source, node, 1);
        children(source, node, grown(source, inner), shadow(picture));
    }

    // Fonts, sizes, colours and strokes come from styles.
    void writing(const Value& node, const Value& source) {
        node.set("FontSize", source["size"].number(22));
        if (source["font"].isText()) node.set("FontStyle", source["font"].text());
        node.set("TextColor", colour(source["color"].text("#FFF8E6")));
        if (source["outline"].isNumber()) {
            node.set("OutlineSize", source["outline"].number());
            node.set("OutlineColor", colour(source["stroke"].text("#060C18")));
        }
    }

    void text(const Value& source, const Value& father, const Room& room, const Span& across,
              const Span& down) {
        const std::string& words = source[2].text();
        if (words.empty() && source["name"].text().empty()) return; // nobody will ever fill it
        const Value node = record("TextObjectData", source);
        node.set("LabelText", words);
        noteKeys(words);
        writing(node, source);
        const std::string& align = source["align"].text("center");
        const double anchorx = align == "left" ? 0 : align == "right" ? 1 : 0.5;
        if (align != "left") node.set("HorizontalAlignmentType", align == "right" ? "HT_Right" : "HT_Center");
        const std::string& rise = source["valign"].text("center");
        const double anchory = rise == "top" ? 0 : rise == "bottom" ? 1 : 0.5;
        const Extent size = measured(source);
        if ((across.way == Span::Way::fill && room.wide) || (down.way == Span::Way::fill && room.high))
            throw Fault("a text can't grow with the screen: give it a width and a height", words);
        if (size.width > 0 || across.way == Span::Way::fill)
            node.set("TextFit", source["fit"].text("shrink"));
        place(node, across, down, size, room, father, {}, anchorx, anchory);
        if (source["move"].isTable()) addMotion(source, node, 1);
    }

    void noteKeys(const std::string& words) {
        for (size_t from = words.find("${"); from != words.npos; from = words.find("${", from + 2)) {
            const size_t end = words.find('}', from);
            if (end != words.npos) result_.keys.insert(words.substr(from + 2, end - from - 2));
        }
    }

    // A button: three looks that stretch, or three pictures.
    void push(const Value& source, const Value& father, const Room& room, const Span& across,
              const Span& down) {
        const Value node = record("ButtonObjectData", source);
        node.set("TouchEnable", true);
        sound(source, {"_evTapped"});
        Bleed bleed;
        const std::string& normal = source["normal"].text();
        if (!normal.empty()) {
            const DrawnPicture& picture = pictures_.get(normal);
            sheetFile(node, "NormalFileData", normal);
            sheetFile(node, "PressedFileData", source["pressed"].text(normal));
            sheetFile(node, "DisabledFileData", source["disabled"].text(normal));
            if (picture.cut) cutLines(node, picture, normal);
            bleed = shadow(picture);
        }
        if (source["sink"].isNumber()) node.set("Sink", source["sink"].number());
        const Room inner = place(node, across, down, measured(source), room, father, bleed);
        if (source["move"].isTable()) addMotion(source, node, 1);
        children(source, node, inner, bleed);
    }

    // A check box shows `mark` over `back` while it is on; a switch has a picture for each of its states.
    void check(const Value& source, const Value& father, const Room& room, const Span& across,
               const Span& down) {
        const Value node = record("CheckBoxObjectData", source);
        node.set("TouchEnable", true);
        sound(source, {"_evOn", "_evOff"});
        node.set("CheckedState", true);
        const auto look = [&](const char* key, const char* field, const char* otherwise) {
            const std::string name = source[field].text(source[otherwise].text());
            if (!name.empty()) sheetFile(node, key, name);
        };
        if (source[1].text() == "switch") {
            node.set("UserData", "x = ButtonSwitch");
            look("NodeNormalFileData", "on", "on");
            look("NormalBackFileData", "onpressed", "on");
            look("NodeDisableFileData", "off", "off");
            look("PressedBackFileData", "offpressed", "off");
            look("DisableBackFileData", "refused", "off");
        } else {
            look("NormalBackFileData", "back", "back");
            look("PressedBackFileData", "pressed", "back");
            look("DisableBackFileData", "disabled", "back");
            look("NodeNormalFileData", "mark", "mark");
            look("NodeDisableFileData", "markoff", "mark");
        }
        const Room inner = place(node, across, down, measured(source), room, father);
        children(source, node, inner);
    }

    const std::string& imageOf(const std::string& name) {
        const DrawnPicture& picture = pictures_.get(name);
        if (picture.image.empty())
            throw Fault(name + " lies in a sheet: a bar needs a file of its own", name);
        return picture.image;
    }

    void bar(const Value& source, const Value& father, const Room& room, const Span& across,
             const Span& down) {
        const Value node = record("LoadingBarObjectData", source);
        node.set("ProgressInfo", source["value"].number(0.5));
        node.set("ImageFileData", Value::of({{"Type", "Normal"}, {"Path", imageOf(source[2].text())}}));
        const Room inner = place(node, across, down, measured(source), room, father);
        children(source, node, inner);
    }

    void slider(const Value& source, const Value& father, const Room& room, const Span& across,
                const Span& down) {
        const Value node = record("SliderObjectData", source);
        node.set("TouchEnable", true);
        node.set("PercentInfo", source["value"].number(0.5) * 100);
        const std::string& ball = source["ball"].text();
        node.set("ProgressBarData", Value::of({{"Type", "Normal"}, {"Path", imageOf(source["bar"].text())}}));
        for (const char* key : {"BallNormalData", "BallPressedData", "BallDisabledData"})
            sheetFile(node, key, ball);
        place(node, across, down, measured(source), room, father);
    }

    // Lists show their children, or what code puts into them: rows by "rows", long ones by "recycle".
    void list(const Value& source, const Value& father, const Room& room, const Span& across,
              const Span& down) {
        const std::string& from = source[2].text();
        const Value node = record("ListViewObjectData", source);
        if (from == "rows")
            node.set("UserData", "x = ListViewPanel2");
        else if (from == "recycle")
            node.set("UserData", "x = ListViewPanelEx");
        else if (!from.empty())
            throw Fault("a list is filled by rows or recycle, or by its children", from);
        node.set("ClipAble", source["clip"].isNothing() || source["clip"].truth());
        node.set("TouchEnable", true);
        node.set("IsBounceEnabled", true);
        node.set("ItemMargin", source["gap"].number());
        const bool across_ = source["way"].text() == "across";
        if (!across_) node.set("DirectionType", "Vertical");
        if (const std::string& align = source["align"].text(); align == "center" || align == "end") {
            node.set(across_ ? "VerticalType" : "HorizontalType", align == "center" ? "Align_Center"
                                                                  : across_         ? "Align_Bottom"
                                                                                    : "Align_Right");
        }
        const Room inner = place(node, across, down, measured(source), room, father);
        children(source, node, inner);
    }

    void file(const Value& source, const Value& father, const Room& room, const Span& across,
              const Span& down) {
        const Value node = record("ProjectNodeObjectData", source);
        const auto found = others_.layouts.find(source[2].text());
        if (found == others_.layouts.end())
            throw Fault("there is no layout " + source[2].text(), source[2].text());
        node.set("FileData", Value::of({{"Type", "Normal"}, {"Path", found->second}}));
        result_.nested.insert(found->first);
        place(node, across, down, measured(source), room, father);
    }

    void particles(const Value& source, const Value& father, const Room& room, const Span& across,
                   const Span& down) {
        const auto found = others_.particles.find(source[2].text());
        if (found == others_.particles.end())
            throw Fault("there are no particles " + source[2].text(), source[2].text());
        const Value node = record("ParticleObjectData", source);
        node.set("FileData", Value::of({{"Type", "Normal"}, {"Path", found->second}}));
        place(node, across, down, measured(source), room, father);
    }

    void addMotion(const Value& source, const Value& node, double scale) {
        // Timelines find their node by its name.
        if (node["Name"].isNothing())
            node.set("Name", key_ + "_moved_" + std::to_string(++tag_));
        else
            ++tag_;
        node.set("ActionTag", tag_);
        for (const Value& line : timelinesOf(source["move"], tag_, scale)) timelines_.add(line);
    }

    // What is touched is heard: sound="" keeps it silent.
    void sound(const Value& source, std::initializer_list<const char*> events) {
        const std::string& name = source["name"].text();
        const std::string file = source["sound"].text("sound_button.ogg");
        if (name.empty() || file.empty()) return;
        for (const char* event : events) result_.buttonSounds.set(name + event, file);
    }

    const std::string& key_;
    const Pictures& pictures_;
    const Others& others_;
    LayoutResult result_;
    Value timelines_ = Value::list();
    int tag_ = 0;
};
} // namespace

LayoutResult compileLayout(const std::string& key, const Value& source, const Parts& parts,
                           const Pictures& pictures, const Others& others) {
    return Compiler(key, pictures, others).compile(parts.expand(source));
}
