// What the game would do to a screen, from KEY.sample beside the layout. All fields may be left out:
//
//   like = "scene_game"                 begins with that sample beside it; what follows is joined to its tables
//   texts = {txt_name = "Ann"}          bars = {nbar_loading = 0.5}      sizes = {s9_frame = {640, 380}}
//   show, hide = {"area_phone"}         off = {"ckb_sound"}              pressed, disabled = {"btn_ok"}
//   places = {spi_cue = {x, y, 30}}     turned by 30 degrees             alphas = {spi_light = 0.5}
//   colors = {spi_light = {1, 0.5, 0}}
//   frame = 34                          of its clips, for a screen that doesn't open by a clip "..._in"
//   clips = {"cueList_in"}              layouts within the screen stand at the end of these
//   put = {cont_icon = "ic_chip"}       what code would put there, see below
//   rows = {ver_mail = {{"slt_mail", texts = {...}}, "slt_mail"}}
//                                       fills a list with layouts. In a plain box they lie side by side, each at its
//                                       `scale`, and number `first` at the box's origin.
//
// What can be put somewhere: a frame of the general sheet, "sheet uri#frame", a picture's file ("res://....png"),
// another layout, two of them over one another ("slot_q3_104 ic_gem"); with more to say a table, {"ic_chip", 0.5},
// where the number is its scale, or a list of such tables. A table may have
//
//   x, y, turn = 30, color = {1, 0.5, 0}
//   tile = {w, h}                       a file, repeated from its upper left corner
//   wheel = 0.7                         so much of a round file, clockwise
//   clip = "act_x_in", frame = 12       a layout plays this clip, or stands still so many frames after its start
//
// and, for a layout, the fields of a sample: with texts, put, rows, show or hide it is the layout's own. Otherwise the
// sample around it holds for it, too.
#include "engine/core/tabletext.h"
#include "engine/view/animation.h"
#include "engine/view/display.h"
#include "framework/gameui/button.h"
#include "framework/gameui/item_list.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/gameui/recycling_list.h"
#include "framework/gameui/switch.h"
#include "tools/viewer/viewer.h"

#include <filesystem>
#include <fstream>
#include <numbers>
#include <sstream>

namespace {
const char* const general = "res://ani/asset/general/spi/general_01.plist";
constexpr double fileScale = 2; // texels for a design pixel

template <class F> void each(const Value& table, F f) {
    if (table.isTable())
        for (const auto& [name, value] : table.table()->fields()) f(name.text(), value);
}

Color colorOf(const Value& list) {
    return {list[1].number(), list[2].number(), list[3].number(), 1};
}

double radians(const Value& degrees) {
    return degrees.number() * std::numbers::pi / 180;
}

// The fields of both; tables hold what both have, and where both say something of the same widget, the later holds.
Value joined(const Value& before, const Value& after) {
    const Value result = Value::of();
    each(before, [&](const std::string& name, const Value& value) { result.set(name, value); });
    each(after, [&](const std::string& name, const Value& value) {
        const Value& old = result[name];
        if (!old.isTable() || !value.isTable()) return result.set(name, value);
        const Value both = Value::of();
        for (const Value& table : {old, value}) {
            for (const Value& one : table.table()->list()) both.add(one);
            each(table, [&](const std::string& key, const Value& one) { both.set(key, one); });
        }
        result.set(name, both);
    });
    return result;
}

// A layout in a list.
struct Row {
    gameui::Built built;
    double scale = 1;

    Size getSize() const {
        const bool says = built.symbols.has("item_space");
        const Size size = says ? built.symbols["item_space"].getSize() : built.root->getSize();
        return {size.width * scale, size.height * scale};
    }
    void setPosition(double x, double y) { built.root->setPosition(x, y); }
    void remove() { built.remove(); }
};
} // namespace

std::string Viewer::readSample(const std::string& path, Value& sample) const {
    sample = Value::of();
    std::ifstream file(path);
    if (!file) return {};
    std::ostringstream text;
    text << file.rdbuf();
    std::string error;
    sample = evalTable(text.str(), error);
    if (!error.empty()) return path + ": " + error;
    if (const std::string& like = sample["like"].text(); !like.empty()) {
        Value before;
        error = readSample(std::filesystem::path(path).replace_filename(like + ".sample"), before);
        sample = joined(before, sample);
    }
    return error;
}

