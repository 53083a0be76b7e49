/*
 * Turns a property list of the older editor into a layout, and lists the files it refers to. The
 * text is parsed first; then a Reader walks the node graph from the root down, placing each node,
 * filling in what its class needs and going on to its children. Two formats are read, split at
 * version 4, and isNew_ chooses between them throughout. An error stops the walk and replaces the
 * layout, while warnings travel with a finished one.
 */
#include "framework/older/converters.h"

#include "engine/core/value.h"
#include "engine/io/plist.h"
#include "engine/io/uri.h"
#include "framework/gameui/converter.h"

#include <algorithm>
#include <array>
#include <numbers>
#include <tuple>

namespace older {
namespace {
using gameui::Description;
using gameui::number;

// They bound the recursion and the work for one document. The root has depth 1, so 60 levels pass
// and the 61st is an error, as is node 20001.
constexpr int maxDepth = 60, maxNodes = 20000;
// Colours and opacity run from 0 to 255 in a document and from 0 to 1 in a layout.
constexpr double full = 255;

// What an older class is today. Those of one kind read the same properties.
enum class Kind { plain, layer, sprite, animation, frame, button, toggle, label, popup, particles, file };
// A row holds the class name in the document, the type that the layout gets, and the branch of
// dress that reads its properties.
struct Class {
    const char *name, *type;
    Kind kind;
};
// Names must match exactly and be unique: dress searches to the end, so a later row of the same
// name would win.
constexpr Class classes[] = {
    {"ZTNode", "gameui.Node", Kind::plain},
    {"ZTMenu", "gameui.MenuNode", Kind::plain},
    {"ZTGroup", "gameui.Group", Kind::plain},
    {"DravikTrailerLayer", "gameui.Layer", Kind::plain},
    {"ZTLayer", "gameui.Layer", Kind::layer},
    {"ZTLayerColor", "gameui.Layer", Kind::layer},
    {"ZTSprite", "gameui.Image", Kind::sprite},
    {"Animation", "gameui.Image", Kind::animation},
    {"ZTAnimation", "gameui.Image", Kind::animation},
    {"DravikAnimation", "gameui.Image", Kind::animation},
    {"ZTScale9Sprite", "gameui.Scale9Sprite", Kind::frame},
    {"ZTMenuItemImage", "gameui.Button3State", Kind::button},
    {"ZTSwitch", "gameui.ButtonSwitch_vemmo", Kind::toggle},
    {"Switch", "gameui.ButtonSwitch_vemmo", Kind::toggle},
    {"DravikSwitch", "gameui.ButtonSwitch_vemmo", Kind::toggle},
    {"ZTLabelBMFont", "gameui.Lable", Kind::label},
    {"ZTLabelTTF", "gameui.Label", Kind::label},
    {"ZTPopupLayer", "gameui.PopupLayer", Kind::popup},
    {"ZTParticleSystem", "gameui.ParticleEmitter_ccb", Kind::particles},
    {"ZTParticleSystemQuad", "gameui.ParticleEmitter_ccb", Kind::particles},
    {"CCBFile", "gameui.CCB", Kind::file},
};

// Serves for one document and one call of read, which moves the result out. It keeps a reference
// to the document, which must outlive it.
class Reader {
  public:
    Reader(const Value& document, const std::string& filterType)
        : document_(document), isNew_(number(document["fileVersion"]) >= 4), filterType_(filterType) {}

    Document read() {
        Size stage{number(document_["stageWidth"]), number(document_["stageHeight"])};
        if (isNew_) stage = resolution();
        auto layout = std::make_shared<gameui::Layout>();
        if (document_["nodeGraph"].isTable())
            layout->root = node(document_["nodeGraph"], stage, 1);
        else
            error_ = "nodeGraph is missing";
        layout->root.type = "gameui.Node";
        // A root of width 0 takes both measures from the stage, even if it has a height. Its
        // children are converted by then, so they were placed against the root's own size.
        if (layout->root.width == 0) layout->root.width = stage.width, layout->root.height = stage.height;
        // On failure there is no layout, but the resolutions and file lists gathered so far are
        // still returned.
        if (error_.empty())
            out_.conversion = {layout, {}, std::move(warnings_)};
        else
            out_.conversion.error = error_;
        return std::move(out_);
    }

