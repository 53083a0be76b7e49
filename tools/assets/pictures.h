// What the art build has drawn, by name.
#pragma once

#include <map>
#include <string>
#include <string_view>

class Value;

// Lengths are design pixels.
struct DrawnPicture {
    std::string sheet;            // URI of the property list; empty for a picture file of its own
    std::string image;            // URI of that file
    std::string file;             // URI of the file that holds it, either way
    double width = 0, height = 0; // with the shadow around it
    // A frame to stretch has cut lines, counted from its own left and top, and a shadow that reaches out on
    // each side.
    bool cut = false;
    double cutLeft = 0, cutTop = 0, cutRight = 0, cutBottom = 0;
    double left = 0, top = 0, right = 0, bottom = 0;
};

// Played as pictures: a sheet of its own.
struct ShortAnimation {
    std::string sheet, file;
    double rate = 24; // frames a second
};

class Pictures {
  public:
    explicit Pictures(const Value& list);
    // A missing one is a fault.
    const DrawnPicture& get(const std::string& name) const;

    const std::map<std::string, DrawnPicture, std::less<>>& all() const { return pictures_; }
    const std::map<std::string, ShortAnimation>& animations() const { return animations_; }

  private:
    std::map<std::string, DrawnPicture, std::less<>> pictures_;
    std::map<std::string, ShortAnimation> animations_;
};
