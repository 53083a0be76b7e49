// Loads pictures and sounds ahead, over the frames of a loading screen.
#pragma once

#include "engine/core/removable.h"
#include "engine/sound/sounds.h"
#include "engine/view/texture.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

class App;

// A picture or a sound, loaded or not.
class MediaResource {
  public:
    // None for a kind that the game doesn't load: "png", "bmp", "jpg" are pictures, "wav", "ogg" sounds.
    static std::optional<MediaResource> of(const std::string& uri);

    const std::string& uri() const;
    bool isPicture() const; // else a sound
    bool isLoaded() const;
    bool load() const; // false when the file is missing or broken
    // Makes the load, some frames later, a short one. Sounds are short as they are.
    void prepare() const;
    void unload() const;
    size_t bytes() const;

  private:
    explicit MediaResource(std::variant<TexturePtr, SoundPtr> held) : held_(std::move(held)) {}

    std::variant<TexturePtr, SoundPtr> held_;
};

// The program has one, made after the display and the audio service.
class Loading : public Removable {
  public:
    explicit Loading(App& app) : app_(app) {}

    // From here on exactly these are held: what earlier lists had beside them is unloaded. Returns how many
    // are still to be loaded. A file of an unknown kind is logged and left out.
    int addLoad(const std::vector<std::string>& uris);

    // Loads them over the frames, which stay smooth, and tells each one, also one that can't be loaded; then,
    // a frame after the last, that all is done. Its handle ends it.
    Handle checkLoaded(std::function<void()> done, std::function<void(const MediaResource&)> each = {});

    void unCache();

  private:
    struct Work;

    void trim();

    App& app_;
    std::map<std::string, MediaResource> cache_; // by absolute URI
    std::vector<MediaResource> waiting_;
    Handle trimming_;
};
