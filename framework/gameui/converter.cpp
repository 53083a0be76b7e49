#include "framework/gameui/converter.h"

#include "engine/io/uri.h"

#include <array>
#include <cctype>
#include <cmath>
#include <numbers>

namespace gameui {
namespace {
constexpr double behindAll = 255, behindText = 10, aboveBack = 5; // depths

// One table may be named many times, and even hold itself.
constexpr int maxDepth = 60, maxNodes = 20000;

struct Kind {
    std::string_view ctype, widget;
};
constexpr auto kinds = std::to_array<Kind>({
    {"SpriteObjectData", "gameui.Sprite"},
    {"ButtonObjectData", "gameui.Button"},
    {"TextBMFontObjectData", "gameui.Label"},
    {"TextObjectData", "gameui.Label"},
    {"ParticleObjectData", "gameui.ParticleEmitter"},
    {"CheckBoxObjectData", "gameui.Switch"},
    {"ButtonSwitchObjectData", "gameui.ButtonSwitch"},
    {"LoadingBarObjectData", "gameui.LoadingBar"},
    {"SliderObjectData", "gameui.Slider"},
    {"ProjectNodeObjectData", "gameui.CCSRoot"},
    {"ScrollViewObjectData", "gameui.WaterflowLayoutPanel"},
    {"ListViewObjectData", "gameui.ListViewPanel"},
    {"ListViewObjectData2", "gameui.ListViewPanel2"},
    {"ListViewObjectDataEx", "gameui.ListViewEx"},
});
constexpr auto customKinds = std::to_array<Kind>({
    {"ButtonSwitch", "gameui.ButtonSwitch"},
    {"ListViewPanel2", "gameui.ListViewPanel2"},
    {"ListViewPanelEx", "gameui.ListViewEx"},
});

template <class Kinds> std::string_view widgetOf(const Kinds& table, std::string_view ctype) {
    for (const Kind& kind : table)
        if (kind.ctype == ctype) return kind.widget;
    return {};
}

// The right-hand word of the first "word = word".
std::string_view customType(std::string_view text) {
    const auto isWord = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) != 0; };
    for (size_t equals = text.find('='); equals != text.npos; equals = text.find('=', equals + 1)) {
        size_t left = equals, right = equals + 1;
        while (left > 0 && text[left - 1] == ' ') --left;
        while (right < text.size() && text[right] == ' ') ++right;
        size_t end = right;
        while (end < text.size() && isWord(text[end])) ++end;
        if (left > 0 && isWord(text[left - 1]) && end > right) return text.substr(right, end - right);
    }
    return {};
}

bool isOneOf(std::string_view text, std::initializer_list<std::string_view> these) {
    for (const auto one : these)
        if (one == text) return true;
    return false;
}

double radians(double degrees) {
    return degrees * std::numbers::pi / 180;
}
} // namespace

double number(const Value& value, double otherwise) {
    const double n = value.number(otherwise);
    return std::isfinite(n) ? n : otherwise;
}

Color rgb(const Value& value) {
    return {number(value["R"], 255) / 255, number(value["G"], 255) / 255, number(value["B"], 255) / 255};
}

std::optional<Color> colorOf(const Value& list) {
    if (!list.isTable()) return {};
    return Color{number(list[1], 1), number(list[2], 1), number(list[3], 1), number(list[4], 1)};
}

std::optional<Box> boxOf(const Value& list) {
    if (!list.isTable()) return {};
    return Box{number(list[1]), number(list[2]), number(list[3]), number(list[4])};
}

std::optional<std::variant<ImageRecord, SpriteRecord>> file(const Value& reference) {
    const std::string& type = reference["Type"].text();
    if (isOneOf(type, {"Normal", "Default"})) return ImageRecord{reference["Path"].text(), {}};
    if (type == "PlistSubImage") return SpriteRecord{reference["Plist"].text(), reference["Path"].text(), {}};
    return {};
}

