/*
 * Converts small layout documents held as values and checks the descriptions, timelines, clips,
 * warnings and errors that come out. Helpers wrap a list of children in the nesting that the
 * converter expects and give direct access to the one converted child or to one of its picture and
 * text records. No widget is built and no time passes, so the numbers compared are the converter's
 * own. The last test feeds documents that must be turned down.
 */
#include "engine/core/value.h"
#include "framework/gameui/layout.h"

#include <doctest/doctest.h>

#include <numbers>

using namespace gameui;

namespace {
Value xy(double x, double y) {
    return Value::of({{"X", x}, {"Y", y}});
}

Value document(Value children, Value timelines = Value::of(), Value clips = Value::of(), double speed = 1) {
    const Value root =
        Value::of({{"ctype", "GameLayerObjectData"}, {"Size", xy(960, 640)}, {"Children", children}});
    // The children, the timelines and the clips are separate branches of the same content. Those
    // left out become empty tables, so a test names only what it is about.
    const Value animation = Value::of({{"Speed", speed}, {"Timelines", timelines}});
    return Value::of({{"Content", Value::of({{"Content", Value::of({{"ObjectData", root},
                                                                    {"Animation", animation},
                                                                    {"AnimationList", clips}})}})}});
}

// The one child of a layout, and the layout that keeps it.
struct One {
    explicit One(Value record) : conversion(procData(document(Value::list({record})))) {
        // A failed conversion has no layout to look into, so the test stops here and shows the
        // converter's error.
        REQUIRE_MESSAGE(conversion.layout, conversion.error);
    }
    // The description belongs to this object, so the pointer must not be used after it is gone.
    const Description* operator->() const { return &conversion.layout->root.childs.at(0); }
    Conversion conversion;
};

template <class Record> const Record& what(const Description& d, const char* role) {
    const PresentationRecord* record = d.record(role);
    // Both requirements come before the access, so a missing role or another kind of record ends
    // the test with a message and not with a null pointer or an exception.
    REQUIRE(record);
    REQUIRE(std::holds_alternative<Record>(record->what));
    return std::get<Record>(record->what);
}
} // namespace

TEST_CASE("a node's place turns from the editor's axes to the screen's") {
    const One bare(Value::of({{"ctype", "SingleNodeObjectData"}}));
    CHECK(bare->type == "gameui.Node");
    // Anchors run from 0 to 1 with y upwards in the document, and from -0.5 to 0.5 with y
    // downwards in the result. A missing anchor counts as 0, 0, the lower left corner, which gives
    // -0.5 and 0.5.
    CHECK(bare->anchorx == -0.5);
    CHECK(bare->anchory == 0.5);
    CHECK(bare->relateAnchorx == -0.5);
    CHECK(bare->relateAnchory == 0.5);
    CHECK(bare->visible);

    const One one(Value::of({{"Name", "txt_a"},
                             {"Size", xy(100, 30)},
                             {"Position", xy(100, 40)},
                             {"AnchorPoint", Value::of({{"ScaleX", 1}, {"ScaleY", 1}})},
                             {"Rotation", 90},
                             {"Alpha", 51},
                             {"CColor", Value::of({{"R", 0}})},
                             {"BlendFunc", Value::of({{"Src", 770}, {"Dst", 771}})},
                             {"VisibleForFrame", false}}));
    CHECK(one->name == "txt_a");
    CHECK(one->x == 100);
    CHECK(one->y == -40);
    CHECK(one->anchorx == 0.5);
    CHECK(one->anchory == -0.5);
    CHECK(one->rotation == doctest::Approx(std::numbers::pi / 2));
    // Alpha comes as 0 to 255, so 51 is 51 / 255 = 0.2.
    CHECK(one->alpha == 0.2);
    CHECK(one->color->r == 0);
    // A colour part that is left out counts as full.
    CHECK(one->color->g == 1);
    CHECK(one->blendEff == Blend{BlendFactor::one, BlendFactor::invSrcAlpha});
    CHECK(!one->visible);
}

