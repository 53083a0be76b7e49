#include "engine/core/utf8.h"
#include "server/game/server.h"

namespace {

// What the client's own check says of the same name.
constexpr int taken = 310201, badCharacter = 310202, badLength = 310203, empty = 310204;

int check(std::string_view name) {
    if (name.empty()) return empty;
    int length = 0;
    for (size_t at = 0; at < name.size();) {
        const uint32_t c = nextUtf8(name, at);
        const bool good = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
                          (c >= 0xC0 && c <= 0xFF) || (c >= 0x4E00 && c <= 0x9FBF);
        if (!good) return badCharacter;
        ++length;
    }
    return length > 12 ? badLength : 0;
}

Value setNickname(Request& request) {
    Players& players = request.server.players;
    const std::string& name = request.args["nickname"].text();
    if (const int wrong = check(name)) return failed(wrong);
    const Player* owner = players.named("nickname", name);
    if (owner && owner != request.player) return failed(taken);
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

std::vector<Command> commandsOf_profile() {
    return {
        {"userProfile.setNickname", setNickname},
        {"userProfile.testSetGMNickName", setNickname},
        {"userProfile.setInitialCue", setInitialCue},
    };
}
