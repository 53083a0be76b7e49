// Small widgets of the older documents. Labels and menus of theirs are today's `gameui::Label` and `Node`.
#pragma once

#include "framework/gameui/gameui.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/older/buttons.h"

#include <map>
#include <memory>
#include <string>

class Scale9Sprite;

namespace older {
// A bar within a frame, whose colour goes with its value: from `colorMin` to `colorMax`, else `color`. Its pictures are
// `bar`, `container` and `skin`, or frames of the sheet `sets`; without them it is drawn plainly. A `vertical` one fills
// upwards.
class BarView : public gameui::UIBase {
  public:
    using UIBase::UIBase;
    // Red when it is empty, green when it is full.
    static gameui::DescriptionPtr plain(double width = 36, double height = 4);

    void setValue(double value);
    void setLength(double length);
    double getValue() const { return value_; }
    double getLength() const { return length_; }
    Color getColor() const;

  protected:
    void toNode(gameui::Tables& tables) override;

  private:
    double value_ = 0, length_ = 1;
    NodePtr bar_; // full: what lies beyond the value is cut off
};

// A picture, a frame of a sheet or, when it `isAnimated`, the action that the frame belongs to, over and over. It may
// be mirrored (`flipx`, `flipy`).
class Image : public gameui::Sprite {
  public:
    using Sprite::Sprite;

  protected:
    void toNode(gameui::Tables& tables) override;
};

// Another document, in a size of its own.
class CCB : public gameui::CCSRoot {
  public:
    using CCSRoot::CCSRoot;

  protected:
    void toNode(gameui::Tables& tables) override;
    void resized() override;
};

// Of several switches one is on. In a strict group it can't be switched off. One with a name also tells by the
// selectors NAME_ItemSelected, NAME_ClearSelected and NAME_AllCleared.
class Group : public gameui::UIBase {
  public:
    using Member = std::shared_ptr<gameui::Switch>;
    using UIBase::UIBase;

    void addSwitch(const std::string& key, const Member& member);
    void removeSwitch(const std::string& key);
    void removeAllSwitch();
    void select(const std::string& key);
    void clearSelection();
    void reset(); // the same, and nobody is told
    // The members that are there show presses no more.
    void setStrict(bool flag = false);
    Member getSelection() const;

    Event<const std::string&, bool> evSelected; // and whether `select` did it
    Event<const std::string&> evClearSelected;  // the key before
    Event<> evAllCleared;

  protected:
    void toNode(gameui::Tables& tables) override;

  private:
    void take(const std::string& key, bool isCalled);
    void turnedOff(const std::string& key);
    void update();

    gameui::Selector itemSelected_, clearSelected_, allCleared_;
    std::map<std::string, Member> switches_;
    std::map<std::string, std::vector<Handle>> heard_;
    std::string selected_;
    bool strict_ = false, isUpdating_ = false;
};

// A picture cut in nine by margins (`inset`: left, top, right, bottom); without any, in thirds.
class Scale9Sprite : public gameui::UIBase {
  public:
    using UIBase::UIBase;

  protected:
    void toNode(gameui::Tables& tables) override;
    void resized() override;

  private:
    std::shared_ptr<::Scale9Sprite> picture_;
};

// Particles that stand in the document itself.
class Particles : public gameui::UIBase {
  public:
    using UIBase::UIBase;

  protected:
    void toNode(gameui::Tables& tables) override;
};

// Makes layouts with older widgets, and the older editor's own documents (".ccb"), build like any other.
void openToolkit();
} // namespace older
