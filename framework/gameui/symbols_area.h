// For whoever builds screens.
#pragma once

namespace gameui {
// Paints the area and the name of each named widget over the screen, a dot on its anchor, and lights what of it takes
// touches; called again, it ends that.
void showSymbolsArea();
} // namespace gameui