  private:
    Size resolution() {
        std::string first;
        for (int i = 1; i <= document_["resolutions"].size(); ++i) {
            const Value& one = document_["resolutions"][i];
            // The first name is remembered apart because the map sorts by name and so loses the
            // document's order.
            if (first.empty()) first = one["name"].text();
            out_.resolutions[one["name"].text()] = {number(one["width"]), number(one["height"])};
        }
        const auto found = out_.resolutions.find(filterType_.empty() ? first : filterType_);
        // A filter that names no resolution gives an empty size; it doesn't fall back to the
        // first.
        return found == out_.resolutions.end() ? Size{} : found->second;
    }

    // Newer documents list their properties; custom ones count last.
    Value propertiesOf(const Value& node) const {
        // Both formats end up as a table by property name, so the rest of the class can look up
        // p["position"] in either. Entries whose name isn't text are skipped.
        if (!isNew_) return node["properties"];
        const Value all = Value::of();
        for (const char* list : {"properties", "customProperties"})
            for (int i = 1; i <= node[list].size(); ++i)
                if (node[list][i]["name"].isText()) all.set(node[list][i]["name"], node[list][i]["value"]);
        return all;
    }

    Description node(const Value& record, Size father, int depth) {
        Description d;
        // One count serves the whole tree. Once error_ is set, the loops over the children stop at
        // every level, and read discards what was built.
        if (depth > maxDepth || ++nodes_ > maxNodes) return error_ = "too many nodes", d;
        const Value p = propertiesOf(record);
        // A custom class replaces the editor's own, and dress then looks it up in the table. Newer
        // documents keep it on the node, older ones among the properties.
        const Value& custom = isNew_ ? record["customClass"] : p["customClass"];
        const std::string type =
            !custom.text().empty() ? custom.text() : record[isNew_ ? "baseClass" : "class"].text();
        d.name = nameOf(isNew_ ? record : p);
        d.visible = p["visible"] != false;
        // The order matters: dress may overwrite the size or scale set here, and the children are
        // placed against the size that results from both.
        isNew_ ? placeNew(p, father, d) : placeOld(p, d);
        dress(type, p, d);
        for (const Value& child : inOrder(record["children"]))
            if (error_.empty()) d.childs.push_back(node(child, {d.width, d.height}, depth + 1));
        return d;
    }

    std::string nameOf(const Value& record) const {
        const Value &member = record["memberVarAssignmentName"], &seen = record["displayName"];
        if (!isNew_ || !reading().useViewName || !member.text().empty()) return member.text();
        // The editor calls a node by its class until somebody names it.
        return member.isNothing() || seen != record["baseClass"] ? seen.text() : "";
    }

    // As they are drawn: the oldest documents say so by numbers.
    std::vector<Value> inOrder(const Value& children) const {
        std::vector<Value> all;
        for (int i = 1; i <= children.size(); ++i) all.push_back(children[i]);
        // The sort must be stable, so that children of equal zOrder keep the document's order: 1,
        // 0, 1 puts the second child first, then the first and the third. Newer documents are
        // taken as they stand.
        if (!isNew_)
            std::stable_sort(all.begin(), all.end(), [](const Value& a, const Value& b) {
                return number(a["properties"]["zOrder"]) < number(b["properties"]["zOrder"]);
            });
        return all;
    }