TEST_CASE("docking and stretching") {
    const One right(Value::of({{"Size", xy(100, 50)},
                               {"HorizontalEdge", "RightEdge"},
                               {"RightMargin", 20},
                               {"VerticalEdge", "TopEdge"},
                               {"TopMargin", 8},
                               {"StretchWidthEnable", true},
                               {"StretchHeightEnable", true}}));
    CHECK(right->relateAnchorx == 0.5);
    // The place is measured from the right edge to the node's anchor, here its left side: 20 of
    // margin and 100 of width give -120. In the same way 8 of margin and 50 of height give 58,
    // down from the top to the lower side.
    CHECK(right->x == -120);
    CHECK(right->relateAnchory == -0.5);
    CHECK(right->y == 58);
    CHECK(right->rightMargin == 20);
    // Only the margin at the docked edge is kept, even with stretching on; the other one has no
    // value, which is not the same as 0.
    CHECK(!right->leftMargin);
    CHECK(right->topMargin == 8);
    CHECK(!right->bottomMargin);

    const One both(Value::of({{"PrePosition", xy(0.25, 0.25)},
                              {"HorizontalEdge", "BothEdge"},
                              {"VerticalEdge", "BothEdge"},
                              {"StretchWidthEnable", true}}));
    // A share of 0.25 from the left is -0.5 + 0.25, and one from the bottom is 0.5 - 0.25, as y
    // turns over.
    CHECK(both->relateAnchorx == -0.25);
    CHECK(both->relateAnchory == 0.25);
    // Docked to both edges and stretched, the node has both margins, and those that the record
    // leaves out are 0.
    CHECK(both->leftMargin == 0);
    CHECK(both->rightMargin == 0);
}

TEST_CASE("the record's type and the designer's remark pick the widget") {
    // For a check box the remark must begin with the pair that names the kind: another pair before
    // it, or a missing key, leaves the plain Switch. The list view's kind is found even after a
    // note.
    const struct {
        const char *ctype, *userData, *type;
    } cases[] = {
        {"ButtonObjectData", "", "gameui.Button"},
        {"PanelObjectData", "", "gameui.Node"},
        {"ListViewObjectData", "x = ListViewPanel2", "gameui.ListViewPanel2"},
        {"ListViewObjectData", "note, kind=ListViewPanelEx", "gameui.ListViewEx"},
        {"CheckBoxObjectData", "x = ButtonSwitch", "gameui.ButtonSwitch"},
        {"CheckBoxObjectData", "id = 3, x = ButtonSwitch", "gameui.Switch"},
        {"CheckBoxObjectData", "= ButtonSwitch", "gameui.Switch"},
    };
    for (const auto& c : cases) {
        CAPTURE(c.userData);
        CHECK(One(Value::of({{"ctype", c.ctype}, {"UserData", c.userData}}))->type == c.type);
    }
}

TEST_CASE("what widgets show") {
    const Value normal = Value::of({{"Type", "Normal"}, {"Path", "a.png"}});
    const Value frame = Value::of({{"Type", "PlistSubImage"}, {"Path", "b"}, {"Plist", "s.plist"}});
    const One button(Value::of({{"ctype", "ButtonObjectData"},
                                {"NormalFileData", normal},
                                {"PressedFileData", frame},
                                {"DisabledFileData", Value::of({{"Type", "MarkedSubImage"}})},
                                {"ButtonText", "${ID_OK}"},
                                {"HorizontalAlignmentType", "HT_Center"},
                                {"TextColor", Value::of({{"G", 0}})},
                                {"Scale9Enable", true},
                                {"Scale9OriginX", 4},
                                {"Scale9Width", 10},
                                {"Scale9Height", 6}}));
    const Description& d = *button.operator->();
    CHECK(what<ImageRecord>(d, "normal").image == "a.png");
    // Insets are far edges, not sizes: an origin of 4 and a width of 10 end at 14. The missing
    // vertical origin counts as 0, so the height of 6 ends at 6.
    CHECK(what<ImageRecord>(d, "normal").inset->right == 14);
    CHECK(what<SpriteRecord>(d, "pressed").sets == "s.plist");
    CHECK(what<SpriteRecord>(d, "pressed").inset->bottom == 6);
    // A file entry of a type that names no usable picture leaves the role without a record, and
    // the conversion still succeeds.
    CHECK(!d.record("disabled"));
    CHECK(what<TextRecord>(d, "text").text == "${ID_OK}");
    // No font size is given, so this is the default.
    CHECK(what<TextRecord>(d, "text").fontHeight == 24);
    CHECK(what<TextRecord>(d, "text").horiAlignmentType == 1);
    CHECK(what<TextRecord>(d, "text").textColor->g == 0);

    const One nested(Value::of({{"ctype", "ProjectNodeObjectData"},
                                {"FileData", Value::of({{"Path", "ui.v2/general/pop_a.csd"}})}}));
    // A nested layout is named by its source file, and the converter swaps the ending for that of
    // the converted one.
    CHECK(nested->ccsPath == "ui.v2/general/pop_a.layd");
}

