#include "game/rules/nickname.h"
#include "server/game/server.h"

namespace {

Value setNickname(Request& request) {
    Players& players = request.server.players;
    const std::string& name = request.args["nickname"].text();
    if (const auto verdict = nickname::check(name); verdict != nickname::good) return failed(verdict);
    const Player* owner = players.named("nickname", name);
    if (owner && owner != request.player) return failed(nickname::taken);
    players.setName(*request.player, "nickname", name);
    request.player->info().set("nickname", name);
    return withData(Value::of({{"nickname", name}}));
}

Value setInitialCue(Request& request) {
    const Value& id = request.args["cueID"];
    for (const Value& cue : request.player->part("cues").table()->list())
        if (cue["id"] == id) {
            request.player->info().set("current_cue", id);
            return done();
        }
    return failed(errors::badArguments);
}

} // namespace

Feature featureOf_profile() {
    return {
        .commands =
            {
                {"userProfile.setNickname", setNickname},
                {"userProfile.testSetGMNickName", setNickname},
                {"userProfile.setInitialCue", setInitialCue},
            },
    };
}
