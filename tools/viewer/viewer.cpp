/*
 * Builds one layout or particle effect by its key and shows it as a sample describes it. open()
 * clears what stood before, reads the tables of texts and layouts, and calls build(), which loads
 * a layout, poses its clips and fills its widgets; filling may put in more layouts and so come
 * back to build(). What is built hangs on agent_, and actions_ keeps the clips' actions until the
 * next open(). The hooks set by the constructor point into the viewer, so its destructor replaces
 * them.
 */
#include "tools/viewer/viewer.h"

#include "engine/core/app.h"
#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "engine/view/display.h"
#include "engine/view/glyphs.h"
#include "engine/view/hooks.h"
#include "engine/view/particle.h"
#include "engine/view/textkeys.h"
#include "engine/view/ttffont.h"
#include "framework/gameui/action.h"
#include "framework/gameui/plain_widgets.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <iterator>
#include <map>

namespace {
// With one of these, what puts a layout somewhere is its sample, too.
const char* const sampleFields[] = {"texts", "put", "rows", "show", "hide"};

// Evaluated anew only when it has been written anew: all layouts ask for the same tables.
const Value& read(const std::string& uri) {
    struct Known {
        std::string bytes;
        Value table = Value::of();
    };
    static std::map<std::string, Known> all;
    // A new entry has no bytes and an empty table, so an empty file is never evaluated. Entries of
    // a map stay in place, so the reference outlives calls for other files, but the same file
    // written anew changes the table behind it.
    Known& known = all[uri];
    std::string bytes, error;
    if (!files::read(uri, bytes)) viewHooks().warn(uri + " can't be read");
    if (bytes == known.bytes) return known.table;
    const Value table = evalTable(bytes, error);
    if (!error.empty()) viewHooks().warn(uri + ": " + error);
    // The bytes are kept even after an error, so a broken file is evaluated and warned about once,
    // not at every call, until it is written again.
    known = {std::move(bytes), table.isTable() ? table : Value::of()};
    return known.table;
}
} // namespace

Viewer::Viewer(std::string key, const std::string& language, std::string sample)
    : key_(std::move(key)), samplePath_(std::move(sample)) {
    filter_.addFilter(ResourceFilter::variant(language));
    filter_.addFilter(ResourceFilter::variant(".layd", gameui::shapeOfScreen));
    viewHooks().filter = [this](const std::string& uri) {
        const Candidate found = filter_.resolve(uri);
        return Resource{found.uri, found.scale};
    };
    const std::string fonts = "res://launcher/fnt/";
    ttffont::setStyle("title", {.faces = {fonts + "font_sys.ttf", fonts + "font_chinese.ttf"}});
    ttffont::setStyle("text", {.faces = {fonts + "font_text.ttf", fonts + "font_chinese.ttf"}});
    // The pointer leads into texts_, which open() replaces. Anything that isn't a text counts as
    // unknown.
    textkeys::setAutoVariantReplace([this](std::string_view name) -> const std::string* {
        const Value& text = texts_[name];
        return text.isText() ? &text.text() : nullptr;
    });
    gameui::setBaseUri("res://ani/");
}

Viewer::~Viewer() {
    if (agent_) agent_->remove();
    textkeys::setAutoVariantReplace({});
    viewHooks().filter = [](const std::string& uri) { return Resource{uri}; };
}

// Empty for a key that is no layout; put() tells pictures from layouts by that.
std::string Viewer::uriOf(const std::string& key) const {
    return layouts_[key].text();
}

// 0 when the time can't be read, so a file that vanishes counts as changed, too.
long Viewer::stampOf(const std::string& uri) const {
    std::error_code error;
    const auto time = std::filesystem::last_write_time(files::path(uri), error);
    return error ? 0 : static_cast<long>(time.time_since_epoch().count());
}

// Looks only at the layout of key_ itself, not at its sample or at layouts within it.
bool Viewer::hasChanged() const {
    return stampOf(uriOf(key_)) != stamp_;
}

std::string Viewer::open() {
    if (agent_) agent_->remove();
    actions_.clear();
    // Makes build() load every layout file anew, once for each open().
    read_.clear();
    built_.remove();
    if (root_) root_->remove();
    display().clearStages();
    display().glyphs->clear();
    display().newBgColorStage()->setMaskColor(Color::hex(0x12384F));

    // read() takes the uri as it is, so the variant for the language has to be found here.
    texts_ = read(filter_.resolve("res://data/strings.scr").uri);
    layouts_ = read("res://data/programData/general/CCSList.scr");
    const Value particles = read("res://data/programData/general/particleList.scr")[key_];
    if (uriOf(key_).empty() && particles.isNothing()) return "there is no layout " + key_;
    // Taken before the layout is loaded: a write during the building still shows as a change
    // afterwards.
    stamp_ = stampOf(uriOf(key_));
    if (const std::string error = readSample(samplePath_, sample_); !error.empty()) return error;

    agent_ = app().root()->createAgent();
    if (particles.isTable()) {
        root_ = gameui::newRoot(display().newStage2D(), agent_);
        const Size size = display().getContentSize();
        root_->setPosition(size.width / 2, size.height / 2);
        newParticleEmitWithPlist(root_->getNode(), particles["uri"].text(), agent_,
                                 particles["image"].text());
        return {};
    }
    // Such screens get no root_, and without a father build() makes a layer instead of a node.
    const bool whole = key_.starts_with("scene_") || key_.starts_with("pop_") || key_.starts_with("layer_");
    if (!whole) {
        root_ = gameui::newRoot(display().newStage2D(), agent_);
        const Size size = display().getContentSize();
        root_->setPosition(size.width / 2, size.height / 2);
    }
    built_ = build(key_, root_.get(), sample_, sample_);
    if (!whole) { // widgets hang from their upper left corner, effects lie on their middle
        const Size size = built_.root->getSize();
        const Point anchor = built_.root->getAnchor();
        // With an anchor of -0.5 and a width of 200 it moves by -100; with an anchor of 0 it
        // stays.
        root_->move(anchor.x * size.width, anchor.y * size.height);
    }
    return {};
}

