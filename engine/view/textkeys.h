// Text keys, and texts put together with values.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class Value;

namespace textkeys {
// Answers the text of a key, or null when there is none.
using Table = std::function<const std::string*(std::string_view key)>;

// From now on "${NAME}" (letters, digits, underscores) stands for the table's text wherever the game's own
// texts are set or formatted. Texts that are set already stay as they are.
void setAutoVariantReplace(Table table);

// Each key by its text, in one pass: what comes out of the table is not searched again. A key without a text
// is logged and shows as "nil". Before there is a table everything stays as written.
std::string replace(std::string_view text);

// A player's or the server's words, for a place within one of the game's own texts: marks and keys in them
// are drawn, not read.
std::string plain(std::string_view text);
} // namespace textkeys

// What is put into a format: a number, or words that are drawn as written, or (`own`) a text of the game with
// its marks.
class FormatArg {
  public:
    template <class N, std::enable_if_t<std::is_arithmetic_v<N>, int> = 0> FormatArg(N number)
        : number_(static_cast<double>(number)), isNumber_(true) {}
    FormatArg(std::string text) : text_(std::move(text)) {}
    FormatArg(std::string_view text) : text_(text) {}
    FormatArg(const char* text) : text_(text) {}
    FormatArg(const Value& value);

    static FormatArg own(std::string text) {
        FormatArg arg(std::move(text));
        arg.own_ = true;
        return arg;
    }

    std::string text() const;
    double number() const;
    bool isOwn() const { return own_ || isNumber_; }

  private:
    std::string text_;
    double number_ = 0;
    bool isNumber_ = false, own_ = false;
};

// Puts the values in the place of %s, %d, %.2f, %02d and the like, in their order; "%'d" groups the digits of
// large amounts (1,284,500), and "%%" is a per cent sign. "%d day%(s)" has its "s" unless the number is 1.
// Formats come from data files: a directive without a value, or a lone "%", stays as written.
std::string string_format(std::string_view format, const std::vector<FormatArg>& args);

// The same for a text that will be shown: its keys are replaced first, and words are put in by
// textkeys::plain.
//   text->setText(format("${WINS}", {name, 3}));
std::string format(std::string_view text, const std::vector<FormatArg>& args);
