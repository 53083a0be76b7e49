#include "server/game/server.h"

namespace {

// What the client's own check says of the same name.
constexpr int taken = 310201, badCharacter = 310202, badLength = 310203, empty = 310204;

// The next character, and `text` behind it; 0 when the bytes are none.
char32_t next(std::string_view& text) {
    const auto first = static_cast<unsigned char>(text[0]);
    const size_t size = first < 0x80 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    char32_t character = size == 1 ? first : first & (0x7Fu >> size);
    for (size_t i = 1; i < size; ++i) {
        const unsigned char byte = i < text.size() ? static_cast<unsigned char>(text[i]) : 0;
        if ((byte & 0xC0) != 0x80) return 0;
        character = character << 6 | (byte & 0x3Fu);
    }
    text.remove_prefix(size);
    return character;
}

int check(std::string_view name) {
    if (name.empty()) return empty;
    int length = 0;
    while (!name.empty()) {
        const char32_t c = next(name);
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
