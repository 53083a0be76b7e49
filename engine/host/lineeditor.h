// One line of text being typed: what is there, and where the next letter goes.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

class LineEditor {
  public:
    static constexpr size_t longest = 1000; // characters, whatever is pasted

    const std::string& text() const { return text_; }
    size_t caret() const { return caret_; } // bytes before it; always between two characters
    // What an input method is still composing at the caret; no part of the text yet.
    const std::string& composition() const { return composition_; }

    void setText(std::string_view text);

    // Line breaks and other control characters are left out, and what goes beyond the length.
    void insert(std::string_view text);
    void compose(std::string_view text) { composition_ = text; }
    void eraseBefore();
    void eraseAfter();
    // Characters to the right, or, negative, to the left.
    void move(int characters);
    void moveTo(size_t byte);

  private:
    size_t before(size_t at) const;
    size_t after(size_t at) const;

    std::string text_, composition_;
    size_t caret_ = 0;
};
