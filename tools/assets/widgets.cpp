// What shows something, or is touched.
#include "tools/assets/fault.h"
#include "tools/assets/nodes.h"

Value colour(const std::string& text) {
    // The length is tested first, so text[0] is there to be read, and the conversion below meets
    // six hexadecimal digits: "#FFF8E6" gives 255, 248 and 230.
    if (text.size() != 7 || text[0] != '#' ||
        text.find_first_not_of("0123456789abcdefABCDEF", 1) != text.npos)
        throw Fault("a colour is written #RRGGBB", text);
    const int rgb = std::stoi(text.substr(1), nullptr, 16);
    return Value::of({{"R", rgb >> 16}, {"G", rgb >> 8 & 255}, {"B", rgb & 255}});
}

void cutLines(const Value& node, const DrawnPicture& picture, const std::string& name) {
    if (!picture.cut) throw Fault(name + " has no cut lines: it can't stretch", name);
    node.set("Scale9Enable", true);
    // The cuts leave a middle that stretches: a frame 100 wide with 30 cut off on the left and 30
    // on the right keeps 40. The right and bottom cuts count from their own sides, and the lengths
    // include the shadow.
    node.set("Scale9OriginX", picture.cutLeft);
    node.set("Scale9OriginY", picture.cutTop);
    node.set("Scale9Width", picture.width - picture.cutLeft - picture.cutRight);
    node.set("Scale9Height", picture.height - picture.cutTop - picture.cutBottom);
}

void Nodes::sheetFile(const Value& node, const char* key, const std::string& name) const {
    // A picture in a sheet is named by its frame, which is its own name with ".png", together with
    // the sheet's list; one outside a sheet is named by its file.
    const DrawnPicture& picture = pictures_.get(name);
    if (picture.sheet.empty())
        node.set(key, Value::of({{"Type", "Normal"}, {"Path", picture.image}}));
    else
        node.set(key,
                 Value::of({{"Type", "PlistSubImage"}, {"Path", name + ".png"}, {"Plist", picture.sheet}}));
}

const std::string& Nodes::imageOf(const std::string& name) const {
    const DrawnPicture& picture = pictures_.get(name);
    if (picture.image.empty()) throw Fault(name + " lies in a sheet: a bar needs a file of its own", name);
    return picture.image;
}

void Nodes::picture(const Value& source, const Place& place) {
    const DrawnPicture& picture = pictures_.get(source[2].text());
    const Value node = record("SpriteObjectData", source);
    sheetFile(node, "FileData", source[2].text());
    // A sprite draws its frame at the frame's own size, around the node's middle.
    const Extent seen = sizeOf(source);
    // Lengths without the shadow, since the size asked for is that of what is seen.
    const double own = picture.width - picture.left - picture.right,
                 high = picture.height - picture.top - picture.bottom;
    const double sx = seen.width / own, sy = seen.height / high;
    const double turn = source["flip"].truth() ? -1 : 1;
    // A flip is a negative scale across. Scale is left out where it would change nothing.
    if (sx != 1 || sy != 1 || turn < 0) node.set("Scale", point("ScaleX", sx * turn, "ScaleY", sy));
    if (source["color"].isText()) node.set("CColor", colour(source["color"].text()));
    // Placed by what is seen, while the record holds the unscaled size with its shadow.
    const double left = (picture.width - seen.width - sx * (picture.right - picture.left)) / 2,
                 top = (picture.height - seen.height - sy * (picture.bottom - picture.top)) / 2;
    // A picture 120 wide with shadows of 5 and 15, to be seen 200 wide, has sx = 200 / 100 = 2,
    // left = (120 - 200 - 2 * 10) / 2 = -50 and right = -80 + 50 = -30. So the record starts 50
    // inside the box. Doubled around its middle at 110 it reaches from -10 to 230, and without its
    // shadows, now 10 and 30, from 0 to 200.
    const Bleed bleed{left, top, picture.width - seen.width - left, picture.height - seen.height - top};
    Place at = place;
    // The size of a sprite lies in its scale and not in its margins, so on an axis that it should
    // fill it stands in the middle instead, with margins and shift dropped.
    if (at.across.way == Span::Way::fill) at.across = {Span::Way::centre};
    if (at.down.way == Span::Way::fill) at.down = {Span::Way::centre};
    put(source, node, at, bleed, {}, {sx, sy});
}

void Nodes::text(const Value& source, const Place& place) {
    const std::string& words = source[2].text();
    const Value node = record("TextObjectData", source);
    node.set("LabelText", words);
    noteKeys(words);
    // Fonts, sizes, colours and strokes come from styles.
    node.set("FontSize", source["size"].number(22));
    if (source["font"].isText()) node.set("FontStyle", source["font"].text());
    node.set("TextColor", colour(source["color"].text("#FFF8E6")));
    // The colour of the stroke counts only together with an outline.
    if (source["outline"].isNumber()) {
        node.set("OutlineSize", source["outline"].number());
        node.set("OutlineColor", colour(source["stroke"].text("#060C18")));
    }
    // Its letters are drawn from its anchor.
    const std::string align = source["align"].text("center"), rise = source["valign"].text("center");
    // The anchor lies on the side that the text is aligned to, so a longer text grows away from
    // that side. Both numbers count from the left and the top; edge turns y round for the record.
    const double x = align == "left" ? 0 : align == "right" ? 1 : 0.5;
    const double y = rise == "top" ? 0 : rise == "bottom" ? 1 : 0.5;
    if (align != "left") node.set("HorizontalAlignmentType", align == "right" ? "HT_Right" : "HT_Center");
    // Fitting needs a width to fit into, so it is written only for a text that has one or fills
    // its father across.
    if (sizeOf(source).width > 0 || place.across.way == Span::Way::fill)
        node.set("TextFit", source["fit"].text("shrink"));
    put(source, node, place, {}, {x, y});
}

