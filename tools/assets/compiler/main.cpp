// Compiles the texts of assets/ into the package: layouts, string tables, records.
//
//   asset_compiler ASSETS PICTURES OUT
//
// PICTURES is the list of what the art build has drawn. Each fault is told as file:line: what is wrong.
#include "engine/core/tabletext.h"
#include "tools/assets/compiler/loading_groups.h"
#include "tools/assets/compiler/sound_lists.h"
#include "tools/assets/fault.h"
#include "tools/assets/layout.h"
#include "tools/assets/particles.h"
#include "tools/assets/parts.h"
#include "tools/assets/pictures.h"
#include "tools/assets/records.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <set>
#include <sstream>

namespace fs = std::filesystem;

namespace {
// A file that can't be opened gives an empty text, just as an empty file does.
std::string contents(const fs::path& file) {
    std::ostringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
}

// The beginning of the keys of a file's own texts.
std::string textName(std::string name) {
    // toupper is undefined for negative values, which bytes beyond ASCII have where char is
    // signed.
    for (char& c : name) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
    return name;
}

// One run over all sources. A fault in a source sets failed_, which is never cleared, and the
// build goes on with the next source, so one run can tell of many faults. Each step leaves in
// texts_, others_ and sounds_ what later ones need.
class Build {
  public:
    Build(fs::path assets, fs::path out) : assets_(std::move(assets)), out_(std::move(out)) {}

    bool run(const Value& list);

  private:
    // Calls f with the content of a source; its fault is told with its place, and the build goes on.
    template <class F> void with(const fs::path& file, F f) {
        const std::string text = contents(file);
        // A Fault ends f at once: the rest of this source is left out, but what f has already
        // written or added stays.
        try {
            std::string error;
            const Value table = evalTable(text, error);
            if (!error.empty()) return tell(file, 0, error);
            f(table);
        } catch (const Fault& fault) {
            // The word may stand in a part that the source uses.
            for (const fs::path& other :
                 text.find(fault.culprit) == text.npos ? parts_ : std::vector<fs::path>())
                if (const std::string part = contents(other); part.find(fault.culprit) != part.npos)
                    return tell(other, lineOf(part, fault.culprit),
                                fault.what() + (", in " + file.stem().string()));
            tell(file, lineOf(text, fault.culprit), fault.what());
        }
    }

    static int lineOf(const std::string& text, const std::string& word) {
        const size_t at = word.empty() ? text.npos : text.find(word);
        return at == text.npos ? 1 : 1 + static_cast<int>(std::count(text.begin(), text.begin() + at, '\n'));
    }

    void tell(const fs::path& file, int line, const std::string& what) {
        std::cerr << fs::relative(file, assets_.parent_path()).string() << ':';
        if (line) std::cerr << line << ':';
        std::cerr << ' ' << what << '\n';
        failed_ = true;
    }

    std::vector<fs::path> files(const char* folder, const char* extension) const {
        std::vector<fs::path> found;
        if (fs::exists(assets_ / folder))
            for (const auto& entry : fs::recursive_directory_iterator(assets_ / folder))
                if (entry.path().extension() == extension) found.push_back(entry.path());
        // A directory iterator promises no order. Sorting keeps the order of the output, and which
        // of two clashing sources is blamed, the same on every machine.
        std::sort(found.begin(), found.end());
        return found;
    }

    void write(const fs::path& name, const std::string& text) {
        fs::create_directories((out_ / name).parent_path());
        std::ofstream(out_ / name, std::ios::binary) << text;
    }

    void texts();
    void records(const Pictures& pictures);
    void particles(const Pictures& pictures);
    void animations(const Pictures& pictures);
    void layouts(const Pictures& pictures);
    std::map<std::string_view, LayoutResult> variants(const std::string& key, const Value& source,
                                                      const Parts& parts, const Pictures& pictures) const;
    void writeVariants(const fs::path& name, const std::map<std::string_view, LayoutResult>& made);

