// Numbers as text, the same in every language of the phone.
#pragma once

#include <string>

// Up to so many significant digits, as short as they allow: 3, 0.25, 1e+14. What is no number, or infinite, is "0".
std::string numberText(double number, int digits);
