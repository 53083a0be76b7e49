// Layouts made of the bytes: every key that the converter knows, with values right and wrong, in any order.
// What converts is built, touched and played.
#include "engine/core/app.h"
#include "engine/core/json.h"
#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "framework/gameui/action.h"
#include "framework/gameui/gameui.h"
#include "framework/touch/tree.h"
#include "tests/support/folder.h"

#include <cstdint>
#include <fstream>
#include <iterator>

namespace {
// A byte picks an entry by its remainder, so adding or moving entries changes what a stored input
// builds. An entry beyond the 256th could not be reached by one byte.
constexpr const char* keys[] = {"ctype",
                                "UserData",
                                "Name",
                                "Size",
                                "Position",
                                "AnchorPoint",
                                "Scale",
                                "Rotation",
                                "Alpha",
                                "CColor",
                                "BlendFunc",
                                "VisibleForFrame",
                                "TouchEnable",
                                "ClipAble",
                                "ActionTag",
                                "HorizontalEdge",
                                "VerticalEdge",
                                "PrePosition",
                                "StretchWidthEnable",
                                "StretchHeightEnable",
                                "LeftMargin",
                                "RightMargin",
                                "TopMargin",
                                "BottomMargin",
                                "FileData",
                                "Scale9Enable",
                                "Scale9Width",
                                "Scale9Height",
                                "LabelText",
                                "FontSize",
                                "TextFit",
                                "ComboBoxIndex",
                                "SingleColor",
                                "NormalFileData",
                                "ButtonText",
                                "NodeNormalFileData",
                                "ImageFileData",
                                "ProgressInfo",
                                "ProgressBarData",
                                "BallNormalData",
                                "PercentInfo",
                                "InnerNodeSize",
                                "ItemMargin",
                                "Type",
                                "Path",
                                "Plist",
                                "X",
                                "Y",
                                "ScaleX",
                                "ScaleY",
                                "R",
                                "Src",
                                "Property",
                                "Frames",
                                "FrameIndex",
                                "Tween",
                                "EasingData",
                                "Value",
                                "TextureFile",
                                "StartIndex",
                                "EndIndex",
                                "Speed",
                                "Children",
                                "Timelines"};
// Types, names, edges, properties and paths share one list, so a key often gets a word that makes
// no sense for it. The doubled "a" comes up twice as often, which makes nodes with equal names
// likelier.
constexpr const char* words[] = {"SpriteObjectData",
                                 "ButtonObjectData",
                                 "TextObjectData",
                                 "CheckBoxObjectData",
                                 "LoadingBarObjectData",
                                 "SliderObjectData",
                                 "ProjectNodeObjectData",
                                 "ListViewObjectData",
                                 "ParticleObjectData",
                                 "x = ButtonSwitch",
                                 "a",
                                 "a",
                                 "Normal",
                                 "PlistSubImage",
                                 "BothEdge",
                                 "RightEdge",
                                 "TopEdge",
                                 "Position",
                                 "AnchorPoint",
                                 "FileData",
                                 "VisibleForFrame",
                                 "RotationSkew",
                                 "fuzz.csd",
                                 "wrap",
                                 "shrink"};
// The outer values do not fit a float or an integer, so conversions to narrower types meet them
// too.
constexpr double numbers[] = {0, 1, -1, 0.5, 100, 255, 1e9, -1e300, 1e-300};

struct Folder : OwnFolder {
    Folder() { files::setRoots({path, path}); }
};

struct Bytes {
    const uint8_t* data;
    size_t size;
    // When the bytes are used up this yields 0 from then on, so readers need no check of their own
    // and a short input still gives a whole document.
    uint8_t next() { return size > 0 ? --size, *data++ : 0; }

    Value value(int depth) {
        // Of the eight kinds, 0 and 1 give a word, 2 to 4 a number, 5 a truth value, 6 a list and
        // 7 a table. With no bytes left the kind is 0, and the result is the first word.
        const uint8_t kind = next() % 8;
        if (kind < 2) return words[next() % std::size(words)];
        // Beyond depth 6 every kind that is not a word becomes a number, which bounds the nesting.
        // A value at depth 6 may still open a table at 7, but the entries of that one are plain.
        if (kind < 5 || depth > 6) return numbers[next() % std::size(numbers)];
        if (kind == 5) return next() % 2 == 0;
        return table(depth + 1, kind == 6);
    }
    Value table(int depth, bool list) {
        const Value all = Value::of();
        // At most seven entries are made, and fewer if the bytes run out, so an exhausted input
        // adds no filler.
        for (int count = next() % 8; count > 0 && size > 0; --count) {
            if (list)
                all.add(value(depth));
            else
                all.set(keys[next() % std::size(keys)], value(depth));
        }
        return all;
    }
};
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    Bytes bytes{data, size};
    const Value root = bytes.table(0, false), animation = bytes.table(0, false), clips = Value::of();
    // The fixed entries are set after the random ones and so replace any of the same key. The
    // layout thus has a usable size and a list of children whatever the bytes say.
    root.set("Size", Value::of({{"X", 960}, {"Y", 640}}));
    root.set("Children", bytes.table(0, true));
    animation.set("Speed", 1);
    animation.set("Timelines", bytes.table(0, true));
    // The name has to match the clip played below. The end is anything from 0 to 255, so a clip of
    // no length is among the cases.
    clips.add(Value::of({{"Name", "clip"}, {"StartIndex", 0}, {"EndIndex", bytes.next()}}));
    const Value content =
        Value::of({{"ObjectData", root}, {"Animation", animation}, {"AnimationList", clips}});
    const Value document = Value::of({{"Content", Value::of({{"Content", content}})}});
    // One byte chooses the format, so the same kind of document goes through either the JSON
    // reader or the table text reader.
    const bool isJson = bytes.next() % 2 == 1;
    const std::string uri = isJson ? "res://fuzz.json" : "res://fuzz.layd";

    // Wrong values are expected here, and their warnings would only flood the output.
    viewHooks().warn = [](const std::string&) {};
    // It is made once, at the first input, and has to exist before the next line asks for a path
    // under its roots.
    static const Folder folder;
    // The stream is a temporary, so the file is flushed and closed at the end of this statement,
    // before anything loads it.
    std::ofstream(files::path(uri)) << (isJson ? writeJson(document) : stringize(document));
    App app;
    Display display;
    ui::TouchTree touches(app.root());
    gameui::setBaseUri("res://");
    // The name is the same for every input of a format while the content changes, so a layout kept
    // from an earlier input must not be used in its place.
    gameui::loadCCBFile(uri);
    gameui::Built built = gameui::newCCSLayer(app.root(), uri);
    // Being declared after the layout, the player is destroyed before it.
    gameui::Action action(app.root(), built.actionData, built.symbols);
    action.playAction("clip");
    // The new size differs from the 960 by 640 of the layout, so docked and stretched nodes have
    // to be placed again.
    built.root->setSize(1386, 700);
    // The finger stays down over a whole frame before it moves by 40 and lifts, so both the
    // pressed state and a drag are reached.
    touches.touch(1, ui::TouchEvent::Type::down, {50, 600}, 0);
    app.frame(0.1);
    touches.touch(1, ui::TouchEvent::Type::move, {90, 600}, 0.1);
    touches.touch(1, ui::TouchEvent::Type::up, {90, 600}, 0.1);
    // The widgets go while the player still exists, and the long frame after it lets leftover
    // timers and clips run against the removed layout.
    built.remove();
    app.frame(1);
    return 0;
}