void Converter::fail(const std::string& what) {
    if (!error_.empty()) return;
    for (const std::string& name : path_) error_ += name + "/";
    if (!error_.empty()) error_.back() = ':', error_ += ' ';
    error_ += what;
}

const Value& Converter::need(const Value& record, const char* key) {
    const Value& value = record[key];
    if (value.isNothing()) fail(std::string(key) + " is missing");
    return value;
}

Conversion Converter::convert(const Value& document) {
    const Value& content = document["Content"]["Content"];
    const Value& root = need(content, "ObjectData");
    need(root, "Size");
    auto layout = std::make_shared<Layout>();
    if (error_.empty()) layout->root = node(root);
    if (error_.empty()) actions(content, layout->actionData);
    if (!error_.empty()) return {nullptr, error_, {}};
    return {std::move(layout), {}, std::move(warnings_)};
}

Description Converter::node(const Value& record) {
    Description d;
    const std::string& ctype = record["ctype"].text();
    d.name = record["Name"].text();
    path_.push_back(!d.name.empty() ? d.name : !ctype.empty() ? ctype : "node");
    if (path_.size() > maxDepth || ++nodes_ > maxNodes) fail("too many nodes");

    std::string_view type = widgetOf(customKinds, customType(record["UserData"].text()));
    if (type.empty()) type = widgetOf(kinds, ctype);
    d.type = type.empty() ? "gameui.Node" : type;

    place(record, d);
    look(record, d);
    extra(record, d);
    if (const Value& tag = record["ActionTag"]; tag.isNumber()) {
        const Value& position = record["Position"];
        tagged_[number(tag, -1)] = {
            d.name, position.isTable(), number(position["X"]), number(position["Y"]), d.x, d.y};
    }
    if (const Table* children = record["Children"].table()) {
        for (const Value& child : children->list()) {
            if (!error_.empty()) break;
            d.childs.push_back(node(child));
        }
    }
    path_.pop_back();
    return d;
}

void Converter::place(const Value& record, Description& d) {
    const Value& anchor = record["AnchorPoint"];
    d.anchorx = number(anchor["ScaleX"]) - 0.5;
    d.anchory = 0.5 - number(anchor["ScaleY"]);
    d.width = number(record["Size"]["X"]);
    d.height = number(record["Size"]["Y"]);
    d.x = number(record["Position"]["X"]);
    d.y = -number(record["Position"]["Y"]);
    dock(record, d);
    stretch(record, d);
    d.scalex = number(record["Scale"]["ScaleX"], 1);
    d.scaley = number(record["Scale"]["ScaleY"], 1);
    d.rotation = radians(number(record["Rotation"]));
}

void Converter::dock(const Value& record, Description& d) {
    const std::string &across = record["HorizontalEdge"].text(), &down = record["VerticalEdge"].text();
    if (isOneOf(across, {"LeftEdge", "RightEdge"}) || isOneOf(down, {"TopEdge", "BottomEdge"}))
        need(record, "Size");
    if (across == "BothEdge" || down == "BothEdge") need(record, "PrePosition");
    const Value& part = record["PrePosition"];

    if (across == "LeftEdge") {
        d.relateAnchorx = -0.5;
        d.x = d.width * (0.5 + d.anchorx) + number(record["LeftMargin"]);
    } else if (across == "RightEdge") {
        d.relateAnchorx = 0.5;
        d.x = -(number(record["RightMargin"]) + (0.5 - d.anchorx) * d.width);
    } else if (across == "BothEdge") {
        d.relateAnchorx = number(part["X"], 0.5) - 0.5;
        d.x = 0;
    }
    if (down == "TopEdge") {
        d.relateAnchory = -0.5;
        d.y = d.height * (0.5 + d.anchory) + number(record["TopMargin"]);
    } else if (down == "BottomEdge") {
        d.relateAnchory = 0.5;
        d.y = -(number(record["BottomMargin"]) + (0.5 - d.anchory) * d.height);
    } else if (down == "BothEdge") {
        d.relateAnchory = 0.5 - number(part["Y"], 0.5);
        d.y = 0;
    }
}

