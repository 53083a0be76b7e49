#include "server/game/server.h"

namespace {

Value finish(Request& request) {
    const std::string& id = request.args["guideId"].text();
    // "17097001": a guide's id, and nothing that would only fill the record.
    if (id.size() != 8 || id.compare(0, 2, "17") != 0 || id.find_first_not_of("0123456789") != id.npos)
        return failed(errors::badArguments);
    request.player->info()["guide"].set(id, true);
    return withData(Value::of());
}

} // namespace

std::vector<Command> commandsOf_guide() {
    return {{"guide.finishGuide", finish},
            {"guide.finishGameGuide", finish},
            {"guide.finishSendMailGuide", finish}};
}
