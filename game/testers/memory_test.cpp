/*
 * Shows a table of memory, frame rate and versions on a dark ground, and logs the average frame
 * rate. The constructor makes all rows, fills in the versions, asks the server for its own, and
 * subscribes to changes of resources and to each frame. Audio and texture rows change when memory_
 * reports; the totals and the rate are refreshed by updateDatas. All of them write through set,
 * which finds the text by its Row.
 */
#include "game/testers/memory_test.h"

#include "engine/core/app.h"
#include "engine/view/display.h"
#include "engine/view/presentations.h"
#include "engine/view/text.h"
#include "framework/gameui/gameui.h"
#include "framework/log/log_manager.h"
#include "game/base/app_manager.h"
#include "game/base/config.h"
#include "game/base/net_manager.h"
#include "game/frame/director.h"
#include "pool/physics.h"

#include <cmath>
#include <utility>

namespace {
constexpr double rowHeight = 30, nameEnds = 150, valueBegins = 160, groundWidth = 340, slowFrame = 0.2,
                 logged = 5;
// In the order of Row, since one index picks both the name and the value.
constexpr const char* names[] = {
    "TotalUsed:", "Code:", "Audio:", "texture:", "FPS:", "App:", "Server:", "Pool:", "Res:", "Build:"};

std::string megabytes(double bytes) {
    char text[32];
    // Cut down to a tenth, not rounded: 1.97 MB becomes 19.7, then 19, and is shown as 1.9.
    std::snprintf(text, sizeof text, "%.1f MB", std::floor(bytes / (1 << 20) * 10) / 10);
    return text;
}

std::string version(int major, int minor, int patch) {
    return "v" + std::to_string(major) + "." + std::to_string(minor) + "." + std::to_string(patch);
}
} // namespace

MemoryTest::MemoryTest() : GameObject(GDirector().getRtAgent("memoryTest")), memory_(app()) {
    node_ = GDirector().getStage("memoryTest")->createNode();
    const auto ground = newRectWithSize(node_, groundWidth, rowHeight * (rows + 1));
    ground->setAnchor(-0.5, -0.5);
    ground->setMaskColor({0, 0, 0, 0.6});
    const FontPtr font = gameui::cacheTTF({}, 20);
    for (size_t row = 0; row < rows; ++row) {
        const double y = rowHeight * static_cast<double>(row + 1);
        const auto name = newText(node_, font, names[row]);
        name->setAnchor(0.5, 0);
        name->setPosition(nameEnds, y);
        values_[row] = newText(node_, font);
        values_[row]->setAnchor(-0.5, 0);
        values_[row]->setPosition(valueBegins, y);
        // These four begin with a zero because showResources leaves a row alone while nothing of
        // its kind is counted.
        if (row <= texture) set(static_cast<Row>(row), "0 MB");
    }
    const pool::Version physics = pool::getPoolVersion();
    set(appVersion, "v" + appManager::getVersion());
    set(pool, version(physics.major, physics.minor, physics.patch));
    set(res, "v" + std::to_string(config().revision));
    set(build, appManager::getBuild());
    // The reply comes later, and an error leaves the row without a version.
    netManager().getServerVersion(bound([this](const Value& error, const Value& reply) {
        const Value& of = reply["serverVersion"];
        if (!error.truth())
            set(server, version(of["major"].whole(), of["minor"].whole(), of["patch"].whole()));
    }));
    on(memory_.evRes, [this](const Memory::Sums&, double, const Memory::Sums&) { showResources(); });
    showResources();
    rtAgent->onFrame([this](double time, double delta) { updateDatas(time, delta); });
}

void MemoryTest::toggle() {
    node_->setVisible(!node_->isVisible());
    if (node_->isVisible()) display().raiseStage(GDirector().getStage("memoryTest"));
}

void MemoryTest::set(Row row, const std::string& text) {
    values_[row]->setPlainText(text);
}

void MemoryTest::showResources() {
    const auto show = [this](Row row, const char* kind, const char* label) {
        // A kind that has bytes must have a count too, as at() throws without one.
        if (const auto found = memory_.bytes().find(kind); found != memory_.bytes().end())
            set(row, megabytes(found->second) + "(" + label +
                         std::to_string(std::lround(memory_.counts().at(kind))) + ")");
    };
    show(audio, "audio", "audNum:");
    show(texture, "texture", "texNum:");
}

void MemoryTest::updateDatas(double time, double delta) {
    if (delta > slowFrame)
        print(Category::DEFAULT, Level::DEBUG, "-----这一帧耗时>0.2秒---------------------", delta);
    ++passed_;
    if (time - told_ >= logged) {
        // Both exchanges give the old value and start the next span: 300 frames in 5 seconds make
        // 60. This happens while hidden too, so hidden time doesn't blur a later average.
        const double rate = std::exchange(passed_, 0) / (time - std::exchange(told_, time));
        if (node_->isVisible()) print(Category::DEFAULT, Level::MARK, "FPS:", std::round(rate * 10) / 10);
    }
    if (time < next_) return;
    // Counted from now, not from when it was due, so a long frame isn't followed by a burst of
    // refreshes.
    next_ = time + 0.1;
    const double code = Memory::heapInUse();
    set(Row::code, megabytes(code));
    set(totalUsed, megabytes(memory_.total() + code));
    // A frame may take no time, and then the last rate stays. This is the rate of one frame: 0.016
    // seconds give 62.
    if (delta > 0) set(frames, std::to_string(static_cast<int>(1 / delta)) + " F/S");
}
