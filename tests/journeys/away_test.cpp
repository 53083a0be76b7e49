// A phone that was away shows what one shows that has stayed.
#include "server/game/mails.h"
#include "server/game/rewards.h"
#include "server/game/tasks.h"
#include "tests/journeys/journey.h"
#include "tests/server/game/bare_phone.h"

#include <sstream>

namespace {

// A player and a second phone on the same server, with an absence that follows each event. Two
// towns that differ only in isAway must look alike afterwards.
struct Town {
    explicit Town(double absence) : absence_(absence) {
        player.program->app.setWallTime(1798027200); // noon
        player.arrive();
        other = std::make_unique<BarePhone>();
        player.wait(2);
    }

    // Everything that can be seen, and what its labels read; clocks run on.
    std::string look() {
        player.wait(12);
        std::istringstream names(player.names());
        std::string all;
        for (std::string name; names >> name;) {
            all += name;
            // A text with a colon is taken for a clock and left out, as two looks seldom fall on
            // the same second; the label's name stays in.
            if (auto* label = dynamic_cast<gameui::Label*>(player.find(name)))
                if (const std::string text = label->getText(); text.find(':') == text.npos) all += "=" + text;
            all += "\n";
        }
        return all;
    }

    // What happens while the line is gone, or while it stands. Who is away for minutes has put the phone away.
    void meanwhile(bool isAway, const std::function<void()>& event) {
        if (isAway) { // the other one's stands
            // The address is forgotten before the connection is closed, or the game could
            // reconnect at once and miss nothing.
            player.network->forget("127.0.0.1");
            REQUIRE(player.server->isOnline(userInfo().getUid()));
            player.server->session(userInfo().getUid()).client->connection->close();
        }
        player.wait(2);
        event();
        player.wait(2);
        // Short absences pass with the game running. For longer ones the absent phone sleeps,
        // while for the other only the wall clock is moved on, so both end at the same time of
        // day.
        if (absence_ < 60)
            player.wait(absence_);
        else if (isAway)
            player.sleep(absence_);
        else
            player.program->app.setWallTime(player.program->app.wallTime() + absence_);
        player.network->remember("127.0.0.1");
    }

    Journey player;
    std::unique_ptr<BarePhone> other;

  private:
    const double absence_;
};

// A name for the failure message, and a plain function pointer: the lambdas capture nothing and
// get the town handed in.
struct Happening {
    std::string name;
    void (*happen)(Town& town);
};

// They happen one after another in the same town, so each look also contains what the earlier ones
// left behind.
const Happening happenings[] = {
    {"a letter",
     [](Town& town) {
         sendMail(*town.player.server, town.player.kept(), {.title = "x", .text = "x", .rewards = {}});
     }},
    {"a task of the day", [](Town& town) { countTasks(town.player.kept(), {{"clubWin", 2}, {"clubGame", 3}}); }},
    {"a friend's request",
     [](Town& town) {
         town.other->ask("friend.applyFriend", Value::of({{"nickname", town.player.kept().info()["nickname"]}}));
     }},
    {"the end of some days as a VIP",
     [](Town& town) { town.player.kept().part("ends").set("vip", serverNow() + 1000); }},
    {"midnight",
     [](Town& town) {
         // A jump of one whole day crosses exactly one midnight, wherever the clock stands.
         App& app = town.player.program->app;
         app.setWallTime(app.wallTime() + 86400);
     }},
};

} // namespace

TEST_CASE("whoever was away sees what others see") {
    for (const double absence : {5.0, 30.0, 600.0, 28800.0}) {
        // Indexed by isAway: 0 holds the looks of who stayed, 1 those of who was away.
        std::array<std::vector<std::string>, 2> seen;
        for (const bool isAway : {false, true}) {
            // A new town for each pass, so both start from the same noon with nothing left over.
            Town town(absence);
            for (const Happening& one : happenings) {
                town.meanwhile(isAway, [&] { one.happen(town); });
                seen[isAway].push_back(town.look());
            }
        }
        for (size_t i = 0; i < std::size(happenings); ++i) {
            CAPTURE(absence);
            CAPTURE(happenings[i].name);
            CHECK(seen[true][i] == seen[false][i]);
            if (i > 0) continue;
            // Equal looks would prove little if look() missed the change, so the letter's mark
            // must really be there.
            CHECK(seen[false][i].find("cont_mainui_mail_act_newmsg") != std::string::npos);
        }
    }
}
