// What a layout file becomes: a tree of widget descriptions and the clips that move them.
#pragma once

#include "engine/core/value.h"
#include "engine/view/color.h"
#include "engine/view/effects.h"
#include "engine/view/geometry.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace gameui {
// An inset is the four lines that cut a picture in nine, in its own units from its left and top.
struct ImageRecord {
    std::string image; // a picture file
    std::optional<Box> inset;
};
struct SpriteRecord {
    std::string sets, action; // a sheet's property list, and the name of a frame in it
    std::optional<Box> inset;
};
struct TextRecord {
    std::string text;   // may hold text keys
    std::string bmfont; // a bitmap font; none: letters in a style
    std::string style;  // a named style of type faces, such as "title"; none: the toolkit's own font
    double fontHeight = 24;
    double outline = 0; // width of the stroke behind the letters; half of it shows
    std::optional<Color> outlineColor;
    int horiAlignmentType = 0; // 0 left, 1 centred, 2 right
    std::optional<Color> textColor;
    enum class Fit { none, wrap, shrink, ellipsis } fit = Fit::none; // to the widget's width and height
    bool title = false; // in the middle of the widget, a little off its edges; else it lies by its anchor
};
// Fills the widget's rectangle.
struct RectRecord {
    Color color;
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
    enum class Shown { always, on, off } shownFor = Shown::always; // in which state of its father, a switch
    std::optional<Color> color;                                    // masks the widget with its children
    std::optional<Blend> blendEff;
    // Distances from the father's edges that the widget keeps when the father is resized.
    std::optional<double> leftMargin, rightMargin, topMargin, bottomMargin;
    std::vector<PresentationRecord> pssData;
    std::vector<Description> childs;

    double percent = 0;  // of a slider (0 to 100) or a loading bar (0 to 1)
    double sink = 0;     // how far what stands on a button goes down with its pressed face
    std::string ccsPath; // the file that a nested-file widget shows
    ListData list;
    ScrollData scroll;
    Value own; // a table of what only kinds of widgets read that were added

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
//       ObjectData = node,                                    the root; needs Size
//       Animation = {Speed = 0.5, Timelines = {timeline}},    Speed 1 is 60 frames a second
//       AnimationList = {{Name = "in", StartIndex = 0, EndIndex = 12}}}}}
//
// A node. All may be left out, and y points up in what it says:
//
//   ctype                            picks the widget, see below; any other is a plain container
//   UserData                         "x = ButtonSwitch", "x = ListViewPanel2" or "x = ListViewPanelEx" picks
//                                    another one (the first "word = word" counts)
//   Name                             the symbol's name
//   Size, Position {X, Y}            the position counts from the father's lower left corner
//   AnchorPoint {ScaleX, ScaleY}     0..1 from the lower left corner, which it is without one
//   Scale {ScaleX, ScaleY}           factors
//   Rotation                         degrees
//   Alpha, CColor {R, G, B}          0..255
//   BlendFunc {Src, Dst}             OpenGL's numbers
//   VisibleForFrame                  false: hidden
//   TouchEnable, ClipAble            true: takes touches; cuts its children
//   ShownFor                         on, off: seen only while the switch that it is a child of is so
//   ActionTag                        the number by which timelines find the node
//   HorizontalEdge                   LeftEdge, RightEdge: docked there at LeftMargin, RightMargin
//                                    BothEdge: at the share PrePosition.X of the father's width
//   VerticalEdge                     TopEdge, BottomEdge, BothEdge: likewise
//   StretchWidthEnable               true: keeps its margins when the father is resized; with BothEdge it
//   StretchHeightEnable              becomes wider or higher, else it grows with the father
//   FileData                         a picture, under the role "default"
//   Scale9Enable, Scale9OriginX, Scale9OriginY, Scale9Width, Scale9Height
//                                    the middle part of its pictures, which are cut in nine
//   LabelText                        a text, under the role "text"
//   FontSize, TextColor {R, G, B}    of its texts; 24 and white
//   HorizontalAlignmentType          HT_Center, HT_Right
//   FontStyle                        its faces by name; with OutlineSize and OutlineColor {R, G, B} of the
//                                    stroke behind the letters
//   LabelBMFontFile_CNB {Path}       or a bitmap font
//   TextFit                          wrap, shrink, ellipsis: keeps the text within Size
//   ComboBoxIndex = 1                SingleColor {R, G, B} with BackColorAlpha lies behind it all
//   Children                         a list of nodes; the first is drawn furthest back
//
// A picture is {Type = "Normal", Path = file} or {Type = "PlistSubImage", Plist = sheet, Path = frame}. Paths
// are relative to the toolkit's base URI. Some records read more:
//
//   SpriteObjectData, ImageViewObjectData, PanelObjectData, LayerObjectData, SingleNodeObjectData
//   TextObjectData, TextBMFontObjectData
//   ButtonObjectData                 NormalFileData, PressedFileData, DisabledFileData, ButtonText;
//                                    Sink: how far text and children go down while it is pressed
//   CheckBoxObjectData               NormalBackFileData, PressedBackFileData, DisableBackFileData,
//   ButtonSwitchObjectData           NodeNormalFileData, NodeDisableFileData
//   LoadingBarObjectData             ImageFileData; ProgressInfo, its filled part: 0..1
//   SliderObjectData                 BackGroundData, ProgressBarData, BallNormalData, BallPressedData,
//                                    BallDisabledData; PercentInfo: 0..100
//   ProjectNodeObjectData            FileData.Path: another layout file
//   ParticleObjectData               FileData.Path: an emitter's property list
//   ScrollViewObjectData             ScrollDirectionType (Vertical, Horizontal, Vertical_Horizontal),
//                                    IsBounceEnabled, InnerNodeSize {Width, Height}
//   ListViewObjectData               DirectionType (when it is there, the list is vertical), VerticalType,
//   ListViewObjectData2              HorizontalType, IsBounceEnabled, ItemMargin
//   ListViewObjectDataEx
//
// A timeline is {ActionTag, Property, Frames}, and a frame {FrameIndex, Tween, EasingData {Type}} with
//
//   Position, Scale, AnchorPoint     X, Y: as in the node
//   RotationSkew                     X: degrees
//   Alpha                            Value: 0..255
//   VisibleForFrame                  Value: true or false
//   FileData                         TextureFile: a picture, for the role "default"
//
// `extension` takes the place of that of nested files.
Conversion procData(const Value& document, std::string_view extension = ".layd");
} // namespace gameui
