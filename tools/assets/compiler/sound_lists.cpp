/*
 * Collects which sounds the layouts play, as tables by layout, and makes sure that the files
 * exist. add() takes one layout at a time and keeps its button sounds apart; lists() joins them
 * with those of nested layouts, so it belongs after the last add().
 */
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
    // Checked before it is stored: lists() goes over these files again where no caller catches a
    // Fault.
    for (const auto& [_, file] : layout.buttonSounds.table()->fields()) mustExist("sound", file.text());
    buttons_[key] = {layout.buttonSounds, layout.nested};
    row("sound_action_frame", key, layout.frameSounds);
    if (!layout.music.isTable()) return;
    mustExist("music", layout.music[1].text());
    lists_["music_scene_bg"].set(key, layout.music);
}

void SoundLists::collect(const std::string& key, std::set<std::string>& seen, const Value& into) const {
    const auto found = buttons_.find(key);
    // seen stops layouts that nest each other in a circle, and takes one that is nested twice only
    // once.
    if (found == buttons_.end() || !seen.insert(key).second) return;
    for (const std::string& nested : found->second.nested) collect(nested, seen, into);
    // Set after the nested ones, so a layout's own sound wins where both name the same event.
    for (const auto& [event, file] : found->second.sounds.table()->fields()) into.set(event, file);
}

const std::map<std::string, Value>& SoundLists::lists() {
    for (const auto& [key, _] : buttons_) {
        const Value sounds = Value::of();
        std::set<std::string> seen;
        collect(key, seen, sounds);
        row(key.starts_with("scene_") ? "sound_scene_bt"
            : key.starts_with("pop_") ? "sound_dialog_bt"
                                      : "sound_widget_bt",
            key, sounds);
    }
    return lists_;
}