gameui::Built Viewer::build(const std::string& key, gameui::UIBase* father, const Value& how, const Value& outer) {
    const std::string uri = uriOf(key);
    if (read_.insert(uri).second) gameui::loadCCBFile(uri);
    gameui::Built built = father ? gameui::newCCSNode(agent_, *father, uri) : gameui::newCCSLayer(agent_, uri);
    // {"slt_mail", texts = {...}} is its own sample, while {"slt_mail", scale = 0.5} takes the one
    // around it.
    const bool ownSample = std::any_of(std::begin(sampleFields), std::end(sampleFields),
                                       [&](const char* field) { return how[field].isTable(); });
    const Value& sample = ownSample ? how : outer;
    // Posing comes before filling: layouts that fill() puts in are posed by their own build(), and
    // poseInner() would otherwise find them among the children and pose them again with this
    // sample.
    pose(key, built, how, sample);
    poseInner(*built.root, built.symbols, sample);
    fill(built, sample);
    for (const auto& [name, event] : built.selectors.all())
        event->add([name = name](const gameui::Press&) { std::fprintf(stderr, "%s\n", name.c_str()); });
    return built;
}

std::unique_ptr<gameui::Action> Viewer::newAction(std::shared_ptr<const gameui::ActionData> data,
                                                  const gameui::Symbols& symbols) {
    return std::make_unique<gameui::Action>(agent_, std::move(data), symbols);
}

namespace {
using Clips = std::map<std::string, gameui::Clip, std::less<>>;

// The first of the names that the layout has.
Clips::const_iterator chosen(const Clips& clips, const std::vector<std::string>& names) {
    // The order of the names decides, not that of the clips; end() if there is none.
    for (const std::string& name : names)
        if (const auto found = clips.find(name); found != clips.end()) return found;
    return clips.end();
}

std::vector<std::string> textsOf(const Value& list) {
    std::vector<std::string> texts;
    for (int i = 1; i <= list.size(); ++i) texts.push_back(list[i].text());
    return texts;
}
} // namespace

// Without a wish effects run, and everything else stands open.
void Viewer::pose(const std::string& key, const gameui::Built& built, const Value& how, const Value& sample) {
    // From the strongest wish to the weakest: the viewer's own clips and frame, then what the
    // place asks for, then the end of a clip from the sample, then a guess by name.
    const Clips& clips = built.actionData->trailers;
    if (clips.empty()) return;
    auto action = newAction(built.actionData, built.symbols);
    const auto wished = chosen(clips, clips_);
    const auto given = clips.find(how["clip"].text());
    const auto ended = chosen(clips, textsOf(sample["clips"]));
    const auto startOf = [&](auto clip) { return clip == clips.end() ? 0 : clip->second.start; };
    // The frame counts from the start of the wished clip, 40 + 12 = 52, or from 0 without one.
    // Then it holds for the layout of key_ only, not for those put into it.
    if (frame_ >= 0 && (wished != clips.end() || key == key_))
        action->setCurrentFrame(startOf(wished) + frame_);
    else if (wished != clips.end())
        action->repeatAction(wished->first);
    else if (how["frame"].isNumber())
        action->setCurrentFrame(startOf(given) + how["frame"].number());
    else if (given != clips.end())
        action->repeatAction(given->first);
    else if (ended != clips.end())
        action->setCurrentFrame(ended->second.end);
    else if (key.starts_with("act_"))
        action->repeatAction(clips.begin()->first);
    else {
        // The end of the first clip by name, unless one ends with "_in"; of several such the last
        // by name holds.
        int open = clips.begin()->second.end;
        for (const auto& [name, clip] : clips)
            if (name.ends_with("_in")) open = clip.end;
        action->setCurrentFrame(open);
    }
    actions_.push_back(std::move(action));
}

// Layouts that the layout itself names rest until code plays them.
void Viewer::poseInner(gameui::UIBase& widget, const gameui::Symbols& symbols, const Value& sample) {
    // Unlike in pose(), a layout with neither a wished clip nor one from the sample gets no action
    // at all. A wished clip goes before the sample's.
    if (const auto* inner = dynamic_cast<gameui::CCSRoot*>(&widget); inner && inner->actionData()) {
        const Clips& clips = inner->actionData()->trailers;
        const auto wished = chosen(clips, clips_), ended = chosen(clips, textsOf(sample["clips"]));
        if (wished != clips.end() || ended != clips.end()) {
            auto action = newAction(inner->actionData(), symbols);
            if (wished == clips.end())
                action->setCurrentFrame(ended->second.end);
            else if (frame_ >= 0)
                action->setCurrentFrame(wished->second.start + frame_);
            else
                action->repeatAction(wished->first);
            actions_.push_back(std::move(action));
        }
    }
    // Goes on below posed layouts, too, with the same symbols and sample.
    for (const gameui::UIPtr& child : widget.getChilds()) poseInner(*child, symbols, sample);
}
