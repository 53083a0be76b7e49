/*
 * Builds a tree of descriptions from a list of records, the layout form that already uses the
 * toolkit's type names. Lister handles each record in turn: it checks type and limits, places the
 * node against its father, collects its pictures and then descends into its children. The error
 * string is shared by all levels; once it is set the walk ends, and the caller gets an empty list.
 */
#include "framework/older/descriptions.h"

#include "framework/gameui/converter.h"

#include <algorithm>

namespace older {
namespace {
using gameui::Description;
using gameui::number;
using gameui::PresentationRecord;

constexpr int deepest = 60, most = 20000;

// Older widgets name their pictures one by one, or the frames of their sheet.
constexpr struct {
    // Tells apart the fields of switches and of all other widgets, since "disabled" belongs to
    // both but fills a different role in each.
    bool isOfSwitch;
    const char *field, *role;
} looks[] = {{false, "image", "default"},         {false, "normal", "normal"},
             {false, "selected", "pressed"},      {false, "disabled", "disabled"},
             {true, "normal_on", "nodeNormal"},   {true, "selected_on", "normalBack"},
             {true, "normal_off", "nodeDisable"}, {true, "selected_off", "pressBack"},
             {true, "disabled", "disableBack"}};

std::optional<PresentationRecord> presentation(const std::string& role, const Value& record) {
    PresentationRecord made{role, {}, number(record["z"]), number(record["alpha"], 1)};
    const std::string& type = record["type"].text();
    // Read for every type but used only for pictures and sprites, so the plain and the Scale9
    // types differ in name alone here.
    const auto inset = gameui::boxOf(record["scale9data"]["inset"]);
    if (type == "image" || type == "imageScale9") {
        made.what = gameui::ImageRecord{record["image"].text(), inset};
    } else if (type == "sprite" || type == "spriteScale9") {
        made.what = gameui::SpriteRecord{record["sets"].text(), record["action"].text(), inset};
    } else if (type == "rect") {
        made.what = gameui::RectRecord{gameui::colorOf(record["color"]).value_or(Color{})};
    } else if (type == "particle") {
        made.what = gameui::ParticleRecord{record["path"].text()};
    } else if (type == "text") {
        gameui::TextRecord text;
        text.text = record["text"].text();
        text.bmfont = record["bmfont"].text();
        text.fontHeight = number(record["fontHeight"], text.fontHeight);
        text.horiAlignmentType = record["horiAlignmentType"].whole();
        text.textColor = gameui::colorOf(record["textColor"]);
        made.what = text;
    } else {
        // An unknown type yields nothing, and dress leaves that role out without an error.
        return {};
    }
    return made;
}

// Lives for one walk: count runs over the whole tree, not one list, and error belongs to the
// caller.
struct Lister {
    std::string& error;
    int count = 0;

    std::vector<Description> list(const Value& all, Size father, int depth) {
        // With their depths: the largest lies furthest back.
        std::vector<std::pair<double, Description>> found;
        for (int i = 1; i <= all.size() && error.empty(); ++i)
            found.emplace_back(number(all[i]["data"]["z"]), one(all[i], father, depth));
        // Descending and stable: depths 0, 5, 0 put the second first, then the first and the
        // third. Later ones lie in front, so equal depths keep the order of the record.
        std::stable_sort(found.begin(), found.end(),
                         [](const auto& a, const auto& b) { return a.first > b.first; });
        std::vector<Description> sorted;
        for (auto& [z, description] : found) sorted.push_back(std::move(description));
        return sorted;
    }

    Description one(const Value& record, Size father, int depth) {
        Description d;
        if (!record["type"].isText()) error = "a description has no type";
        if (depth > deepest || ++count > most) error = "too many nodes";
        if (!error.empty()) return d;
        const Value& data = record["data"];
        d.type = record["type"].text();
        d.name = record["name"].text();
        // The uri may stand on the record or in its data; the record wins if its own is text.
        d.ccsPath = (record["uri"].isText() ? record : data)["uri"].text();
        // The order counts: place needs ccsPath for the default anchor, dress needs the type to
        // choose the looks, and the children need the finished size.
        place(data, father, d);
        dress(data, d);
        d.own = data;
        d.childs = list(record["childs"], {d.width, d.height}, depth + 1);
        return d;
    }

    static void place(const Value& data, Size father, Description& d) {
        // A fixed value wins over a share of the father. Shares are fractions here: 0.25 of 400 is
        // 100.
        d.x = number(data["x"], number(data["percentx"]) * father.width);
        d.y = number(data["y"], number(data["percenty"]) * father.height);
        d.width = number(data["width"], number(data["scaleWidth"]) * father.width);
        d.height = number(data["height"], number(data["scaleHeight"]) * father.height);
        // A file lies by its lower left corner, as in a document.
        const double edge = d.ccsPath.empty() ? 0 : 0.5;
        d.anchorx = number(data["anchorx"], -edge), d.anchory = number(data["anchory"], edge);
        // By default a node counts from the point of its father that matches its own anchor, so
        // the anchor must be set first.
        d.relateAnchorx = number(data["relateAnchorx"], d.anchorx);
        d.relateAnchory = number(data["relateAnchory"], d.anchory);
        d.scalex = number(data["scalex"], 1), d.scaley = number(data["scaley"], 1);
        d.rotation = number(data["rotation"]);
        for (const auto& [name, margin] : {std::pair{"leftMargin", &d.leftMargin},
                                           {"rightMargin", &d.rightMargin},
                                           {"topMargin", &d.topMargin},
                                           {"bottomMargin", &d.bottomMargin}})
            if (data[name].isNumber()) *margin = number(data[name]);
    }

    static void dress(const Value& data, Description& d) {
        d.alpha = number(data["alpha"], 1);
        d.visible = data["visible"] != false;
        d.touchEnable = data["touchEnable"].truth();
        d.clipAble = data["clipAble"].truth();
        d.color = gameui::colorOf(data["color"]);
        if (const Value& blend = data["blendEff"]; blend.isTable())
            d.blendEff = Blend::named(blend["src"].text(), blend["dst"].text());
        if (const Table* records = data["pssData"].table())
            for (const auto& [role, record] : records->fields())
                if (auto made = presentation(role.text(), record)) d.pssData.push_back(std::move(*made));
        // With a sheet the fields below name its frames, without one they name picture files. They
        // are added after the records of pssData and don't replace them.
        const std::string& sheet = data["sets"].text();
        for (const auto& [isOfSwitch, field, role] : looks) {
            const std::string& picture = data[field].text();
            // The prefix also covers types such as "gameui.ButtonSwitch_vemmo": there "disabled"
            // becomes the role disableBack, while on a plain button it stays disabled.
            if (picture.empty() || isOfSwitch != d.type.starts_with("gameui.ButtonSwitch")) continue;
            if (sheet.empty())
                d.pssData.push_back({role, gameui::ImageRecord{picture, {}}, 10, 1});
            else
                d.pssData.push_back({role, gameui::SpriteRecord{sheet, picture, {}}, 10, 1});
        }
    }
};
} // namespace

std::vector<Description> readDescriptions(const Value& list, Size father, std::string& error) {
    std::vector<Description> all = Lister{error}.list(list, father, 1);
    // A partly read tree is never handed out. The error must come in empty, or nothing is read at
    // all.
    if (!error.empty()) all.clear();
    return all;
}
} // namespace older
