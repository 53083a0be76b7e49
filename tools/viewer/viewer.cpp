#include "tools/viewer/viewer.h"

#include "engine/core/app.h"
#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "engine/view/animation.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/particle.h"
#include "engine/view/textkeys.h"
#include "engine/view/ttffont.h"
#include "framework/gameui/action.h"
#include "framework/gameui/button.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/gameui/switch.h"

#include <filesystem>
#include <fstream>
#include <sstream>

namespace {
const char* const general = "res://ani/asset/general/spi/general_01.plist";

Value read(const std::string& uri) {
    std::string bytes, error;
    if (!files::read(uri, bytes)) {
        viewHooks().warn(uri + " can't be read");
        return Value::of();
    }
    const Value table = evalTable(bytes, error);
    if (!error.empty()) viewHooks().warn(uri + ": " + error);
    return table.isTable() ? table : Value::of();
}

template <class F> void each(const Value& table, F f) {
    if (table.isTable())
        for (const auto& [name, value] : table.table()->fields()) f(name.text(), value);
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

std::string Viewer::uriOf(const std::string& key) const {
    return layouts_[key].text();
}

long Viewer::stampOf(const std::string& uri) const {
    std::error_code error;
    const auto time = std::filesystem::last_write_time(files::path(uri), error);
    return error ? 0 : static_cast<long>(time.time_since_epoch().count());
}

bool Viewer::hasChanged() const {
    return stampOf(uriOf(key_)) != stamp_;
}

std::string Viewer::open() {
    if (agent_) agent_->remove();
    actions_.clear();
    built_.remove();
    if (root_) root_->remove();
    display().clearStages();
    display().newBgColorStage()->setMaskColor(Color::hex(0x12384F));

    texts_ = read(filter_.resolve("res://data/strings.scr").uri);
    layouts_ = read("res://data/programData/general/CCSList.scr");
    const Value particles = read("res://data/programData/general/particleList.scr")[key_];
    if (uriOf(key_).empty() && particles.isNothing()) return "there is no layout " + key_;
    stamp_ = stampOf(uriOf(key_));
    sample_ = Value::of();
    if (std::ifstream file(samplePath_); file) {
        std::ostringstream text;
        text << file.rdbuf();
        std::string error;
        sample_ = evalTable(text.str(), error);
        if (!error.empty()) return samplePath_ + ": " + error;
    }

    agent_ = app().root()->createAgent();
    if (particles.isTable()) {
        root_ = gameui::newRoot(display().newStage2D(), agent_);
        const Size size = display().getContentSize();
        root_->setPosition(size.width / 2, size.height / 2);
        newParticleEmitWithPlist(root_->getNode(), particles["uri"].text(), agent_,
                                 particles["image"].text());
        return {};
    }
    const bool whole = key_.starts_with("scene_") || key_.starts_with("pop_") || key_.starts_with("layer_");
    if (!whole) {
        root_ = gameui::newRoot(display().newStage2D(), agent_);
        const Size size = display().getContentSize();
        root_->setPosition(size.width / 2, size.height / 2);
    }
    built_ = build(key_, root_.get());
    if (!whole) { // widgets hang from their upper left corner, effects lie on their middle
        const Size size = built_.root->getSize();
        const Point anchor = built_.root->getAnchor();
        root_->move(anchor.x * size.width, anchor.y * size.height);
    }
    return {};
}

gameui::Built Viewer::build(const std::string& key, gameui::UIBase* father) {
    gameui::loadCCBFile(uriOf(key));
    gameui::Built built =
        father ? gameui::newCCSNode(agent_, *father, uriOf(key)) : gameui::newCCSLayer(agent_, uriOf(key));
    fill(built);
    run(built, !father || father == root_.get() ? key : "act_");
    return built;
}

// A sample says what the game would do to the screen:
//   texts = {txt_name = "Ann"}          bars = {nbar_loading = 0.5}      sizes = {s9_frame = {640, 380}}
//   show, hide = {"area_phone"}         off = {"ckb_sound"}              pressed, disabled = {"btn_ok"}
//   frame = 34                          of its clips, for a screen that doesn't open by a clip "..._in"
//   put = {cont_icon = "ic_chip"}       a frame of the general sheet, "sheet uri#frame", or another layout;
//                                       with a scale: {"ic_chip", 0.5}
void Viewer::fill(const gameui::Tables& tables) {
    const auto symbol = [&](const std::string& name) -> gameui::UIBase* {
        return tables.symbols.has(name) ? &tables.symbols[name] : nullptr;
    };
    const auto list = [&](const char* field, auto f) {
        for (int i = 1; i <= sample_[field].size(); ++i)
            if (gameui::UIBase* widget = symbol(sample_[field][i].text())) f(*widget);
    };
    each(sample_["texts"], [&](const std::string& name, const Value& text) {
        if (auto* label = dynamic_cast<gameui::Label*>(symbol(name))) label->setText(text.text());
    });
    each(sample_["bars"], [&](const std::string& name, const Value& part) {
        if (auto* bar = dynamic_cast<gameui::LoadingBar*>(symbol(name))) bar->setPercent(part.number());
    });
    each(sample_["sizes"], [&](const std::string& name, const Value& size) {
        if (gameui::UIBase* widget = symbol(name)) widget->setSize(size[1].number(), size[2].number());
    });
    each(sample_["put"], [&](const std::string& name, const Value& what) {
        if (gameui::UIBase* widget = symbol(name))
            put(*widget, what.isText() ? what.text() : what[1].text(), what[2].number(1));
    });
    list("show", [](gameui::UIBase& widget) { widget.show(); });
    list("hide", [](gameui::UIBase& widget) { widget.hide(); });
    list("off", [](gameui::UIBase& widget) {
        if (auto* box = dynamic_cast<gameui::Switch*>(&widget)) box->setState(false);
    });
    list("disabled", [](gameui::UIBase& widget) {
        if (auto* button = dynamic_cast<gameui::Button*>(&widget)) button->setEnabled(false);
        if (auto* box = dynamic_cast<gameui::Switch*>(&widget)) box->setDisable();
    });
    list("pressed", [](gameui::UIBase& widget) {
        if (auto* button = dynamic_cast<gameui::Button*>(&widget)) button->setSelected();
    });
}

void Viewer::put(gameui::UIBase& place, const std::string& what, double scale) {
    if (!uriOf(what).empty()) {
        build(what, &place);
        return;
    }
    const size_t hash = what.find('#');
    const std::string sheet = hash == what.npos ? general : what.substr(0, hash);
    const std::string frame = hash == what.npos ? what : what.substr(hash + 1);
    const AnimationPtr pictures = Animation::newWithPlist(sheet, {}, Animation::Actions::single);
    newImageRectWithAni(place.getNode(), pictures, frame + ".png")->setScale(scale, scale);
}

// Without a wish, dialogs stand open and effects run, also those put into a screen.
void Viewer::run(const gameui::Built& built, const std::string& key) {
    auto action = std::make_unique<gameui::Action>(agent_, built.actionData, built.symbols);
    const auto& clips = built.actionData->trailers;
    if (!clips.empty()) {
        const bool chosen = clips.contains(clip_);
        const auto first = chosen ? clips.find(clip_) : clips.begin();
        const bool effect = key.starts_with("act_");
        if (frame_ >= 0)
            action->setCurrentFrame((chosen ? first->second.start : 0) + frame_);
        else if (chosen || effect)
            action->repeatAction(first->first);
        else {
            // The end of the clip that leads in, or what the sample says.
            int open = first->second.end;
            for (const auto& [name, clip] : clips)
                if (name.ends_with("_in")) open = clip.end;
            action->setCurrentFrame(sample_["frame"].number(open));
        }
    }
    actions_.push_back(std::move(action));
}
