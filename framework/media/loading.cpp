#include "framework/media/loading.h"

#include "engine/core/app.h"
#include "engine/io/uri.h"
#include "engine/sound/audio.h"
#include "engine/view/display.h"
#include "framework/log/log_manager.h"

#include <set>
#include <utility>

namespace {
// Decoded bytes that one frame may bring: sounds and small pictures, or a large one.
constexpr size_t perFrame = 4 << 20;
// Pictures are decoded beside the program, so many at once, and each has so many frames until it is needed.
// What is late then is waited for: the course of the frames never depends on the machine.
constexpr size_t atOnce = 10;
constexpr int ahead = 5;
constexpr double untilTrim = 5; // seconds
} // namespace

std::optional<MediaResource> MediaResource::of(const std::string& uri) {
    const std::string extension = uri::extension(uri);
    for (const char* picture : {".png", ".bmp", ".jpg"})
        if (extension == picture) return MediaResource(display().textures.get(uri));
    for (const char* sound : {".wav", ".ogg"})
        if (extension == sound) return MediaResource(audio().sounds.get(uri));
    return std::nullopt;
}

const std::string& MediaResource::uri() const {
    return std::visit([](const auto& held) -> const std::string& { return held->uri(); }, held_);
}
bool MediaResource::isLoaded() const {
    return std::visit([](const auto& held) { return held->isLoaded(); }, held_);
}
bool MediaResource::load() const {
    return std::visit([](const auto& held) { return held->load(); }, held_);
}
void MediaResource::unload() const {
    std::visit([](const auto& held) { held->unload(); }, held_);
}
bool MediaResource::isPicture() const {
    return std::holds_alternative<TexturePtr>(held_);
}
void MediaResource::prepare() const {
    if (isPicture()) std::get<TexturePtr>(held_)->prepare();
}
size_t MediaResource::bytes() const {
    return std::visit([](const auto& held) { return held->bytes(); }, held_);
}

int Loading::addLoad(const std::vector<std::string>& uris) {
    std::set<std::string> wanted;
    for (const std::string& one : uris) {
        const std::string uri = uri::absolute(one);
        if (!cache_.contains(uri)) {
            const auto resource = MediaResource::of(uri);
            if (!resource) {
                print(Category::DRAVIKPLUGIN, Level::ERROR, "Unknown extension: ", uri::extension(uri),
                      " of ", uri);
                continue;
            }
            cache_.emplace(uri, *resource);
        }
        wanted.insert(uri);
    }
    waiting_.clear();
    std::erase_if(cache_, [&](const auto& entry) {
        const auto& [uri, resource] = entry;
        const bool isWanted = wanted.contains(uri);
        if (!isWanted)
            resource.unload();
        else if (!resource.isLoaded())
            waiting_.push_back(resource);
        return !isWanted;
    });
    return static_cast<int>(waiting_.size());
}

struct Loading::Work final : Cancellable {
    std::vector<MediaResource> list;
    size_t next = 0;
    std::vector<int> due; // the frame from which on each one may be loaded, of those that are prepared
    int frame = 0;
    std::function<void()> done;
    std::function<void(const MediaResource&)> each;
    Handle frames;
    bool cancelled = false;

    void cancel() override {
        cancelled = true;
        frames.cancel();
    }

    void prepareSome() {
        while (due.size() < std::min(next + atOnce, list.size())) {
            const MediaResource& resource = list[due.size()];
            const bool isShort = resource.isLoaded() || !resource.isPicture();
            resource.prepare();
            due.push_back(isShort ? frame : frame + ahead);
        }
    }

    void loadSome() {
        ++frame;
        prepareSome();
        for (size_t loaded = 0; !cancelled && next < due.size() && due[next] <= frame && loaded < perFrame;) {
            const MediaResource resource = list[next++];
            // A loading screen waits for what there is, not for what is missing.
            if (!resource.load())
                print(Category::DRAVIKPLUGIN, Level::ERROR, "could not be loaded: ", resource.uri());
            loaded += resource.bytes();
            if (each) each(resource);
            prepareSome();
        }
    }
};

Handle Loading::checkLoaded(std::function<void()> done, std::function<void(const MediaResource&)> each) {
    const auto work = std::make_shared<Work>();
    work->list = waiting_;
    work->done = std::move(done);
    work->each = std::move(each);
    work->frames = own(app_.root()->onFrame([this, work, isLast = false](double, double) mutable {
        if (!isLast) {
            work->loadSome();
            isLast = work->next == work->list.size();
            return;
        }
        work->cancel();
        // Screens also show what no list has named: it goes when the next one has drawn for a while without it.
        trim();
        trimming_.cancel();
        trimming_ = own(app_.root()->after(untilTrim, [this] { trim(); }));
        if (work->done) work->done();
    }));
    return Handle(work);
}

void Loading::trim() {
    display().textures.trim([this](const std::string& uri) { return cache_.contains(uri); });
}

void Loading::unCache() {
    for (const auto& [uri, resource] : std::exchange(cache_, {})) resource.unload();
}
