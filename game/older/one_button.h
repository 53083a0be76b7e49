// A lesson's screen on which a single button takes touches. What opens over it, an invitation or a prize, is as free as
// ever.
#pragma once

namespace gameui {
class UIBase;
}

namespace older {
void leaveOnly(const gameui::UIBase& button, const gameui::UIBase& screen);
}
