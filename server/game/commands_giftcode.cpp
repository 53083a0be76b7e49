// Gift codes, which the house gives out elsewhere: see ServerSettings::codes. What one brings comes by mail.
#include "engine/core/app.h"
#include "game/rules/record.h"
#include "server/game/guesses.h"
#include "server/game/mails.h"
#include "server/game/rewards.h"

#include <algorithm>
#include <cctype>
#include <map>

namespace {

// Its letter, and what lies in it unless the code says something else.
struct CodeLetter : LetterRecord {
    // The family under which record<CodeLetter> finds the letter that exchange sends.
    static constexpr const char* family = "activity";

    std::string reward;

    void read(const Fields& field) {
        LetterRecord::read(field);
        // Stays empty when the record names no reward; exchange falls back on it when the code's
        // own terms give none.
        field.maybe("mailData.reward.1.rewardId", reward);
    }
};

// How many players have redeemed each code.
class CodeUses {
  public:
    explicit CodeUses(GameServer& server) : players_(server.players) {
        // What there was no room for isn't used.
        server.evCommit.add([this](bool isSaved) { isRead_ &= isSaved; });
    }
    int& of(const std::string& code) {
        // std::exchange raises the flag and hands back its old state, so the players are gone
        // through once and not again until a commit fails.
        if (!std::exchange(isRead_, true)) read();
        // A code that nobody has redeemed gets a zero here. The caller raises the count through
        // the reference, which holds until read() clears the map.
        return uses_[code];
    }

  private:
    void read() {
        uses_.clear();
        players_.each("codes", [this](const std::string&, const Value& codes) {
            // Each key in a player's part is one use, so the totals have no store of their own and
            // removing a key would free a use.
            for (const Value::Field& one : codes.table()->fields()) ++uses_[one.key.text()];
        });
    }

    Players& players_;
    std::map<std::string, int> uses_;
    bool isRead_ = false;
};

Value exchange(Request& request) {
    const Player& player = *request.player;
    std::string code = request.args["giftCode"].text();
    // Players may type small letters, but the keys in the settings must be in capitals to be
    // found. Taking unsigned char keeps toupper defined for bytes above 127.
    std::transform(code.begin(), code.end(), code.begin(), [](unsigned char c) { return std::toupper(c); });
    Guesses& guesses = request.server.keep<Guesses>();
    if (!guesses.mayTry(request, "code")) return failed(errors::tooMuch);
    const Value& terms = request.server.settings.codes[code];
    if (!terms.isTable()) {
        guesses.wasWrong(request, "code");
        return failed(errors::wrongCode);
    }
    const Value redeemed = player.part("codes");
    if (redeemed[code].truth()) return failed(errors::redeemedAlready);
    // A date equal to the last one still passes; only a later one is refused.
    if (const std::string& last = terms["until"].text(); !last.empty() && serverDate() > last)
        return failed(errors::codeExpired);
    int& uses = request.server.keep<CodeUses>().of(code);
    // With uses at 1, the first player finds 0 >= 1 false and goes on; the second finds 1 >= 1 and
    // is refused.
    if (uses >= terms["uses"].whole(1)) return failed(errors::usedUp);
    // Count and mark must change together, since a later read() rebuilds the count from the marks.
    ++uses;
    redeemed.set(code, true);

    const CodeLetter& known = record<CodeLetter>("15001008");
    // A copy, because the record is shared by all requests and only this letter gets the drawn
    // rewards.
    Letter letter = known.letter;
    letter.rewards = drawReward(terms["reward"].text(known.reward), app().random);
    sendMail(request.server, player, letter);
    return withData(Value::of());
}

Value fresh() {
    return Value::of();
}

} // namespace

Feature featureOf_giftcode() {
    return {.commands = {{"cdk.exchangeCDK", exchange}}, .parts = {{"codes", fresh}}};
}
