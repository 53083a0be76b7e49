#include "tools/assets/compiler/sound_lists.h"

#include "tools/assets/fault.h"
#include "tools/assets/layout.h"

void SoundLists::mustExist(const char* folder, const std::string& file) const {
    if (!std::filesystem::exists(audio_ / folder / file))
        throw Fault("there is no " + (folder + (" " + file)), file);
}

void SoundLists::row(const char* list, const std::string& key, const Value& sounds) {
    if (!sounds.isTable() || sounds.table()->empty()) return;
    for (const auto& [_, file] : sounds.table()->fields()) mustExist("sound", file.text());
    for (const Value& file : sounds.table()->list()) mustExist("sound", file.text());
    lists_[list].set(key, sounds);
}

void SoundLists::add(const std::string& key, const LayoutResult& layout) {
    const char* const buttons = key.starts_with("scene_") ? "sound_scene_bt"
                                : key.starts_with("pop_") ? "sound_dialog_bt"
                                                          : "sound_widget_bt";
    row(buttons, key, layout.buttonSounds);
    nested_[key] = layout.nested;
    row("sound_action_frame", key, layout.frameSounds);
    if (!layout.music.isTable()) return;
    mustExist("music", layout.music[1].text());
    lists_["music_scene_bg"].set(key, layout.music);
}

const std::map<std::string, Value>& SoundLists::lists() {
    const Value &scenes = lists_["sound_scene_bt"], &layers = lists_["sound_widget_bt"];
    for (const auto& [key, nested] : nested_) {
        if (!key.starts_with("scene_")) continue;
        for (const std::string& layer : nested) {
            if (!layers[layer].isTable()) continue;
            if (!scenes[key].isTable()) scenes.set(key, Value::of());
            for (const auto& [event, file] : layers[layer].table()->fields()) scenes[key].set(event, file);
        }
    }
    return lists_;
}
