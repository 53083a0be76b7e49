// What all boards say of a place beside whose it is. `of` is in the names of the row's widgets: "rank" of fnt_rank_line.
#pragma once

#include "framework/gameui/built.h"

#include <optional>
#include <string>

// The first three have medals, the others their number, on a plate where the row has one.
void showPlace(const gameui::Symbols& symbols, const std::string& of, int place);

// By how many places somebody has moved since the board before; below 0 is up. Nothing is shown of nothing.
void showMove(const gameui::Symbols& symbols, const std::string& of, std::optional<int> places);