TEST_CASE("timelines speak of the widget's own values") {
    const Value nodes = Value::list({Value::of({{"Name", "a"},
                                                {"ActionTag", 7},
                                                {"Position", xy(100, 40)},
                                                {"Size", xy(10, 10)},
                                                {"HorizontalEdge", "RightEdge"}})});
    const auto line = [](const char* property, Value frame) {
        return Value::of({{"ActionTag", 7}, {"Property", property}, {"Frames", Value::list({frame})}});
    };
    const Value timelines = Value::list({
        line("Position", Value::of({{"FrameIndex", 3}, {"X", 130}, {"Y", 50}})),
        line("AnchorPoint", Value::of({{"X", 0.5}, {"Y", 0.5}, {"Tween", false}})),
        line("Skew", Value::of()),
        Value::of({{"ActionTag", 8}, {"Property", "Scale"}, {"Frames", Value::list({xy(1, 1)})}}),
    });
    const auto clip = [](const char* name, int start, int end) {
        return Value::of({{"Name", name}, {"StartIndex", start}, {"EndIndex", end}});
    };
    const Conversion c = procData(document(
        nodes, timelines, Value::list({clip("in", 0, 5), clip("out", 6, 9), clip("in", 1, 2)}), 0.5));
    REQUIRE(c.layout);
    const ActionData& data = c.layout->actionData;
    // The document's speed is a factor on 60 frames a second, so 0.5 gives 30.
    CHECK(data.fps == 30);
    // Two clips share this name, and the later one in the list wins.
    CHECK(data.trailers.at("in").start == 1);
    CHECK(data.trailers.at("out").end == 9);
    REQUIRE(data.timelines.size() == 2);
    // Docked at the right edge at -10, and moved by (30, 10) with y upwards.
    CHECK(data.timelines[0].node == "a");
    // Frames hold places in the document's own terms, so they are turned into shifts from the
    // node's place: 130 - 100 = 30, added to -10, is 20. Upwards by 10 from -40 is -50.
    CHECK(data.timelines[0].frames[0].x == 20);
    CHECK(data.timelines[0].frames[0].y == -50);
    CHECK(data.timelines[1].frames[0].x == 0);
    CHECK(!data.timelines[1].frames[0].tween);
    CHECK(c.warnings == std::vector<std::string>{"Action Property:Skew not supported yet."});
}

TEST_CASE("what is no layout names its fault and its place") {
    CHECK(procData(Value()).error == "ObjectData is missing");
    const Value particle = Value::of({{"Name", "fx"}, {"ctype", "ParticleObjectData"}});
    const Value box = Value::of({{"Name", "box"}, {"Children", Value::list({particle})}});
    // The path leads from the root to the faulty node. A node goes by its name, while the root,
    // having none, goes by its type.
    CHECK(procData(document(Value::list({box}))).error == "GameLayerObjectData/box/fx: FileData is missing");

    // A node that holds itself, and one that is named again and again.
    const Value loop = Value::of({{"Name", "loop"}});
    // The list holds the very value it is set on, so walking down it never ends and the converter
    // has to give up by itself.
    loop.set("Children", Value::list({loop}));
    CHECK(!procData(document(Value::list({loop}))).layout);
    // This cuts the circle, so the value no longer holds itself.
    loop.set("Children", nullptr);
    Value many = Value::of();
    // Each round names the value before it twice, so some 40 small tables stand for about 2 to the
    // power of 40 nodes. The nesting is finite, but the converter must refuse long before it has
    // visited them all.
    for (int i = 0; i < 40; ++i) many = Value::of({{"Children", Value::list({many, many})}});
    CHECK(!procData(document(Value::list({many}))).layout);
}