    // It counts from the father's lower left corner, wherever the father's anchor is.
    static void placeOld(const Value& p, Description& d) {
        const bool isAnchored = p["isRelativeAnchorPoint"].truth();
        // Document anchors run from 0 to 1, rightwards and upwards from the lower left corner;
        // layout anchors run from -0.5 to 0.5 around the middle, with y downwards. So (0, 0)
        // becomes (-0.5, 0.5) and (1, 1) becomes (0.5, -0.5). A node without a relative anchor
        // hangs by its lower left corner.
        d.anchorx = isAnchored ? number(p["anchorPoint"][1]) - 0.5 : -0.5;
        d.anchory = isAnchored ? 0.5 - number(p["anchorPoint"][2]) : 0.5;
        d.width = number(p["contentSize"][1]);
        d.height = number(p["contentSize"][2]);
        d.x = number(p["position"][1]);
        // The document's y grows upwards, the layout's downwards.
        d.y = -number(p["position"][2]);
        d.scalex = number(p["scaleX"], 1);
        d.scaley = number(p["scaleY"], 1);
        d.rotation = -number(p["rotation"]) * std::numbers::pi / 180;
    }

    void placeNew(const Value& p, Size father, Description& d) {
        const bool isIgnored = p["ignoreAnchorPointForPosition"].truth();
        // Ignoring the anchor means the lower left corner, as in placeOld.
        d.anchorx = isIgnored ? -0.5 : number(p["anchorPoint"][1]) - 0.5;
        d.anchory = isIgnored ? 0.5 : 0.5 - number(p["anchorPoint"][2]);
        const auto kindOf = [this](const Value& triple) {
            const int kind = triple[3].whole();
            if (kind == 5) warnings_.push_back("TODO");
            return kind;
        };

        // 1, 3 and 4: one or both are parts of the father.
        const Value& size = p["contentSize"];
        // The third element of a triple says how to take the first two.
        const int sized = kindOf(size);
        // Shares are percentages: 25 of a father 400 wide is 100.
        const auto part = [](const Value& share, double whole) { return number(share) / 100 * whole; };
        // Kind 3 shares only the width and kind 4 only the height: (50, 20, 3) in a father of 400
        // by 300 gives 200 by 20. Kind 1 shares both, and 5 takes the father's size whatever the
        // numbers are.
        d.width = sized == 5                 ? father.width
                  : sized == 1 || sized == 3 ? part(size[1], father.width)
                                             : number(size[1]);
        d.height = sized == 5                 ? father.height
                   : sized == 1 || sized == 4 ? part(size[2], father.height)
                                              : number(size[2]);

        // From which corner it counts; 4 in parts of the father, 5 from its middle.
        const Value& at = p["position"];
        const int placed = kindOf(at);
        const double x = number(at[1]), y = number(at[2]);
        // Kinds 1, 2 and 3 are the upper left, upper right and lower right corners; others except
        // 5 count from the lower left.
        const bool isRight = placed == 2 || placed == 3, isTop = placed == 1 || placed == 2;
        d.relateAnchorx = placed == 5 ? 0 : isRight ? 0.5 : -0.5;
        d.relateAnchory = placed == 5 ? 0 : isTop ? -0.5 : 0.5;
        // Distances point inwards from the chosen corner, so the sign depends on it. (10, 20) of
        // kind 2 gives x -10 and y 20 from the upper right; (50, 25) of kind 4 in 400 by 300 gives
        // x 200 and y -75 from the lower left.
        d.x = placed == 4 ? part(at[1], father.width) : isRight ? -x : x;
        d.y = placed == 4 ? -part(at[2], father.height) : isTop ? y : -y;

        d.scalex = number(p["scale"][1], 1);
        d.scaley = number(p["scale"][2], 1);
        // Degrees become radians: 90 is about 1.57.
        d.rotation = number(p["rotation"]) * std::numbers::pi / 180;
    }

