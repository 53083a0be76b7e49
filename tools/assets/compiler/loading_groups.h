// What loading screens load ahead. Nobody keeps lists of it: the group of a feature is what the package's
// folders of its name hold, unless only others show it, and what the layouts among that show and play.
#pragma once

#include "engine/core/value.h"

#include <map>
#include <set>
#include <string>

class Pictures;
struct LayoutResult;

class LoadingGroups {
  public:
    explicit LoadingGroups(const Pictures& pictures);

    void add(const std::string& folder, const std::string& uri, const LayoutResult& layout);
    // By folder: {resList = pictures and sounds, ccsList = layouts, aniList = {sheet, frames a second, 1}}.
    std::map<std::string, Value> records() const;

  private:
    struct Group {
        std::set<std::string> files, layouts;
        std::set<std::string> shown; // those of the files that its layouts name
        std::map<std::string, double> sheets;
    };

    void addPictures(Group& group, const Value& node) const;

    std::map<std::string, std::string> files_; // of the pictures, by the URIs that layouts name
    std::map<std::string, Group> groups_;
};
