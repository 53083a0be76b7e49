// Inside the compilation of layouts: each kind of node makes its record.
#pragma once

#include "tools/assets/layout.h"
#include "tools/assets/pictures.h"
#include "tools/assets/places.h"

#include <initializer_list>
#include <string>

class Nodes {
  public:
    Nodes(const std::string& key, const Pictures& pictures, const Others& others)
        : key_(key), pictures_(pictures), others_(others) {
        result_.buttonSounds = Value::of();
    }

    LayoutResult compile(const Value& root);

  private:
    // Where a node goes: into the record of its father, which offers it a room.
    struct Place {
        const Value& father;
        const Room& room;
        Span across, down;
    };

    Value clips(const Value& root);
    Value record(const char* ctype, const Value& source);
    // Puts the node into its place and into motion. Its picture reaches beyond its box by `bleed`; `scale` is
    // its own.
    Room put(const Value& source, const Value& node, const Place& place, Bleed bleed = {}, Anchor anchor = {},
             Extent scale = {1, 1});
    void addMotion(const Value& source, const Value& node, Extent scale);
    void children(const Value& source, const Value& node, const Room& room, Bleed bleed = {});
    void add(const Value& source, const Place& place);

    // What holds others.
    void box(const Value& source, const Place& place);
    void frame(const Value& source, const Place& place);
    void flow(const Value& source, const Place& place);
    void list(const Value& source, const Place& place);
    void stack(const Value& child, const Value& node, const Room& room, bool across);
    void file(const Value& source, const Place& place);

    // What shows something, or is touched.
    void picture(const Value& source, const Place& place);
    void text(const Value& source, const Place& place);
    void push(const Value& source, const Place& place);
    void check(const Value& source, const Place& place);
    void bar(const Value& source, const Place& place);
    void slider(const Value& source, const Place& place);
    void particles(const Value& source, const Place& place);

    Extent sizeOf(const Value& source) const;
    void sheetFile(const Value& node, const char* key, const std::string& name) const;
    const std::string& imageOf(const std::string& name) const;
    void noteKeys(const std::string& words);
    // What is touched is heard: sound="" keeps it silent.
    void sound(const Value& source, std::initializer_list<const char*> events);

    const std::string& key_;
    const Pictures& pictures_;
    const Others& others_;
    LayoutResult result_;
    Value timelines_ = Value::list();
    int tag_ = 0;
};

// {R, G, B} of "#RRGGBB".
Value colour(const std::string& text);
void cutLines(const Value& node, const DrawnPicture& picture, const std::string& name);
inline Bleed shadowOf(const DrawnPicture& picture) {
    return {picture.left, picture.top, picture.right, picture.bottom};
}