    void dress(const std::string& type, const Value& p, Description& d) {
        const Class* found = nullptr;
        for (const Class& one : classes)
            if (type == one.name) found = &one;
        // An unknown class costs a warning, not the document: the node keeps its place and
        // children, but gets no own fields or pictures.
        if (!found) {
            warnings_.push_back("this type: " + type + " has not been supported yet.");
            // An older document may name a widget of ours.
            d.type = isNew_ ? "gameui.Node" : type;
            return;
        }
        d.type = found->type;
        // This must come before the switch, whose branches add to the table. Newer buttons keep
        // the selector's name first in their block.
        d.own =
            Value::of({{"selector", isNew_ && found->kind == Kind::button ? p["block"][1] : p["selector"]}});
        switch (found->kind) {
        case Kind::plain:
            break;
        case Kind::layer:
            paint(p, d);
            // paint sets a colour only if the document has one, so a layer without it gets no
            // rectangle. The rectangle itself is white, and the colour stays in d.color. Its z is
            // 255, against 10 for pictures and 0 for text.
            if (d.color) d.pssData.push_back({"color", gameui::RectRecord{Color{1, 1, 1, 1}}, full, 1});
            break;
        // An animation is a sprite with three more fields, hence the fall through.
        case Kind::animation:
            d.own.set("isAnimated", true);
            d.own.set("action", p["action"]);
            d.own.set("fps", p["fps"]);
            [[fallthrough]];
        case Kind::sprite:
            paint(p, d);
            blend(p, d);
            picture(p, "displayFrame", "spriteFile", "default", d);
            d.own.set("flipx", isNew_ ? p["flip"][1] : p["flipX"]);
            d.own.set("flipy", isNew_ ? p["flip"][2] : p["flipY"]);
            break;
        case Kind::frame:
            frame(p, d);
            break;
        case Kind::button:
            // Button3State takes its size from the picture in the role "normal".
            picture(p, "normalSpriteFrame", "spriteFileNormal", "normal", d);
            picture(p, "selectedSpriteFrame", "spriteFileSelected", "pressed", d);
            picture(p, "disabledSpriteFrame", "spriteFileDisabled", "disabled", d);
            // A newer button with isEnabled false gets no field at all instead of false, and
            // Button3State treats the two differently.
            if (!isNew_)
                d.own.set("enabled", p["isEnabled"]);
            else if (p["isEnabled"] != false)
                d.own.set("enabled", true);
            break;
        case Kind::toggle:
            toggle(p, d);
            break;
        case Kind::label:
            label(p, d);
            break;
        case Kind::popup:
            // Replaces the scale read from the document; the next line likewise drops the table
            // with the selector.
            d.scalex = d.scaley = 0;
            d.own = Value::of({{"popType", "normal"}, {"scaleStart", 0.5}, {"scaleEnd", 1}});
            break;
        case Kind::particles:
            particles(p, d);
            break;
        case Kind::file:
            d.ccsPath = p["ccbFile"].text();
            // Without a file to refer to, the whole document fails, not just this node.
            if (d.ccsPath.empty()) error_ = "CCBFile Need URI.";
            if (d.name.empty()) d.name = "ccb_" + d.ccsPath;
            break;
        }
    }

    static void paint(const Value& p, Description& d) {
        const double opacity = number(p["opacity"], full) / full;
        // A missing channel counts as 255, thus 1; a missing colour leaves d.color unset, which
        // dress relies on for layers.
        if (p["color"].isTable())
            d.color = Color{number(p["color"][1], full) / full, number(p["color"][2], full) / full,
                            number(p["color"][3], full) / full, 1};
        d.alpha = opacity;
    }

    static void blend(const Value& p, Description& d) {
        if (p["blendFunc"].isTable())
            d.blendEff = Blend::numbered(p["blendFunc"][1].whole(), p["blendFunc"][2].whole());
    }

    // Newer ones are pairs of a sheet, which may be empty, and a frame or a picture.
    void picture(const Value& p, const char* key, const char* oldKey, const char* role, Description& d) {
        // In older documents one sheet, spriteFramesFile, serves all pictures of a node, and
        // oldKey names the picture or frame.
        const Value& pair = p[key];
        show(isNew_ ? pair[1].text() : p["spriteFramesFile"].text(),
             isNew_ ? pair[2].text() : p[oldKey].text(), role, d);
    }

