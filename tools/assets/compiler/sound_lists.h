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
    // By their names, such as "sound_dialog_bt". A scene's row holds the buttons of the layers within it too.
    const std::map<std::string, Value>& lists();

  private:
    void row(const char* list, const std::string& key, const Value& sounds);
    void mustExist(const char* folder, const std::string& file) const;

    const std::filesystem::path audio_;
    std::map<std::string, std::set<std::string>> nested_;
    std::map<std::string, Value> lists_{{"sound_scene_bt", Value::of()},
                                        {"sound_dialog_bt", Value::of()},
                                        {"sound_widget_bt", Value::of()},
                                        {"sound_action_frame", Value::of()},
                                        {"music_scene_bg", Value::of()}};
};
