// What a layout file becomes: a tree of widget descriptions and the clips that move them.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

class Value;

namespace gameui {
struct Rgb {
    double r = 1, g = 1, b = 1;
};

// The four lines that cut a picture in nine, in its own pixels from its left and top.
struct Inset {
    double left = 0, top = 0, right = 0, bottom = 0;
};

struct ImageRecord {
    std::string image; // a picture file
    std::optional<Inset> inset;
};
struct SpriteRecord {
    std::string sets, action; // a sheet's property list, and the name of a frame in it
    std::optional<Inset> inset;
};
struct TextRecord {
    std::string text;   // may hold text keys
    std::string bmfont; // a bitmap font; none: the toolkit's own font
    double fontHeight = 24;
    int horiAlignmentType = 0; // 0 left, 1 centred, 2 right
    std::optional<Rgb> textColor;
    std::string style;  // a named style of type faces, such as "title"; none: the toolkit's own font
    double outline = 0; // width of the stroke behind the letters; half of it shows
    std::optional<Rgb> outlineColor;
    enum class Fit { none, wrap, shrink, ellipsis } fit = Fit::none; // to the widget's width and height
};
// Fills the widget's rectangle.
struct RectRecord {
    Rgb color;
};
struct ParticleRecord {
    std::string path; // an emitter's property list
};

// Something that a widget shows, under a role that the widget knows it by.
struct PresentationRecord {
    std::string role;
    std::variant<ImageRecord, SpriteRecord, TextRecord, RectRecord, ParticleRecord> what;
    double z = 0; // a larger depth lies further back
    double alpha = 1;
};

// Nested files lie in the whole content area; lists are filled at run time.
struct ListData {
    bool vertical = false;  // DirectionType is there
    int verticalType = 0;   // Align_Bottom 2, another 1, absent 0
    int horizontalType = 0; // Align_Right 2, another 1, absent 0
    bool isBounceEnabled = false;
    double itemMargin = 0;
};
struct ScrollData {
    enum class Direction { none, vertical, both, horizontal } scrollDirectionType = Direction::none;
    double innerWidth = 0, innerHeight = 0;
    bool isBounceEnabled = false;
};

// Lengths are design pixels with y downwards, angles radians. An anchor lies between -0.5 (left, top) and 0.5
// (right, bottom) of a size. x and y lead from the father's point at the relative anchor to the widget's
// anchor.
struct Description {
    std::string type; // of widget, such as gameui.Button
    std::string name; // empty: no symbol
    double x = 0, y = 0, width = 0, height = 0;
    double anchorx = 0, anchory = 0, relateAnchorx = -0.5, relateAnchory = 0.5;
    double scalex = 1, scaley = 1, rotation = 0;
    double alpha = 1;
    bool visible = true, touchEnable = false, clipAble = false;
    std::optional<Rgb> color;                    // masks the widget with its children
    std::optional<std::pair<int, int>> blendEff; // source and destination factor, as OpenGL numbers them
    // Distances from the father's edges that the widget keeps when the father is resized.
    std::optional<double> leftMargin, rightMargin, topMargin, bottomMargin;
    std::vector<PresentationRecord> pssData;
    std::vector<Description> childs;

    double percent = 0;  // of a slider (0 to 100) or a loading bar (0 to 1)
    double sink = 0;     // how far what stands on a button goes down with its pressed face
    std::string ccsPath; // the file that a nested-file widget shows
    ListData list;
    ScrollData scroll;