    void show(const std::string& sheet, const std::string& name, const char* role, Description& d) {
        // A role without a picture is left out, so a widget may lack some of its looks.
        if (name.empty()) return;
        if (sheet.empty()) {
            note(out_.res, name);
            d.pssData.push_back({role, gameui::ImageRecord{name, {}}, 10, 1});
        } else {
            note(out_.anim, sheet);
            // The sheet's picture is expected beside it under the same name: "ui/a.plist" also
            // lists "ui/a.png".
            note(out_.res, uri::splitext(sheet).first + ".png");
            d.pssData.push_back({role, gameui::SpriteRecord{sheet, name, {}}, 10, 1});
        }
    }

    // Its margins count from all four edges of a picture whose size is known only when it is shown.
    void frame(const Value& p, Description& d) {
        paint(p, d);
        // The preferred size wins over the one from placement, measure by measure; a missing one
        // keeps what is there.
        d.width = number(p["preferedSize"][1], d.width);
        d.height = number(p["preferedSize"][2], d.height);
        picture(p, "spriteFrame", "spriteFile", "source", d);
        const Value inset = Value::list();
        for (const char* side : {"insetLeft", "insetTop", "insetRight", "insetBottom"})
            inset.add(number(p[side]));
        d.own.set("inset", inset);
    }

    void toggle(const Value& p, Description& d) {
        // The presence of normalOn decides which set of property names is read for the whole
        // switch.
        const bool isDravik = !p["normalOn"].isNothing();
        // ButtonSwitch sizes itself by the role "nodeNormal", the look when on.
        picture(p, isDravik ? "normalOn" : "normalSpriteFrame", "spriteFileSelected", "nodeNormal", d);
        picture(p, isDravik ? "selectedOn" : "selectedSpriteFrame", "", "normalBack", d);
        // What it looks like when it is off may also be a mere name, on the sheet of the first look.
        for (const auto& [key, oldKey, role] :
             {std::tuple{"normalOff", "spriteFileNormal", "nodeDisable"}, {"selectedOff", "", "pressBack"}}) {
            // A mere name needs the sheet from normalSpriteFrame; anything else is read as a pair.
            if (p[key].isText())
                show(p["normalSpriteFrame"][1].text(), p[key].text(), role, d);
            else
                picture(p, key, oldKey, role, d);
        }
        picture(p, isDravik ? "disabled" : "disabledSpriteFrame", "spriteFileDisabled", "disableBack", d);
        d.own.set("enabled", p["isEnabled"]);
        d.own.set("state", p["defaultState"]);
    }

    void label(const Value& p, Description& d) {
        paint(p, d);
        gameui::TextRecord text;
        text.text = p["string"].text();
        text.bmfont = isNew_ ? p["fntFile"].text() : p["fontFile"].text();
        text.horiAlignmentType = p["horizontalAlignment"].whole();
        // Only a positive width turns wrapping on and replaces the placed width; otherwise the
        // text isn't wrapped here.
        if (const double width = number(p["dimensions"][1]); width > 0) {
            d.width = width;
            text.fit = gameui::TextRecord::Fit::wrap;
        }
        if (text.bmfont.empty()) {
            // A size of 0 or less keeps the default height of TextRecord.
            if (const double size = number(p["fontSize"][1]); size > 0) text.fontHeight = size;
            note(out_.ttffont, p["fontName"].text());
        } else {
            note(out_.font, text.bmfont);
            // As with sheets, the font's picture is expected beside it: "a.fnt" also lists
            // "a.png".
            note(out_.res, uri::splitext(text.bmfont).first + ".png");
        }
        d.pssData.push_back({"text", text, 0, 1});
    }

