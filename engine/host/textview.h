// Text fields, laid over the game: the system's own on Android, drawn by us elsewhere.
#pragma once

#include "engine/core/event.h"
#include "engine/host/input.h"
#include "engine/host/lineeditor.h"
#include "engine/view/color.h"
#include "engine/view/geometry.h"
#include "engine/view/node.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

union SDL_Event;
class App;
class Canvas;
class Display;
class DravikTextView;
class TextEntry;

// A single line. A tap puts the caret into it and brings up the keyboard, a tap elsewhere takes them away. One
// that lies on a node follows it, is seen where the node is, and ends with it.
// Android's own appears where it has come to rest, and doesn't tell of its focus.
class TextView : public std::enable_shared_from_this<TextView> {
  public:
    // Pixels of the view.
    TextView(TextEntry* owner, const Box& rect);
    // Design pixels, from the node's origin.
    TextView(TextEntry* owner, const NodePtr& at, Size size);
    ~TextView();
    TextView(const TextView&) = delete;
    TextView& operator=(const TextView&) = delete;

    void setText(const std::string& text);
    const std::string& getText() const { return line_.text(); }
    // Shown while there is no text.
    void setHint(std::string hint) { hint_ = std::move(hint), isDressed_ = false; }
    void setPassWordMode(bool hidden = true) { hidden_ = hidden, isDressed_ = false; }
    // Which keyboard Android brings up, by its own number: 2 is for digits, 3 for a phone's number.
    void setInputType(int type) { inputType_ = type, isDressed_ = false; }

    // Pixels of the view, or of the node that it lies on; never higher than the field.
    void setFontSize(double size) { fontSize_ = size, isDressed_ = false; }
    void setTextColor(const Color& color) { textColor_ = color, isDressed_ = false; }
    void setHintColor(const Color& color) { hintColor_ = color, isDressed_ = false; }
    void setBgColor(const Color& color) { bgColor_ = color, isDressed_ = false; }

    void setFocus(bool focused = true);
    bool isFocused() const;
    Event<bool> evFocus; // told after it has come or gone
    // Ends it; a second call does nothing.
    void remove();

  private:
    friend class TextEntry;
    friend class TextCover;

    // As it is seen, with the text that is being composed.
    std::string shown(size_t bytes) const;
    void follow();
    bool isSeen() const;
    void layAndroids();

    TextEntry* owner_; // none once it has ended
    Box rect_;
    std::weak_ptr<DisplayNode> at_; // none when its place is fixed
    Size size_;
    LineEditor line_;
    std::string hint_;
    Color textColor_, hintColor_{1, 1, 1, 0.6}, bgColor_{0, 0, 0, 0};
    double fontSize_ = 24;
    double scrolled_ = 0; // design pixels that a long text is moved to the left
    bool hidden_ = false;
    std::optional<int> inputType_;
    int covers_ = 0;

    std::unique_ptr<DravikTextView> androids_; // none elsewhere, and while the field moves or is out of sight
    Box androidsRect_;                         // where it lies, or would, had the field come to rest
    bool isDressed_ = false;                   // it looks as it was told to
};
using TextViewPtr = std::shared_ptr<TextView>;

// While somebody holds it, the fields that it covers are out of sight and reach: something lies over them.
class [[nodiscard]] TextCover {
  public:
    TextCover() = default;
    TextCover(TextCover&& other) = default;
    TextCover& operator=(TextCover&& other) noexcept;
    ~TextCover() { cancel(); }

    void cancel();

  private:
    friend class TextEntry;
    std::vector<TextViewPtr> views_;
};

// All text fields that are open. The host has one, and shows it whatever comes in first.
class TextEntry {
  public:
    TextEntry(App& app, Display& display);
    ~TextEntry();
    TextEntry(const TextEntry&) = delete;
    TextEntry& operator=(const TextEntry&) = delete;

    TextViewPtr open(const Box& rect);
    TextViewPtr open(const NodePtr& at, Size size);
    // Covers all that are open now.
    TextCover cover();

    // True when it was for a text field: the game doesn't hear of it.
    bool touch(const TouchInput& input);
    bool key(const SDL_Event& event);

    double pixelsPerPoint = 1; // the system counts in points where the keyboard must not cover the field

  private:
    friend class TextView;

    void focus(TextView* view);
    void edit(int key, bool control);
    void focusNext();
    double sizeOf(const TextView& view) const; // of its letters, in design pixels
    void draw(Canvas& canvas);
    void draw(Canvas& canvas, TextView& view);

    App& app_;
    Display& display_;
    const bool isAndroids_; // the system shows the fields and takes what is typed
    std::vector<TextViewPtr> views_;
    TextView* focused_ = nullptr;
    int finger_ = 0;    // that went down on a field; 0: none
    double edited_ = 0; // app time of the last change, for the caret's blinking
    Handle drawing_;
};
