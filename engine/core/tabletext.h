// The text form of values: saved files, records, string tables and layout files all have it.
//
//   return {name="Ann",level=3,[12]="twelve",cues={"10401099","10401100"}}
//
// Tables that are reached more than once, and tables that lead to themselves, come back as such. The reader
// is a parser and runs nothing. People may write the form too: with line breaks, a comma behind the last
// entry and comments from "--" to the end of the line.
#pragma once

#include "engine/core/value.h"

#include <string>
#include <string_view>
#include <vector>

std::string stringize(const std::vector<Value>& values);
inline std::string stringize(const Value& value) {
    return stringize(std::vector<Value>{value});
}

// All values of the text. With an error, which names what was wrong and the line, there are none.
std::vector<Value> eval(std::string_view text, std::string& error);

// The one table that the text holds; anything else is an error.
Value evalTable(std::string_view text, std::string& error);
