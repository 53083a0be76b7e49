#include "server/game/server.h"

namespace {

Value obtainNotice(Request& request) {
    const bool login = request.args["type"].text() == "login";
    return Value::of({{"notices", login ? request.server.notices : Value::of()}});
}

} // namespace

Feature featureOf_notice() {
    return {
        .commands =
            {
                {"notice.obtainNotice", obtainNotice, Command::open},
            },
    };
}
