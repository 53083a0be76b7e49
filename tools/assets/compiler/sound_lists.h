// What the frame plays by itself is said in the layouts; the game reads it as lists by their keys.
#pragma once

#include "engine/core/value.h"

#include <filesystem>
#include <map>
#include <set>
#include <string>

struct LayoutResult;

class SoundLists {
  public:
    // The folder with the folders "sound" and "music".
    explicit SoundLists(std::filesystem::path audio) : audio_(std::move(audio)) {}

    // A sound that isn't there is a fault.
    void add(const std::string& key, const LayoutResult& layout);
    // By their names, such as "sound_dialog_bt". A layout's row holds the buttons of the layouts within it, too.
    const std::map<std::string, Value>& lists();

  private:
    struct Buttons {
        Value sounds;
        std::set<std::string> nested;
    };

    void collect(const std::string& key, std::set<std::string>& seen, const Value& into) const;
    void row(const char* list, const std::string& key, const Value& sounds);
    void mustExist(const char* folder, const std::string& file) const;

    const std::filesystem::path audio_;
    std::map<std::string, Buttons> buttons_;
    std::map<std::string, Value> lists_{{"sound_scene_bt", Value::of()},
                                        {"sound_dialog_bt", Value::of()},
                                        {"sound_widget_bt", Value::of()},
                                        {"sound_action_frame", Value::of()},
                                        {"music_scene_bg", Value::of()}};
};
