/*
 * Makes up an opponent out of a player's card: level and cue are drawn close to the player's own,
 * while name, face and style of play come by chance. persona joins these parts through
 * computersCard and works out the limits of the seat's strokes from the same cue that the card
 * shows. All draws come from the one Random handed in, so their order decides what a given
 * sequence yields.
 */
#include "server/match/persona.h"

#include "game/rules/first_cue.h"
#include "game/rules/records.h"

#include <algorithm>
#include <cmath>

namespace {

// The list must not be empty, and it has to outlive the result, which refers into it.
template <class List> const auto& oneOf(const List& list, Random& random) {
    return list[static_cast<size_t>(random.whole(0, static_cast<int64_t>(list.size()) - 1))];
}

// A word of a list, in one of the package's languages.
std::string word(const char* list, bool isChinese, Random& random) {
    const Value& words = records::table("global.nickNameList")[list];
    const std::string& key = words[static_cast<int>(random.whole(1, words.size()))].text();
    // Two characters at the front and one at the end are cut off: a key of ten is looked up by its
    // third to ninth. A key shorter than three gives no word.
    if (key.size() < 3) return "";
    return records::module(isChinese ? "data.strings" : "data.strings@(en-US)")[key.substr(2, key.size() - 3)]
        .text();
}

// As players call themselves: what the game proposes, shorter, with a year or a number, in small letters.
std::string nickname(bool isChinese, Random& random) {
    constexpr size_t longest = 12;
    std::string name = word("animal", isChinese, random);
    const std::string mood = word("mood", isChinese, random);
    // Sizes are bytes, not letters: a mood of 8 and a name of 5 make 13, so the mood is dropped.
    if (random.unit() < 0.5 && mood.size() + name.size() <= longest) name = mood + name;
    if (random.unit() < 0.3)
        for (char& c : name)
            if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
    const int64_t number = random.unit() < 0.5 ? random.whole(2, 99) : random.whole(1975, 2012);
    // An empty name takes a number whatever the chance says, so nobody is nameless. Others need
    // four bytes free, enough for a year.
    if (name.empty() || (random.unit() < 0.4 && name.size() + 4 <= longest)) name += std::to_string(number);
    return name;
}

// Whoever meets somebody here speaks their language, as far as a name tells it.
bool isChinese(const std::string& name) {
    // In UTF-8 a byte from 0xe0 up begins a character of three bytes or more, as Chinese ones are;
    // é is c3 a9 and doesn't count.
    return std::any_of(name.begin(), name.end(),
                       [](char c) { return static_cast<unsigned char>(c) >= 0xe0; });
}

std::string head(Random& random) {
    // The first is for players with a picture of their own; the champions' follow the last.
    constexpr const char *firstDrawn = "12601002", *lastForPlayers = "12601024";
    std::vector<std::string> all = records::idsOf("head");
    // Compared as text, which follows the numbers only while ids have the same length.
    std::erase_if(all, [&](const std::string& id) { return id < firstDrawn || id > lastForPlayers; });
    return all.empty() ? firstDrawn : oneOf(all, random);
}

// What others see of somebody's way to play: a few strengths, less of the rest.
Value styleOfPlay(Random& random) {
    const Value style = Value::of();
    // The product of two draws leans to small values: it averages 22.5 out of 90, where one draw
    // would give 45.
    for (const char* strength :
         {"breakPraise", "farPraise", "topSpinPraise", "turningPraise", "backSpinPraise", "hookPraise",
          "stopPraise", "luckyPraise", "passPraise", "balkPraise", "borrowPraise", "faultPraise"})
        style.set(strength, static_cast<int>(90 * random.unit() * random.unit()));
    return style;
}

// One of a beginner's cues, grown as far as the player's own.
Value cueLike(const Value& other, Random& random) {
    const Value& beginners = records::table("global.idIndex.initialCue");
    const Value& row = beginners[static_cast<int>(random.whole(1, std::max(1, beginners.size())))];
    const std::string id = row[1].text(other["id"].text());
    // A cue of level 5 gives 4 to 6, one of level 1 gives 1 or 2.
    const int lv = std::max(1, other["lv"].whole(1) + static_cast<int>(random.whole(-1, 1)));
    return Value::of({{"id", id},
                      {"lv", lv},
                      {"exp", 0},
                      {"quality", other["quality"].whole(1)},
                      {"star", 0},
                      {"sTec", 0},
                      {"equips", Value::list({0, 0, 0, 0, 0, 0})},
                      {"tecPortion", Value::of()},
                      {"advance", Value::of()}});
}

} // namespace

pool::CueLimits limitsOf(const Value& cue) {
    return limitsOf(WornCue(cue));
}

pool::CueLimits limitsOf(const CueState& cue) {
    if (cue.power() <= 0) return {};
    // Phones round up.
    const auto whole = [](double factor) { return static_cast<int>(std::ceil(factor * pool::ONE)); };
    return {whole(cue.pscForce()), whole(cue.pscSpin())};
}

Value computersCard(const Value& name, const std::string& head, int lv, const Value& cue, const Value& info) {
    return Value::of({{"nickname", name},
                      {"head", head},
                      {"lv", lv},
                      {"exp", 0},
                      {"ring", plainRing},
                      {"masterRing", Value::of()},
                      {"current_cue", cue["id"]},
                      {"currentCueInfo", cue},
                      {"info", info},
                      {"isAI", true}});
}

Room::Seat persona(const Value& card, double strength, Random& random) {
    const int lv = std::max(1, card["lv"].whole(1) + static_cast<int>(random.whole(-2, 2)));
    // Level 10 gives 60 to 72 matches. Half of 65 is cut to 32 won, which leaves 33 lost.
    const int played = lv * 6 + static_cast<int>(random.whole(0, 12));
    const int won = static_cast<int>(played * random.randomf(0.4, 0.6));
    const Value cue = cueLike(card["currentCueInfo"], random);
    const Value info = Value::of({{"attr", styleOfPlay(random)},
                                  {"times", played % 20},
                                  {"win", won},
                                  {"lose", played - won},
                                  {"perfect", 0}});
    const std::string name = nickname(isChinese(card["nickname"].text()), random), face = head(random);
    const Value own = computersCard(name, face, lv, cue, info);
    own.set("exp", static_cast<int>(random.whole(0, 20)));
    // By the empty uid Room knows the seat as the computer's: it is ready from the start, and
    // seatOf never finds it.
    return {"", own, limitsOf(cue), strength};
}
