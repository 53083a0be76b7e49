/*
 * Turns contest figures into text for labels and remembers which session the player visited last.
 * That position lies in the cache under the session type's own key and counts from 1. It is
 * brought into range when read, not when written, because the list of sessions may have shrunk in
 * between.
 */
#include "game/grand/session.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/plain_widgets.h"
#include "game/base/cache.h"

#include <algorithm>
#include <cstdio>

namespace {
constexpr const char* visited = "curSession";
} // namespace

std::string multipleText(double multiple) {
    char text[32];
    // Fourteen digits round off the error of binary fractions: 1.1 * 1.1 is held as
    // 1.2100000000000002 and comes out as "1.21".
    std::snprintf(text, sizeof text, "%.14g", multiple);
    return text;
}

std::string timesText(double multiple) {
    return "x " + multipleText(multiple);
}

std::string GrandSession::admissionText() const {
    // A most of 0 stands for no upper limit, so the text then names the least alone.
    return most > 0 ? format("${GRAND_ADMISSION_BAND}", {least, most})
                    : format("${GRAND_ADMISSION_FROM}", {least});
}

void GrandSession::showAnte(gameui::Label& amount, gameui::UIBase& allIn) const {
    amount.setVisible(!isAllIn);
    allIn.setVisible(isAllIn);
    amount.setText(format("%'d", {ante}));
}

void GrandSession::writeCap(gameui::Label& text) const {
    text.setText("x" + multipleText(maxMultiple));
}

template <class Session> int ContestConfig<Session>::positionOf(const std::string& id) {
    const auto& all = getSessionList();
    const auto found = std::find(all.begin(), all.end(), id);
    return found == all.end() ? 0 : static_cast<int>(found - all.begin()) + 1;
}

// After the lesson it begins at the first; a place that has gone since leads to the last that is left.
template <class Session> int ContestConfig<Session>::getCurSession() {
    const int position = cache::getData(Session::lastVisit)[visited].whole(1);
    // With five sessions, one of them a lesson, shown() is 4: a saved 5 leads to 1, a saved 6 to
    // 4, and a saved 0 to 1.
    const bool wasLesson = Session::lessons > 0 && position == shown() + 1;
    return position < 1 || wasLesson ? 1 : std::min(position, shown());
}

template <class Session> void ContestConfig<Session>::setCurSession(int position) {
    // A missing entry reads as 1, so a first visit to position 1 writes nothing and is still read
    // back rightly.
    if (cache::getData(Session::lastVisit)[visited].whole(1) != position)
        cache::saveValueWithKey(Session::lastVisit, visited, position);
}

// The member bodies live in this file, so a further session type needs its own line here to link.
template struct ContestConfig<GrandSession>;
template struct ContestConfig<PhoneFeeSession>;