void Viewer::fill(const gameui::Tables& tables, const Value& sample) {
    // A sample also holds for layouts that lack some of its names.
    const auto widgets = [&](const char* field, auto f) {
        each(sample[field], [&](const std::string& name, const Value& value) {
            if (tables.symbols.has(name)) f(tables.symbols[name], value);
        });
    };
    const auto list = [&](const char* field, auto f) {
        for (int i = 1; i <= sample[field].size(); ++i)
            if (tables.symbols.has(sample[field][i].text())) f(tables.symbols[sample[field][i].text()]);
    };
    using gameui::UIBase;
    widgets("texts", [](UIBase& widget, const Value& text) {
        if (auto* label = dynamic_cast<gameui::Label*>(&widget)) label->setText(text.text());
    });
    widgets("bars", [](UIBase& widget, const Value& part) {
        if (auto* bar = dynamic_cast<gameui::LoadingBar*>(&widget)) bar->setPercent(part.number());
    });
    widgets("sizes",
            [](UIBase& widget, const Value& size) { widget.setSize(size[1].number(), size[2].number()); });
    widgets("places", [](UIBase& widget, const Value& place) {
        widget.setPosition(place[1].number(), place[2].number());
        if (place[3].isNumber()) widget.setRotation(radians(place[3]));
    });
    widgets("alphas", [](UIBase& widget, const Value& alpha) { widget.setAlpha(alpha.number()); });
    widgets("colors", [](UIBase& widget, const Value& color) {
        const Color c = colorOf(color);
        widget.getNode()->setMaskColor(c.r, c.g, c.b);
    });
    widgets("put", [&](UIBase& widget, const Value& what) { put(widget, what, sample); });
    widgets("rows", [&](UIBase& widget, const Value& rows) { fillRows(widget, rows, sample); });
    list("show", [](UIBase& widget) { widget.show(); });
    list("hide", [](UIBase& widget) { widget.hide(); });
    list("off", [](UIBase& widget) {
        if (auto* box = dynamic_cast<gameui::Switch*>(&widget)) box->setState(false);
    });
    list("disabled", [](UIBase& widget) {
        if (auto* button = dynamic_cast<gameui::Button*>(&widget)) button->setEnabled(false);
        if (auto* box = dynamic_cast<gameui::Switch*>(&widget)) box->setDisable();
    });
    list("pressed", [](UIBase& widget) {
        if (auto* button = dynamic_cast<gameui::Button*>(&widget)) button->setSelected();
    });
}

void Viewer::fillRows(gameui::UIBase& place, const Value& rows, const Value& sample) {
    const auto row = [&](gameui::UIBase& father, int number) {
        const Value& how = rows[number];
        auto made = std::make_shared<Row>(Row{
            build(how.isText() ? how.text() : how[1].text(), &father, how, sample), how["scale"].number(1)});
        made->built.root->setScale(made->scale);
        return made;
    };
    if (auto* list = dynamic_cast<gameui::ItemPanel*>(&place)) return list->fill(rows.size(), row);
    if (auto* recycling = dynamic_cast<gameui::ListViewEx*>(&place)) {
        recycling->getItem = [row](gameui::UIBase& father, const gameui::ListItem&, int number) {
            return row(father, number);
        };
        recycling->createList(rows.size(), {.horizontal = !place.data().list.vertical});
        recycling->getItem = nullptr;
        return;
    }
    double x = 0;
    for (int number = 1; number <= rows.size(); ++number) {
        const auto made = row(place, number);
        const double width = made->getSize().width;
        if (number == 1) x = -width * (rows["first"].number(1) - 1);
        made->setPosition(x, 0);
        x += width;
    }
}

void Viewer::put(gameui::UIBase& place, const Value& what, const Value& sample) {
    if (what.isTable() && what[1].isTable()) {
        for (const Value& one : what.table()->list()) put(place, one, sample);
        return;
    }
    std::istringstream names(what.isText() ? what.text() : what[1].text());
    for (std::string name; names >> name;) {
        if (uriOf(name).empty()) {
            putPicture(place, name, what);
            continue;
        }
        const gameui::Built built = build(name, &place, what, sample);
        if (what["x"].isNumber() || what["y"].isNumber())
            built.root->setPosition(what["x"].number(), what["y"].number());
        if (what[2].isNumber()) built.root->setScale(what[2].number());
        if (what["turn"].isNumber()) built.root->setRotation(radians(what["turn"]));
    }
}

void Viewer::putPicture(gameui::UIBase& place, const std::string& name, const Value& how) {
    double scale = how[2].number(1);
    NodePtr node;
    const size_t hash = name.find('#');
    if (!name.starts_with("res://") || hash != name.npos) {
        const std::string sheet = hash == name.npos ? general : name.substr(0, hash);
        const std::string frame = hash == name.npos ? name : name.substr(hash + 1);
        node = newImageRectWithAni(
            place.getNode(), Animation::newWithPlist(sheet, {}, Animation::Actions::single), frame + ".png");
    } else {
        const TexturePtr picture = display().textures.get(name);
        picture->setScale(fileScale);
        const Size size = picture->getSize();
        if (const Value& tile = how["tile"]; tile.isTable()) {
            node = newCycledScroll(place.getNode(), name, tile[1].number(), tile[2].number());
            node->setAnchor(-0.5, -0.5);
        } else if (how["wheel"].isNumber()) {
            node = newWheelProgress(place.getNode(), name, size.width, how["wheel"].number());
            scale *= size.width / 2;
        } else {
            node = newImage(place.getNode(), name);
        }
    }
    node->setScale(scale);
    node->setPosition(how["x"].number(), how["y"].number());
    node->setRotation(radians(how["turn"]));
    if (const Value& color = how["color"]; color.isTable()) node->setMaskColor(colorOf(color));
}