void Nodes::noteKeys(const std::string& words) {
    // Gathers the keys in the result without asking whether there are texts for them. A "${" that
    // is never closed is passed over.
    for (size_t from = words.find("${"); from != words.npos; from = words.find("${", from + 2)) {
        const size_t end = words.find('}', from);
        if (end != words.npos) result_.keys.insert(words.substr(from + 2, end - from - 2));
    }
}

void Nodes::sound(const Value& source, std::initializer_list<const char*> events) {
    const std::string& name = source["name"].text();
    const std::string file = source["sound"].text("sound_button.ogg");
    // A sound is stored under the node's name and the event, such as "buy_evTapped", so a node
    // without a name has none. An empty file name keeps it silent.
    if (name.empty() || file.empty()) return;
    for (const char* event : events) result_.buttonSounds.set(name + event, file);
}

// A button: three looks that stretch, or three pictures.
void Nodes::push(const Value& source, const Place& place) {
    const Value node = record("ButtonObjectData", source);
    node.set("TouchEnable", true);
    sound(source, {"_evTapped"});
    // Stays zero for a button without a picture, which is an area to touch with whatever its
    // children show.
    Bleed bleed;
    const std::string& normal = source["normal"].text();
    if (!normal.empty()) {
        const DrawnPicture& picture = pictures_.get(normal);
        sheetFile(node, "NormalFileData", normal);
        // A look that isn't given falls back to the normal one.
        sheetFile(node, "PressedFileData", source["pressed"].text(normal));
        sheetFile(node, "DisabledFileData", source["disabled"].text(normal));
        // The record has one set of cut lines for its three looks, taken from the normal one, so
        // the others must suit the same lines.
        if (picture.cut) cutLines(node, picture, normal);
        bleed = shadowOf(picture);
    }
    if (source["sink"].isNumber()) node.set("Sink", source["sink"].number());
    // As an argument put runs first: it hangs the button into its father and returns the room for
    // the children. The bleed goes along because the record is larger than that room by it.
    children(source, node, put(source, node, place, bleed), bleed);
}

// A check box shows `mark` over `back` while it is on; a switch has a picture for each of its states.
void Nodes::check(const Value& source, const Place& place) {
    const Value node = record("CheckBoxObjectData", source);
    node.set("TouchEnable", true);
    sound(source, {"_evOn", "_evOff"});
    node.set("CheckedState", true);
    const auto look = [&](const char* key, const char* field, const char* otherwise) {
        // The second field stands in for a missing first; where neither names a picture, the key
        // isn't written.
        const std::string name = source[field].text(source[otherwise].text());
        if (!name.empty()) sheetFile(node, key, name);
    };
    // A switch fills the keys of back and mark with whole pictures of its states. Pressed ones
    // fall back to the state they belong to, and a refused switch looks off unless it has a
    // picture of its own.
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
    children(source, node, put(source, node, place));
}

void Nodes::bar(const Value& source, const Place& place) {
    const Value node = record("LoadingBarObjectData", source);
    node.set("ProgressInfo", source["value"].number(0.5));
    // Since imageOf refuses a picture that lies in a sheet, the type can be written as Normal
    // without a further test.
    node.set("ImageFileData", Value::of({{"Type", "Normal"}, {"Path", imageOf(source[2].text())}}));
    children(source, node, put(source, node, place));
}

void Nodes::slider(const Value& source, const Place& place) {
    const Value node = record("SliderObjectData", source);
    node.set("TouchEnable", true);
    // Written in hundredths: the 0.5 that a bar writes as it is becomes 50 here.
    node.set("PercentInfo", source["value"].number(0.5) * 100);
    node.set("ProgressBarData", Value::of({{"Type", "Normal"}, {"Path", imageOf(source["bar"].text())}}));
    // One picture serves the ball in its three states.
    for (const char* key : {"BallNormalData", "BallPressedData", "BallDisabledData"})
        sheetFile(node, key, source["ball"].text());
    // The returned room is dropped, as a slider places no children.
    put(source, node, place);
}

void Nodes::particles(const Value& source, const Place& place) {
    // The paths of the effects are looked up by name, so they must be known before a layout that
    // uses them is built.
    const auto found = others_.particles.find(source[2].text());
    if (found == others_.particles.end())
        throw Fault("there are no particles " + source[2].text(), source[2].text());
    const Value node = record("ParticleObjectData", source);
    node.set("FileData", Value::of({{"Type", "Normal"}, {"Path", found->second}}));
    put(source, node, place);
}
