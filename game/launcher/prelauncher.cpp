/*
 * Runs a chain of steps ahead of the launcher: an update of a few files if there is a server for
 * it, then one logo after the other, then the done callback. A spinner stands on the screen while
 * the update works; a failure opens a dialog that can start the update again. The spinner and the
 * logos use the same list of stages, so the one must be cleared before the other begins. Frames,
 * waits and fades run on the object's own agent, which is removed together with it.
 */
#include "game/launcher/prelauncher.h"

#include "engine/core/app.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/presentations.h"
#include "framework/base/update.h"
#include "framework/log/log_manager.h"
#include "framework/motion/node_transition.h"
#include "framework/net/http.h"
#include "game/base/config.h"
#include "game/launcher/archive_update.h"
#include "game/launcher/dialogs.h"

#include <cctype>
#include <numbers>

namespace {
const std::string folder = "res://prelauncher/";

// What the game itself needs comes with the larger update after the login. So do the tables that say whom the phone
// trusts: that update is signed, this one isn't.
bool isOfLauncher(const std::string& path) {
    // The tables are refused in any case of letters, "launcher/ServerList.scr" as well as
    // "launcher/serverlist.scr". The cast to unsigned char is needed because tolower is undefined
    // for negative values.
    std::string name = path;
    for (char& c : name) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    for (const char* table : {"addresses", "serverlist", "channelserverindex", "storekeys"})
        if (name == std::string("launcher/") + table + ".scr") return false;
    // With the position 0, rfind can only match at the very start, so this tests a prefix; here
    // the case of the letters counts.
    for (const char* start : {"dravikplugins/", "launcher/", "script/sdk/"})
        if (path.rfind(start, 0) == 0) return true;
    return false;
}

NodePtr centreOf(const StagePtr& stage) {
    const NodePtr node = stage->createNode();
    const Size content = display().getContentSize();
    node->setPosition(content.width / 2, content.height / 2);
    return node;
}
} // namespace

Prelauncher::Prelauncher(Settings settings, std::function<void()> done)
    : settings_(std::move(settings)), done_(std::move(done)), rtAgent_(app().root()->createAgent()) {
    // Stands at 0 until the update reports the revision through onRevisionDone.
    config().revision = 0;
    if (!config().NO_UPDATE) archive_update::resume(archive_update::ofBuild());
    if (config().NO_UPDATE || settings_.updateUrl.empty()) {
        // Without logos this runs straight into finish, so the callback may come before the
        // constructor has returned.
        showLogo(0);
    } else {
        showLoading();
        update();
    }
}

void Prelauncher::onRemove() {
    clear();
    rtAgent_->remove();
}

void Prelauncher::clear() {
    // The member is emptied first, so clearing again when the object is removed finds no stage a
    // second time.
    for (const StagePtr& stage : std::exchange(stages_, {})) display().removeStage(stage);
}

void Prelauncher::showLoading() {
    stages_ = {display().newBgColorStage(), display().newStage2D()};
    const NodePtr centre = centreOf(stages_[1]), ring = centre->createNode();
    newImage(ring, folder + "prelauncher_1.png");
    newImage(centre, folder + "prelauncher_2.png");
    newImage(centre, folder + "prelauncher_3.png")->setPosition(-15, 60);
    // One full turn for each unit of the agent's time; only the ring turns, the two pictures on
    // the centre stand still.
    rtAgent_->onFrame([ring](double time, double) { ring->setRotation(2 * std::numbers::pi * time); });
}

void Prelauncher::update() {
    update::Args args;
    args.fetch = [](const std::string& url, auto fetched) { http::get(url, std::move(fetched)); };
    args.localDir = "data://cache/";
    args.remoteDir = settings_.updateUrl;
    args.indexFile = "pool.idx";
    args.revisionFile = "pool.rev";
    args.localIndexFile = "local.index";
    args.localIndexBackupFile = "local.indexbak";
    args.filter = isOfLauncher;
    args.onRevisionDone = [](int64_t revision) { config().revision = static_cast<int>(revision); };
    args.onIndexDone = [](int files, int toUpdate, int64_t) {
        print(Category::PRELAUNCHER, Level::INFO, toUpdate, " of ", files, " files need to be update.");
    };
    update::update(std::move(args), bound([this](const std::string& error) {
                       if (error.empty()) {
                           viewHooks().filesChanged();
                           // The spinner's stages must go first: showLogo makes its own only when
                           // the list is empty, and would otherwise draw the logos over the
                           // spinner.
                           rtAgent_->nextTick([this] { clear(), showLogo(0); });
                           return;
                       }
                       print(Category::PRELAUNCHER, Level::ERROR, "更新失敗", error);
                       // Another try starts from the beginning, since update fills in all its
                       // arguments anew.
                       askForUpdate(error, {"${UPDATE_RECONNECT}", "${NATIVE_YES}", "${NATIVE_NO}"},
                                    bound([this] { update(); }));
                   }));
}

void Prelauncher::showLogo(size_t index) {
    if (index == settings_.logos.size()) return finish();
    // Made for the first logo; the following ones use the same two stages.
    if (stages_.empty()) {
        const auto background = display().newBgColorStage();
        background->setMaskColor({17 / 255.0, 16 / 255.0, 27 / 255.0, 1});
        stages_ = {background, display().newStage2D()};
    }
    const auto logo = newImage(centreOf(stages_[1]), folder + settings_.logos[index]);
    // A logo stands for 1 and fades for 2, so two logos take about 6 in the agent's time.
    rtAgent_->after(1, [this, logo, index] {
        transition::fadeOut(rtAgent_, logo, 2, [this, logo, index] {
            logo->remove();
            showLogo(index + 1);
        });
    });
}

void Prelauncher::finish() {
    // The callback is moved to a local first, since the members may be gone after remove; it runs
    // last, when the stages are already off the screen.
    const auto done = std::move(done_);
    remove();
    done();
}
