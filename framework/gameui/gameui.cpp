/*
 * Turns the URI of a layout file into a live tree of widgets. A build goes through begin, which
 * gets the layout from the cache or has loadCCBFile read and convert it, and makes a root that
 * shares ownership of it. The root then goes live on a stage or inside a father, and is fitted to
 * that place. The settings, the cache and the converters by extension lie in one shared object. A
 * file that fails still gives a layout, so the builders have no error path.
 */
#include "framework/gameui/gameui.h"

#include "engine/core/json.h"
#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "engine/io/uri.h"
#include "engine/view/animation.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/ttffont.h"

#include <cmath>
#include <unordered_map>

namespace gameui {
namespace {
// Declared ahead because Settings names it in the initial value of its forms.
Conversion convertJson(const std::string& text);

struct Settings {
    std::string baseUri, extension = ".layd";
    bool innerFiles = true;
    std::string face;
    double size = 24;
    struct Read {
        std::shared_ptr<const Layout> layout;
        int changes; // of its file, when it was read
    };
    // The key is the path after the filter, so URIs that lead to the same file share one entry.
    std::unordered_map<std::string, Read> layouts; // by their files
    std::unordered_map<std::string, Conversion (*)(const std::string& text)> forms{
        {".json", convertJson}}; // by extension
};

Settings& settings() {
    static Settings all;
    return all;
}

Conversion convertJson(const std::string& text) {
    Conversion conversion;
    const Value document = readJson(text, conversion.error);
    // After a reading error the conversion goes back without a layout, which makes loadCCBFile
    // report the error.
    return conversion.error.empty() ? procData(document, settings().extension) : conversion;
}

void begin(Built& built, const std::string& uri) {
    if (settings().baseUri.empty()) settings().baseUri = uri::dirname(uri);
    const auto layout = loadFromCache(uri);
    built.symbols.uri = built.selectors.uri = uri;
    // This pointer aims at a part but owns the whole layout. Widgets built from it thus stay valid
    // when a newer read replaces the cache entry.
    built.actionData = std::shared_ptr<const ActionData>(layout, &layout->actionData);
    // A file's root is a plain widget whatever its record says.
    built.root = std::make_shared<Node>(DescriptionPtr(layout, &layout->root));
}
} // namespace

void setBaseUri(const std::string& uri) {
    settings().baseUri = uri;
}
const std::string& getBaseUri() {
    return settings().baseUri;
}
void setReplaceFileExt(const std::string& extension) {
    settings().extension = extension;
}
const std::string& getReplaceFileExt() {
    return settings().extension;
}
void setAutoCreateInnerCCS(bool flag) {
    settings().innerFiles = flag;
}
bool getAutoCreateInnerCCS() {
    return settings().innerFiles;
}

void setDefaultTTF(const std::string& uri, double size) {
    if (!uri.empty()) settings().face = uri;
    if (size > 0) settings().size = size;
}

// A size of 0 or less means the default. With 24 the height is floor(21.6) = 21; rounding down
// also makes 20 and 21 both ask for 18.
FontPtr cacheTTF(const std::string& uri, double size) {
    ttffont::FontArgs args;
    args.style = "text";
    args.uri = uri.empty() ? settings().face : uri;
    // Sizes in layouts are those of the editor, which draws a little smaller.
    args.pixelHeight = std::floor((size > 0 ? size : settings().size) * 0.9);
    return ttffont::cached(args);
}

void addFileForm(const std::string& extension, Conversion (*convert)(const std::string& text)) {
    settings().forms[extension] = convert;
}

std::shared_ptr<const Layout> placeholder(const std::string& uri) {
    auto layout = std::make_shared<Layout>();
    layout->root.width = layout->root.height = 100;
    TextRecord name;
    name.text = uri;
    // The text at depth 0 lies in front of the colour at 255, so the screen itself names the file
    // that failed.
    layout->root.pssData = {{"color", RectRecord{Color::hex(0xFF00FF)}, 255, 0.4}, {"text", name, 0, 1}};
    return layout;
}

std::shared_ptr<const Layout> loadCCBFile(const std::string& uri) {
    std::string text, error;
    Conversion conversion;
    // The filtered path is what gets read, cached and matched by extension, while messages name
    // the URI that was asked for.
    const std::string file = viewHooks().filter(uri).uri;
    const auto form = settings().forms.find(uri::splitext(file).second);
    if (!files::read(file, text)) {
        error = "no such file";
    } else if (form != settings().forms.end()) {
        conversion = form->second(text);
        error = conversion.error;
    } else {
        // An extension without a converter is read as a table. An error in the table skips the
        // conversion and is the one reported.
        const Value document = evalTable(text, error);
        if (error.empty()) conversion = procData(document, settings().extension);
        if (error.empty()) error = conversion.error;
    }
    for (const std::string& warning : conversion.warnings) viewHooks().warn(uri + ": " + warning);
    if (conversion.layout) {
        settings().layouts[file] = {conversion.layout, files::changes(file)};
        return conversion.layout;
    }
    viewHooks().warn(uri + ": " + error);
    // The placeholder is not cached, so the next build tries the file again.
    return placeholder(uri);
}

std::shared_ptr<const Layout> loadFromCache(const std::string& uri) {
    // A screen of another shape may have a variant of its own.
    const std::string file = viewHooks().filter(uri).uri;
    const auto found = settings().layouts.find(file);
    // An entry counts only while the file's number of changes is the one noted at reading: noted 3
    // and now 4 means a new read.
    const bool isKnown = found != settings().layouts.end() && found->second.changes == files::changes(file);
    return isKnown ? found->second.layout : loadCCBFile(uri);
}

Built newCCSSceneWithStage2D(const Agent& agent, const StagePtr& stage, const std::string& uri) {
    const StagePtr host = stage ? stage : display().newStage2D();
    const Size content = display().getContentSize();
    Built built;
    begin(built, uri);
    built.root->toRoot(built, agent, host, content);
    built.root->fitHost(content);
    // The handler takes a plain pointer, so it does not itself keep the root alive.
    built.root->on(display().evResized, [root = built.root.get()] { root->fitHost(display().getContentSize()); });
    // Only a stage made here goes with the root; one that was passed in stays with its caller.
    if (!stage) {
        built.root->evRemoved.add([host] {
            display().removeStage(host);
            host->remove();
        });
    }
    return built;
}

Built newCCSNode(const Agent& agent, UIBase& father, const std::string& uri, Tables* into) {
    Built built;
    begin(built, uri);
    // With `into`, the names go to those tables, while the result still carries the root and the
    // action data. Fitting comes after this, when the root has its father.
    father.add(built.root, into ? *into : built, agent);
    built.root->fitFather();
    return built;
}

UIPtr newRoot(const NodePtr& host, const Agent& agent) {
    // An empty description has no name, so the tables passed below can be thrown away.
    const auto root = std::make_shared<Node>(std::make_shared<const Description>());
    Tables none;
    root->toRoot(none, agent, host);
    return root;
}

std::string shapeOfScreen() {
    const double width = display().getContentSize().width;
    // A width of 1119 is "narrow", 1120 to just below 1300 gives the empty tag, and 1300 is
    // "wide".
    return width < 1120 ? "narrow" : width < 1300 ? "" : "wide";
}

Size getImageSize(const std::string& uri) {
    return display().textures.get(uri)->getSize();
}

Size getAniSize(const std::string& uri, const std::string& action) {
    // Builds an animation just to measure it, again at each call.
    return Animation::newWithPlist(uri, {}, Animation::Actions::single)->getSize(action);
}

std::string absUri(const std::string& base, const std::string& uri) {
    // An "@" takes the rest literally.
    return uri.starts_with('@') ? uri : uri::normjoin({base, uri});
}
} // namespace gameui