    // They stand in the document itself, under other names than in a file of their own.
    void particles(const Value& p, Description& d) {
        const Value psd = Value::of({{"emitterType", p["emitterMode"]},
                                     {"maxParticles", p["totalParticles"]},
                                     {"duration", p["duration"]},
                                     {"sourcePositionVariancex", p["posVar"][1]},
                                     {"sourcePositionVariancey", p["posVar"][2]},
                                     {"gravityx", p["gravity"][1]},
                                     {"gravityy", p["gravity"][2]},
                                     {"blendFuncSource", p["blendFunc"][1]},
                                     {"blendFuncDestination", p["blendFunc"][2]},
                                     {"textureFileName", p[isNew_ ? "texture" : "spriteFile"]}});
        // A value and how far it strays: newer documents have them in a pair.
        static constexpr std::array<const char*, 3> spreads[] = {
            {"life", "particleLifespan", "particleLifespanVariance"},
            {"angle", "angle", "angleVariance"},
            {"speed", "speed", "speedVariance"},
            {"startSize", "startParticleSize", "startParticleSizeVariance"},
            {"endSize", "finishParticleSize", "finishParticleSizeVariance"},
            {"tangentialAccel", "tangentialAcceleration", "tangentialAccelVariance"},
            {"radialAccel", "radialAcceleration", "radialAccelVariance"},
            {"startSpin", "rotationStart", "rotationStartVariance"},
            {"endSpin", "rotationEnd", "rotationEndVariance"},
            {"startRadius", "minRadius", "minRadiusVariance"},
            {"endRadius", "maxRadius", "maxRadiusVariance"},
            {"rotatePerSecond", "rotatePerSecond", "rotatePerSecondVariance"}};
        // Life 3 straying by 1 is life = (3, 1) in a newer document, and life = 3 with lifeVar = 1
        // in an older one. Both give particleLifespan 3 and particleLifespanVariance 1.
        const auto valueOf = [&](const std::string& name) { return isNew_ ? p[name][1] : p[name]; };
        const auto spreadOf = [&](const std::string& name) { return isNew_ ? p[name][2] : p[name + "Var"]; };
        for (const auto& [name, value, variance] : spreads) {
            psd.set(value, number(valueOf(name)));
            psd.set(variance, number(spreadOf(name)));
        }
        constexpr const char* channels[] = {"Red", "Green", "Blue", "Alpha"};
        for (const auto& [name, key] :
             {std::pair{"startColor", "startColor"}, std::pair{"endColor", "finishColor"}})
            for (int i = 0; i < 4; ++i) {
                // Lists count from 1, so i = 0 reads element 1 into startColorRed. Unlike in
                // paint, the channels aren't divided by 255.
                psd.set(std::string(key) + channels[i], number(valueOf(name)[i + 1]));
                psd.set(std::string(key) + "Variance" + channels[i], number(spreadOf(name)[i + 1]));
            }
        note(out_.res, psd["textureFileName"].text());
        d.own.set("psd", psd);
    }

    static void note(std::vector<std::string>& list, const std::string& uri) {
        // Empty names are dropped; repeated ones stay, so a file used twice is listed twice.
        if (!uri.empty()) list.push_back(uri);
    }

    const Value& document_;
    const bool isNew_;
    const std::string filterType_;
    Document out_;
    std::string error_;
    std::vector<std::string> warnings_;
    int nodes_ = 0;
};
} // namespace

// One object for the whole program, made at the first call and changed through the reference.
// nameOf reads useViewName from it during a conversion, while the resolution reaches the Reader as
// an argument.
Reading& reading() {
    static Reading all;
    return all;
}

Document convertCCBToDravikUI(const std::string& text, const std::string& filterType) {
    std::string error;
    const Value document = plist::parse(text, error);
    // A text may parse well and still not be a table, in which case the parser has no message to
    // pass on.
    if (!error.empty() || !document.isTable()) {
        Document none;
        none.conversion.error = error.empty() ? "not a property list" : error;
        return none;
    }
    return Reader(document, filterType).read();
}
} // namespace older
