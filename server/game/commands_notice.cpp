#include "server/game/server.h"

namespace {

// A notice has a `notice` with `title`, `content` and `tag`, the last being its name in a list; `postedBy`, `time`;
// and `imgUrl` with the addresses of a "banner" and an "icon". Some clients look for the texts beside `notice`.
Value obtainNotice(Request& request) {
    const bool isLogin = request.args["type"].text() == "login";
    const Value& notices = isLogin ? request.server.notices : request.server.news;
    const Value all = Value::of();
    for (int i = 1; i <= notices.size(); ++i) {
        const Value one = copyOfTop(notices[i]);
        for (const char* text : {"title", "content"}) one.set(text, one["notice"][text]);
        all.add(one);
    }
    return Value::of({{"notices", all}});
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
