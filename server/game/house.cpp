/*
 * Applies what can be changed while the server runs: codes from codes.table, and version, download
 * address, notices, news and maintenance from server.table. `begin` reads both and returns their
 * faults; after that a timer looks again every few seconds and logs them. `read` hands a changed
 * file to `readCodes` or `readServer`, which check it whole before they store anything, so a
 * faulty one leaves the earlier settings in force. Apart from this, `keepClock` saves the server's
 * time each minute, to compare with at the next start.
 */
#include "server/game/house.h"

#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "game/rules/records.h"
#include "server/game/clock.h"
#include "server/game/prizes.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <cstdio>

namespace {

constexpr double betweenLooks = 5; // seconds

// The clients show it as it is written, in whatever language they speak.
Value notice(const Value& title, const Value& text, const Value& name = {}) {
    const Value words =
        Value::of({{"title", title}, {"content", text}, {"tag", name.isNothing() ? title : name}});
    return Value::of({{"notice", words}, {"postedBy", "Quorvel"}});
}

Value welcome() {
    return Value::list(
        {notice("Welcome! 欢迎！", "This server runs on your own machine. Whoever starts the game here "
                                   "meets on the same tables.\n\n"
                                   "这台服务器就在你的电脑上。在这里打开游戏的人，都在同一张球桌上相遇。")});
}

Value tableForTwo() {
    return Value::list({notice(
        "A table for two 双人球桌",
        "Open a second game on this machine, make friends by name, and invite each other. Or open a room "
        "and tell its number.\n\n"
        "在这台电脑上再打开一个游戏，互加好友，就能邀请对方。也可以开一个房间，把房间号告诉朋友。",
        "Play a friend 好友对战")});
}

// `%n` gives the number of characters read, and with the length it demands the full form:
// "2026-8-31" ends at 9 and is refused, as is anything after the day. `ok` refuses days that no
// calendar has, like 2026-02-30.
bool isDate(const std::string& text) {
    int year = 0, month = 0, day = 0, end = 0;
    if (std::sscanf(text.c_str(), "%4d-%2d-%2d%n", &year, &month, &day, &end) != 3) return false;
    const std::chrono::year_month_day date{std::chrono::year(year),
                                           std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    return text.size() == 10 && end == 10 && date.ok();
}

// What a field of a file may be, and how that is said.
struct Form {
    const char* name;
    bool (*fits)(const Value& value);
    const char* hint;
};

bool isText(const Value& value) {
    return !value.text().empty();
}

bool isNotice(const Value& value) {
    return isText(value["title"]) && isText(value["text"]);
}

// An empty list passes, and it takes away the built-in news, since `readServer` asks only whether
// there is a table.
bool areNotices(const Value& value) {
    return value.isTable() && value.table()->fields().empty() &&
           std::all_of(value.table()->list().begin(), value.table()->list().end(), isNotice);
}

constexpr Form codeForms[] = {
    {"uses", [](const Value& value) { return value.whole() > 0; }, "a number of players"},
    {"until", [](const Value& value) { return isDate(value.text()); }, "a date like \"2026-08-31\""},
    {"reward", [](const Value& value) { return records::familyOf(value.text()) == "reward"; },
     "the id of a reward in the records"},
};

constexpr Form serverForms[] = {
    {"version",
     [](const Value& value) {
         // An empty text has no wrong character either, so `isText` has to refuse it.
         return value.text().find_first_not_of("0123456789.") == std::string::npos && isText(value);
     },
     "like \"1.2.0.345\""},
    {"download", [](const Value& value) { return value.text().rfind("http", 0) == 0; },
     "an address that begins with http"},
    {"maintenance", isText, "what players read meanwhile"},
    {"notice", isNotice, "like {title=\"...\", text=\"...\"}"},
    {"news", areNotices, "a list of {title=\"...\", text=\"...\"}"},
};

// Returns the first fault found, or an empty text. Only fields that are there are checked, so
// leaving one out is no fault, while a misspelt name is. `read` puts the path before it and a full
// stop after it, so a bad `download` ends as "server.table: download must be an address that
// begins with http."
template <size_t count> std::string faultOf(const Value& table, const Form (&forms)[count]) {
    if (!table.isTable() || table.size() > 0) return "must be a table with names";
    for (const Value::Field& one : table.table()->fields()) {
        const auto form = std::find_if(std::begin(forms), std::end(forms),
                                       [&](const Form& known) { return one.key.text() == known.name; });
        if (form == std::end(forms)) return "\"" + one.key.text() + "\" means nothing";
        if (!form->fits(one.value)) return one.key.text() + " must be " + form->hint;
    }
    return "";
}

Value newsOf(const Value& rows) {
    const Value all = Value::of();
    for (const Value& one : rows.table()->list()) all.add(notice(one["title"], one["text"], one["name"]));
    return all;
}

} // namespace

void House::keepClock(const std::string& today) {
    const auto keep = [this] { server_.players.own("clock").set("latest", serverClock()); };
    const double latest = server_.players.own("clock")["latest"].number();
    // The old time has to be read and compared before `keep` writes over it. Without one above 0
    // there is nothing to resume from.
    if (latest > 0 && resumeClock(latest, today))
        print(Category::DEFAULT, Level::WARN, "The clock of this machine is behind ", serverDate(),
              ", which this server has known: days stand still until then. If the clock is right now, and "
              "was ahead before, start the server once more with --today and the date.");
    keep();
    clock_ = server_.agent->onTimer(60, [this, keep] { server_.apart(keep); });
}

std::string House::begin() {
    server_.keep<PrizeOrders>(); // some may not have been written before the server ended
    const auto readAll = [this] {
        const std::string codes = read("codes.table", &House::readCodes);
        const std::string words = read("server.table", &House::readServer);
        return codes.empty() || words.empty() ? codes + words : codes + "\n" + words;
    };
    looks_ = server_.agent->onTimer(betweenLooks, [readAll] {
        if (const std::string fault = readAll(); !fault.empty())
            print(Category::DEFAULT, Level::ERROR, fault, " What held before still holds.");
    });
    return readAll();
}

// Only when it has changed. Without a file it is as if it said nothing.
std::string House::read(const char* name, Reader reader) {
    const std::string uri = std::string("data://") + name, path = files::path(uri);
    std::error_code missing;
    const auto time = std::filesystem::last_write_time(path, missing);
    const auto known = times_.find(name);
    if (known != times_.end() && known->second == time) return "";
    // Noted before the file is read, so a faulty file is reported once, and not at each look until
    // it is saved again. A missing file gives the same lowest time at each look, so its absence is
    // handled once, too.
    times_[name] = time;
    std::string text, error;
    if (!missing && !files::read(uri, text)) return path + " can't be read.";
    const Value table = missing ? Value::of() : evalTable(text, error);
    if (error.empty()) error = (this->*reader)(table);
    return error.empty() ? "" : path + ": " + error + ".";
}

std::string House::readCodes(const Value& codes) {
    if (codes.size() > 0) return "each code needs a name, like SUMMER26={uses=100}";
    const Value known = Value::of();
    for (const Value::Field& one : codes.table()->fields()) {
        std::string code = one.key.text();
        if (const std::string fault = faultOf(one.value, codeForms); code.empty() || !fault.empty())
            return "the code " + code + ": " + fault;
        // Codes are kept in capitals, so "Summer26" and "SUMMER26" in the file become one, and the
        // one read later counts. `toupper` takes no negative values except EOF, hence the unsigned
        // char.
        std::transform(code.begin(), code.end(), code.begin(),
                       [](unsigned char c) { return std::toupper(c); });
        known.set(code, one.value);
    }
    server_.settings.codes = known;
    return "";
}

std::string House::readServer(const Value& words) {
    if (const std::string fault = faultOf(words, serverForms); !fault.empty()) return fault;
    ServerSettings& settings = server_.settings;
    // Starting from the built-in version keeps the numbers that the file doesn't give: "1.2" sets
    // the first two and leaves the others. The bindings are references, so `sscanf` writes
    // straight into the settings.
    settings.version = ServerSettings{}.version;
    auto& [major, minor, patch, build, res] = settings.version;
    std::sscanf(words["version"].text().c_str(), "%d.%d.%d.%d", &major, &minor, &patch, &build);
    settings.downloadUrl = words["download"].text();

    const bool isHome = settings.host.rfind("127.", 0) == 0;
    const Value &login = words["notice"], &news = words["news"], &maintenance = words["maintenance"];
    // A notice from the file goes first. The built-in one appears only while the host is a
    // loopback address; otherwise the list is empty.
    server_.notices = login.isTable() ? Value::list({notice(login["title"], login["text"])})
                      : isHome        ? welcome()
                                      : Value::of();
    server_.news = news.isTable() ? newsOf(news) : isHome ? tableForTwo() : Value::of();
    server_.status = maintenance.isNothing() ? "online" : "maintenance";
    // Has to come after the notices are set above, because it replaces them: during maintenance
    // this text stands alone.
    if (!maintenance.isNothing()) server_.notices = Value::list({notice("Maintenance 维护", maintenance)});
    return "";
}
