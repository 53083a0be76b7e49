// Widgets that show one thing: texts, frames of sheets, bars, particles, and whole layout files.
#pragma once

#include "framework/gameui/built.h"

#include <cstdint>
#include <string>
#include <string_view>

class ParticleEmit;
class ProgressBar;
class Text;
class TextFont;

namespace gameui {
class Label : public UIBase {
  public:
    using UIBase::UIBase;

    // The game's own text: keys in it are replaced, marks are read.
    void setText(std::string_view text);
    void setText(int64_t number) { setText(std::string_view(std::to_string(number))); }
    // What players or the server wrote, shown as it stands.
    void setPlainText(std::string_view text);
    const std::string& getText();

    void setFont(std::shared_ptr<TextFont> font);
    void setAlignment(int horizontal); // 0 left, 1 centred, 2 right: lines within the widest line
    // Lines wrap at this width, whatever the layout's size of the widget.
    void setMaxWidth(double width);

    // Of the text as it is laid out.
    Size getSize() const override;
    Text& text() const;
};

// A frame of a sheet, or a picture. Without a size in the layout it has that of the frame.
class Sprite : public UIBase {
  public:
    using UIBase::UIBase;

    // Another frame of the same sheet; nothing when it shows no sheet.
    void changeAction(const std::string& action);

  protected:
    void toNode(Tables& tables) override;
};

class LoadingBar : public UIBase {
  public:
    using UIBase::UIBase;

    // From 0 to 1.
    void setPercent(double percent);
    double getPercent() const { return percent_; }
    // The same in units of a length, which is the widget's width at first. A length is above 0.
    void setValue(double value) { setPercent(value / length_); }
    double getValue() const { return percent_ * length_; }
    void setLength(double length);
    double getLength() const { return length_; }
    // True: it fills from the left; false: from the right.
    void setDirection(bool fromLeft);

  protected:
    void toNode(Tables& tables) override;
    void resized() override;

  private:
    void paint();

    double percent_ = 0.5, length_ = 1;
    bool fromLeft_ = true;
    std::shared_ptr<ProgressBar> bar_;
};

class ParticleEmitter : public UIBase {
  public:
    using UIBase::UIBase;
};

// Another layout file, in the size of the content area. It is built with its father, or later by createCCS
// when the toolkit's setting for inner files is off. A file within itself is refused.
class CCSRoot : public UIBase {
  public:
    using UIBase::UIBase;

    // Its widgets enter the tables that are given, or those of the result. Nothing is built, and there is no
    // root, when it is there already or the layout names no file.
    Built createCCS(Tables* into = nullptr);
    // createCCS may then build it again.
    void removeCCS();
    const UIPtr& ccs() const { return ccs_; } // none while it isn't built
    // The clips of the file.
    const std::shared_ptr<const ActionData>& actionData() const { return actionData_; }

  protected:
    void toNode(Tables& tables) override;
    void resized() override;

  private:
    bool isWithinItself(const std::string& uri, const Tables& tables) const;

    UIPtr ccs_;
    std::shared_ptr<const ActionData> actionData_;
};
} // namespace gameui