void Converter::stretch(const Value& record, Description& d) {
    if (record["StretchWidthEnable"].truth()) {
        const std::string& edge = record["HorizontalEdge"].text();
        if (edge != "RightEdge") d.leftMargin = number(record["LeftMargin"]);
        if (isOneOf(edge, {"RightEdge", "BothEdge"})) d.rightMargin = number(record["RightMargin"]);
    }
    if (record["StretchHeightEnable"].truth()) {
        const std::string& edge = record["VerticalEdge"].text();
        if (isOneOf(edge, {"TopEdge", "BothEdge"})) d.topMargin = number(record["TopMargin"]);
        if (edge != "TopEdge") d.bottomMargin = number(record["BottomMargin"]);
    }
}

void Converter::look(const Value& record, Description& d) {
    d.alpha = number(record["Alpha"], 255) / 255;
    if (record["CColor"].isTable()) d.color = rgb(record["CColor"]);
    if (const Value& blend = record["BlendFunc"]; blend.isTable()) {
        d.blendEff = Blend::numbered(blend["Src"].whole(), blend["Dst"].whole());
        // Colours arrive here multiplied by their alpha.
        if (d.blendEff->src == BlendFactor::srcAlpha) d.blendEff->src = BlendFactor::one;
    }
    d.visible = record["VisibleForFrame"].isNothing() || record["VisibleForFrame"].truth();
    d.touchEnable = record["TouchEnable"].truth();
    d.clipAble = record["ClipAble"].truth();
    const std::string& state = record["ShownFor"].text();
    d.shownFor = state == "on"    ? Description::Shown::on
                 : state == "off" ? Description::Shown::off
                                  : Description::Shown::always;

    if (isOneOf(record["ctype"].text(), {"ImageViewObjectData", "SpriteObjectData", "PanelObjectData",
                                         "LayerObjectData", "ScrollViewObjectData"}))
        picture(record, "FileData", "default", behindText, d);
    if (record["LabelText"].isText()) text(record, "LabelText", 0, d);
    if (record["ComboBoxIndex"].number() == 1) {
        const RectRecord colour{rgb(need(record, "SingleColor"))};
        d.pssData.push_back({"color", colour, behindAll, number(record["BackColorAlpha"], 255) / 255});
    }
}

void Converter::picture(const Value& record, const char* key, const char* role, double z, Description& d,
                        bool nineSlice) {
    auto found = file(record[key]);
    if (!found) return;
    if (nineSlice && record["Scale9Enable"].truth()) {
        const double left = number(record["Scale9OriginX"]), top = number(record["Scale9OriginY"]);
        const Box inset{left, top, left + number(record["Scale9Width"]),
                        top + number(record["Scale9Height"])};
        std::visit([&](auto& what) { what.inset = inset; }, *found);
    }
    std::visit([&](auto& what) { d.pssData.push_back({role, std::move(what), z, 1}); }, *found);
}

void Converter::text(const Value& record, const char* key, double z, Description& d) {
    TextRecord what;
    what.text = record[key].text();
    what.bmfont = record["LabelBMFontFile_CNB"]["Path"].text();
    what.fontHeight = number(record["FontSize"], 24);
    const Value& alignment = record["HorizontalAlignmentType"];
    if (!alignment.isNothing() && alignment.text() != "HT_Left")
        what.horiAlignmentType = alignment.text() == "HT_Center" ? 1 : 2;
    if (record["TextColor"].isTable()) what.textColor = rgb(record["TextColor"]);
    what.style = record["FontStyle"].text();
    what.outline = number(record["OutlineSize"]);
    if (record["OutlineColor"].isTable()) what.outlineColor = rgb(record["OutlineColor"]);
    const std::string& fit = record["TextFit"].text();
    what.fit = fit == "wrap"       ? TextRecord::Fit::wrap
               : fit == "shrink"   ? TextRecord::Fit::shrink
               : fit == "ellipsis" ? TextRecord::Fit::ellipsis
                                   : TextRecord::Fit::none;
    what.title = d.type == "gameui.Button";
    d.pssData.push_back({"text", std::move(what), z, 1});
}

