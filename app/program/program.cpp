/*
 * Sets up the machine beneath the game and wires its parts to each other. File roots, platform,
 * channel and language come first, because the resource filter is built from them and display and
 * sound read their files through it. After that the host's touches and wheel go to the touch tree,
 * while a new window size or newer files make the filter forget what it had resolved. The view
 * hooks are shared by the whole process and point into this object until its files part is
 * destroyed.
 */
#include "app/program/program.h"

#include "engine/host/folders.h"
#include "engine/host/native.h"
#include "engine/io/files.h"
#include "engine/view/hooks.h"
#include "engine/view/read_files.h"
#include "engine/view/ttffont.h"
#include "framework/gameui/gameui.h"
#include "game/base/config.h"
#include "game/base/sdk.h"
#include "game/rules/records.h"

namespace {
void warn(const std::string& line) {
    print(Category::RES, Level::WARN, line);
}

// The same fonts for the game, its tests and the viewer of its screens.
void setFonts() {
    const std::string fonts = "res://launcher/fnt/", chinese = fonts + "font_chinese.ttf",
                      emoji = fonts + "font_emoji.ttf";
    ttffont::setStyle("title", {.faces = {fonts + "font_sys.ttf", chinese, emoji}});
    ttffont::setStyle("text", {.faces = {fonts + "font_text.ttf", chinese, emoji}});
}

// Of a phone the build's channel and the player's language are known.
void readPhone() {
    if (const HostObjectPtr application = hostApplication())
        config().CHANNAL = application->call("getChannel").value().text(config().CHANNAL);
    // This is a reference, so it sees the channel that the application may just have given.
    const std::string& channel = config().CHANNAL;
    config().CHANNAL_SDK = channel == "U8" ? channelBehindU8(channel) : channel;
    config().chipLeaderboard = keyOfBuild("chipLeaderboard").text();
    // Searching from place 0 only tests the beginning: "zh-TW" becomes zh-CN, and everything that
    // doesn't start with zh becomes en-US.
    config().LOCALE = native::locale().rfind("zh", 0) == 0 ? "zh-CN" : "en-US";
    print(Category::RES, Level::INFO, "Device>>>>>", native::deviceModel());
}

} // namespace

Program::Files::Files(const Options& options) {
    files::setRoots({packageFolder(), options.data.empty() ? dataFolder() : options.data, options.package});
    if (const std::string error = files::makeFolder("data://"); !error.empty()) warn(error);
    config().platform = native::osName();
    // On phones this replaces channel and language, so it has to run before the variants below are
    // made from them.
    if (!config().isDesktop()) readPhone();
    filter.addFilter(ResourceFilter::variant(config().CHANNAL));
    filter.addFilter(ResourceFilter::variant(config().LOCALE));
    filter.addFilter(ResourceFilter::variant(".layd", gameui::shapeOfScreen));
    filter.addFilter(ResourceFilter::overlay());
    viewHooks().filter = [this](const std::string& uri) {
        const Candidate found = filter.resolve(uri);
        return Resource{found.uri, found.scale};
    };
    viewHooks().filesChanged = [this] {
        // What was resolved or read may be outdated by the new files, so all three memories are
        // emptied together.
        filter.forget();
        records::forget();
        forgetReadFiles();
    };
    viewHooks().warn = warn;
}

Program::Files::~Files() {
    // The old hooks captured this. Their replacements capture nothing, so a late call still works
    // and gets its uri back unresolved.
    viewHooks().filter = [](const std::string& uri) { return Resource{uri}; };
    viewHooks().filesChanged = [] {};
}

// Members are made in the order of their declaration, whatever the order here: app before the
// bridges, files_ before audio and host.
Program::Program(const Options& options)
    : log(Level::WARN), bridge(app), phones_(options.bridge ? options.bridge(app) : nullptr), files_(options),
      audio(app,
            {[this](const std::string& uri, std::string& bytes) {
                 return files::read(resources.resolve(uri).uri, bytes);
             },
             warn},
            options.sound),
      host(app, {.width = options.width, .height = options.height}), touches(app.root()), audioManager(app) {
    setFonts();
    // The variant of .layd files depends on the shape of the screen, so earlier answers may not
    // fit the new size.
    host.display.evResized.add([this] { resources.forget(); });
    // Some phones tell the size of their screen only some time after they have come back.
    app.evResume.add([this] { app.root()->after(3, [this] { host.refreshViewport(); }); });
    host.evTouch.add([this](const TouchInput& input) {
        using Type = ui::TouchEvent::Type;
        // The number of the kind is the index here, so this list has to keep the order of
        // TouchInput::Kind.
        constexpr Type types[] = {Type::down, Type::move, Type::up, Type::cancel};
        touches.touch(input.index, types[static_cast<int>(input.kind)], {input.x, input.y}, input.time);
    });
    host.evWheel.add([this](Point at, double by) { touches.wheel(at, by); });
}

// Members go in reverse order: host and audio end while files_ still serves them.
Program::~Program() = default;
