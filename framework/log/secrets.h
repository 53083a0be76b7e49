// What the log may show of a message.
#pragma once

#include <string>
#include <string_view>

// The JSON text with the values of passwords, tokens, session ids, codes and receipts replaced by "***".
// Whatever else stands in it stays as it is, also when it is no JSON.
std::string masked(std::string_view text);