void Converter::extra(const Value& record, Description& d) {
    const std::string& ctype = record["ctype"].text();
    if (ctype == "ButtonObjectData") {
        picture(record, "NormalFileData", "normal", behindText, d);
        picture(record, "PressedFileData", "pressed", behindText, d);
        picture(record, "DisabledFileData", "disabled", behindText, d);
        if (record["ButtonText"].isText()) text(record, "ButtonText", 0, d);
        d.sink = number(record["Sink"]);
    } else if (isOneOf(ctype, {"CheckBoxObjectData", "ButtonSwitchObjectData"})) {
        picture(record, "NormalBackFileData", "normalBack", behindText, d, false);
        picture(record, "PressedBackFileData", "pressBack", behindText, d, false);
        picture(record, "DisableBackFileData", "disableBack", behindText, d, false);
        picture(record, "NodeNormalFileData", "nodeNormal", aboveBack, d, false);
        picture(record, "NodeDisableFileData", "nodeDisable", aboveBack, d, false);
    } else if (ctype == "LoadingBarObjectData") {
        d.percent = number(record["ProgressInfo"], 0.5);
        picture(record, "ImageFileData", "image", behindText, d, false);
    } else if (ctype == "SliderObjectData") {
        d.percent = number(record["PercentInfo"]);
        picture(record, "BackGroundData", "backGround", behindText, d);
        picture(record, "ProgressBarData", "progressBar", behindText, d);
        picture(record, "BallNormalData", "ballNormal", 0, d);
        picture(record, "BallPressedData", "ballPressed", 0, d);
        picture(record, "BallDisabledData", "ballDisabled", 0, d);
    } else if (ctype == "ProjectNodeObjectData") {
        const std::string& path = record["FileData"]["Path"].text();
        if (!path.empty())
            d.ccsPath = extension_.empty() ? path : uri::splitext(path).first.append(extension_);
    } else if (ctype == "ParticleObjectData") {
        d.pssData.push_back({"particle", ParticleRecord{need(record, "FileData")["Path"].text()}, 0, 1});
    } else if (ctype == "ScrollViewObjectData") {
        using Direction = ScrollData::Direction;
        const Value& direction = record["ScrollDirectionType"];
        if (!direction.isNothing())
            d.scroll.scrollDirectionType = direction.text() == "Vertical"     ? Direction::vertical
                                           : direction.text() == "Horizontal" ? Direction::horizontal
                                                                              : Direction::both;
        d.scroll.innerWidth = number(record["InnerNodeSize"]["Width"]);
        d.scroll.innerHeight = number(record["InnerNodeSize"]["Height"]);
        d.scroll.isBounceEnabled = record["IsBounceEnabled"].truth();
    } else if (ctype.starts_with("ListViewObjectData")) {
        const auto side = [](const Value& type, std::string_view far) {
            return type.isNothing() ? 0 : type.text() == far ? 2 : 1;
        };
        d.list.vertical = !record["DirectionType"].isNothing();
        d.list.verticalType = side(record["VerticalType"], "Align_Bottom");
        d.list.horizontalType = side(record["HorizontalType"], "Align_Right");
        d.list.isBounceEnabled = record["IsBounceEnabled"].truth();
        d.list.itemMargin = number(record["ItemMargin"]);
    }
}

const PresentationRecord* Description::record(std::string_view role) const {
    for (const PresentationRecord& one : pssData)
        if (one.role == role) return &one;
    return nullptr;
}

Conversion procData(const Value& document, std::string_view extension) {
    return Converter(extension).convert(document);
}
} // namespace gameui
