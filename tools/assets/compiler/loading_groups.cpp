/*
 * Works out, by feature folder, what a loading screen loads ahead. The constructor sorts pictures
 * and animations by the folder they lie in, and add() puts in what a layout names and plays.
 * records() has to come after the last add(), since whether a file stays in its folder's group
 * depends on what the layouts of all groups show.
 */
#include "tools/assets/compiler/loading_groups.h"

#include "tools/assets/layout.h"
#include "tools/assets/pictures.h"

namespace {
// "res://ani/asset/main/ani/x.plist" belongs to main, "res://ani/asset/system/cue/ani/x.plist" to cue.
std::string folderOf(std::string uri) {
    for (const std::string outer : {"res://ani/asset/", "system/"})
        if (uri.starts_with(outer)) uri.erase(0, outer.size());
    return uri.substr(0, uri.find('/'));
}
} // namespace

LoadingGroups::LoadingGroups(const Pictures& pictures) {
    for (const auto& [_, picture] : pictures.all()) {
        files_[picture.sheet.empty() ? picture.image : picture.sheet] = picture.file;
        groups_[folderOf(picture.file)].files.insert(picture.file);
    }
    for (const auto& [_, one] : pictures.animations()) {
        Group& group = groups_[folderOf(one.sheet)];
        group.files.insert(one.file);
        group.sheets[one.sheet] = one.rate;
    }
    // files_ still knows these pictures, so a layout that names one gets it into its own group.
    groups_.erase("res:"); // the launcher's
}

void LoadingGroups::add(const std::string& folder, const std::string& uri, const LayoutResult& layout) {
    Group& group = groups_[folder];
    group.layouts.insert(uri);
    addPictures(group, layout.document);
    for (const Value& sounds : {layout.buttonSounds, layout.frameSounds})
        if (sounds.isTable()) {
            for (const Value& file : sounds.table()->list())
                group.files.insert("res://audio/sound/" + file.text());
            for (const auto& [_, file] : sounds.table()->fields())
                group.files.insert("res://audio/sound/" + file.text());
        }
}

void LoadingGroups::addPictures(Group& group, const Value& node) const {
    if (!node.isTable()) return;
    // An address that files_ doesn't know is passed over. What goes into shown goes into files
    // too, because records() picks from files alone.
    for (const char* place : {"Plist", "Path"})
        if (const auto file = files_.find(node[place].text()); file != files_.end())
            group.files.insert(file->second), group.shown.insert(file->second);
    for (const Value& one : node.table()->list()) addPictures(group, one);
    for (const Value::Field& field : node.table()->fields()) addPictures(group, field.value);
}

// Say the folder main holds a.png and b.png, and only a layout of cue shows a.png. Then a.png is
// listed for cue and not for main, while b.png stays with main, since no layout shows it. Sounds
// never enter shown, so they stay as well.
std::map<std::string, Value> LoadingGroups::records() const {
    std::set<std::string> shown;
    for (const auto& [_, group] : groups_) shown.insert(group.shown.begin(), group.shown.end());
    std::map<std::string, Value> records;
    for (const auto& [name, group] : groups_) {
        const Value resList = Value::of(), ccsList = Value::of(), aniList = Value::of();
        // What only others' layouts show is loaded with those.
        for (const std::string& file : group.files)
            if (group.shown.contains(file) || !shown.contains(file)) resList.add(file);
        for (const std::string& layout : group.layouts) ccsList.add(layout);
        for (const auto& [sheet, rate] : group.sheets) aniList.add(Value::list({sheet, rate, 1}));
        records[name] = Value::of({{"resList", resList}, {"ccsList", ccsList}, {"aniList", aniList}});
    }
    return records;
}
