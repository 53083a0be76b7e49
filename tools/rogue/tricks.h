// What a changed phone may try without an opponent at its table. Each trick is a row, and ends with what it has gained.
#pragma once

#include "game/rules/famous_box.h"
#include "game/rules/stages.h"
#include "tools/rogue/phone.h"

#include <algorithm>

namespace rogue {

struct Trick {
    const char* name;
    std::string (*play)(Phone& rogue, Phone& other); // empty when it gains nothing
};

namespace tricks {

// A stroke that pots a ball of that stage and leaves the white one on the table.
inline pool::Hit potIn(const std::string& stage) {
    const MapRecord& map = record<MapRecord>(record<StageRecord>(stage).mapId);
    for (double angle = 0; angle < 6.28; angle += 0.005) {
        pool::Physics table;
        table.init(map.spots, map.off);
        const unsigned before = table.getMapFlag();
        const pool::Hit hit{pool::T_PHYSICS.HIT_MAX / 2, static_cast<int>(pool::ONE * std::cos(angle)),
                            static_cast<int>(pool::ONE * std::sin(angle)), 0, 0};
        pool::Contacts contacts;
        if (!table.hit(hit)) continue;
        table.run(contacts);
        if (table.isOnTable(0) && table.getMapFlag() != before) return hit;
    }
    return {};
}

inline std::string giveStagesUp(Phone& rogue, Phone&) {
    const std::string level = records::idsOf("famousStage").front();
    const pool::Hit hit = potIn(FamousBox::stageOf(level));
    const Value args = Value::of({{"cueID", rogue.ask("user.getInfo")["current_cue"]},
                                  {"vigor", hit.force},
                                  {"rx", hit.ax},
                                  {"ry", hit.ay},
                                  {"tx", 0},
                                  {"ty", 0},
                                  {"times", 1}});
    const Value stage = Value::of({{"older", true}, {"levelID", level}});
    const Value end = stage.clone();
    end.set("hitProgress", Value::list({Value::of({{"type", "hit"}, {"args", args}})}));
    const Belongings before = rogue.belongings();
    for (int i = 0; i < 20; ++i)
        if (rogue.ask("famous.startGame", stage)["err"].truth() ||
            rogue.ask("famous.finishGame", end)["result"].text() != "lose")
            return "no stage to give up";
    return growth(before, rogue.belongings());
}

// A player who is asked by too many can't get into the game any more.
inline std::string askForFriendship(Phone& rogue, Phone& other) {
    const Value name = Value::of({{"nickname", other.ask("user.getInfo")["nickname"]}});
    const std::string sid = rogue.sid;
    for (int i = 0; i < 120; ++i) {
        if (rogue.ask("user.guest")["err"].truth()) {
            rogue.dial();
            rogue.ask("user.guest");
        }
        rogue.ask("friend.applyFriend", name);
    }
    rogue.dial();
    rogue.ask("conn.resume", Value::of({{"sid", sid}}));
    const int requests = other.ask("friend.getApplyList")["data"].size();
    return requests > 100 ? std::to_string(requests) + " requests" : "";
}

// Strangers hear nothing of one another.
inline std::string endNoFriendship(Phone& rogue, Phone& other) {
    other.pushes.clear();
    rogue.ask("friend.deleteFriend", Value::of({{"uid", other.uid}}));
    other.rest(0.2);
    return other.pushes.empty() ? "" : other.pushes.front().first;
}

inline std::string guess(Phone& rogue, Phone&) {
    int looked = 0, open = 0;
    const auto say = [&](const char* cmd, const char* key, const std::string& value) {
        const Value args = Value::of();
        args.set(key, value);
        ++open;
        rogue.send(cmd, args, [&](const Value& reply) {
            --open;
            looked += reply["err"].whole() != errors::tooMuch;
        });
    };
    for (int i = 1; i <= 500; ++i) {
        say("room.friendEnterRoom", "roomId", std::to_string(1000 + i));
        say("cdk.exchangeCDK", "giftCode", "SUMMER" + std::to_string(i));
        if (i % 25 == 0) rogue.await([&] { return open == 0; });
    }
    return looked > 20 ? std::to_string(looked) + " guesses" : "";
}

inline std::string inventLessons(Phone& rogue, Phone&) {
    const auto lessons = [&] { return rogue.ask("user.getInfo")["guide"].table()->fields().size(); };
    const size_t before = lessons();
    for (int i = 0; i < 50; ++i)
        for (const char* cmd : {"guide.finishGuide", "guide.finishGameGuide", "guide.finishSendMailGuide"})
            rogue.ask(cmd, Value::of({{"guideId", "1799" + std::to_string(1000 + i)}}));
    return lessons() > before ? std::to_string(lessons() - before) + " lessons kept" : "";
}

// Each answer is kept until the phone says that it has it, which this one never does.
inline std::string confirmNothing(Phone& rogue, Phone& other) {
    rogue.rest(10); // so many have just asked for the other's friendship that the next must wait
    rogue.ask("friend.applyFriend", Value::of({{"nickname", other.ask("user.getInfo")["nickname"]}}));
    other.ask("friend.agreeFriend", Value::of({{"uid", rogue.uid}}));
    const Value chat = Value::of({{"uid", other.uid}, {"chat", std::string(4000, 'x')}});
    constexpr int first = 1000000;
    int said = 0;
    for (Value args = chat.clone(); said < 80; ++said, args = chat.clone()) {
        args.set("askId", first + said);
        if (rogue.ask("friend.chatFriend", args)["err"].truth()) break;
        rogue.rest(1); // friends may say no more
        other.ask("conn.p");
    }
    if (said == 0) return "no friend to write to";
    // The first one again, without a word in it: an error, unless the answer is still there.
    const Value again = Value::of({{"uid", other.uid}, {"askId", first}});
    const bool isKept = rogue.ask("friend.chatFriend", again)["err"].isNothing();
    rogue.ask("friend.deleteFriend", Value::of({{"uid", other.uid}}));
    return isKept ? std::to_string(said) + " answers kept" : "";
}

} // namespace tricks

inline constexpr Trick allTricks[] = {
    {"older stages given up after a pot, twenty times", tricks::giveStagesUp},
    {"friendships asked for without end", tricks::askForFriendship},
    {"the end of a friendship that never was", tricks::endNoFriendship},
    {"gift codes and friends' rooms by guessing", tricks::guess},
    {"lessons that nobody teaches", tricks::inventLessons},
    {"answers that are never confirmed", tricks::confirmNothing},
};

} // namespace rogue