    const fs::path assets_, out_;
    // Made from assets_, which therefore has to be declared before it.
    SoundLists sounds_{assets_ / "audio"};
    std::vector<fs::path> parts_;
    Texts texts_;
    Others others_;
    bool failed_ = false;
};

// assets/texts/*.texts: {KEY = {"English", "中文"}}. Each language becomes a table of its own.
void Build::texts() {
    for (const fs::path& file : files("texts", ".texts"))
        with(file, [&](const Value& table) {
            for (const auto& [key, both] : table.table()->fields()) texts_.add(key.text(), both[1], both[2]);
        });
}

// assets/data/F/X.table becomes data/F/X.scr; of F/X.records each entry KEY becomes F/X/X_KEY.scr. Records
// with ids of 8 digits are found by the list of all ids.
void Build::records(const Pictures& pictures) {
    const Value ids = Value::of();
    const auto made = [&](const fs::path& file) {
        return (fs::relative(file, assets_).parent_path() / file.stem()).generic_string();
    };
    for (const fs::path& file : files("data", ".table"))
        with(file, [&](const Value& table) {
            write(made(file) + ".scr", stringize(record(textName(file.stem()), table, texts_, pictures)));
        });
    for (const fs::path& file : files("data", ".records"))
        with(file, [&](const Value& table) {
            const std::string family = file.stem();
            for (const auto& [key, source] : table.table()->fields()) {
                const std::string name = family + "_" + key.text();
                write(made(file) + "/" + name + ".scr",
                      stringize(record(textName(name), source, texts_, pictures)));
                // Length alone makes a key an id here.
                if (key.text().size() != 8) continue;
                // ids is shared by all files, so an id used by two families is noticed as well.
                // Without this the later family would replace the earlier one in the list, and the
                // earlier record couldn't be found by its id.
                if (!ids[key.text()].isNothing())
                    throw Fault("the id " + key.text() + " is there twice", key.text());
                ids.set(key, family);
            }
        });
    write("data/templateData/global/idPath/idPath.scr", stringize(ids));
}

// assets/particles/*.particles: an effect of each entry, below the file's `folder`.
void Build::particles(const Pictures& pictures) {
    const Value list = Value::of(), sounds = Value::of();
    for (const fs::path& file : files("particles", ".particles"))
        with(file, [&](const Value& effects) {
            for (const auto& [key, effect] : effects.table()->fields()) {
                // Settings of the whole file, such as its folder, stand among the effects but
                // aren't tables.
                if (!effect.isTable()) continue;
                const std::string name = effects["folder"].text() + "/" + key.text();
                // An effect snow that names neither list nor picture is listed as snow and drawn
                // with ptc_snow.
                const std::string called = effect["list"].text(key.text());
                const std::string image = pictures.get("ptc_" + effect["picture"].text(key.text())).image;
                write(name + ".plist", particleList(effect));
                others_.particles.emplace(called, "res://" + name + ".plist");
                list.set(called, Value::of({{"uri", "res://" + name + ".plist"}, {"image", image}}));
                if (effect["sound"].isTable()) sounds.set(called, effect["sound"]);
            }
        });
    write("data/programData/general/particleList.scr", stringize(list));
    write("data/programData/audio/sound_ptc_life.scr", stringize(sounds));
}

// assets/art/ani/*.svg: how the game finds what the art build has made of them.
void Build::animations(const Pictures& pictures) {
    const Value list = Value::of();
    for (const auto& [name, one] : pictures.animations()) list.set(name, one.sheet);
    write("data/programData/general/plistList.scr", stringize(list));
}

// The layout as it is on each shape of screens. Code finds the same names on all of them.
std::map<std::string_view, LayoutResult> Build::variants(const std::string& key, const Value& source,
                                                         const Parts& parts, const Pictures& pictures) const {
    std::map<std::string_view, LayoutResult> made;
    for (const std::string_view screen : screens)
        made.emplace(screen, compileLayout(key, source, parts, pictures, others_, screen));
    const std::set<std::string>& names = made.at("middle").symbols;
    for (const auto& [screen, one] : made) {
        std::vector<std::string> lonely;
        // Finds names missing on either side: with a and b on the middle screen and b and c on
        // another, a and c are lonely, and the Fault tells of a. The algorithm needs sorted
        // ranges, which sets are.
        std::set_symmetric_difference(names.begin(), names.end(), one.symbols.begin(), one.symbols.end(),
                                      std::back_inserter(lonely));
        if (!lonely.empty()) throw Fault(lonely[0] + " is there on some screens only", lonely[0]);
    }
    return made;
}

// KEY.layd is the middle one. Where others differ from it they lie beside it, as variants of the file.
void Build::writeVariants(const fs::path& name, const std::map<std::string_view, LayoutResult>& made) {
    const std::string middle = stringize(made.at("middle").document);
    write(name, middle);
    // The middle one equals itself, so it isn't written a second time.
    for (const auto& [screen, one] : made)
        if (const std::string document = stringize(one.document); document != middle)
            write(name.parent_path() / (name.stem().string() + "@(" + std::string(screen) + ").layd"),
                  document);
}

// assets/screens/launcher/X.layout becomes launcher/X.layd, every other folder lies below ani/data/.
void Build::layouts(const Pictures& pictures) {
    Parts parts;
    // Kept in the member so that with() can look there for the culprit when a layout fails.
    parts_ = files("screens", ".parts");
    for (const fs::path& file : parts_) with(file, [&](const Value& table) { parts.add(table); });

    const std::vector<fs::path> sources = files("screens", ".layout");
    std::map<std::string, std::string>& uris = others_.layouts;
    const auto nameOf = [&](const fs::path& file) {
        const fs::path folder = fs::relative(file.parent_path(), assets_ / "screens");
        return (*folder.begin() == "launcher" ? folder : "ani/data" / folder) /
               (file.stem().string() + ".layd");
    };
    // Layouts are compiled with others_, so the addresses of all of them must be in it before the
    // first is compiled. The key is the bare file name: two layouts of one name clash even in
    // different folders.
    for (const fs::path& file : sources)
        if (!uris.emplace(file.stem(), "res://" + nameOf(file).generic_string()).second)
            tell(file, 0, "there is another layout of this name");
    // failed_ covers the earlier steps too. Layouts compiled without a faulty part or text would
    // bring up faults that aren't their own.
    if (failed_) return;

    const Value list = Value::of();
    for (const auto& [key, uri] : uris) list.set(key, uri);

    LoadingGroups groups(pictures);
    std::string names; // of widgets, clips and short animations, for the check of the code that asks for them
    for (const auto& [name, _] : pictures.animations()) names += name + '\n';
    for (const fs::path& file : sources) {
        with(file, [&](const Value& source) {
            const std::string key = file.stem();
            // All screens are compiled and their texts checked before anything is written, so a
            // layout that fails in either leaves no files.
            const std::map<std::string_view, LayoutResult> made = variants(key, source, parts, pictures);
            const LayoutResult& middle = made.at("middle");
            for (const auto& [screen, one] : made) {
                for (const std::string& text : one.keys)
                    if (!texts_.has(text)) throw Fault("there is no text " + text, text);
                // Called for each screen with the same address: the group holds the layout once,
                // but the pictures and sounds of all its variants. The group is named by the
                // innermost folder, so screens/shop/x.layout joins the pictures of shop.
                groups.add(file.parent_path().filename(), uris[key], one);
            }
            writeVariants(nameOf(file), made);
            // Some of the launcher's layouts serve the game too, which has its own folder.
            if (const std::string& folder = source["also"].text(); !folder.empty()) {
                const std::string name = "ani/data/" + folder + "/" + key + ".layd";
                writeVariants(name, made);
                // Replaces the launcher's address in the list for the game; uris and the loading
                // group keep the first one.
                list.set(key, "res://" + name);
            }
            // sounds_ has one entry for each layout, so the middle one speaks for all screens.
            sounds_.add(key, middle);
            for (const std::string& name : middle.symbols) names += name + '\n';
            for (const std::string& name : middle.clips) names += name + '\n';
        });
    }
    write("data/programData/general/CCSList.scr", stringize(list));
    for (const auto& [name, group] : groups.records())
        write("data/templateData/loading/loading_" + name + ".scr", stringize(group));
    write("names", names);
    // Asked for only now, because a layout's buttons include those of nested layouts, which may
    // have been added after it.
    for (const auto& [name, rows] : sounds_.lists())
        write("data/programData/audio/" + name + ".scr", stringize(rows));
}

// The order counts: layouts() checks its keys against texts_ and compiles with the particles in
// others_. The string tables come last, after records() has been handed texts_, and are written
// even when something has failed.
bool Build::run(const Value& list) {
    const Pictures pictures(list);
    texts();
    records(pictures);
    particles(pictures);
    animations(pictures);
    layouts(pictures);
    write("data/strings.scr", stringize(texts_.chinese));
    write("data/strings@(en-US).scr", stringize(texts_.english));
    return !failed_;
}
} // namespace

// Ends with 2 for a wrong call, with 1 for a list that can't be evaluated or any fault told, and
// otherwise with 0.
int main(int count, char** arguments) {
    if (count != 4) {
        std::cerr << "asset_compiler ASSETS PICTURES OUT\n";
        return 2;
    }
    std::string error;
    const Value pictures = evalTable(contents(arguments[2]), error);
    if (!error.empty()) {
        std::cerr << arguments[2] << ": " << error << '\n';
        return 1;
    }
    // A bare "assets" has no parent path, from which tell() reckons its places; the absolute path
    // has one.
    return Build(fs::absolute(arguments[1]), arguments[3]).run(pictures) ? 0 : 1;
}