    const PresentationRecord* record(std::string_view role) const;
};

enum class Property { position, scale, rotation, anchor, alpha, visible, texture };

// Values are the widget's own: its position, scale factors, an angle in x, an anchor, an alpha or a flag in
// x.
struct Keyframe {
    double frame = 0;
    bool tween = true; // else the value holds until the next keyframe
    int easing = 0;    // a code of framework/motion/easing.h
    double x = 0, y = 0;
    std::optional<PresentationRecord> texture;
};

// One property of one widget. There is at least one keyframe, and their frames grow.
struct Timeline {
    std::string node; // the widget's name
    Property property;
    std::vector<Keyframe> frames;
};

struct Clip {
    int start = 0, end = 0;
};

struct ActionData {
    double fps = 60;
    std::vector<Timeline> timelines;
    std::map<std::string, Clip, std::less<>> trailers; // the clips by name
};

struct Layout {
    Description root;
    ActionData actionData;
};

// Nothing and what is wrong where, when the document is no layout.
struct Conversion {
    std::shared_ptr<const Layout> layout;
    std::string error;
    std::vector<std::string> warnings;
};

// Reads the tree of records that a layout file holds:
//
//   {Content = {Content = {
//       ObjectData = node,                                          the root; needs Size
//       Animation = {Speed = 0.5, Timelines = {timeline ...}},      Speed 1 is 60 frames a second
//       AnimationList = {{Name = "in", StartIndex = 0, EndIndex = 12} ...}}}}
//
// A node. All but ctype may be left out, and y points up in what it says:
//   ctype                                       picks the widget, see below; any other is a plain container
//   UserData                                    "x = ButtonSwitch", "x = ListViewPanel2", "x =
//   ListViewPanelEx"
//                                               pick another one (the first "word = word" counts)
//   Name                                        the symbol's name
//   Size, Position {X, Y}                       position from the father's lower left corner
//   AnchorPoint {ScaleX, ScaleY}                0..1 from the lower left, (0, 0) without it
//   Scale {ScaleX, ScaleY}; Rotation            factors; degrees
//   Alpha; CColor {R, G, B}                     0..255
//   BlendFunc {Src, Dst}                        OpenGL's numbers
//   VisibleForFrame; TouchEnable; ClipAble      flags; true, false and false without them
//   ActionTag                                   a number that timelines find the node by
//   HorizontalEdge                              LeftEdge, RightEdge: docked there by LeftMargin, RightMargin;
//                                               BothEdge: at PrePosition.X of the father's width
//   VerticalEdge                                TopEdge, BottomEdge, BothEdge: likewise
//   StretchWidthEnable, StretchHeightEnable     keeps its margins when the father is resized
//   FileData                                    a picture, under the role "default"
//   Scale9Enable, Scale9OriginX, Scale9OriginY, Scale9Width, Scale9Height    cuts its pictures in nine
//   LabelText                                   a text, under the role "text"; with FontSize, TextColor {R,
//   G, B},
//                                               LabelBMFontFile_CNB {Path} and HorizontalAlignmentType
//                                               (HT_Center, HT_Right)
//   FontStyle, OutlineSize, OutlineColor {R, G, B}    the text's faces by name, and the stroke behind it
//   TextFit                                     wrap, shrink, ellipsis: keeps the text within Size
//   ComboBoxIndex = 1, SingleColor {R, G, B}, BackColorAlpha    a colour behind it all
//   Children                                    a list of nodes; the first is drawn furthest back
//
// A picture is {Type = "Normal", Path = file} or {Type = "PlistSubImage", Plist = sheet, Path = frame}.
//
//   ctype                     also reads
//   SpriteObjectData, ImageViewObjectData, PanelObjectData, LayerObjectData, SingleNodeObjectData
//   TextObjectData, TextBMFontObjectData
//   ButtonObjectData          NormalFileData, PressedFileData, DisabledFileData, ButtonText
//                             Sink: how far text and children go down while it is pressed
//   CheckBoxObjectData, ButtonSwitchObjectData    NormalBackFileData, PressedBackFileData,
//   DisableBackFileData,
//                             NodeNormalFileData, NodeDisableFileData
//   LoadingBarObjectData      ImageFileData; ProgressInfo: the filled part, 0..1
//   SliderObjectData          BackGroundData, ProgressBarData, BallNormalData, BallPressedData,
//   BallDisabledData;
//                             PercentInfo: 0..100
//   ProjectNodeObjectData     FileData.Path: another layout file
//   ScrollViewObjectData      ScrollDirectionType (Vertical, Horizontal, Vertical_Horizontal),
//   IsBounceEnabled,
//                             InnerNodeSize {Width, Height}
//   ListViewObjectData, ListViewObjectData2, ListViewObjectDataEx    DirectionType (there: vertical),
//   VerticalType,
//                             HorizontalType, IsBounceEnabled, ItemMargin
//   ParticleObjectData        FileData.Path: an emitter's property list
//
// A timeline is {ActionTag, Property, Frames}; a frame {FrameIndex, Tween, EasingData {Type}} with
//   Position, Scale, AnchorPoint    X, Y        as in the node
//   RotationSkew                    X           degrees
//   Alpha; VisibleForFrame          Value       0..255; a flag
//   FileData                        TextureFile a picture, for the role "default"
//
// `extension` takes the place of that of nested files.
Conversion procData(const Value& document, std::string_view extension = ".layd");
} // namespace gameui
