#include "game/grand/session.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/plain_widgets.h"
#include "game/base/cache.h"

#include <algorithm>
#include <cstdio>

namespace {
constexpr const char *lastVisit = "grandCache", *visited = "curSession";
} // namespace

std::string multipleText(double multiple) {
    char text[32];
    std::snprintf(text, sizeof text, "%.14g", multiple);
    return text;
}

std::string GrandSession::admissionText() const {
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

const std::vector<std::string>& Config_grand::getSessionList() {
    return records::idsOf(GrandSession::family);
}

const GrandSession& Config_grand::at(int position) {
    return record<GrandSession>(getSessionList().at(static_cast<size_t>(position) - 1));
}

int Config_grand::positionOf(const std::string& id) {
    const auto& all = getSessionList();
    const auto found = std::find(all.begin(), all.end(), id);
    return found == all.end() ? 0 : static_cast<int>(found - all.begin()) + 1;
}

// After the lesson it begins at the first; a place that has gone since leads to the last that is left.
int Config_grand::getCurSession() {
    const int lesson = static_cast<int>(getSessionList().size());
    const int position = cache::getData(lastVisit)[visited].whole(1);
    return position < 1 || position == lesson ? 1 : std::min(position, lesson - 1);
}

void Config_grand::setCurSession(int position) {
    if (cache::getData(lastVisit)[visited].whole(1) != position)
        cache::saveValueWithKey(lastVisit, visited, position);
}
